// Works the windows of this or another process as a user would.
//
//     test::Background run([] { CRenameDialog().DoModal(); });
//     const auto dialog = test::Window::Await("Rename User");
//     dialog.Type(IDC_NAME, "Bob");
//     dialog.Click(IDOK);
//     EXPECT_EQ(test::AnswerMessageBox(), "User already exists.");
//
// An action returns when the window has dealt with it, or has opened a dialog over it. Whatever cannot be done throws,
// which fails the test. All waits dispatch the calling thread's messages, so its COM objects stay reachable.
#pragma once

#include "tests/support/background.h"
#include "tests/support/message_boxes.h"

#include <optional>
#include <string>
#include <vector>

namespace test {

/// The buttons of a property sheet or wizard, besides IDOK and IDCANCEL.
constexpr UINT kApplyButton = 0x3021;
constexpr UINT kBackButton = 0x3023;
constexpr UINT kNextButton = 0x3024;
constexpr UINT kFinishButton = 0x3025;

using Texts = std::vector<std::string>;

class Window {
public:
    explicit Window(HWND window) : m_window(window) {}

    /// A visible top-level window, other than a message box, whose title contains this text.
    static std::optional<Window> Find(std::string_view title);
    static Window Await(std::string_view title);

    HWND Handle() const { return m_window; }
    /// A control at any depth: on a sheet's current page, or in a frame's splitter.
    Window Item(UINT id) const;
    Window ItemOfClass(std::string_view className) const;

    std::string Text() const;
    std::string Text(UINT id) const { return Item(id).Text(); }
    bool IsOpen() const { return IsWindowVisible(m_window); }
    bool IsVisible(UINT id) const { return Item(id).IsOpen(); }
    bool IsEnabled(UINT id) const;
    bool IsChecked(UINT id) const;
    bool HasFocus(UINT id) const;

    /// Focuses an edit or combo box and replaces its text, within its limit.
    void Type(UINT id, const std::string& text) const;
    void Focus(UINT id) const;
    void Click(UINT id) const;
    /// Clicks a check box unless it is as wanted.
    void Check(UINT id, bool checked = true) const;
    /// Clicks, and waits until the window is gone.
    void CloseWith(UINT id) const;
    /// As the title bar's button does, and waits until the window is gone.
    void Close() const;
    void AwaitClosed() const;
    /// As from a menu or an accelerator.
    void Command(UINT id) const;
    /// Has a control tell its parent of an event, such as CBN_DROPDOWN or LBN_DBLCLK.
    void Notify(UINT id, UINT code) const;
    /// Queues a key for the control that has the focus; wait for its effect.
    void Press(UINT virtualKey) const;
    /// Any other message without pointers, as an action.
    void Send(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const;

    /// List boxes and combo boxes. In a list with multiple selection, choosing a line toggles it.
    Texts Lines(UINT id) const;
    Texts SelectedLines(UINT id) const;
    void Choose(UINT id, const std::string& line) const;

    /// List views. A row is named by its first cell.
    Texts Column(UINT id, int column = 0) const;
    std::vector<Texts> Rows(UINT id) const;
    Texts SelectedRows(UINT id) const;
    void SelectRow(UINT id, const std::string& row) const;
    void DoubleClickRow(UINT id, const std::string& row) const;

    /// Tree views. A node is named by the labels from the top level down; each is waited for.
    Texts ChildNodes(UINT id, const Texts& path = {}) const;
    Texts SelectedNode(UINT id) const;
    void SelectNode(UINT id, const Texts& path) const;
    void ExpandNode(UINT id, const Texts& path) const;

    /// Property sheets.
    Texts Tabs() const;
    std::string CurrentTab() const;
    void ShowTab(const std::string& title) const;

    /// Frames.
    Texts StatusPanes() const;
    std::vector<UINT> ToolbarCommands(UINT id) const;
    bool IsToolbarButtonEnabled(UINT id, UINT command) const;

    /// Writes NAME.png to the build's screenshots folder.
    void Screenshot(const std::string& name) const;

private:
    /// A control that the user could reach, once it is so.
    HWND Usable(UINT id) const;

    HWND m_window;
};

} // namespace test
