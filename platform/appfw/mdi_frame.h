// A program's main window that holds the windows of any number of documents.
#pragma once

#include "platform/appfw/document_commands.h"
#include "platform/appfw/frame.h"
#include "platform/appfw/mdi_child.h"

namespace appfw {

/// Commands go to the active window first. The frame adds those of the Window menu, and those of the Edit menu for
/// whichever edit control has the focus. It closes only when every document agrees.
class MdiFrame : public Frame {
public:
    explicit MdiFrame(Module& module = ThisModule());

    /// The menu of that id is the one shown while no document is open.
    bool Open(UINT resourceId, const Text& title, int showCommand);
    /// Gives the document its first window.
    bool OpenDocument(std::shared_ptr<MdiDocument> document, DocumentTemplate kind);

    MdiChild* ActiveChild() const;
    std::vector<MdiChild*> WindowsOf(const MdiDocument& document) const;
    /// Without a question.
    void CloseWindow(MdiChild& window);
    void UpdateTitles();

    bool RunCommand(UINT id) override;
    bool QueryCommand(CommandState& state) override;
    bool PreTranslateMessage(MSG& message) override;

protected:
    /// A derived class calls this before it makes its bars.
    bool OnCreate() override;
    LRESULT Default(const Message& message) override;

private:
    void AddWindowCommands();
    void AddEditCommands();
    bool OpenWindow(std::shared_ptr<MdiDocument> document);
    void FollowActiveChild();
    void ShowMenu(UINT resourceId);
    bool SaveAllModified();
    void CloseAllWindows();

    Module& m_module;
    UINT m_ownResourceId = 0;
    std::string m_title;
    std::string m_caption;
    UINT m_shownMenuId = 0;
    HACCEL m_keys = nullptr;
    /// The frame itself has no views.
    CDocument m_nothing;
    CWnd m_desk;
    /// Those that are closed stay until no handler can be running.
    std::vector<std::unique_ptr<MdiChild>> m_windows;
};

} // namespace appfw
