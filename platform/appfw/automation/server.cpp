#include "platform/appfw/automation/server.h"

#include "platform/appfw/automation/guid_text.h"
#include "platform/base/library.h"
#include "platform/base/registry.h"

#include <olectl.h>

namespace appfw {
namespace {

class CClassFactory final : public ComObject<IClassFactory> {
public:
    explicit CClassFactory(const ServedClass& served) : m_create(served.create) {}

    HRESULT STDMETHODCALLTYPE CreateInstance(IUnknown* outer, REFIID wanted, void** object) override
    {
        if (!object)
            return E_POINTER;
        *object = nullptr;
        if (outer)
            return CLASS_E_NOAGGREGATION;
        return ComGuarded([&] { return m_create()->QueryInterface(wanted, object); });
    }

    HRESULT STDMETHODCALLTYPE LockServer(BOOL lock) override
    {
        lock ? appfw::LockServer() : appfw::UnlockServer();
        return S_OK;
    }

private:
    decltype(ServedClass::create) m_create;
};

bool WriteDefaultValue(const std::string& key, const std::string& text)
{
    return base::RegistryKey::Create(HKEY_CLASSES_ROOT, key).WriteString("", text) == ERROR_SUCCESS;
}

bool Register(const AutomationClass& identity)
{
    const std::string progId = identity.progId;
    const std::string id = GuidText(identity.id);
    const std::string classKey = "CLSID\\" + id;
    const std::string path = base::ModulePath(base::ThisModule());
    const bool isProgram = base::ThisModule() == GetModuleHandleA(nullptr);
    return WriteDefaultValue(classKey, progId) && WriteDefaultValue(classKey + "\\ProgID", progId) &&
           (isProgram ? WriteDefaultValue(classKey + "\\LocalServer32", '"' + path + '"')
                      : WriteDefaultValue(classKey + "\\InprocServer32", path)) &&
           WriteDefaultValue(progId, progId) && WriteDefaultValue(progId + "\\CLSID", id);
}

} // namespace

ComPtr<IClassFactory> MakeClassFactory(const ServedClass& served)
{
    return MakeObject<CClassFactory>(served);
}

HRESULT GetClassObject(std::span<const ServedClass> classes, REFCLSID id, REFIID wanted, void** factory)
{
    if (!factory)
        return E_POINTER;
    *factory = nullptr;
    for (const ServedClass& served : classes) {
        if (served.identity.id == id)
            return ComGuarded([&] { return MakeClassFactory(served)->QueryInterface(wanted, factory); });
    }
    return CLASS_E_CLASSNOTAVAILABLE;
}

HRESULT CanUnloadNow()
{
    return IsServerLocked() ? S_FALSE : S_OK;
}

HRESULT RegisterClasses(std::span<const ServedClass> classes)
{
    return ComGuarded([&] {
        HRESULT result = S_OK;
        for (const ServedClass& served : classes) {
            if (!Register(served.identity))
                result = SELFREG_E_CLASS;
        }
        return result;
    });
}

} // namespace appfw
