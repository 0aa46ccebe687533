#include "console/ole/server_item.h"

namespace console {
namespace {

/// In hundredths of a millimetre.
constexpr SIZEL kExtent{3000, 3000};
constexpr RECT kPlaceOfFirstObject{10, 10, 1010, 1010};
constexpr LONG kOpenVerb = 1;

} // namespace

CZelSrvrItem::CZelSrvrItem(CMainFrame& frame, CEnumDocument& document) : m_frame(frame), m_document(document)
{
    if (FAILED(CreateOleAdviseHolder(m_advised.Receive())) || FAILED(CreateDataAdviseHolder(m_dataAdvised.Receive())))
        throw std::bad_alloc();
}

CZelSrvrItem::~CZelSrvrItem()
{
    InPlaceDeactivate();
    if (!m_frame.IsVisible())
        m_frame.Post(WM_CLOSE);
}

void* CZelSrvrItem::AlsoAs(REFIID id)
{
    if (id == kDocumentInterface.id)
        return static_cast<IDispatch*>(this);
    if (id == IID_IPersist)
        return static_cast<IPersistStorage*>(this);
    return id == IID_IOleWindow ? static_cast<IOleInPlaceObject*>(this) : nullptr;
}

void CZelSrvrItem::UpdateContainer()
{
    if (m_site)
        m_site->SaveObject();
    m_dataAdvised->SendOnDataChange(this, 0, 0);
}

void CZelSrvrItem::Disconnect()
{
    const appfw::ComPtr<CZelSrvrItem> keepAlive(this);
    InPlaceDeactivate();
    if (const auto site = std::exchange(m_site, {}))
        site->OnShowWindow(FALSE);
    m_advised->SendOnClose();
    CoDisconnectObject(static_cast<IDispatch*>(this), 0);
}

STDMETHODIMP CZelSrvrItem::SetClientSite(IOleClientSite* site)
{
    m_site = appfw::ComPtr(site);
    return S_OK;
}

STDMETHODIMP CZelSrvrItem::GetClientSite(IOleClientSite** site)
{
    return site ? Give(site, appfw::ComPtr(m_site).Detach()) : E_POINTER;
}

STDMETHODIMP CZelSrvrItem::Close(DWORD)
{
    InPlaceDeactivate();
    m_frame.Post(WM_CLOSE);
    return S_OK;
}

STDMETHODIMP CZelSrvrItem::DoVerb(LONG verb, MSG*, IOleClientSite* site, LONG, HWND, const RECT*)
{
    if (!m_site)
        SetClientSite(site);
    return appfw::ComGuarded([&]() -> HRESULT {
        switch (verb) {
        case OLEIVERB_HIDE:
            m_frame.Show(false);
            return InPlaceDeactivate();
        case OLEIVERB_UIACTIVATE:
        case OLEIVERB_INPLACEACTIVATE:
            return ActivateInPlace() ? S_OK : OLE_E_NOT_INPLACEACTIVE;
        case OLEIVERB_OPEN:
        case kOpenVerb:
            OpenWindow();
            return S_OK;
        default:
            if (verb < OLEIVERB_SHOW)
                return E_NOTIMPL;
            if (!ActivateInPlace())
                OpenWindow();
            return verb > kOpenVerb ? OLEOBJ_S_INVALIDVERB : S_OK;
        }
    });
}

bool CZelSrvrItem::ActivateInPlace()
{
    const auto site = m_site.As<IOleInPlaceSite>();
    if (!site || m_frame.IsVisible())
        return false;
    if (!m_inPlace)
        m_inPlace = std::make_unique<CInPlaceFrame>(m_frame, site);
    m_document.Embedded().documentIsInPlace = true;
    if (m_inPlace->Activate(*this))
        return true;
    InPlaceDeactivate();
    return false;
}

void CZelSrvrItem::OpenWindow()
{
    InPlaceDeactivate();
    m_frame.UseMenu(IDR_SERVER_EMBEDDED);
    m_frame.Show();
    SetForegroundWindow(m_frame);
    if (m_site) {
        m_site->ShowObject();
        m_site->OnShowWindow(TRUE);
    }
}

STDMETHODIMP CZelSrvrItem::GetUserType(DWORD form, LPOLESTR* name)
{
    return OleRegGetUserType(kDocumentClass.id, form, name);
}

STDMETHODIMP CZelSrvrItem::GetExtent(DWORD aspect, SIZEL* extent)
{
    return aspect == DVASPECT_CONTENT ? Give(extent, kExtent) : E_INVALIDARG;
}

STDMETHODIMP CZelSrvrItem::GetMiscStatus(DWORD aspect, DWORD* status)
{
    return OleRegGetMiscStatus(kDocumentClass.id, aspect, status);
}

STDMETHODIMP CZelSrvrItem::QueryGetData(FORMATETC* format)
{
    const bool isPicture = format && format->cfFormat == CF_METAFILEPICT && format->dwAspect == DVASPECT_CONTENT &&
                           (format->tymed & TYMED_MFPICT);
    return isPicture ? S_OK : DV_E_FORMATETC;
}

HMETAFILE CZelSrvrItem::DrawPicture() const
{
    const HDC recording = CreateMetaFileA(nullptr);
    SetMapMode(recording, MM_ANISOTROPIC);
    SetWindowOrgEx(recording, 0, 0, nullptr);
    SetWindowExtEx(recording, kExtent.cx, kExtent.cy, nullptr);
    if (const CZelCntrItem* first = m_document.Embedded().First())
        first->Draw(recording, kPlaceOfFirstObject);
    return CloseMetaFile(recording);
}

STDMETHODIMP CZelSrvrItem::GetData(FORMATETC* format, STGMEDIUM* medium)
{
    if (QueryGetData(format) != S_OK || !medium)
        return DV_E_FORMATETC;
    base::GlobalMemory memory(GlobalAlloc(GMEM_MOVEABLE, sizeof(METAFILEPICT)));
    auto* const picture = static_cast<METAFILEPICT*>(GlobalLock(memory.Get()));
    if (!picture)
        return E_OUTOFMEMORY;
    *picture = {MM_ANISOTROPIC, kExtent.cx, kExtent.cy, DrawPicture()};
    GlobalUnlock(memory.Get());
    *medium = {.tymed = TYMED_MFPICT};
    medium->hMetaFilePict = memory.Release();
    return S_OK;
}

STDMETHODIMP CZelSrvrItem::DAdvise(FORMATETC* format, DWORD flags, IAdviseSink* sink, DWORD* connection)
{
    return m_dataAdvised->Advise(this, format, flags, sink, connection);
}

STDMETHODIMP CZelSrvrItem::GetWindow(HWND* window)
{
    return m_inPlace ? Give(window, m_inPlace->Handle()) : Give(window, nullptr, E_FAIL);
}

STDMETHODIMP CZelSrvrItem::InPlaceDeactivate()
{
    m_inPlace.reset();
    m_document.Embedded().documentIsInPlace = false;
    return S_OK;
}

STDMETHODIMP CZelSrvrItem::UIDeactivate()
{
    if (m_inPlace)
        m_inPlace->HideInterface();
    return S_OK;
}

STDMETHODIMP CZelSrvrItem::SetObjectRects(const RECT* position, const RECT*)
{
    if (!m_inPlace || !position)
        return E_UNEXPECTED;
    m_inPlace->Place(*position);
    return S_OK;
}

STDMETHODIMP CZelSrvrItem::EnableModeless(BOOL enable)
{
    if (m_inPlace)
        m_inPlace->EnableFloatingToolbar(enable);
    return S_OK;
}

STDMETHODIMP CZelSrvrItem::ResizeBorder(const RECT*, IOleInPlaceUIWindow*, BOOL)
{
    if (m_inPlace)
        m_inPlace->LayOutToolbar();
    return S_OK;
}

} // namespace console
