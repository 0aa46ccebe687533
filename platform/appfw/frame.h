// A program's main window: menu, toolbars, status bar, and the views of one document.
#pragma once

#include "platform/appfw/dock.h"
#include "platform/appfw/document.h"
#include "platform/appfw/menu.h"
#include "platform/appfw/splitter.h"
#include "platform/appfw/status_bar.h"

namespace appfw {

/// Commands go to the active view, the document, the frame and the application, until one knows them. The frame
/// itself knows ID_EXIT, ID_STATUS_BAR, ID_SPLIT, the pane and help commands, and the ids of its toolbars.
/// A derived class makes its views and bars in OnCreate.
class Frame : public CWnd {
public:
    explicit Frame(Module& module = ThisModule());

    /// Starts the document, makes the window with the menu, icon and accelerators of that id, gives the views their
    /// initial update, and shows it. Closing a thread's main frame ends the thread's loop.
    bool Open(UINT resourceId, const Text& title, CDocument& document, int showCommand = SW_SHOWNORMAL);
    /// The frame that a window lies in, if any.
    static Frame* Around(HWND window);

    /// Null unless the frame is open.
    template <typename Derived = CDocument>
    Derived* Document() const
    {
        return static_cast<Derived*>(m_document);
    }
    CView* ActiveView() const { return m_activeView; }
    /// Also gives it the focus.
    void SetActiveView(CView& view);

    CMenu Menu() const { return CMenu(GetMenu(*this)); }
    StatusBar& Status() { return m_status; }
    Dock& Bars() { return m_dock; }

    /// The window that fills what the bars leave.
    void SetClient(CWnd& client);
    /// Adds a toolbar after the others at that edge.
    void DockToolbar(Toolbar& toolbar, Edge edge = Edge::Top);
    /// The places of the toolbars, and which bars are shown.
    void SaveBarState(const base::RegistryKey& key) const;
    void LoadBarState(const base::RegistryKey& key);
    /// From OnCreate: where and how Open is to show the window.
    void SetStartPlacement(const WINDOWPLACEMENT& placement) { m_startPlacement = placement; }
    void Layout();

    bool RunCommand(UINT id) override;
    bool QueryCommand(CommandState& state) override;
    bool PreTranslateMessage(MSG& message) override;

protected:
    /// For the status bar. By default the command's string up to its line break.
    virtual std::string CommandPrompt(UINT id) const;
    /// By default the command's string after its line break.
    virtual std::string CommandTooltip(UINT id) const;
    /// False when the message is no key with a command.
    bool RunKeyCommand(HACCEL keys, MSG& message) const;

    LRESULT Default(const Message& message) override;

private:
    void AddStandardCommands();
    void OnAttached() final;
    template <typename Ask, typename AskSelf>
    bool Route(Ask ask, AskSelf askSelf);
    void ActivateNeighbour(int step);
    void UpdateBars();
    void ShowMenuPrompt(const Message& message);
    void HandleNotice(const Message& message);
    void HandleDestroy();
    void Close();

    Module& m_module;
    UINT m_resourceId = 0;
    CDocument* m_document = nullptr;
    CView* m_activeView = nullptr;
    CWnd* m_client = nullptr;
    StatusBar m_status;
    Dock m_dock{*this, [this] { Layout(); }};
    HACCEL m_accelerators = nullptr;
    std::optional<WINDOWPLACEMENT> m_startPlacement;
    bool m_open = false;
    bool m_layingOut = false;
};

} // namespace appfw
