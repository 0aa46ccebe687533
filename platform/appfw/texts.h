// Texts from the caller's string table.
#pragma once

#include "platform/appfw/module.h"

#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace appfw {

/// A list of names that one library fills for another.
using CStringList = std::vector<std::string>;

namespace detail {

std::string FormatUnchecked(const char* format, ...);

template <typename T>
auto Printable(const T& value)
{
    if constexpr (requires { value.c_str(); }) {
        return value.c_str();
    } else {
        static_assert(std::is_scalar_v<std::decay_t<T>>, "printf takes numbers and terminated strings");
        return value;
    }
}

} // namespace detail

static inline std::string LoadText(UINT id)
{
    return ThisModule().LoadText(id);
}

/// A string of the table as a printf format; %s also takes a std::string.
template <typename... Values>
static std::string FormatText(UINT id, const Values&... values)
{
    return detail::FormatUnchecked(LoadText(id).c_str(), detail::Printable(values)...);
}

/// Replaces %1 to %9.
std::string Substitute(std::string_view pattern, std::initializer_list<std::string_view> values);

/// A string of the table with %1 to %9 replaced.
template <typename... Values>
static std::string SubstituteText(UINT id, const Values&... values)
{
    return Substitute(LoadText(id), {values...});
}

/// A parameter that is given either as a text or as the id of one in the caller's string table.
class Text {
public:
    Text(UINT id, const Module& module = ThisModule()) : m_text(module.LoadText(id)) {}
    Text(std::string text) : m_text(std::move(text)) {}
    Text(std::string_view text) : m_text(text) {}
    Text(const char* text) : m_text(text ? text : "") {}

    const std::string& str() const { return m_text; }
    const char* c_str() const { return m_text.c_str(); }

private:
    std::string m_text;
};

} // namespace appfw
