#include "platform/appfw/form_view.h"

#include "platform/appfw/frame.h"

namespace appfw {

bool CFormView::CreateView(HWND parent, UINT id, CDocument& document)
{
    if (!ShowModeless(parent))
        return false;
    SetWindowLongA(*this, GWL_ID, id);
    Join(document);
    return true;
}

bool CFormView::PreTranslateMessage(MSG& message)
{
    // The dialog manager takes every key, so the frame's accelerators come first.
    Frame* const frame = Frame::Around(*this);
    return CDialog::PreTranslateMessage(message) || (frame && frame->PreTranslateMessage(message)) ||
           IsDialogMessageA(*this, &message);
}

} // namespace appfw
