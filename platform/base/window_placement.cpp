#include "platform/base/window_placement.h"

#include <algorithm>

namespace base {
namespace {

RECT Screen()
{
    return {0, 0, GetSystemMetrics(SM_CXSCREEN), GetSystemMetrics(SM_CYSCREEN)};
}

bool Center(HWND window, const RECT& over, bool keepOnScreen)
{
    RECT own;
    if (!GetWindowRect(window, &own))
        return false;
    const LONG width = own.right - own.left;
    const LONG height = own.bottom - own.top;
    LONG x = over.left + (over.right - over.left - width) / 2;
    LONG y = over.top + (over.bottom - over.top - height) / 2;
    if (keepOnScreen) {
        x = std::max(std::min(x, Screen().right - width), 0L);
        y = std::max(std::min(y, Screen().bottom - height), 0L);
    }
    return MoveWindow(window, x, y, width, height, FALSE);
}

} // namespace

bool CenterOnScreen(HWND window)
{
    return Center(window, Screen(), false);
}

bool CenterOnWindow(HWND window, HWND other)
{
    RECT over;
    if (!GetWindowRect(other ? other : GetParent(window), &over))
        over = Screen();
    return Center(window, over, true);
}

} // namespace base
