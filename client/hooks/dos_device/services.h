// The requests of DOS programs. Each reads its arguments from the registers, and may throw BadAddress.
#pragma once

#include "client/hooks/dos_device/dos_call.h"

namespace dos {

Result FileServiceCall();
/// Passes the DOS block to one of the redirector's services.
Result RedirectorServiceCall(uint8_t service);
Result PrinterCall();
Result WorkstationValueCall();
Result DirectoryCall();
/// The next request that needs the directory's address asks for it anew. Any thread may call.
void ForgetDirectoryAddress();

// The redirection functions of DOS itself
Result GetRedirection();
Result Redirect();
Result CancelRedirection();

/// Reads a variable of the redirector.
Result ReadVariable(uint16_t id, std::span<char> buffer);
/// The mail setting may be stored as the profile line that set it, and DOS wants only the name.
void TrimIfMailSetting(uint16_t id, std::span<char> value);

} // namespace dos
