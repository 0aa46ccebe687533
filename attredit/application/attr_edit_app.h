// The Dirvale Attribute Editor.
#pragma once

#include "attredit/application/document_class.h"
#include "attredit/frames/main_frame.h"
#include "platform/appfw/application.h"

namespace attredit {

struct OpenRequest;

class CAttrEditApp : public appfw::CWinApp {
public:
    CAttrEditApp();

    /// The name that the user picks in the browse library's dialog. Nothing also when there is no such library.
    std::optional<std::string> BrowseForName();

private:
    bool InitInstance() override;
    void ExitInstance() override;

    bool SelectLanguageLibrary();
    void OpenFromCommandLine();
    /// Asks with the dialog, unless the request is settled, until it has an attribute that the user wants opened.
    void OnFileOpen(OpenRequest request, bool settled);

    LANGID m_language = 0;
    base::Library m_browser;
    /// Of the object opened last.
    std::string m_objectName;

    std::optional<appfw::OleApartment> m_apartment;
    std::optional<CMainFrame> m_frame;
    std::optional<DocumentClass> m_server;
};

CAttrEditApp& App();

} // namespace attredit
