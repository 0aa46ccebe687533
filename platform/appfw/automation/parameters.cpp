#include "platform/appfw/automation/parameters.h"

namespace appfw::detail {
namespace {

bool IsVariable(const VARIANT& argument)
{
    return argument.vt == (VT_BYREF | VT_VARIANT);
}

/// A script that passes on a parameter of its own passes a reference to a reference.
const VARIANT& Innermost(const VARIANT& reference)
{
    const bool leadsOn = IsVariable(reference) && reference.pvarVal && (reference.pvarVal->vt & VT_BYREF);
    return leadsOn ? Innermost(*reference.pvarVal) : reference;
}

} // namespace

void RequireReference(const VARIANT& argument, VARTYPE type)
{
    const VARIANT& reference = Innermost(argument);
    if ((reference.vt != (VT_BYREF | type) && !IsVariable(reference)) || !reference.byref)
        throw BadArgument{DISP_E_TYPEMISMATCH, &argument};
}

void WriteThrough(const VARIANT& argument, Variant value)
{
    const VARIANT& reference = Innermost(argument);
    if (IsVariable(reference))
        VariantCopy(reference.pvarVal, &value);
    else if (value.vt == VT_I4)
        *reference.plVal = value.lVal;
    else if (value.vt == VT_I2)
        *reference.piVal = value.iVal;
    else
        *reference.pboolVal = value.boolVal;
}

BSTR BufferBehind(const VARIANT& argument)
{
    RequireReference(argument, VT_BSTR);
    const VARIANT& reference = Innermost(argument);
    if (!IsVariable(reference))
        return *reference.pbstrVal;
    if (reference.pvarVal->vt == VT_EMPTY)
        return nullptr;
    if (reference.pvarVal->vt != VT_BSTR)
        throw BadArgument{DISP_E_TYPEMISMATCH, &argument};
    return reference.pvarVal->bstrVal;
}

} // namespace appfw::detail
