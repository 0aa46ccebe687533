// Turns the arguments of a dispatch call into the parameters of a C++ function. Only dispatch_table.h needs this.
#pragma once

#include "platform/appfw/automation/variant.h"
#include "platform/base/memory.h"

namespace appfw::detail {

/// An argument that cannot serve as its parameter.
struct BadArgument {
    HRESULT code;
    const VARIANT* argument;
};

template <typename T>
T Read(const VARIANT& argument)
{
    try {
        return ValueOf<T>(argument);
    } catch (const COleException& failure) {
        throw BadArgument{failure.Code(), &argument};
    }
}

/// A reference must be to exactly this type, or to a script's variable, which takes any.
void RequireReference(const VARIANT& argument, VARTYPE type);
void WriteThrough(const VARIANT& reference, Variant value);
BSTR BufferBehind(const VARIANT& reference);

/// Holds one parameter during the call. `Finish` hands a changed value back to the caller.
template <typename T>
struct Parameter {
    explicit Parameter(const VARIANT& argument) : value(Read<T>(argument)) {}
    void Finish() {}

    T value;
};

template <>
struct Parameter<const std::string&> {
    explicit Parameter(const VARIANT& argument) : value(Read<std::string>(argument)) {}
    ~Parameter() { base::Wipe(value.data(), value.size()); }
    void Finish() {}

    std::string value;
};

template <>
struct Parameter<const Secret&> {
    explicit Parameter(const VARIANT& argument) : value(Read<Secret>(argument)) {}
    ~Parameter() { base::Wipe(value.text.data(), value.text.size()); }
    void Finish() {}

    Secret value;
};

template <>
struct Parameter<const VARIANT&> {
    explicit Parameter(const VARIANT& argument) : value(argument) {}
    void Finish() {}

    const VARIANT& value;
};

template <>
struct Parameter<TextBuffer> {
    explicit Parameter(const VARIANT& argument) : value(BufferBehind(argument)) {}
    void Finish() {}

    TextBuffer value;
};

template <typename T>
struct Parameter<T&> {
    explicit Parameter(const VARIANT& argument) : reference(argument)
    {
        RequireReference(argument, Variant(T()).vt);
        value = Read<T>(argument);
    }
    void Finish() { WriteThrough(reference, value); }

    const VARIANT& reference;
    T value;
};

} // namespace appfw::detail
