// The printer that the user has chosen for this program, and plain text on it.
#pragma once

#include "platform/base/handle.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace appfw {

using PrinterContext = base::Handle<HDC, DeleteDC>;

/// Runs the print dialog with these PD_ flags. It starts from what was chosen last.
PrinterContext ChoosePrinter(DWORD flags);
void SetUpPrinter();
/// `print` delivers the pages. A user who has chosen to print to a file names it first, or changes their mind. False
/// when printing fails.
bool PrintDocument(const PrinterContext& printer, const std::string& title, const std::function<bool(HDC)>& print);

/// The lines of a text, with blanks for its tabs. Those longer than `columns` go on in the next.
std::vector<std::string> WrapLines(std::string_view text, size_t columns);
/// Asks for a printer, and prints as many pages as the text fills. Throws when the printer fails.
void PrintText(const std::string& title, std::string_view text);

} // namespace appfw
