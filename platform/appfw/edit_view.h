// A view that is one multi-line edit control, in a font of fixed pitch.
#pragma once

#include "platform/appfw/controls.h"
#include "platform/appfw/graphics.h"
#include "platform/appfw/mdi_document.h"

namespace appfw {

/// Typing marks the document, an MdiDocument, as modified. The view knows ID_PRINT.
class CEditView : public CEdit, public CView {
public:
    CEditView();

    bool CreateView(HWND parent, UINT id, MdiDocument& document);
    CWnd& Window() override { return *this; }

    /// Replaces the text without that counting as an edit.
    void ShowText(const std::string& text);

private:
    CFont m_font;
    bool m_replacing = false;
};

} // namespace appfw
