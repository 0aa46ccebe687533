#include "setup/update/program/status_window.h"

#include "setup/common/waiting.h"

namespace update {
namespace {

constexpr SIZE kFirstSize{460, 100};
constexpr POINT kTextCorner{20, 40};

/// The window has no caption, and shows its title inside.
LRESULT CALLBACK WindowProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_CLOSE)
        return 0;
    if (message != WM_PAINT)
        return DefWindowProcA(window, message, wParam, lParam);
    char text[256];
    const int length = GetWindowTextA(window, text, sizeof text);
    PAINTSTRUCT painting;
    BeginPaint(window, &painting);
    SetTextColor(painting.hdc, GetSysColor(COLOR_BTNTEXT));
    SetBkMode(painting.hdc, TRANSPARENT);
    TextOutA(painting.hdc, kTextCorner.x, kTextCorner.y, text, length);
    EndPaint(window, &painting);
    return 0;
}

/// In the system font, which a new context has.
SIZE ExtentOf(const std::string& text)
{
    SIZE extent{};
    const base::Handle<HDC, DeleteDC> context(CreateCompatibleDC(nullptr));
    GetTextExtentPoint32A(context.Get(), text.data(), text.size(), &extent);
    return extent;
}

} // namespace

StatusWindow::StatusWindow()
    : m_class({.lpfnWndProc = WindowProcedure,
               .hbrBackground = GetSysColorBrush(COLOR_BTNFACE),
               .lpszClassName = "REVUPDATE"}),
      m_window(m_class.Create("", WS_POPUP | WS_DLGFRAME, kFirstSize, WS_EX_TOPMOST))
{
}

void StatusWindow::Show(const std::string& text) const
{
    const SIZE extent = ExtentOf(text);
    const int width = extent.cx + 2 * kTextCorner.x, height = extent.cy + 2 * kTextCorner.y;
    SetWindowTextA(m_window.Get(), text.c_str());
    // A little above the middle of the screen.
    SetWindowPos(m_window.Get(), HWND_TOPMOST, (GetSystemMetrics(SM_CXSCREEN) - width) / 2,
                 (GetSystemMetrics(SM_CYSCREEN) - height) * 10 / 22, width, height, SWP_SHOWWINDOW | SWP_NOACTIVATE);
    RedrawWindow(m_window.Get(), nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW);
}

void StatusWindow::Announce(const std::string& text) const
{
    constexpr DWORD kReadingTime = 5000;
    Show(text);
    setup::PausePumping(kReadingTime);
}

} // namespace update
