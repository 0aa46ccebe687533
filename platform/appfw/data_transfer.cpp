#include "platform/appfw/data_transfer.h"

#include "platform/appfw/automation/com_object.h"
#include "platform/base/handle.h"
#include "platform/base/scope_exit.h"

#include <shlobj.h>

#include <string>

namespace appfw {
namespace {

constexpr FORMATETC kTextFormat{CF_TEXT, nullptr, DVASPECT_CONTENT, -1, TYMED_HGLOBAL};

base::GlobalMemory SharedText(std::string_view text)
{
    base::GlobalMemory block(GlobalAlloc(GMEM_MOVEABLE | GMEM_ZEROINIT, text.size() + 1));
    if (block) {
        text.copy(static_cast<char*>(GlobalLock(block.Get())), text.size());
        GlobalUnlock(block.Get());
    }
    return block;
}

class TextSource : public ComObject<IDataObject> {
public:
    explicit TextSource(std::string_view text) : m_text(text) {}

    STDMETHODIMP QueryGetData(FORMATETC* format) override
    {
        return format && format->cfFormat == CF_TEXT && (format->tymed & TYMED_HGLOBAL) ? S_OK : DV_E_FORMATETC;
    }

    STDMETHODIMP GetData(FORMATETC* format, STGMEDIUM* medium) override
    {
        if (!medium || QueryGetData(format) != S_OK)
            return DV_E_FORMATETC;
        *medium = {.tymed = TYMED_HGLOBAL};
        medium->hGlobal = SharedText(m_text).Release();
        return medium->hGlobal ? S_OK : E_OUTOFMEMORY;
    }

    STDMETHODIMP EnumFormatEtc(DWORD direction, IEnumFORMATETC** formats) override
    {
        return direction == DATADIR_GET ? SHCreateStdEnumFmtEtc(1, &kTextFormat, formats) : E_NOTIMPL;
    }

    STDMETHODIMP GetDataHere(FORMATETC*, STGMEDIUM*) override { return E_NOTIMPL; }
    STDMETHODIMP GetCanonicalFormatEtc(FORMATETC*, FORMATETC*) override { return E_NOTIMPL; }
    STDMETHODIMP SetData(FORMATETC*, STGMEDIUM*, BOOL) override { return E_NOTIMPL; }
    STDMETHODIMP DAdvise(FORMATETC*, DWORD, IAdviseSink*, DWORD*) override { return OLE_E_ADVISENOTSUPPORTED; }
    STDMETHODIMP DUnadvise(DWORD) override { return OLE_E_ADVISENOTSUPPORTED; }
    STDMETHODIMP EnumDAdvise(IEnumSTATDATA**) override { return OLE_E_ADVISENOTSUPPORTED; }

private:
    std::string m_text;
};

class DragFeedback : public ComObject<IDropSource> {
public:
    explicit DragFeedback(std::map<DWORD, HCURSOR> cursors) : m_cursors(std::move(cursors)) {}

    STDMETHODIMP QueryContinueDrag(BOOL escaped, DWORD keys) override
    {
        if (escaped || (keys & MK_RBUTTON))
            return DRAGDROP_S_CANCEL;
        return keys & MK_LBUTTON ? S_OK : DRAGDROP_S_DROP;
    }

    STDMETHODIMP GiveFeedback(DWORD effect) override
    {
        const auto cursor = m_cursors.find(effect & DROPEFFECT_SCROLL ? DROPEFFECT_SCROLL : effect);
        if (cursor == m_cursors.end() || !cursor->second)
            return DRAGDROP_S_USEDEFAULTCURSORS;
        SetCursor(cursor->second);
        return S_OK;
    }

private:
    std::map<DWORD, HCURSOR> m_cursors;
};

} // namespace

bool CopyToClipboard(std::string_view text, HWND owner)
{
    base::GlobalMemory block = SharedText(text);
    if (!block || !OpenClipboard(owner))
        return false;
    const base::ScopeExit close(CloseClipboard);
    if (!EmptyClipboard() || !SetClipboardData(CF_TEXT, block.Get()))
        return false;
    block.Release();
    return true;
}

DWORD COleDropSource::DragText(std::string_view text, DWORD allowedEffects) const
{
    const OleApartment apartment;
    DWORD effect = DROPEFFECT_NONE;
    const HRESULT outcome = DoDragDrop(MakeObject<TextSource>(text).Get(), MakeObject<DragFeedback>(m_cursors).Get(),
                                       allowedEffects, &effect);
    return outcome == DRAGDROP_S_DROP ? effect : DROPEFFECT_NONE;
}

} // namespace appfw
