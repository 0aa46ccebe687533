#pragma once

#include "installer/wizard/setup_dialog.h"

namespace installer {

/// A dialog that ends at the control IDC_DIVIDER until its button IDC_MORE is pressed.
class CExpandingDialog : public CSetupDialog {
protected:
    explicit CExpandingDialog(UINT templateId);

    void OnInitDialog() override;

private:
    void Toggle();
    void SetExpanded(bool expanded);

    RECT m_fullBounds{};
    bool m_expanded = true;
};

} // namespace installer
