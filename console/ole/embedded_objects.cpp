#include "console/ole/embedded_objects.h"

#include "console/resources/resource.h"
#include "platform/appfw/automation/ole_exception.h"
#include "platform/appfw/message_box.h"
#include "platform/base/wide_strings.h"

#include <oledlg.h>

#include <algorithm>

namespace console {
namespace {

void Check(HRESULT result)
{
    if (FAILED(result))
        throw appfw::COleException(result);
}

appfw::ComPtr<IStorage> MakeMemoryStorage()
{
    appfw::ComPtr<ILockBytes> bytes;
    Check(CreateILockBytesOnHGlobal(nullptr, TRUE, bytes.Receive()));
    appfw::ComPtr<IStorage> storage;
    Check(StgCreateDocfileOnILockBytes(bytes.Get(), STGM_CREATE | STGM_READWRITE | STGM_SHARE_EXCLUSIVE, 0,
                                       storage.Receive()));
    return storage;
}

} // namespace

CZelCntrItem::CZelCntrItem(EmbeddedObjects& owner, HWND pane, appfw::Frame& frame)
    : m_owner(owner), m_pane(pane), m_frame(appfw::MakeObject<ContainerFrame>(frame))
{
}

void* CZelCntrItem::AlsoAs(REFIID id)
{
    return id == IID_IOleWindow ? static_cast<IOleInPlaceSite*>(this) : nullptr;
}

bool CZelCntrItem::CreateFromDialog()
{
    m_storage = MakeMemoryStorage();
    char file[MAX_PATH] = {};
    OLEUIINSERTOBJECTA choice{.cbStruct = sizeof choice,
                              .dwFlags = IOF_SELECTCREATENEW | IOF_CREATENEWOBJECT | IOF_CREATEFILEOBJECT |
                                         IOF_CREATELINKOBJECT,
                              .hWndOwner = GetAncestor(m_pane, GA_ROOT),
                              .lpszFile = file,
                              .cchFile = sizeof file,
                              .iid = IID_IOleObject,
                              .oleRender = OLERENDER_DRAW,
                              .lpIOleClientSite = this,
                              .lpIStorage = m_storage.Get(),
                              .ppvObj = m_object.ReceiveUntyped()};
    if (OleUIInsertObjectA(&choice) == OLEUI_CANCEL)
        return false;
    if (!m_object)
        throw appfw::COleException(FAILED(choice.sc) ? choice.sc : E_FAIL);

    OleSetContainedObject(m_object.Get(), TRUE);
    if (const auto view = m_object.As<IViewObject>())
        view->SetAdvise(DVASPECT_CONTENT, 0, this);
    if (!(choice.dwFlags & IOF_CHECKLINK))
        DoVerb(OLEIVERB_SHOW);
    return true;
}

appfw::CMenu CZelCntrItem::VerbMenu() const
{
    // An object that is not running leaves the answer to the registry.
    appfw::ComPtr<IEnumOLEVERB> verbs;
    if (CLSID id; m_object && m_object->EnumVerbs(verbs.Receive()) != S_OK && m_object->GetUserClassID(&id) == S_OK)
        OleRegEnumVerbs(id, verbs.Receive());

    appfw::CMenu menu = appfw::CMenu::NewPopup();
    for (OLEVERB verb; verbs && verbs->Next(1, &verb, nullptr) == S_OK;) {
        const base::Handle<wchar_t*, CoTaskMemFree> name(verb.lpszVerbName);
        const bool hasCommand = verb.lVerb >= 0 && verb.lVerb <= ID_LAST_OBJECT_VERB - ID_OBJECT_VERB;
        if (name && hasCommand && (verb.grfAttribs & OLEVERBATTRIB_ONCONTAINERMENU))
            menu.Add(ID_OBJECT_VERB + verb.lVerb, base::Narrow(name.Get()));
    }
    return menu;
}

void CZelCntrItem::DoVerb(LONG verb)
{
    Check(m_object->DoVerb(verb, nullptr, this, 0, m_pane, &m_position));
}

void CZelCntrItem::Close()
{
    if (m_object)
        m_object->Close(OLECLOSE_SAVEIFDIRTY);
}

void CZelCntrItem::Discard()
{
    if (!m_object)
        return;
    if (const auto view = m_object.As<IViewObject>())
        view->SetAdvise(DVASPECT_CONTENT, 0, nullptr);
    m_object->Close(OLECLOSE_NOSAVE);
    m_object->SetClientSite(nullptr);
    m_object.Reset();
}

bool CZelCntrItem::TakeFocus() const
{
    HWND window = nullptr;
    if (const auto object = m_object.As<IOleInPlaceObject>(); object && m_showsInterface)
        object->GetWindow(&window);
    appfw::CWnd(window).Focus();
    return window;
}

void CZelCntrItem::Reposition() const
{
    const RECT clip = m_pane.ClientRect();
    if (const auto object = m_object.As<IOleInPlaceObject>())
        object->SetObjectRects(&m_position, &clip);
}

void CZelCntrItem::Draw(HDC context, const RECT& bounds) const
{
    if (m_object)
        OleDraw(m_object.Get(), DVASPECT_CONTENT, context, &bounds);
}

STDMETHODIMP CZelCntrItem::SaveObject()
{
    const auto stored = m_object.As<IPersistStorage>();
    if (!stored)
        return E_FAIL;
    const HRESULT result = OleSave(stored.Get(), m_storage.Get(), TRUE);
    stored->SaveCompleted(nullptr);
    return result;
}

STDMETHODIMP CZelCntrItem::CanInPlaceActivate()
{
    return m_owner.documentIsInPlace ? S_FALSE : S_OK;
}

STDMETHODIMP CZelCntrItem::OnInPlaceActivate()
{
    if (CZelCntrItem* other = m_owner.ActiveIn(m_pane); other && other != this)
        other->Close();
    m_inPlace = true;
    return S_OK;
}

STDMETHODIMP CZelCntrItem::OnUIActivate()
{
    m_showsInterface = true;
    return S_OK;
}

STDMETHODIMP CZelCntrItem::GetWindowContext(IOleInPlaceFrame** frame, IOleInPlaceUIWindow** document, RECT* position,
                                            RECT* clip, OLEINPLACEFRAMEINFO* information)
{
    if (!frame || !document || !position || !clip || !information)
        return E_POINTER;
    *frame = appfw::ComPtr(m_frame).Detach();
    *document = nullptr;
    *position = m_position;
    *clip = m_pane.ClientRect();
    m_frame->Describe(*information);
    return S_OK;
}

STDMETHODIMP CZelCntrItem::OnUIDeactivate(BOOL)
{
    m_showsInterface = false;
    m_frame->SetMenu(nullptr, nullptr, nullptr);
    // Such an object would stay active, without its interface.
    DWORD status = 0;
    if (m_object && SUCCEEDED(m_object->GetMiscStatus(DVASPECT_CONTENT, &status)) && (status & OLEMISC_INSIDEOUT))
        m_object->DoVerb(OLEIVERB_HIDE, nullptr, this, 0, m_pane, &m_position);
    return S_OK;
}

STDMETHODIMP CZelCntrItem::OnInPlaceDeactivate()
{
    m_inPlace = false;
    return S_OK;
}

STDMETHODIMP CZelCntrItem::DeactivateAndUndo()
{
    const auto object = m_object.As<IOleInPlaceObject>();
    return object ? object->InPlaceDeactivate() : E_UNEXPECTED;
}

STDMETHODIMP CZelCntrItem::OnPosRectChange(const RECT* position)
{
    if (!position)
        return E_POINTER;
    m_position = *position;
    Reposition();
    return S_OK;
}

STDMETHODIMP_(void) CZelCntrItem::OnViewChange(DWORD, LONG)
{
    m_owner.NoteChange();
}

void EmbeddedObjects::InsertNewObject(HWND pane, appfw::Frame& frame)
{
    const auto item = m_items.emplace_back(appfw::MakeObject<CZelCntrItem>(*this, pane, frame));
    try {
        if (item->CreateFromDialog())
            return NoteChange();
    } catch (const appfw::COleException&) {
        appfw::ShowMessage(IDS_OBJECT_NOT_CREATED);
    }
    item->Discard();
    std::erase_if(m_items, [&](const auto& other) { return other.Get() == item.Get(); });
}

CZelCntrItem* EmbeddedObjects::SelectedIn(HWND pane) const
{
    const auto found =
        std::find_if(m_items.rbegin(), m_items.rend(), [pane](const auto& item) { return item->IsIn(pane); });
    return found == m_items.rend() ? nullptr : found->Get();
}

void EmbeddedObjects::OfferVerbs(const appfw::CMenu& menu, HWND pane) const
{
    const int position = menu.PositionOf(ID_EDIT_LINKS) + 1;
    if (position == 0)
        return;
    const std::string text = menu.Items().at(position).text;
    menu.RemoveAt(position);
    const CZelCntrItem* const selected = SelectedIn(pane);
    if (appfw::CMenu verbs = selected ? selected->VerbMenu() : appfw::CMenu(); verbs.Count() > 0)
        menu.AddSubmenu(std::move(verbs), text, position);
    else
        menu.Add(ID_OBJECT_VERB, text, position);
}

CZelCntrItem* EmbeddedObjects::ActiveIn(HWND pane) const
{
    const auto found = std::ranges::find_if(m_items, [pane](const auto& item) { return item->IsActiveIn(pane); });
    return found == m_items.end() ? nullptr : found->Get();
}

void EmbeddedObjects::CloseAll()
{
    for (const auto& item : std::exchange(m_items, {}))
        item->Discard();
}

} // namespace console
