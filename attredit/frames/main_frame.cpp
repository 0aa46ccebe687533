#include "attredit/frames/main_frame.h"

#include "attredit/resources/resource.h"
#include "console/plugin/settings.h"

namespace attredit {

CMainFrame::CMainFrame()
{
    // The active document answers for these first.
    OnUpdates(ID_READ_PANE, ID_SEARCH_PANE, [](appfw::CommandState& state) { state.enabled = false; });
    // There is no document without an attribute, and F1 is an accelerator.
    OnCommand(ID_FILE_NEW, [] {});
    OnMessage(WM_HELP, [] { return TRUE; });
}

bool CMainFrame::OnCreate()
{
    if (!MdiFrame::OnCreate() || !Status().Create(*this, {ID_SEARCH_PANE, ID_READ_PANE, ID_WRITE_PANE,
                                                          ID_CAPS_LOCK_PANE, ID_NUM_LOCK_PANE, ID_SCROLL_LOCK_PANE}))
        return false;
    Status().SetPaneText(appfw::StatusBar::kMessagePane, appfw::LoadText(IDS_READY));
    m_attributeView.SetPathnameToFile(console::InstalledText(console::kAttributesKey, console::kViewFileValue));
    return true;
}

} // namespace attredit
