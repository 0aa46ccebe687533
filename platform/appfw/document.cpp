#include "platform/appfw/document.h"

#include "platform/appfw/frame.h"
#include "platform/appfw/mdi_child.h"

namespace appfw {

void CDocument::UpdateAllViews(const CView* sender, int code, const CObject* hint)
{
    // A view may come or go during the update.
    for (size_t i = 0; i < m_views.size(); ++i) {
        if (m_views[i] != sender)
            m_views[i]->OnViewUpdate(code, hint);
    }
}

bool CView::CreateViewWindow(const char* className, DWORD style, HWND parent, UINT id, CDocument& document)
{
    Join(document);
    CWnd& window = Window();
    if (window.Create({.className = className,
                       .style = WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | style,
                       .extendedStyle = WS_EX_CLIENTEDGE,
                       .parent = parent,
                       .id = id})) {
        // Added last, so that it runs before the view's own handlers.
        window.OnMessage(WM_SETFOCUS, [this] {
            if (MdiChild* child = MdiChild::Around(Window()))
                child->SetActiveView(*this);
            else if (Frame* frame = Frame::Around(Window()))
                frame->SetActiveView(*this);
        });
        return true;
    }
    Leave();
    return false;
}

void CView::Join(CDocument& document)
{
    m_document = &document;
    document.m_views.push_back(this);
    Window().OnMessage(WM_DESTROY, [this] { Leave(); });
}

void CView::Leave()
{
    if (m_document)
        std::erase(std::exchange(m_document, nullptr)->m_views, this);
}

} // namespace appfw
