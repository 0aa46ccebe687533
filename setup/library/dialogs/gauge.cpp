#include "setup/library/dialogs/gauge.h"

#include "platform/base/library.h"

#include <algorithm>
#include <cstdio>

namespace setup {
namespace {

constexpr char kGaugeClass[] = "ORVEXMETER";

int g_range = 100;
int g_position = 0;

/// Draws that part of the centred percentage which lies within `part`.
void DrawPart(HDC dc, RECT bar, const RECT& part, HBRUSH background, COLORREF textColor)
{
    char text[16];
    std::snprintf(text, sizeof text, "%d%%", g_position * 100 / g_range);
    const int saved = SaveDC(dc);
    IntersectClipRect(dc, part.left, part.top, part.right, part.bottom);
    FillRect(dc, &part, background);
    SetTextColor(dc, textColor);
    SetBkMode(dc, TRANSPARENT);
    DrawTextA(dc, text, -1, &bar, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
    RestoreDC(dc, saved);
}

void Paint(HWND window, HDC dc)
{
    RECT bar;
    GetClientRect(window, &bar);
    FrameRect(dc, &bar, GetSysColorBrush(COLOR_WINDOWFRAME));
    InflateRect(&bar, -1, -1);

    const HWND parent = GetParent(window);
    if (const auto font = reinterpret_cast<HFONT>(SendMessageA(parent, WM_GETFONT, 0, 0)))
        SelectObject(dc, font);
    SetTextColor(dc, GetSysColor(COLOR_WINDOWTEXT));
    const auto answer = reinterpret_cast<HBRUSH>(SendMessageA(parent, kGaugeColorRequest, reinterpret_cast<WPARAM>(dc),
                                                              MAKELPARAM(GetDlgCtrlID(window), kGaugeColorKind)));

    RECT filled = bar, rest = bar;
    filled.right = rest.left = bar.left + MulDiv(bar.right - bar.left, std::clamp(g_position, 0, g_range), g_range);
    DrawPart(dc, bar, filled, answer ? answer : GetSysColorBrush(COLOR_WINDOWTEXT), GetSysColor(COLOR_WINDOW));
    DrawPart(dc, bar, rest, GetSysColorBrush(COLOR_WINDOW), GetTextColor(dc));
}

/// Returns the old value.
int Change(HWND window, int& value, int newValue, LPARAM redraw)
{
    const int old = std::exchange(value, newValue);
    InvalidateRect(window, nullptr, FALSE);
    if (LOWORD(redraw))
        UpdateWindow(window);
    return old;
}

LRESULT CALLBACK GaugeProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    const int value = static_cast<int>(wParam);
    switch (message) {
    case kGaugeSetRange:
        return Change(window, g_range, std::max(value, 1), lParam);
    case kGaugeGetRange:
        return g_range;
    case kGaugeSetPosition:
        return Change(window, g_position, value, lParam);
    case kGaugeGetPosition:
        return g_position;
    case kGaugeStepForward:
        return Change(window, g_position, g_position + value, lParam);
    case kGaugeStepBack:
        return Change(window, g_position, g_position - value, lParam);
    case WM_GETDLGCODE:
        return DLGC_STATIC;
    case WM_PAINT: {
        PAINTSTRUCT paint;
        Paint(window, BeginPaint(window, &paint));
        EndPaint(window, &paint);
        return 0;
    }
    default:
        return DefWindowProcA(window, message, wParam, lParam);
    }
}

} // namespace

void RegisterGauge()
{
    const WNDCLASSA gauge{.style = CS_GLOBALCLASS | CS_HREDRAW | CS_VREDRAW,
                          .lpfnWndProc = GaugeProcedure,
                          .hInstance = base::ThisModule(),
                          .hCursor = LoadCursorA(nullptr, IDC_ARROW),
                          .lpszClassName = kGaugeClass};
    RegisterClassA(&gauge);
}

} // namespace setup
