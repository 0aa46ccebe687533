// What a program or library needs in order to serve automation classes. A library's three exports are one line each:
//
//     constexpr appfw::ServedClass kClasses[] = {appfw::Serve<CLoggedIn>(kLoggedInClass)};
//     STDAPI DllGetClassObject(REFCLSID id, REFIID wanted, void** factory)
//     {
//         return appfw::GetClassObject(kClasses, id, wanted, factory);
//     }
#pragma once

#include "platform/appfw/automation/automation_object.h"

namespace appfw {

struct ServedClass {
    const AutomationClass& identity;
    ComPtr<IDispatch> (*create)();
};

/// Every request makes a new object.
template <typename Object>
constexpr ServedClass Serve(const AutomationClass& identity)
{
    return {identity, [] { return ComPtr<IDispatch>(MakeObject<Object>()); }};
}

/// For a program, which hands it to CoRegisterClassObject.
ComPtr<IClassFactory> MakeClassFactory(const ServedClass& served);

HRESULT GetClassObject(std::span<const ServedClass> classes, REFCLSID id, REFIID wanted, void** factory);

/// S_OK when no object, factory or lock is outstanding.
HRESULT CanUnloadNow();

/// Registers the classes as served by the module into which this code is linked, program or library. No threading
/// model is written, so the objects live on the client's main thread. SELFREG_E_CLASS when anything was not written.
HRESULT RegisterClasses(std::span<const ServedClass> classes);

} // namespace appfw
