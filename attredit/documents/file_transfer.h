// Reads a file under the progress dialog, so that the user can cancel. Failures throw.
#pragma once

#include "attredit/dialogs/progress_dialog.h"

namespace attredit {

/// Nothing when the user cancels.
std::optional<std::string> ReadInPieces(const std::string& path, CProgressDlg& progress);

} // namespace attredit
