// The owner of a VARIANT, and the conversions between it and the C++ types that members take and return.
#pragma once

#include "platform/appfw/automation/bstr.h"
#include "platform/appfw/automation/ole_exception.h"

#include <cstdint>

namespace appfw {

/// A password as a parameter. A character that the ANSI code page lacks becomes one that no password may hold, where
/// other texts get a likeness or a question mark.
struct Secret {
    std::string text;
};

/// A VARIANT_BOOL to be passed by reference, which its type alone cannot tell from a 16-bit number.
struct BoolReference {
    VARIANT_BOOL* value;
};

/// Has the layout of a VARIANT, so that an array of them can be a call's arguments.
class Variant : public VARIANT {
public:
    Variant() { VariantInit(this); }
    Variant(bool value);
    Variant(int16_t value);
    Variant(int32_t value);
    Variant(std::string_view text);
    Variant(const std::string& text) : Variant(std::string_view(text)) {}
    Variant(const char* text) : Variant(std::string_view(text)) {}
    Variant(ComPtr<IUnknown> object);

    // By reference.
    Variant(int16_t* value) : Variant(VT_I2, value) {}
    Variant(int32_t* value) : Variant(VT_I4, value) {}
    Variant(BSTR* text) : Variant(VT_BSTR, text) {}
    Variant(CBstrBuffer& buffer) : Variant(static_cast<BSTR*>(buffer)) {}
    Variant(BoolReference flag) : Variant(VT_BOOL, flag.value) {}
    /// Any other pointer would pass for a Boolean.
    Variant(const void*) = delete;

    Variant(Variant&& other) noexcept : VARIANT(other.Detach()) {}
    Variant& operator=(Variant&& other) noexcept;
    ~Variant() { Clear(); }

    /// Gives the value up without clearing it.
    VARIANT Detach();

private:
    Variant(VARTYPE type, void* reference);
    void Clear();
};
static_assert(sizeof(Variant) == sizeof(VARIANT));

/// The value as a bool, int16_t, int32_t, std::string or ComPtr<IUnknown>, by automation's rules of coercion.
/// Throws COleException when there is no such conversion.
template <typename T>
T ValueOf(const VARIANT& value) = delete;
template <>
bool ValueOf(const VARIANT& value);
template <>
int16_t ValueOf(const VARIANT& value);
template <>
int32_t ValueOf(const VARIANT& value);
template <>
std::string ValueOf(const VARIANT& value);
template <>
Secret ValueOf(const VARIANT& value);
template <>
ComPtr<IUnknown> ValueOf(const VARIANT& value);

} // namespace appfw
