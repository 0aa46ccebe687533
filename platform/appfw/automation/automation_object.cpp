/*
 * Answers IDispatch from the table that a derived class returns from Members(), without any type
 * information. A caller turns a name into an id, and Invoke finds that id in the table and runs
 * its put or call function. Exceptions are turned into result codes here, so none crosses the COM
 * boundary.
 */
#include "platform/appfw/automation/automation_object.h"

#include "platform/base/wide_strings.h"

#include <olectl.h>

namespace appfw {
namespace {

// Without an EXCEPINFO the caller gets the bare code. Otherwise the code travels inside it, and
// the caller must free the description.
HRESULT Raise(EXCEPINFO* exception, HRESULT code, const char* description)
{
    if (!exception)
        return code;
    *exception = {};
    exception->scode = code;
    exception->bstrDescription = MakeBstr(description).Release();
    return DISP_E_EXCEPTION;
}

/// Only the new value of a property may be named.
bool HasOtherNamedArguments(const DISPPARAMS& call, bool isPut)
{
    // A put may name one argument, the new value, or none at all; a method or a read may name
    // none.
    if (call.cNamedArgs == 0)
        return false;
    return !isPut || call.cNamedArgs > 1 || !call.rgdispidNamedArgs || call.rgdispidNamedArgs[0] != DISPID_PROPERTYPUT;
}

} // namespace

bool CAutomationObject::AlsoAnswers(REFIID id) const
{
    // Lets QueryInterface accept the id of the object's own dispatch interface. A failure while
    // reading the table counts as no.
    return ComGuarded([&] { return id == Members().Interface().id ? S_OK : S_FALSE; }) == S_OK;
}

HRESULT CAutomationObject::GetTypeInfoCount(UINT* count)
{
    if (!count)
        return E_POINTER;
    *count = 0;
    return S_OK;
}

HRESULT CAutomationObject::GetTypeInfo(UINT, LCID, ITypeInfo** information)
{
    if (!information)
        return E_POINTER;
    *information = nullptr;
    return DISP_E_BADINDEX;
}

HRESULT CAutomationObject::GetIDsOfNames(REFIID, LPOLESTR* names, UINT count, LCID, DISPID* ids)
{
    if (!names || !ids || count == 0 || !names[0])
        return E_INVALIDARG;
    return ComGuarded([&] {
        // Any further names are those of parameters, which have none.
        std::fill_n(ids, count, DISPID_UNKNOWN);
        ids[0] = Members().Interface().IdOf(base::Narrow(names[0]));
        // With two names the call fails even if the first is found, but its id is still filled in.
        return ids[0] != DISPID_UNKNOWN && count == 1 ? S_OK : DISP_E_UNKNOWNNAME;
    });
}

HRESULT CAutomationObject::Invoke(DISPID id, REFIID, LCID, WORD flags, DISPPARAMS* call, VARIANT* result,
                                  EXCEPINFO* exception, UINT* badArgument)
{
    if (!call || (call->cArgs > 0 && !call->rgvarg))
        return E_INVALIDARG;
    const bool isPut = flags & (DISPATCH_PROPERTYPUT | DISPATCH_PROPERTYPUTREF);
    if (HasOtherNamedArguments(*call, isPut))
        return DISP_E_NONAMEDARGS;

    return ComGuarded([&] {
        const DispatchMember* member = Members().Find(id);
        if (!member)
            return DISP_E_MEMBERNOTFOUND;
        // Only puts are told apart; methods and property reads both go to the member's call
        // function.
        if (isPut && !member->put)
            return Raise(exception, CTL_E_SETNOTSUPPORTED, "The property is read-only.");
        try {
            Variant value = (isPut ? member->put : member->call)(*this, *call);
            // Detach hands the value to the caller, who must clear it.
            if (result && !isPut)
                *result = value.Detach();
            return S_OK;
        } catch (const detail::BadArgument& failure) {
            // The index counts in rgvarg, which holds the arguments in reverse: the first of three
            // is number 2.
            if (badArgument && failure.argument)
                *badArgument = failure.argument - call->rgvarg;
            return failure.code;
        } catch (const COleException& failure) {
            // Caught apart from other runtime errors to keep its own code, where those become
            // E_FAIL.
            return Raise(exception, failure.Code(), failure.what());
        } catch (const std::runtime_error& failure) {
            return Raise(exception, E_FAIL, failure.what());
        }
    });
}

} // namespace appfw
