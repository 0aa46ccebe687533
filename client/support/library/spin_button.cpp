#include "client/support/library/spin_button.h"

#include "orvex/client_support.h"
#include "platform/base/library.h"

#include <windowsx.h>

namespace support {
namespace {

constexpr int kNoPart = 0;
constexpr int kArrowMargin = 3;
constexpr DWORD kRepeatMilliseconds = 150;
constexpr DWORD kPollMilliseconds = 10;

RECT ClientOf(HWND window)
{
    RECT client{};
    GetClientRect(window, &client);
    return client;
}

void Paint(HWND window, HDC dc)
{
    const RECT client = ClientOf(window);
    const POINT middle{client.right / 2, client.bottom / 2};
    const auto drawArrow = [&](LONG tip, LONG foot) {
        const POINT corners[] = {{middle.x, tip}, {client.right - kArrowMargin, foot}, {kArrowMargin, foot}};
        Polygon(dc, corners, std::size(corners));
    };
    const COLORREF color = GetSysColor(IsWindowEnabled(window) ? COLOR_BTNTEXT : COLOR_GRAYTEXT);
    const base::GdiObject<HPEN> pen(CreatePen(PS_SOLID, 1, color));
    const base::GdiObject<HBRUSH> brush(CreateSolidBrush(color));
    const int saved = SaveDC(dc);
    SelectObject(dc, pen.Get());
    SelectObject(dc, brush.Get());
    drawArrow(kArrowMargin, middle.y - kArrowMargin);
    drawArrow(client.bottom - kArrowMargin, middle.y + kArrowMargin);
    RestoreDC(dc, saved);

    const RECT divider{0, middle.y, client.right, middle.y + 1};
    FrameRect(dc, &client, GetSysColorBrush(COLOR_WINDOWFRAME));
    FillRect(dc, &divider, GetSysColorBrush(COLOR_WINDOWFRAME));
}

int PartAt(HWND window, POINT point)
{
    const RECT client = ClientOf(window);
    if (!PtInRect(&client, point))
        return kNoPart;
    return point.y < client.bottom / 2 ? VEV_SPIN_UP : VEV_SPIN_DOWN;
}

int PartUnderCursor(HWND window)
{
    POINT cursor{};
    GetCursorPos(&cursor);
    ScreenToClient(window, &cursor);
    return PartAt(window, cursor);
}

void TogglePressedLook(HWND window, int part)
{
    if (part == kNoPart)
        return;
    RECT half = ClientOf(window);
    if (part == VEV_SPIN_UP)
        half.bottom = half.bottom / 2 + (half.bottom % 2 == 0);
    else
        half.top = half.bottom / 2;
    InflateRect(&half, -1, -1);
    const HDC dc = GetDC(window);
    InvertRect(dc, &half);
    ReleaseDC(window, dc);
}

bool IsButtonHeld()
{
    // This asks about the physical buttons.
    return GetAsyncKeyState(GetSystemMetrics(SM_SWAPBUTTON) ? VK_RBUTTON : VK_LBUTTON) < 0;
}

/// Notifies once in any case: a short click may be over before its message is handled.
void TrackPress(HWND window, POINT point)
{
    int pressed = kNoPart;
    DWORD notified = 0;
    const auto press = [&](int part) {
        if (part != pressed) {
            TogglePressedLook(window, std::exchange(pressed, part));
            TogglePressedLook(window, part);
        }
        if (part == kNoPart)
            return;
        SendMessageA(GetParent(window), WM_COMMAND, MAKEWPARAM(GetDlgCtrlID(window), part),
                     reinterpret_cast<LPARAM>(window));
        notified = GetTickCount();
    };

    SetCapture(window);
    for (press(PartAt(window, point)); IsButtonHeld(); Sleep(kPollMilliseconds)) {
        if (GetTickCount() - notified >= kRepeatMilliseconds)
            press(PartUnderCursor(window));
    }
    ReleaseCapture();
    InvalidateRect(window, nullptr, TRUE);
}

LRESULT CALLBACK SpinButtonProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_PAINT: {
        PAINTSTRUCT paint;
        Paint(window, BeginPaint(window, &paint));
        EndPaint(window, &paint);
        return 0;
    }
    case WM_ENABLE:
        InvalidateRect(window, nullptr, TRUE);
        return 0;
    case WM_GETDLGCODE:
        return DLGC_STATIC;
    case WM_LBUTTONDOWN:
        TrackPress(window, {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)});
        return 0;
    default:
        return DefWindowProcA(window, message, wParam, lParam);
    }
}

void StepField(HWND dialog, int itemId, int step, UINT bound, UINT otherBound, bool isSigned)
{
    const auto widened = [&](UINT number) { return isSigned ? int64_t{static_cast<int>(number)} : int64_t{number}; };
    BOOL isNumber = FALSE;
    const UINT number = GetDlgItemInt(dialog, itemId, &isNumber, isSigned);
    const bool isAtBound = (widened(number) - widened(bound)) * step >= 0;
    if (!isNumber || (isAtBound && bound == otherBound))
        MessageBeep(MB_OK);
    else
        SetDlgItemInt(dialog, itemId, isAtBound ? otherBound : number + step, isSigned);
}

} // namespace

void RegisterSpinButton()
{
    const WNDCLASSA windowClass{.style = CS_GLOBALCLASS | CS_HREDRAW | CS_VREDRAW,
                                .lpfnWndProc = SpinButtonProcedure,
                                .hInstance = base::ThisModule(),
                                .hCursor = LoadCursorA(nullptr, IDC_ARROW),
                                .hbrBackground = reinterpret_cast<HBRUSH>(COLOR_BTNFACE + 1),
                                .lpszClassName = VEV_SPIN_BUTTON_CLASS};
    RegisterClassA(&windowClass);
}

void StepFieldUp(HWND dialog, int itemId, UINT low, UINT high, bool isSigned)
{
    StepField(dialog, itemId, +1, high, low, isSigned);
}

void StepFieldDown(HWND dialog, int itemId, UINT low, UINT high, bool isSigned)
{
    StepField(dialog, itemId, -1, low, high, isSigned);
}

} // namespace support
