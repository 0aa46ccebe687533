// One window on a document, inside the main frame.
#pragma once

#include "platform/appfw/mdi_document.h"

namespace appfw {

/// A derived class holds its views as members. Commands go to the active view, the document and the window.
class MdiChild : public CWnd {
public:
    MdiChild();

    /// The one that a window lies in, if any.
    static MdiChild* Around(HWND window);

    MdiDocument& Document() const { return *m_document; }
    /// The view that gets the focus and the commands.
    void SetActiveView(CView& view) { m_activeView = &view; }
    /// Brings the window to the front, with the focus in this view.
    void ShowView(CView& view);

    bool RunCommand(UINT id) override;
    bool QueryCommand(CommandState& state) override;

protected:
    /// Makes the views, of which the last starts as the active one. Returns the window that is to fill this one.
    virtual HWND CreateClient() = 0;

    LRESULT Default(const Message& message) override;

private:
    friend class MdiFrame;

    bool Open(MdiFrame& frame, std::shared_ptr<MdiDocument> document, HWND parent);
    std::vector<CView*> OwnViews() const;
    void ActivateNeighbour(int step);
    void FocusActiveView() const;
    void CloseOnRequest();

    MdiFrame* m_frame = nullptr;
    std::shared_ptr<MdiDocument> m_document;
    CView* m_activeView = nullptr;
    HWND m_client = nullptr;
};

} // namespace appfw
