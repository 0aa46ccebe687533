#include "console/ole/printing.h"

#include "console/resources/resource.h"
#include "platform/appfw/dialog.h"
#include "platform/appfw/graphics.h"
#include "platform/appfw/printer.h"

#include <commdlg.h>

namespace console {
namespace {

/// A page of 8.5 by 11 inches on a screen.
constexpr SIZE kPageSize{816, 1056};

void DrawPage(const PageDrawing& draw, HDC context, const RECT& area)
{
    const appfw::Canvas canvas(context);
    SetMapMode(context, MM_ISOTROPIC);
    SetWindowExtEx(context, kPageSize.cx, kPageSize.cy, nullptr);
    SetViewportExtEx(context, appfw::Width(area), appfw::Height(area), nullptr);
    draw(context);
}

} // namespace

void Print(const PageDrawing& draw, PrinterChoice choice)
{
    const auto printer = appfw::ChoosePrinter(PD_RETURNDC | (choice == PrinterChoice::Ask ? 0 : PD_RETURNDEFAULT));
    if (!printer && choice == PrinterChoice::Ask)
        return;
    const auto drawPage = [&draw](HDC page) {
        if (StartPage(page) <= 0)
            return false;
        DrawPage(draw, page, {0, 0, GetDeviceCaps(page, HORZRES), GetDeviceCaps(page, VERTRES)});
        return EndPage(page) > 0;
    };
    if (!appfw::PrintDocument(printer, appfw::ThisModule().Title(), drawPage))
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
