// A dialog that stays up while its caller works.
#pragma once

#include "platform/appfw/dialog.h"

namespace attredit {

/// The caller dispatches messages between the pieces of its work. The main window is disabled meanwhile, so that
/// the document can be neither changed nor closed.
class CWorkDialog : public appfw::CDialog {
public:
    ~CWorkDialog() override;

protected:
    using CDialog::CDialog;

    /// For a derived constructor, once its handlers are bound. Throws when the dialog cannot be made.
    void Open();
    /// False when the dialog is gone or the program is ending.
    bool PumpMessages() const;
    /// The same, until the flag is set.
    bool PumpUntil(const bool& flag) const;

    /// Enter does not close it.
    void OnOK() override {}

private:
    HWND m_owner = nullptr;
};

} // namespace attredit
