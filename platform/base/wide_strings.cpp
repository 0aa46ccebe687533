#include "platform/base/wide_strings.h"

#include <windows.h>

namespace base {

std::wstring Widen(std::string_view text)
{
    std::wstring wide(text.size(), L'\0');
    wide.resize(MultiByteToWideChar(CP_ACP, 0, text.data(), text.size(), wide.data(), wide.size()));
    return wide;
}

std::string Narrow(std::wstring_view text)
{
    const auto convert = [&](char* buffer, int size) {
        return WideCharToMultiByte(CP_ACP, 0, text.data(), text.size(), buffer, size, nullptr, nullptr);
    };
    std::string narrow(convert(nullptr, 0), '\0');
    convert(narrow.data(), narrow.size());
    return narrow;
}

} // namespace base
