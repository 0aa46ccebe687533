// A view that is laid out by a dialog template with the style WS_CHILD.
#pragma once

#include "platform/appfw/dialog.h"
#include "platform/appfw/document.h"

namespace appfw {

class CFormView : public CDialog, public CView {
public:
    explicit CFormView(UINT templateId, Module& module = ThisModule()) : CDialog(templateId, module) {}

    bool CreateView(HWND parent, UINT id, CDocument& document);
    CWnd& Window() override { return *this; }

    bool PreTranslateMessage(MSG& message) override;

protected:
    /// Whether it, or one of its controls, has the focus.
    bool HoldsFocus() const { return HasFocus() || IsChild(*this, GetFocus()); }

    // Enter and Escape do not close it.
    void OnOK() override {}
    void OnCancel() override {}
};

} // namespace appfw
