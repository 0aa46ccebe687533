#include "platform/appfw/printer.h"

#include "platform/appfw/file_chooser.h"
#include "platform/appfw/graphics.h"
#include "platform/appfw/modal_window.h"
#include "platform/appfw/threads.h"

#include <commdlg.h>

#include <span>
#include <stdexcept>

namespace appfw {
namespace {

constexpr size_t kTabStop = 8;

// A page is measured in these units, whatever the printer's resolution.
constexpr int kUnitsPerInch = 960;
constexpr int kMargin = kUnitsPerInch / 2;
constexpr LOGFONTA kFont{.lfHeight = 160,
                         .lfWidth = 80,
                         .lfWeight = FW_NORMAL,
                         .lfCharSet = DEFAULT_CHARSET,
                         .lfPitchAndFamily = FIXED_PITCH,
                         .lfFaceName = "Courier"};

/// How many cells of a size fit between the margins.
size_t CellsAlong(HDC printer, int extentIndex, int resolutionIndex, int cell)
{
    const int units =
        MulDiv(GetDeviceCaps(printer, extentIndex), kUnitsPerInch, GetDeviceCaps(printer, resolutionIndex));
    return std::max((units - 2 * kMargin) / cell, 1);
}

void DrawPage(HDC printer, std::span<const std::string> lines)
{
    const CFont font(kFont);
    const Canvas canvas(printer);
    SetMapMode(printer, MM_ANISOTROPIC);
    SetWindowExtEx(printer, kUnitsPerInch, kUnitsPerInch, nullptr);
    SetViewportExtEx(printer, GetDeviceCaps(printer, LOGPIXELSX), GetDeviceCaps(printer, LOGPIXELSY), nullptr);
    canvas.UseFont(font.Get());
    for (int top = kMargin; const std::string& line : lines) {
        // A printer's own font may be wider than the one asked for.
        const std::vector<int> advances(line.size(), kFont.lfWidth);
        ExtTextOutA(printer, kMargin, top, 0, nullptr, line.data(), line.size(), advances.data());
        top += kFont.lfHeight;
    }
}

bool printsToFile = false;

bool PrintPages(HDC printer, std::string_view text)
{
    const auto lines = WrapLines(text, CellsAlong(printer, HORZRES, LOGPIXELSX, kFont.lfWidth));
    const size_t linesPerPage = CellsAlong(printer, VERTRES, LOGPIXELSY, kFont.lfHeight);
    for (size_t first = 0; first < lines.size(); first += linesPerPage) {
        if (StartPage(printer) <= 0)
            return false;
        DrawPage(printer, std::span(lines).subspan(first, std::min(linesPerPage, lines.size() - first)));
        if (EndPage(printer) <= 0)
            return false;
    }
    return true;
}

} // namespace

PrinterContext ChoosePrinter(DWORD flags)
{
    static base::GlobalMemory mode;
    static base::GlobalMemory names;
    if (flags & PD_RETURNDEFAULT) {
        if (const auto* chosen = static_cast<const DEVNAMES*>(GlobalLock(names.Get()))) {
            const char* const printer = reinterpret_cast<const char*>(chosen) + chosen->wDeviceOffset;
            PrinterContext context(
                CreateDCA(nullptr, printer, nullptr, static_cast<DEVMODEA*>(GlobalLock(mode.Get()))));
            GlobalUnlock(mode.Get());
            GlobalUnlock(names.Get());
            return context;
        }
    }
    PRINTDLGA dialog{.lStructSize = sizeof dialog,
                     .hwndOwner = CurrentOwner(),
                     .hDevMode = mode.Release(),
                     .hDevNames = names.Release(),
                     .Flags = flags | PD_NOPAGENUMS | PD_NOSELECTION | PD_USEDEVMODECOPIESANDCOLLATE |
                              (printsToFile ? PD_PRINTTOFILE : 0)};
    if (PrintDlgA(&dialog))
        printsToFile = dialog.Flags & PD_PRINTTOFILE;
    mode.Reset(dialog.hDevMode);
    names.Reset(dialog.hDevNames);
    PrinterContext printer(dialog.hDC);
    // A dialog that WM_QUIT has ended answers OK.
    return IsQuitting() ? PrinterContext() : std::move(printer);
}

void SetUpPrinter()
{
    ChoosePrinter(PD_PRINTSETUP);
}

bool PrintDocument(const PrinterContext& printer, const std::string& title, const std::function<bool(HDC)>& print)
{
    std::optional<std::string> file;
    if (printsToFile) {
        file = ChooseFileToSave({.filter = "Printer files|*.prn", .defaultExtension = "prn", .title = "Print to File"});
        if (!file)
            return true;
    }
    const DOCINFOA job{
        .cbSize = sizeof job, .lpszDocName = title.c_str(), .lpszOutput = file ? file->c_str() : nullptr};
    if (StartDocA(printer.Get(), &job) <= 0)
        return false;
    if (print(printer.Get()) && EndDoc(printer.Get()) > 0)
        return true;
    AbortDoc(printer.Get());
    return false;
}

std::vector<std::string> WrapLines(std::string_view text, size_t columns)
{
    std::vector<std::string> lines(1);
    for (const char c : text) {
        if (c == '\r')
            continue;
        if (c == '\n' || lines.back().size() >= columns)
            lines.emplace_back();
        std::string& line = lines.back();
        if (c == '\t')
            line.resize(std::min((line.size() / kTabStop + 1) * kTabStop, columns), ' ');
        else if (c != '\n')
            line += c;
    }
    if (lines.back().empty())
        lines.pop_back();
    return lines;
}

void PrintText(const std::string& title, std::string_view text)
{
    const PrinterContext printer = ChoosePrinter(PD_RETURNDC);
    if (!printer)
        return;
    const WaitCursor waiting;
    if (!PrintDocument(printer, title, [text](HDC page) { return PrintPages(page, text); }))
        throw std::runtime_error("The document could not be printed.");
}

} // namespace appfw
