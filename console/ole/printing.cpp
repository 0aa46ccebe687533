#include "console/ole/printing.h"

#include "console/resources/resource.h"
#include "platform/appfw/dialog.h"
#include "platform/appfw/graphics.h"

#include <commdlg.h>

namespace console {
namespace {

/// A page of 8.5 by 11 inches on a screen.
constexpr SIZE kPageSize{816, 1056};

using PrinterContext = base::Handle<HDC, DeleteDC>;

/// Runs the print dialog, which starts from what was chosen last.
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
                     .hwndOwner = appfw::CurrentOwner(),
                     .hDevMode = mode.Release(),
                     .hDevNames = names.Release(),
                     .Flags = flags | PD_NOPAGENUMS | PD_NOSELECTION | PD_USEDEVMODECOPIESANDCOLLATE};
    PrintDlgA(&dialog);
    mode.Reset(dialog.hDevMode);
    names.Reset(dialog.hDevNames);
    return PrinterContext(dialog.hDC);
}

void DrawPage(const PageDrawing& draw, HDC context, const RECT& area)
{
    const appfw::Canvas canvas(context);
    SetMapMode(context, MM_ISOTROPIC);
    SetWindowExtEx(context, kPageSize.cx, kPageSize.cy, nullptr);
    SetViewportExtEx(context, appfw::Width(area), appfw::Height(area), nullptr);
    draw(context);
}

} // namespace

void SetUpPrinter()
{
    ChoosePrinter(PD_PRINTSETUP);
}

void Print(const PageDrawing& draw, PrinterChoice choice)
{
    const PrinterContext printer = ChoosePrinter(PD_RETURNDC | (choice == PrinterChoice::Ask ? 0 : PD_RETURNDEFAULT));
    if (!printer && choice == PrinterChoice::Ask)
        return;
    const HDC context = printer.Get();
    const std::string title = appfw::ThisModule().Title();
    const DOCINFOA job{.cbSize = sizeof job, .lpszDocName = title.c_str()};
    if (StartDocA(context, &job) > 0 && StartPage(context) > 0) {
        DrawPage(draw, context, {0, 0, GetDeviceCaps(context, HORZRES), GetDeviceCaps(context, VERTRES)});
        if (EndPage(context) > 0 && EndDoc(context) > 0)
            return;
    }
    AbortDoc(context);
    appfw::ShowMessage(IDS_NOT_PRINTED);
}

void ShowPrintPreview(const PageDrawing& draw)
{
    appfw::CDialog preview(IDD_PRINT_PREVIEW);
    preview.OnMessage(WM_DRAWITEM, [&](const appfw::Message& message) {
        const auto& page = message.Record<DRAWITEMSTRUCT>();
        FillRect(page.hDC, &page.rcItem, static_cast<HBRUSH>(GetStockObject(WHITE_BRUSH)));
        DrawPage(draw, page.hDC, page.rcItem);
        return TRUE;
    });
    preview.DoModal();
}

} // namespace console
