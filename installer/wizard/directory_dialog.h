#pragma once

#include "installer/engine/install_path.h"
#include "platform/appfw/window.h"

namespace installer {

/// Chooses a directory, which need not exist yet, in the file dialog of Windows with a template of our own.
class CDirectoryDialog : private appfw::CWnd {
public:
    CDirectoryDialog();

    std::optional<std::string> Choose(HWND owner, CInstallPath start);

private:
    static UINT_PTR CALLBACK Hook(HWND window, UINT id, WPARAM wParam, LPARAM lParam);
    LRESULT HandleCommand(const appfw::Message& message);
    /// False when the keyboard is elsewhere, or there is none to open.
    bool OpenSelectedDirectory() const;
    void ShowChoice() const;

    std::optional<std::string> m_chosen;
};

} // namespace installer
