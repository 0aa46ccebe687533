// The printer that the user has chosen for this program, and plain text on it.
#pragma once

#include "platform/base/handle.h"

#include <string>
#include <string_view>
#include <vector>

namespace appfw {

using PrinterContext = base::Handle<HDC, DeleteDC>;

/// Runs the print dialog with these PD_ flags. It starts from what was chosen last.
PrinterContext ChoosePrinter(DWORD flags);
void SetUpPrinter();

/// The lines of a text, with blanks for its tabs. Those longer than `columns` go on in the next.
std::vector<std::string> WrapLines(std::string_view text, size_t columns);
/// Asks for a printer, and prints as many pages as the text fills. Throws when the printer fails.
void PrintText(const std::string& title, std::string_view text);

} // namespace appfw
