/*
 * Places dialogs on the screen. Two functions pass centring on to the base library; the other two
 * derive a corner from the parent's rectangle and leave it to Place(), which keeps the dialog's
 * size and pulls it back if it would cross the right or bottom edge.
 */
#include "orvex/client_support.h"
#include "platform/base/window_placement.h"

#include <algorithm>

namespace {

/// How far a dialog stands in from its parent's corner.
int CascadeStep()
{
    return GetSystemMetrics(SM_CYDLGFRAME) + GetSystemMetrics(SM_CYCAPTION) * 3 / 2;
}

RECT ParentRectangle(HWND dialog)
{
    RECT parent;
    // Without a parent rectangle the step counts from the screen's origin.
    return GetWindowRect(GetParent(dialog), &parent) ? parent : RECT{};
}

LONG KeptOnScreen(LONG start, LONG length, LONG screenLength, LONG margin)
{
    // With a screen of 800 and a margin of 10, a length of 200 at 700 would end at 900 and moves
    // to 590. A dialog longer than the screen starts at 0, so its caption stays reachable.
    return std::max(start + length > screenLength ? screenLength - length - margin : start, 0L);
}

/// A dialog that would leave the screen ends `margin` before its edge.
BOOL Place(HWND dialog, POINT corner, SIZE margin)
{
    RECT own;
    if (!GetWindowRect(dialog, &own))
        return FALSE;
    const LONG width = own.right - own.left;
    const LONG height = own.bottom - own.top;
    return MoveWindow(dialog, KeptOnScreen(corner.x, width, GetSystemMetrics(SM_CXSCREEN), margin.cx),
                      KeptOnScreen(corner.y, height, GetSystemMetrics(SM_CYSCREEN), margin.cy), width, height, FALSE);
}

} // namespace

BOOL WINAPI CenterWindowOnScreen(HWND window)
{
    return base::CenterOnScreen(window);
}

BOOL WINAPI CenterWindowOnWindow(HWND window, HWND other)
{
    return base::CenterOnWindow(window, other);
}

BOOL WINAPI PositionDialog(HWND dialog)
{
    const RECT parent = ParentRectangle(dialog);
    const int step = CascadeStep();
    return Place(dialog, {parent.left + step, parent.top + step}, {step / 2, step / 2});
}

BOOL WINAPI PositionDialogRight(HWND dialog, int offset)
{
    const RECT parent = ParentRectangle(dialog);
    const int caption = GetSystemMetrics(SM_CYDLGFRAME) + GetSystemMetrics(SM_CYCAPTION);
    return Place(dialog, {parent.right - offset, parent.top + caption}, {CascadeStep() / 2, caption / 2});
}
