#pragma once

#include "client/programs/common/program.h"
#include "platform/base/plain_dialog.h"

namespace programs {

/// A modeless window that reports on work in progress, and stays for the user to read once the work is done.
/// Its template has OK disabled.
class StatusWindow : public base::PlainDialog {
public:
    explicit StatusWindow(int templateId) : PlainDialog(Resources(), templateId) {}

    /// Enables OK and runs the window until OK or Cancel, or for so many seconds unless that is 0. A Cancel during the
    /// work counts.
    void AwaitDismissal(DWORD seconds);

protected:
    void OnCommand(int id, int notification) override;
    std::optional<LRESULT> OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    bool m_isDismissed = false;
};

} // namespace programs
