// What dialogs and property sheets share: the modal loop, and help.
#pragma once

#include "platform/appfw/window.h"

namespace appfw {

/// What DoModal returns when the window could not be made.
constexpr int kNotShown = -1;

/// The help context of a dialog or control is this plus its id.
constexpr DWORD kHelpContextBase = 0x20000;

class ModalWindow : public CWnd {
public:
    /// Runs the window until it ends, with its owner disabled; null is the window in which the user works.
    /// WM_QUIT ends it with IDCANCEL and stays in the queue.
    int DoModal(HWND owner = nullptr);

    /// Pairs of control id and help context, ending in two zeros; null when controls have no help of their own.
    virtual const DWORD* GetHelpIds() const { return nullptr; }

protected:
    explicit ModalWindow(Module& module) : m_module(module) {}

    Module& OwningModule() const { return m_module; }
    bool IsModal() const { return m_modal; }
    /// Attaches the window while it is being made, so that it owns the message boxes of its initialisation.
    void Adopt(HWND window);
    void EndModal(int result);

    virtual bool CreateModeless(HWND owner) = 0;

private:
    void RunLoop();

    Module& m_module;
    bool m_modal = false;
    std::optional<int> m_result;
};

/// Whether a window of any thread is in DoModal.
bool IsInModalLoop(HWND window);

/// The dialog or message box that the user must answer before `window` takes input again; else `window` itself.
HWND FindModalWindow(HWND window);

/// The owner for a new dialog or message box of this thread; null when the thread shows nothing.
HWND CurrentOwner();

} // namespace appfw
