// Dirvale Zeldesk, the administration console.
#pragma once

#include "console/application/splash_window.h"
#include "console/frame/main_frame.h"
#include "console/ole/document_server.h"
#include "platform/appfw/application.h"

namespace console {

class CZelApp : public appfw::CWinApp {
public:
    CZelApp();

    bool PreTranslateMessage(MSG& message) override;

private:
    bool InitInstance() override;
    void ExitInstance() override;

    bool PrepareProcess();
    bool OpenDocument(int showCommand);

    // None of these goes before the message loop has ended, so a window may close under any dialog.
    std::optional<appfw::OleApartment> m_apartment;
    std::optional<CEnumDocument> m_document;
    std::optional<CMainFrame> m_frame;
    std::optional<DocumentServer> m_server;
    CZelSplashWnd m_splash;
};

} // namespace console
