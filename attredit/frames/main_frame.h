// The editor's main window. Its status bar shows the user's rights on the active attribute.
#pragma once

#include "automation/client/attribute_view_driver.h"
#include "platform/appfw/mdi_frame.h"

namespace attredit {

class CMainFrame : public appfw::MdiFrame {
public:
    CMainFrame();

    bool PreTranslateMessage(MSG& message) override;

private:
    bool OnCreate() override;

    /// Names the attribute view file for every automation object of the process.
    dirvale::CAttrViewDefinitionDriver m_attributeView;
};

} // namespace attredit
