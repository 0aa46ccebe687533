// ORXPSH adds pages to the Properties of the network's services, printers, directories and files.
#include "client/shell/class_ids.h"
#include "client/shell/common/selection.h"
#include "client/shell/property_sheets/print_page.h"
#include "client/shell/property_sheets/rights_pages.h"
#include "client/shell/property_sheets/service_page.h"
#include "platform/appfw/automation/com_ptr.h"

#include <commctrl.h>

namespace shell {
namespace {

void AddPagesFor(const Sheet& sheet, const NetworkObject& object)
{
    using enum NetworkObject::Kind;
    InitCommonControls();
    const bool isFileService = object.kind != Directory && object.kind != File && AddServicePage(sheet, object.service);
    if (object.kind == Printer)
        AddPrintPage(sheet, object);
    else if (object.kind != Service || isFileService)
        AddRightsPages(sheet, object);
}

class PropertySheets final : public Object<IShellPropSheetExt, IShellExtInit> {
public:
    HRESULT STDMETHODCALLTYPE Initialize(PCIDLIST_ABSOLUTE, IDataObject* data, HKEY) override
    {
        m_path.clear();
        if (appfw::ComPtr<IEnumFORMATETC> formats; !data || FAILED(data->EnumFormatEtc(DATADIR_GET, formats.Receive())))
            return E_FAIL;
        return base::Guarded(E_OUTOFMEMORY, [&] {
            const auto entry = SelectedNetResource(*data);
            m_path = entry ? entry->remoteName : SelectedFile(*data);
            return S_OK;
        });
    }

    HRESULT STDMETHODCALLTYPE AddPages(LPFNADDPROPSHEETPAGE add, LPARAM parameter) override
    {
        base::Guarded([&] {
            if (const auto object = Resources() ? Classify(m_path) : std::nullopt)
                AddPagesFor(Sheet(add, parameter), *object);
        });
        return S_OK;
    }

    HRESULT STDMETHODCALLTYPE ReplacePage(EXPPS, LPFNADDPROPSHEETPAGE, LPARAM) override { return E_FAIL; }

private:
    std::string m_path;
};

} // namespace

const Extension kExtension{kPropertySheetClass, "ORXPSHR.DLL", Create<PropertySheets>};

} // namespace shell
