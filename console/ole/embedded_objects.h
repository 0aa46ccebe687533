// Objects of other programs that the user has inserted into the document. They are never stored.
#pragma once

#include "console/ole/container_frame.h"

namespace console {

class EmbeddedObjects;

/// The place of one object in a pane.
class CZelCntrItem : public ComParts<IOleClientSite, IOleInPlaceSite, IAdviseSink> {
public:
    static constexpr RECT kPosition{10, 10, 210, 210};

    CZelCntrItem(EmbeddedObjects& owner, HWND pane, appfw::Frame& frame);

    /// Asks the user what to insert. False when cancelled; throws COleException when it cannot be created.
    bool CreateFromDialog();
    /// What the object offers to do, with the commands from ID_OBJECT_VERB on.
    appfw::CMenu VerbMenu() const;
    void DoVerb(LONG verb);
    /// Ends the object's editing, in place or in its own window.
    void Close();
    /// Lets go of the object, which holds on to this site.
    void Discard();

    bool IsIn(HWND pane) const { return pane == m_pane; }
    bool IsActiveIn(HWND pane) const { return m_inPlace && IsIn(pane); }
    bool ShowsInterface() const { return m_showsInterface; }
    /// False when it shows no user interface.
    bool TakeFocus() const;
    void Reposition() const;
    void Draw(HDC context, const RECT& bounds) const;

    // IOleClientSite
    STDMETHODIMP SaveObject() override;
    STDMETHODIMP GetMoniker(DWORD, DWORD, IMoniker** moniker) override { return Give(moniker, nullptr, E_NOTIMPL); }
    STDMETHODIMP GetContainer(IOleContainer** container) override { return Give(container, nullptr, E_NOINTERFACE); }
    STDMETHODIMP ShowObject() override { return S_OK; }
    STDMETHODIMP OnShowWindow(BOOL) override { return S_OK; }
    STDMETHODIMP RequestNewObjectLayout() override { return E_NOTIMPL; }

    // IOleInPlaceSite
    STDMETHODIMP GetWindow(HWND* window) override { return Give(window, m_pane.Handle()); }
    STDMETHODIMP ContextSensitiveHelp(BOOL) override { return S_OK; }
    STDMETHODIMP CanInPlaceActivate() override;
    STDMETHODIMP OnInPlaceActivate() override;
    STDMETHODIMP OnUIActivate() override;
    STDMETHODIMP GetWindowContext(IOleInPlaceFrame** frame, IOleInPlaceUIWindow** document, RECT* position, RECT* clip,
                                  OLEINPLACEFRAMEINFO* information) override;
    STDMETHODIMP Scroll(SIZE) override { return S_FALSE; }
    STDMETHODIMP OnUIDeactivate(BOOL) override;
    STDMETHODIMP OnInPlaceDeactivate() override;
    STDMETHODIMP DiscardUndoState() override { return S_OK; }
    STDMETHODIMP DeactivateAndUndo() override;
    STDMETHODIMP OnPosRectChange(const RECT* position) override;

    // IAdviseSink
    STDMETHODIMP_(void) OnDataChange(FORMATETC*, STGMEDIUM*) override {}
    STDMETHODIMP_(void) OnViewChange(DWORD, LONG) override;
    STDMETHODIMP_(void) OnRename(IMoniker*) override {}
    STDMETHODIMP_(void) OnSave() override {}
    STDMETHODIMP_(void) OnClose() override {}

private:
    void* AlsoAs(REFIID id) override;

    EmbeddedObjects& m_owner;
    appfw::CWnd m_pane;
    appfw::ComPtr<ContainerFrame> m_frame;
    appfw::ComPtr<IStorage> m_storage;
    appfw::ComPtr<IOleObject> m_object;
    RECT m_position = kPosition;
    bool m_inPlace = false;
    bool m_showsInterface = false;
};

class EmbeddedObjects {
public:
    explicit EmbeddedObjects(appfw::CDocument& document) : m_document(document) {}

    void InsertNewObject(HWND pane, appfw::Frame& frame);
    /// The one that was last inserted there.
    CZelCntrItem* SelectedIn(HWND pane) const;
    /// In an Edit menu, makes the item Object lead to the verbs of the object that is selected in a pane.
    void OfferVerbs(const appfw::CMenu& menu, HWND pane) const;
    CZelCntrItem* First() const { return m_items.empty() ? nullptr : m_items.front().Get(); }
    /// At most one is active in place in a pane.
    CZelCntrItem* ActiveIn(HWND pane) const;
    void CloseAll();

    void NoteChange() const { m_document.UpdateAllViews(nullptr); }

    /// No object becomes active in place while the document itself is, inside another program.
    bool documentIsInPlace = false;

private:
    appfw::CDocument& m_document;
    std::vector<appfw::ComPtr<CZelCntrItem>> m_items;
};

} // namespace console
