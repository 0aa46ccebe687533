#include "platform/appfw/automation/dispatch_driver.h"

#include "platform/appfw/automation/guid_text.h"
#include "platform/base/library.h"
#include "platform/base/registry.h"
#include "platform/base/wide_strings.h"

namespace appfw {
namespace {

/// Each request may cross to another thread, so ask for several items at once.
constexpr ULONG kItemsPerRequest = 15;

[[noreturn]] void Rethrow(EXCEPINFO& exception)
{
    if (exception.pfnDeferredFillIn)
        exception.pfnDeferredFillIn(&exception);
    const Bstr source(exception.bstrSource), description(exception.bstrDescription), help(exception.bstrHelpFile);
    const HRESULT code = exception.scode ? exception.scode : MAKE_HRESULT(1, FACILITY_CONTROL, exception.wCode);
    throw COleDispatchException(code, TextOf(description.Get()));
}

/// COM would run an object without a threading model on the main thread, whose windows then wait with every call.
ComPtr<IDispatch> CreateOnThisThread(REFCLSID id)
{
    const auto key = base::RegistryKey::Open(HKEY_CLASSES_ROOT, "CLSID\\" + GuidText(id) + "\\InprocServer32");
    const std::string path = key.ReadString("").value_or("");
    // The library stays loaded, since its objects are not known to COM.
    const HMODULE library =
        path.empty() ? nullptr : LoadLibraryExA(path.c_str(), nullptr, LOAD_WITH_ALTERED_SEARCH_PATH);
    const auto getClassObject = base::FindExport<decltype(DllGetClassObject)>(library, "DllGetClassObject");

    ComPtr<IClassFactory> factory;
    ComPtr<IDispatch> object;
    if (getClassObject && SUCCEEDED(getClassObject(id, IID_IClassFactory, factory.ReceiveUntyped())))
        factory->CreateInstance(nullptr, IID_IDispatch, object.ReceiveUntyped());
    return object;
}

} // namespace

ComPtr<IDispatch> Connect(const char* progId)
{
    CLSID id;
    if (FAILED(CLSIDFromProgID(base::Widen(progId).c_str(), &id)))
        return {};

    ComPtr<IUnknown> running;
    GetActiveObject(id, nullptr, running.Receive());
    ComPtr<IDispatch> object = running.As<IDispatch>();
    if (!object)
        object = CreateOnThisThread(id);
    if (!object)
        CoCreateInstance(id, nullptr, CLSCTX_LOCAL_SERVER, IID_IDispatch, object.ReceiveUntyped());
    return object;
}

std::vector<Variant> ItemsOf(IEnumVARIANT& enumerator)
{
    std::vector<Variant> items;
    // A short answer may be a failure in the middle of a request, so only an empty one is the end.
    ULONG fetched = 0;
    do {
        const size_t before = items.size();
        items.resize(before + kItemsPerRequest);
        if (const HRESULT result = enumerator.Next(kItemsPerRequest, &items[before], &fetched); FAILED(result))
            throw COleException(result);
        items.resize(before + std::min(fetched, kItemsPerRequest));
    } while (fetched > 0);
    return items;
}

Variant CDispatchDriver::Invoke(DISPID id, WORD flags, std::span<Variant> arguments) const
{
    std::ranges::reverse(arguments);
    const bool isPut = flags == DISPATCH_PROPERTYPUT;
    DISPID newValue = DISPID_PROPERTYPUT;
    DISPPARAMS call{arguments.data(), isPut ? &newValue : nullptr, arguments.size(), isPut ? 1u : 0u};

    Variant value;
    EXCEPINFO exception{};
    UINT badArgument = 0;
    const HRESULT result = m_object->Invoke(id, IID_NULL, LOCALE_USER_DEFAULT, flags, &call, isPut ? nullptr : &value,
                                            &exception, &badArgument);
    if (result == DISP_E_EXCEPTION)
        Rethrow(exception);
    if (FAILED(result))
        throw COleException(result);
    return value;
}

} // namespace appfw
