// The look that the installer's windows share.
#pragma once

#include "installer/wizard/drawing.h"
#include "platform/appfw/dialog.h"

namespace installer {

/// Has a dialog drawn in black on light grey.
void UseSetupColours(appfw::CWnd& dialog);

/// In those colours, and without help.
class CSetupDialog : public appfw::CDialog {
public:
    explicit CSetupDialog(UINT templateId);

    void ShowHelp() override {}

protected:
    /// On the dialog and all its controls.
    void SetFontEverywhere(HFONT font) const;
    /// How a window of a batch run stays out of sight.
    void ShrinkToNothing() const { SetBounds({}); }
};

/// Each is made from the font of the first dialog that asks for it.
class DialogFonts {
public:
    HFONT Normal(const appfw::CWnd& dialog) { return Derived(m_normal, dialog, FW_NORMAL); }
    HFONT Bold(const appfw::CWnd& dialog) { return Derived(m_bold, dialog, FW_BOLD); }
    HFONT Fixed(const appfw::CWnd& dialog) { return Derived(m_fixed, dialog, FW_NORMAL, "Courier New"); }

private:
    static HFONT Derived(appfw::CFont& font, const appfw::CWnd& dialog, int weight, const char* face = nullptr);

    appfw::CFont m_normal;
    appfw::CFont m_bold;
    appfw::CFont m_fixed;
};

} // namespace installer
