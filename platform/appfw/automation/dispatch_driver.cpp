#include "platform/appfw/automation/dispatch_driver.h"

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
        CoCreateInstance(id, nullptr, CLSCTX_INPROC_SERVER | CLSCTX_LOCAL_SERVER, IID_IDispatch,
                         object.ReceiveUntyped());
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
