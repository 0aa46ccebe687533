// The console's two panes inside the window of another program.
#pragma once

#include "console/frame/main_frame.h"
#include "console/resources/resource.h"

namespace console {

/// It borrows the panes of the hidden main window, which goes on handling their commands and reads.
class CInPlaceFrame : public appfw::CWnd {
public:
    CInPlaceFrame(CMainFrame& main, appfw::ComPtr<IOleInPlaceSite> site);
    ~CInPlaceFrame() override;

    /// Shows the panes, the menus and the toolbar. False when the container will not have it.
    bool Activate(IOleInPlaceActiveObject& object);
    /// Takes the menus and the toolbar away.
    void HideInterface();
    /// Where the container wants the panes; the border with which the user resizes them lies around that.
    void Place(RECT position);
    void LayOutToolbar();
    void EnableFloatingToolbar(bool enable) const { m_dock.EnablePalettes(enable); }

    bool RunCommand(UINT id) override { return CWnd::RunCommand(id) || m_main.RunCommand(id); }
    bool QueryCommand(appfw::CommandState& state) override;
    bool PreTranslateMessage(MSG& message) override;

private:
    bool OnCreate() override;
    void ShowMenus();
    void CreateToolbar();
    bool TakeBorderSpace() const;
    void ReportNewSize();
    void ShowPrompt(std::optional<UINT> command) const;
    appfw::Reply OnToolbarNotice(const appfw::Message& message) const;

    CMainFrame& m_main;
    appfw::ComPtr<IOleInPlaceSite> m_site;
    appfw::ComPtr<IOleInPlaceFrame> m_container;
    OLEINPLACEFRAMEINFO m_containerKeys{sizeof m_containerKeys};
    appfw::CMenu m_ownMenus = appfw::CMenu::Load(IDR_SERVER_IN_PLACE);
    base::MenuHandle m_sharedMenu;
    base::Handle<HOLEMENU, OleDestroyMenuDescriptor> m_menuDescriptor;
    appfw::Toolbar m_toolbar;
    appfw::Dock m_dock{*this, [this] { LayOutToolbar(); }};
    bool m_layingOut = false;
    bool m_active = false;
    bool m_showsInterface = false;
};

} // namespace console
