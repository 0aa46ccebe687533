// A document, and the views that show it.
#pragma once

#include "platform/appfw/list_control.h"
#include "platform/appfw/tree_control.h"

#include <vector>

namespace appfw {

/// The base of what a document hands its views with an update, for dynamic_cast to tell apart.
class CObject {
public:
    virtual ~CObject() = default;
};

class CView;

/// It must outlive the windows of its views.
class CDocument : public CommandTarget {
public:
    /// Before its frame is made; false keeps the frame from opening.
    virtual bool OnNewDocument() { return true; }
    /// When its frame closes, before the views go.
    virtual void OnCloseDocument() {}

    bool IsModified() const { return m_modified; }
    void SetModified(bool modified = true) { m_modified = modified; }

    /// Calls OnViewUpdate of every view but the sender, which may be null.
    void UpdateAllViews(const CView* sender, int code = 0, const CObject* hint = nullptr);
    const std::vector<CView*>& Views() const { return m_views; }

private:
    friend class CView;

    std::vector<CView*> m_views;
    bool m_modified = false;
};

/// The side of a window that faces its document.
class CView {
public:
    virtual CWnd& Window() = 0;

    /// Null before the window is made and after it has gone.
    template <typename Derived = CDocument>
    Derived* Document() const
    {
        return static_cast<Derived*>(m_document);
    }

    /// The frame and all its views exist.
    virtual void OnInitialUpdate() {}
    virtual void OnViewUpdate([[maybe_unused]] int code, [[maybe_unused]] const CObject* hint) {}

protected:
    ~CView() { Leave(); }

    /// Makes the window, which becomes its frame's active view whenever it gets the focus.
    bool CreateViewWindow(const char* className, DWORD style, HWND parent, UINT id, CDocument& document);
    /// Makes it one of the document's views, until its window is destroyed.
    void Join(CDocument& document);

private:
    void Leave();

    CDocument* m_document = nullptr;
};

class CTreeView : public CTreeCtrl, public CView {
public:
    /// `style` holds TVS_ flags.
    bool CreateView(HWND parent, UINT id, CDocument& document, DWORD style)
    {
        return CreateViewWindow(WC_TREEVIEWA, style, parent, id, document);
    }
    CWnd& Window() override { return *this; }
};

class CListView : public CListCtrl, public CView {
public:
    /// `style` holds LVS_ flags.
    bool CreateView(HWND parent, UINT id, CDocument& document, DWORD style)
    {
        return CreateViewWindow(WC_LISTVIEWA, style, parent, id, document);
    }
    CWnd& Window() override { return *this; }
};

} // namespace appfw
