#include "client/shell/common/server.h"

#include "orvex/client_common.h"
#include "platform/base/files.h"
#include "platform/base/library.h"

namespace shell {
namespace {

UINT g_liveObjects;

class ClassObject final : public Object<IClassFactory> {
public:
    HRESULT STDMETHODCALLTYPE CreateInstance(IUnknown* outer, REFIID wanted, void** object) override
    {
        if (!object)
            return E_POINTER;
        *object = nullptr;
        return outer ? CLASS_E_NOAGGREGATION : kExtension.create(wanted, object);
    }

    HRESULT STDMETHODCALLTYPE LockServer(BOOL) override { return E_NOTIMPL; }
};

/// Not LoadResourceLibrary, which would stop the shell with a dialog when the file is missing.
HMODULE LoadResources()
{
    char folder[MAX_PATH];
    DWORD size = sizeof folder;
    if (GetOrvexResourcePath(folder, &size)) {
        if (const HMODULE library = LoadLibraryA(base::JoinPath(folder, kExtension.resourceLibrary).c_str()))
            return library;
    }
    const std::string ownFolder = base::FolderOf(base::ModulePath(base::ThisModule()));
    return LoadLibraryA(base::JoinPath(ownFolder, kExtension.resourceLibrary).c_str());
}

} // namespace

HMODULE Resources()
{
    static const HMODULE library = LoadResources();
    return library;
}

std::string Text(UINT id)
{
    return base::LoadText(Resources(), id);
}

LiveObject::LiveObject()
{
    ++std::atomic_ref(g_liveObjects);
}

LiveObject::~LiveObject()
{
    --std::atomic_ref(g_liveObjects);
}

UINT* LiveObject::Count()
{
    return &g_liveObjects;
}

} // namespace shell

STDAPI DllGetClassObject(REFCLSID id, REFIID wanted, void** object)
{
    if (!object)
        return E_POINTER;
    *object = nullptr;
    return id == shell::kExtension.id ? shell::Create<shell::ClassObject>(wanted, object) : CLASS_E_CLASSNOTAVAILABLE;
}

STDAPI DllCanUnloadNow()
{
    return std::atomic_ref(shell::g_liveObjects) == 0 ? S_OK : S_FALSE;
}
