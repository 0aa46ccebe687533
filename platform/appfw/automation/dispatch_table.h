// What serves each member of an automation interface:
//
//     static const DispatchTable kTable{ILoggedIn, {
//         Property("UserName", &CLoggedIn::UserName),
//         Method("Login", &CLoggedIn::Login),
//     }};
//
// A handler is a member function, a lambda whose first parameter is the object, or (to read a property) a field.
// Its parameters say what callers must pass: bool, int16_t, int32_t, const std::string& and const VARIANT& by value;
// bool&, int16_t&, int32_t& and TextBuffer by reference. It returns nothing or what a Variant can be made of.
#pragma once

#include "platform/appfw/automation/dispatch_interface.h"
#include "platform/appfw/automation/parameters.h"

#include <functional>
#include <map>
#include <tuple>
#include <vector>

namespace appfw {

class CAutomationObject;

using DispatchHandler = std::function<Variant(CAutomationObject&, const DISPPARAMS&)>;

struct DispatchMember {
    std::string_view name;
    DispatchHandler call; ///< runs a method or reads a property
    DispatchHandler put;
};
using DispatchMembers = std::vector<DispatchMember>;

namespace detail {

template <typename Result, typename Object, typename... Type>
struct Signature {
    template <typename Function, size_t... kIndex>
    static Variant Call(const Function& function, Object& object, const DISPPARAMS& call,
                        std::index_sequence<kIndex...>)
    {
        if (call.cArgs != sizeof...(Type))
            throw BadArgument{DISP_E_BADPARAMCOUNT, nullptr};
        // Arguments arrive last first.
        std::tuple<Parameter<Type>...> parameters{call.rgvarg[sizeof...(Type) - 1 - kIndex]...};
        Variant result;
        if constexpr (std::is_void_v<Result>)
            std::invoke(function, object, std::get<kIndex>(parameters).value...);
        else
            result = Variant(std::invoke(function, object, std::get<kIndex>(parameters).value...));
        (std::get<kIndex>(parameters).Finish(), ...);
        return result;
    }

    template <typename Function>
    static DispatchHandler Bind(Function function)
    {
        return [function](auto& object, const DISPPARAMS& call) {
            return Call(function, dynamic_cast<Object&>(object), call, std::index_sequence_for<Type...>());
        };
    }
};

template <typename Result, typename Object, typename... Type>
Signature<Result, Object, Type...> SignatureOf(Result (Object::*)(Type...));
template <typename Result, typename Object, typename... Type>
Signature<Result, Object, Type...> SignatureOf(Result (Object::*)(Type...) const);
template <typename Field, typename Object>
requires(!std::is_function_v<Field>) Signature<Field, Object> SignatureOf(Field Object::*);
template <typename Result, typename Lambda, typename Object, typename... Type>
Signature<Result, Object, Type...> SignatureOfLambda(Result (Lambda::*)(Object&, Type...) const);
template <typename Lambda>
decltype(SignatureOfLambda(&Lambda::operator())) SignatureOf(Lambda);

template <typename Function>
DispatchHandler Bind(Function function)
{
    return decltype(SignatureOf(function))::Bind(function);
}

} // namespace detail

template <typename Function>
DispatchMember Method(std::string_view name, Function function)
{
    return {name, detail::Bind(function), {}};
}

/// A write is answered with the "set not supported" dispatch exception.
template <typename Getter>
DispatchMember Property(std::string_view name, Getter getter)
{
    return {name, detail::Bind(getter), {}};
}

/// The getter of an indexed property takes the index; its setter takes the index and then the value.
template <typename Getter, typename Setter>
DispatchMember Property(std::string_view name, Getter getter, Setter setter)
{
    return {name, detail::Bind(getter), detail::Bind(setter)};
}

class DispatchTable {
public:
    /// Each member of the interface is served by the first entry of its name. The entries in `shared` are those of
    /// base classes, and the interface need not have them all. Throws std::logic_error when a member is left without.
    DispatchTable(const DispatchInterface& dispatch, const DispatchMembers& own,
                  std::initializer_list<DispatchMembers> shared = {});

    const DispatchInterface& Interface() const { return m_interface; }
    /// Null when the interface has no such member.
    const DispatchMember* Find(DISPID id) const;

private:
    void Add(const DispatchMembers& members);

    const DispatchInterface& m_interface;
    std::map<DISPID, DispatchMember> m_members;
};

} // namespace appfw
