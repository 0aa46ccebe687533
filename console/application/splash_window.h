// The picture that greets the user for a moment.
#pragma once

#include "platform/appfw/graphics.h"
#include "platform/appfw/window.h"

namespace console {

class CZelSplashWnd : public appfw::CWnd {
public:
    CZelSplashWnd();

    void ShowOver(HWND owner);
    /// A key or a click anywhere in the program ends it early.
    void Notice(const MSG& message);

private:
    appfw::CBitmap m_picture;
};

} // namespace console
