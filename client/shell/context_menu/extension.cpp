// ORXCMH adds the command for the search patterns to the menu of the network's top-level entries.
#include "client/shell/class_ids.h"
#include "client/shell/common/selection.h"
#include "client/shell/common/server.h"
#include "client/shell/context_menu/patterns_dialog.h"
#include "client/shell/context_menu/resources/resource_ids.h"
#include "platform/appfw/automation/com_ptr.h"
#include "platform/base/handle.h"
#include "platform/base/strings.h"
#include "platform/base/wide_strings.h"

#include <winnetwk.h>

namespace shell {
namespace {

constexpr UINT_PTR kPatternsCommand = 0;
constexpr char kVerb[] = "Add a Pattern";

bool IsTopLevel(const NetResource& entry)
{
    return (entry.displayType == RESOURCEDISPLAYTYPE_NETWORK || entry.displayType == RESOURCEDISPLAYTYPE_ROOT) &&
           entry.provider.empty();
}

class ContextMenu final : public Object<IContextMenu, IShellExtInit> {
public:
    HRESULT STDMETHODCALLTYPE Initialize(PCIDLIST_ABSOLUTE, IDataObject* data, HKEY key) override
    {
        m_data = appfw::ComPtr(data);
        m_key.Reset();
        if (key)
            RegOpenKeyExA(key, nullptr, 0, MAXIMUM_ALLOWED, m_key.Receive());
        return S_OK;
    }

    HRESULT STDMETHODCALLTYPE QueryContextMenu(HMENU menu, UINT position, UINT firstId, UINT, UINT) override
    {
        const bool added = base::Guarded(false, [&] {
            const auto entry = m_data ? SelectedNetResource(*m_data) : std::nullopt;
            return entry && IsTopLevel(*entry) && Resources() &&
                   InsertMenuA(menu, position, MF_BYPOSITION | MF_STRING, firstId + kPatternsCommand,
                               Text(IDS_MENU_ITEM).c_str());
        });
        return MAKE_HRESULT(SEVERITY_SUCCESS, FACILITY_NULL, added ? 1 : 0);
    }

    HRESULT STDMETHODCALLTYPE InvokeCommand(CMINVOKECOMMANDINFO* command) override
    {
        if (!command || !IS_INTRESOURCE(command->lpVerb))
            return E_FAIL;
        if (reinterpret_cast<UINT_PTR>(command->lpVerb) != kPatternsCommand)
            return E_INVALIDARG;
        base::Guarded([] { EditPatterns(GetForegroundWindow()); });
        return S_OK;
    }

    HRESULT STDMETHODCALLTYPE GetCommandString(UINT_PTR command, UINT kind, UINT*, char* buffer, UINT size) override
    {
        if (command != kPatternsCommand)
            return E_INVALIDARG;
        if (kind == GCS_VALIDATEA || kind == GCS_VALIDATEW || !buffer)
            return S_OK;
        return base::Guarded(E_OUTOFMEMORY, [&] {
            if (kind & GCS_UNICODE)
                lstrcpynW(reinterpret_cast<wchar_t*>(buffer), base::Widen(kVerb).c_str(), size);
            else
                base::CopyText({buffer, size}, kVerb);
            return S_OK;
        });
    }

private:
    appfw::ComPtr<IDataObject> m_data;
    base::Handle<HKEY, RegCloseKey> m_key;
};

} // namespace

const Extension kExtension{kContextMenuClass, "ORXCMHR.DLL", Create<ContextMenu>};

} // namespace shell
