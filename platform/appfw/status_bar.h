// The line at the bottom of a frame: a message pane, followed by indicators.
#pragma once

#include "platform/appfw/window.h"

#include <vector>

namespace appfw {

class StatusBar : public CWnd {
public:
    static constexpr int kMessagePane = 0;

    /// Each indicator is the id of a string, which gives its width and its first text, or one of the lock panes.
    /// The frame's update handler for that id may set its text, or blank it by disabling it.
    bool Create(HWND frame, std::initializer_list<UINT> indicators, const Module& module = ThisModule());

    /// The indicators are panes 1 and up.
    void SetPaneText(int pane, const std::string& text);
    const std::string& PaneText(int pane) const { return m_panes.at(pane).text; }

    /// Covers the message pane until it is called with nothing.
    void ShowPrompt(std::optional<std::string> prompt);

    /// Takes the bottom of `area` and returns what is left.
    RECT Layout(RECT area);
    void Update(CommandTarget& target);

private:
    struct Pane {
        UINT id = 0;
        int width = 0;
        std::string text;
        bool enabled = true;
        std::string shown;
    };

    void Refresh(int index);

    std::vector<Pane> m_panes;
    std::optional<std::string> m_prompt;
};

} // namespace appfw
