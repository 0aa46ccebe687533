// Printing, which is of an embedded object: the tree and the list are not printed.
#pragma once

#include <windows.h>

#include <functional>

namespace console {

/// Draws the one page, in the pixels of a screen.
using PageDrawing = std::function<void(HDC)>;

enum class PrinterChoice {
    Ask,
    AsBefore,
};

void Print(const PageDrawing& draw, PrinterChoice choice);
void ShowPrintPreview(const PageDrawing& draw);

} // namespace console
