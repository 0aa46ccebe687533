// Help on the single controls of a module's pages and dialogs.
#pragma once

#include "platform/appfw/dialog.h"

namespace modules {

/// A label that has the topic of the control that it names.
struct SharedHelp {
    UINT label;
    UINT control;
};

/// The table for GetHelpIds, made from the controls that a window has. Each has the context kHelpContextBase plus its
/// id, unless the module's `sharedHelp` says otherwise. Valid until the thread's next call.
const DWORD* ControlHelpIds(HWND dialog);

/// A dialog whose controls have help, like those of a sheet's pages.
class CModuleDialog : public appfw::CDialog {
public:
    using CDialog::CDialog;

    const DWORD* GetHelpIds() const override { return ControlHelpIds(*this); }
};

} // namespace modules
