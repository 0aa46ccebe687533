// The console's document, as another program embeds it or drives it. It stores nothing, and has no members to call.
#pragma once

#include "console/ole/in_place_frame.h"
#include "platform/appfw/automation/server.h"

namespace console {

inline constexpr appfw::DispatchInterface kDocumentInterface{
    {0xF8A6B8E0, 0x3552, 0x11CF, {0x85, 0xBE, 0x08, 0x00, 0x09, 0x6E, 0xAC, 0x60}}};
inline constexpr appfw::AutomationClass kDocumentClass{
    "DirvaleZeldesk.Document",
    {0xB26947E0, 0x2C00, 0x11CF, {0x85, 0xBE, 0x08, 0x00, 0x09, 0x6E, 0xAC, 0x60}},
    kDocumentInterface};

/// The console ends when the client closes it or lets go of it, unless the user then has its window open.
class CZelSrvrItem
    : public ComParts<IDispatch, IOleObject, IDataObject, IPersistStorage, IOleInPlaceObject, IOleInPlaceActiveObject> {
public:
    CZelSrvrItem(CMainFrame& frame, CEnumDocument& document);
    ~CZelSrvrItem() override;

    /// Has the client store the object and take its picture.
    void UpdateContainer();
    /// Cuts the client off, because the console is ending.
    void Disconnect();

    // IDispatch
    STDMETHODIMP GetTypeInfoCount(UINT* count) override { return Give(count, 0u); }
    STDMETHODIMP GetTypeInfo(UINT, LCID, ITypeInfo** type) override { return Give(type, nullptr, DISP_E_BADINDEX); }
    STDMETHODIMP GetIDsOfNames(REFIID, LPOLESTR*, UINT, LCID, DISPID* ids) override
    {
        return Give(ids, DISPID_UNKNOWN, DISP_E_UNKNOWNNAME);
    }
    STDMETHODIMP Invoke(DISPID, REFIID, LCID, WORD, DISPPARAMS*, VARIANT*, EXCEPINFO*, UINT*) override
    {
        return DISP_E_MEMBERNOTFOUND;
    }

    // IOleObject
    STDMETHODIMP SetClientSite(IOleClientSite* site) override;
    STDMETHODIMP GetClientSite(IOleClientSite** site) override;
    STDMETHODIMP SetHostNames(const wchar_t*, const wchar_t*) override { return S_OK; }
    STDMETHODIMP Close(DWORD saving) override;
    STDMETHODIMP SetMoniker(DWORD, IMoniker*) override { return S_OK; }
    STDMETHODIMP GetMoniker(DWORD, DWORD, IMoniker** moniker) override { return Give(moniker, nullptr, E_NOTIMPL); }
    STDMETHODIMP InitFromData(IDataObject*, BOOL, DWORD) override { return E_NOTIMPL; }
    STDMETHODIMP GetClipboardData(DWORD, IDataObject** data) override { return Give(data, nullptr, E_NOTIMPL); }
    STDMETHODIMP DoVerb(LONG verb, MSG*, IOleClientSite* site, LONG, HWND, const RECT*) override;
    STDMETHODIMP EnumVerbs(IEnumOLEVERB** verbs) override { return OleRegEnumVerbs(kDocumentClass.id, verbs); }
    STDMETHODIMP Update() override { return S_OK; }
    STDMETHODIMP IsUpToDate() override { return S_OK; }
    STDMETHODIMP GetUserClassID(CLSID* id) override { return GetClassID(id); }
    STDMETHODIMP GetUserType(DWORD form, LPOLESTR* name) override;
    STDMETHODIMP SetExtent(DWORD, SIZEL*) override { return E_FAIL; }
    STDMETHODIMP GetExtent(DWORD aspect, SIZEL* extent) override;
    STDMETHODIMP Advise(IAdviseSink* sink, DWORD* connection) override { return m_advised->Advise(sink, connection); }
    STDMETHODIMP Unadvise(DWORD connection) override { return m_advised->Unadvise(connection); }
    STDMETHODIMP EnumAdvise(IEnumSTATDATA** connections) override { return m_advised->EnumAdvise(connections); }
    STDMETHODIMP GetMiscStatus(DWORD aspect, DWORD* status) override;
    STDMETHODIMP SetColorScheme(LOGPALETTE*) override { return E_NOTIMPL; }

    // IDataObject, which offers a picture.
    STDMETHODIMP GetData(FORMATETC* format, STGMEDIUM* medium) override;
    STDMETHODIMP GetDataHere(FORMATETC*, STGMEDIUM*) override { return DV_E_FORMATETC; }
    STDMETHODIMP QueryGetData(FORMATETC* format) override;
    STDMETHODIMP GetCanonicalFormatEtc(FORMATETC*, FORMATETC*) override { return E_NOTIMPL; }
    STDMETHODIMP SetData(FORMATETC*, STGMEDIUM*, BOOL) override { return DV_E_FORMATETC; }
    STDMETHODIMP EnumFormatEtc(DWORD, IEnumFORMATETC** formats) override
    {
        return Give(formats, nullptr, OLE_S_USEREG);
    }
    STDMETHODIMP DAdvise(FORMATETC* format, DWORD flags, IAdviseSink* sink, DWORD* connection) override;
    STDMETHODIMP DUnadvise(DWORD connection) override { return m_dataAdvised->Unadvise(connection); }
    STDMETHODIMP EnumDAdvise(IEnumSTATDATA** connections) override { return m_dataAdvised->EnumAdvise(connections); }

    // IPersistStorage
    STDMETHODIMP GetClassID(CLSID* id) override { return Give(id, kDocumentClass.id); }
    STDMETHODIMP IsDirty() override { return S_FALSE; }
    STDMETHODIMP InitNew(IStorage*) override { return S_OK; }
    STDMETHODIMP Load(IStorage*) override { return S_OK; }
    STDMETHODIMP Save(IStorage*, BOOL) override { return S_OK; }
    STDMETHODIMP SaveCompleted(IStorage*) override { return S_OK; }
    STDMETHODIMP HandsOffStorage() override { return S_OK; }

    // IOleInPlaceObject and IOleInPlaceActiveObject
    STDMETHODIMP GetWindow(HWND* window) override;
    STDMETHODIMP ContextSensitiveHelp(BOOL) override { return S_OK; }
    STDMETHODIMP InPlaceDeactivate() override;
    STDMETHODIMP UIDeactivate() override;
    STDMETHODIMP SetObjectRects(const RECT* position, const RECT* clip) override;
    STDMETHODIMP ReactivateAndUndo() override { return INPLACE_E_NOTUNDOABLE; }
    STDMETHODIMP TranslateAccelerator(MSG*) override { return S_FALSE; }
    STDMETHODIMP OnFrameWindowActivate(BOOL) override { return S_OK; }
    STDMETHODIMP OnDocWindowActivate(BOOL) override { return S_OK; }
    STDMETHODIMP ResizeBorder(const RECT*, IOleInPlaceUIWindow*, BOOL) override;
    STDMETHODIMP EnableModeless(BOOL enable) override;

private:
    void* AlsoAs(REFIID id) override;
    bool ActivateInPlace();
    void OpenWindow();
    HMETAFILE DrawPicture() const;

    CMainFrame& m_frame;
    CEnumDocument& m_document;
    appfw::ComPtr<IOleClientSite> m_site;
    appfw::ComPtr<IOleAdviseHolder> m_advised;
    appfw::ComPtr<IDataAdviseHolder> m_dataAdvised;
    std::unique_ptr<CInPlaceFrame> m_inPlace;
};

} // namespace console
