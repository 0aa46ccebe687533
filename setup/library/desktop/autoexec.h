// autoexec.nt, which Windows runs for every DOS program.
#pragma once

namespace setup {

bool AutoexecNtHasRedirector();
/// Takes the redirector's lines out, and with `add` puts them in before the DPMI support. A failure leaves the file
/// as it was.
bool EditAutoexecNt(bool add);

} // namespace setup
