#pragma once

#include "setup/common/window_class.h"

#include <string>

namespace update {

/// One line of text above all other windows, which says what the update is doing.
class StatusWindow {
public:
    StatusWindow();

    void Show(const std::string& text) const;
    /// Also gives the user the time to read it.
    void Announce(const std::string& text) const;
    /// It would cover a dialog.
    void Hide() const { ShowWindow(m_window.Get(), SW_HIDE); }

private:
    setup::WindowClass m_class;
    setup::OwnedWindow m_window;
};

} // namespace update
