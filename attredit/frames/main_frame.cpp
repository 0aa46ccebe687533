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

bool CMainFrame::PreTranslateMessage(MSG& message)
{
    // Word of a save must not stand beneath later edits.
    if (message.message == WM_KEYDOWN || message.message == WM_LBUTTONDOWN)
        Status().SetPaneText(appfw::StatusBar::kMessagePane, appfw::LoadText(IDS_READY));
    return MdiFrame::PreTranslateMessage(message);
}

} // namespace attredit
