#include "platform/appfw/texts.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>

namespace appfw {

std::string detail::FormatUnchecked(const char* format, ...)
{
    va_list values;
    va_start(values, format);
    std::string text(std::max(std::vsnprintf(nullptr, 0, format, values), 0), '\0');
    va_end(values);

    va_start(values, format);
    std::vsnprintf(text.data(), text.size() + 1, format, values);
    va_end(values);
    return text;
}

std::string Substitute(std::string_view pattern, std::initializer_list<std::string_view> values)
{
    std::string text;
    for (size_t i = 0; i < pattern.size(); ++i) {
        const size_t index = i + 1 < pattern.size() ? pattern[i + 1] - '1' : values.size();
        if (pattern[i] == '%' && index < values.size()) {
            text += values.begin()[index];
            ++i;
        } else {
            text += pattern[i];
        }
    }
    return text;
}

} // namespace appfw
