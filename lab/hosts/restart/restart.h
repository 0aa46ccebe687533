#pragma once

namespace lab {

/// Does what Windows does to files when it starts: the moves and deletions that were delayed until then.
void SimulateRestart();

} // namespace lab
