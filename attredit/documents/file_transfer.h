// Reads and writes a file under the progress dialog, so that the user can cancel. Failures throw.
#pragma once

#include "attredit/dialogs/progress_dialog.h"

namespace attredit {

/// Nothing when the user cancels.
std::optional<std::string> ReadInPieces(const std::string& path, CProgressDlg& progress);
/// After a cancel the file holds what was written until then.
void WriteInPieces(const std::string& path, std::string_view content, CProgressDlg& progress);

} // namespace attredit
