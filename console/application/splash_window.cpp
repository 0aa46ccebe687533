#include "console/application/splash_window.h"

#include "console/resources/resource.h"

#include <algorithm>

namespace console {
namespace {

constexpr UINT kTimer = 1;
constexpr UINT kDuration = 750;

constexpr UINT kPresses[] = {WM_KEYDOWN,     WM_SYSKEYDOWN,    WM_LBUTTONDOWN,   WM_RBUTTONDOWN,
                             WM_MBUTTONDOWN, WM_NCLBUTTONDOWN, WM_NCRBUTTONDOWN, WM_NCMBUTTONDOWN};

} // namespace

CZelSplashWnd::CZelSplashWnd()
{
    OnTick(kTimer, [this] { Destroy(); });
    OnMessage(WM_PAINT, [this] {
        appfw::PaintCanvas(*this).Bitmap({}, m_picture);
        return 0;
    });
}

void CZelSplashWnd::ShowOver(HWND owner)
{
    m_picture = appfw::CBitmap::Load(IDB_SPLASH);
    const SIZE size = m_picture.Size();
    if (!m_picture || !Create({.style = WS_POPUP, .bounds = {0, 0, size.cx, size.cy}, .parent = owner}))
        return;
    CentreWindow();
    ShowWindow(*this, SW_SHOWNOACTIVATE);
    PaintNow();
    StartTimer(kTimer, kDuration);
}

void CZelSplashWnd::Notice(const MSG& message)
{
    if (std::ranges::find(kPresses, message.message) != std::end(kPresses))
        Destroy();
}

} // namespace console
