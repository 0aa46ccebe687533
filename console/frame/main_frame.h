// The console's main window.
#pragma once

#include "automation/client/attribute_view_driver.h"
#include "console/frame/toolbars.h"
#include "console/items/module_thread.h"
#include "console/views/list_view.h"
#include "console/views/tree_view.h"
#include "platform/appfw/frame.h"

namespace console {

class CMainFrame : public appfw::Frame {
public:
    /// The result of a read can destroy items. So none is handled while a command, a menu or a message box, each of
    /// which dispatches messages, may be working on one.
    class ResultHold {
    public:
        explicit ResultHold(CMainFrame& frame) : m_frame(frame) { ++m_frame.m_resultHolds; }
        ResultHold(const ResultHold&) = delete;
        ResultHold& operator=(const ResultHold&) = delete;
        ~ResultHold();

    private:
        CMainFrame& m_frame;
    };

    explicit CMainFrame(CEnumDocument& document);
    ~CMainFrame() override;

    /// With SW_HIDE it stays hidden whatever placement was saved.
    bool Open(int showCommand);
    /// The two panes.
    appfw::Splitter& Panes() { return m_splitter; }

    /// In place of the main menu, for good.
    void UseMenu(UINT id);

    void ShowBrowsingTitle(const std::string& name) const;
    void ShowDescription(const std::string& text);
    /// The first menu will offer the commands of this context menu.
    void SetContextMenuId(UINT id) { m_contextMenuId = id; }
    void TrackContextMenu(UINT id, POINT screen);
    void CancelLabelEdit() const { m_tree.CancelLabelEdit(); }
    /// For any menu that is about to drop down.
    void OfferVerbs(const appfw::CMenu& menu) const;

    bool RunCommand(UINT id) override;
    bool PreTranslateMessage(MSG& message) override;
    std::string CommandPrompt(UINT id) const override;
    std::string CommandTooltip(UINT id) const override;

private:
    bool OnCreate() override;

    void AddMessageHandlers();
    void AddCommands();
    void AddTypeCommands(CTypeItem& type);
    bool CreatePanes();
    bool CreateBars();
    void LoadViewFile();

    void OnResult(const appfw::Message& message);
    appfw::Reply ShowBusyCursor(const appfw::Message& message) const;
    void UpdateSourcePane(appfw::CommandState& state) const;
    void UpdateBrowseCommand(appfw::CommandState& state, int32_t mask) const;
    bool IsBusy() const { return m_model.Reads().IsBusy(); }
    bool IsWaiting() const { return IsBusy() || m_model.Commands().IsBusy(); }
    bool ShowsWizard() const { return m_wizard && m_wizard->IsShowing(); }

    void Stop();
    void ShowOptions();
    void ShowWizard(CTypeItem& type);

    CEnumDocument& m_model;
    dirvale::CAttrViewDefinitionDriver m_attributeView;
    appfw::Splitter m_splitter;
    CZelTreeView m_tree{*this, m_model};
    CZelListView m_list{*this, m_model};
    CSearchToolBar m_searchToolbar;
    CBrowseToolBar m_browseToolbar;
    CAdminToolBar m_adminToolbar;
    HMENU m_mainMenu = nullptr;
    UINT m_contextMenuId = 0;
    std::optional<ModuleThread> m_wizard;
    bool m_wizardWasShown = false;

    int m_resultHolds = 0;
    std::vector<appfw::Message> m_heldResults;
};

} // namespace console
