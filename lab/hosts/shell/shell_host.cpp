/*
 * Plays the shell's part towards two in-process extensions, one for property sheets and one for
 * context menus. A selection is a data object that holds one memory block in one clipboard format,
 * either a file list or a network record. Handler creates an extension, initializes it with that
 * selection and only then asks for the interface that does the work. Pages gathered this way go to
 * ShowPages, which hands them to a modal sheet.
 */
#include "lab/hosts/shell/shell_host.h"

#include "client/shell/class_ids.h"
#include "client/shell/common/selection.h"
#include "platform/appfw/automation/com_object.h"

#include <stdexcept>

namespace lab {
namespace {

// Copies the raw bytes, zeros included, so the record must be a plain structure without owning
// members.
template <typename Record>
std::string BytesOf(const Record& record)
{
    return {reinterpret_cast<const char*>(&record), sizeof record};
}

/// Offers one block in one format.
class DataObject final : public appfw::ComObject<IDataObject> {
public:
    DataObject(UINT format, std::string block)
        : m_format{static_cast<CLIPFORMAT>(format), nullptr, DVASPECT_CONTENT, -1, TYMED_HGLOBAL},
          m_block(std::move(block))
    {
    }

    STDMETHODIMP GetData(FORMATETC* format, STGMEDIUM* medium) override
    {
        // S_OK is 0, so only a refusal enters the branch, and the medium is then left untouched.
        if (const HRESULT refusal = QueryGetData(format))
            return refusal;
        *medium = {.tymed = TYMED_HGLOBAL};
        // GMEM_FIXED makes the handle the memory's address, so the copy below needs no GlobalLock.
        // The medium names no releaser, which leaves the block for the receiver to free.
        medium->hGlobal = GlobalAlloc(GMEM_FIXED, m_block.size());
        if (!medium->hGlobal)
            return E_OUTOFMEMORY;
        m_block.copy(static_cast<char*>(medium->hGlobal), m_block.size());
        return S_OK;
    }

    STDMETHODIMP QueryGetData(FORMATETC* format) override
    {
        return format->cfFormat == m_format.cfFormat ? S_OK : DV_E_FORMATETC;
    }

    STDMETHODIMP EnumFormatEtc(DWORD, IEnumFORMATETC** formats) override
    {
        return SHCreateStdEnumFmtEtc(1, &m_format, formats);
    }

    STDMETHODIMP GetDataHere(FORMATETC*, STGMEDIUM*) override { return E_NOTIMPL; }
    STDMETHODIMP GetCanonicalFormatEtc(FORMATETC*, FORMATETC*) override { return E_NOTIMPL; }
    STDMETHODIMP SetData(FORMATETC*, STGMEDIUM*, BOOL) override { return E_NOTIMPL; }
    STDMETHODIMP DAdvise(FORMATETC*, DWORD, IAdviseSink*, DWORD*) override { return OLE_E_ADVISENOTSUPPORTED; }
    STDMETHODIMP DUnadvise(DWORD) override { return OLE_E_ADVISENOTSUPPORTED; }
    STDMETHODIMP EnumDAdvise(IEnumSTATDATA**) override { return OLE_E_ADVISENOTSUPPORTED; }

private:
    const FORMATETC m_format;
    const std::string m_block;
};

template <typename Interface>
appfw::ComPtr<Interface> Handler(REFCLSID id, const Selection& selection)
{
    appfw::ComPtr<IShellExtInit> handler;
    if (FAILED(CoCreateInstance(id, nullptr, CLSCTX_INPROC_SERVER, IID_IShellExtInit, handler.ReceiveUntyped())) ||
        FAILED(handler->Initialize(nullptr, selection.Get(), nullptr)))
        throw std::runtime_error("The shell extension is not registered, or refuses the selection.");
    return handler.As<Interface>();
}

// The LPARAM carries the address of the vector in CollectPages. TRUE tells the extension that the
// page was taken.
BOOL CALLBACK TakePage(HPROPSHEETPAGE page, LPARAM pages)
{
    reinterpret_cast<std::vector<HPROPSHEETPAGE>*>(pages)->push_back(page);
    return TRUE;
}

} // namespace

Selection SelectFile(const std::string& path)
{
    // The header's first field is the offset of the names, right behind it. The first zero ends
    // the path and the second ends the list.
    return appfw::MakeObject<DataObject>(CF_HDROP, BytesOf(DROPFILES{sizeof(DROPFILES)}) + path + '\0' + '\0');
}

Selection SelectNetResource(const std::string& block)
{
    return appfw::MakeObject<DataObject>(RegisterClipboardFormatA(shell::kNetResourceFormat), block);
}

std::string NetResourceBytes(DWORD displayType, const std::string& remoteName, const std::string& provider)
{
    // Offsets count from the start of the block. For the name "\\S1", 4 characters long, the
    // provider starts 5 bytes after the fixed part, and its offset stays 0 when there is none.
    shell::NetResourceBlock first{.count = 1, .displayType = displayType, .remoteName = sizeof first};
    if (!provider.empty())
        first.provider = first.remoteName + remoteName.size() + 1;
    return BytesOf(first) + remoteName + '\0' + (provider.empty() ? "" : provider + '\0');
}

std::vector<HPROPSHEETPAGE> CollectPages(const Selection& selection)
{
    std::vector<HPROPSHEETPAGE> pages;
    Handler<IShellPropSheetExt>(shell::kPropertySheetClass, selection)
        ->AddPages(TakePage, reinterpret_cast<LPARAM>(&pages));
    return pages;
}

void ShowPages(const std::string& title, std::vector<HPROPSHEETPAGE> pages)
{
    // The sheet's header keeps only a pointer, so the caption must live until PropertySheetA
    // returns.
    const std::string caption = title + " Properties";
    PROPSHEETHEADERA sheet{.dwSize = sizeof sheet};
    sheet.pszCaption = caption.c_str();
    sheet.nPages = pages.size();
    sheet.phpage = pages.data();
    PropertySheetA(&sheet);
}

appfw::ComPtr<IContextMenu> MenuHandlerFor(const Selection& selection)
{
    return Handler<IContextMenu>(shell::kContextMenuClass, selection);
}

} // namespace lab
