#include "platform/appfw/automation/variant.h"

#include "platform/base/memory.h"

namespace appfw {
namespace {

Variant Coerce(const VARIANT& value, VARTYPE type)
{
    Variant converted;
    if (const HRESULT result = VariantChangeType(&converted, const_cast<VARIANT*>(&value), 0, type); FAILED(result))
        throw COleException(result == DISP_E_OVERFLOW || result == E_OUTOFMEMORY ? result : DISP_E_TYPEMISMATCH);
    return converted;
}

/// The conversion functions follow a reference without looking at it.
const VARIANT& Checked(const VARIANT& value)
{
    if ((value.vt & VT_BYREF) && !value.byref)
        throw COleException(DISP_E_TYPEMISMATCH);
    return value.vt == (VT_BYREF | VT_VARIANT) ? Checked(*value.pvarVal) : value;
}

} // namespace

Variant::Variant(bool value) : Variant()
{
    vt = VT_BOOL;
    boolVal = value ? VARIANT_TRUE : VARIANT_FALSE;
}

Variant::Variant(int16_t value) : Variant()
{
    vt = VT_I2;
    iVal = value;
}

Variant::Variant(int32_t value) : Variant()
{
    vt = VT_I4;
    lVal = value;
}

Variant::Variant(std::string_view text) : Variant()
{
    bstrVal = MakeBstr(text).Release();
    vt = VT_BSTR;
}

Variant::Variant(ComPtr<IUnknown> object) : Variant()
{
    vt = VT_UNKNOWN;
    punkVal = object.Detach();
}

Variant::Variant(VARTYPE type, void* reference) : Variant()
{
    vt = VT_BYREF | type;
    byref = reference;
}

Variant& Variant::operator=(Variant&& other) noexcept
{
    const VARIANT value = other.Detach();
    Clear();
    static_cast<VARIANT&>(*this) = value;
    return *this;
}

VARIANT Variant::Detach()
{
    const VARIANT value = *this;
    VariantInit(this);
    return value;
}

void Variant::Clear()
{
    // Passwords travel as ordinary text arguments, and the system keeps freed strings in a cache.
    if (vt == VT_BSTR)
        base::Wipe(bstrVal, SysStringByteLen(bstrVal));
    VariantClear(this);
}

template <>
bool ValueOf(const VARIANT& value)
{
    return Coerce(Checked(value), VT_BOOL).boolVal != VARIANT_FALSE;
}

template <>
int16_t ValueOf(const VARIANT& value)
{
    return Coerce(Checked(value), VT_I2).iVal;
}

template <>
int32_t ValueOf(const VARIANT& value)
{
    return Coerce(Checked(value), VT_I4).lVal;
}

template <>
std::string ValueOf(const VARIANT& value)
{
    return TextOf(Coerce(Checked(value), VT_BSTR).bstrVal);
}

template <>
Secret ValueOf(const VARIANT& value)
{
    constexpr char kUnassigned[] = "\x81";
    const Variant wide = Coerce(Checked(value), VT_BSTR);
    const int length = SysStringLen(wide.bstrVal);
    Secret secret{std::string(2 * length, '\0')};
    secret.text.resize(WideCharToMultiByte(CP_ACP, WC_NO_BEST_FIT_CHARS, wide.bstrVal, length, secret.text.data(),
                                           secret.text.size(), kUnassigned, nullptr));
    return secret;
}

template <>
ComPtr<IUnknown> ValueOf(const VARIANT& value)
{
    return ComPtr<IUnknown>(Coerce(Checked(value), VT_UNKNOWN).punkVal);
}

} // namespace appfw
