#include "platform/base/library.h"

#include "platform/base/wide_strings.h"

extern "C" IMAGE_DOS_HEADER __ImageBase;

namespace base {

HMODULE ThisModule()
{
    return reinterpret_cast<HMODULE>(&__ImageBase);
}

std::string ModulePath(HMODULE module)
{
    char path[MAX_PATH];
    const std::string name(path, GetModuleFileNameA(module, path, sizeof path));
    // Wine leaves this of a network path's native form in place of its two backslashes.
    constexpr std::string_view kNetworkPrefix = "UNC\\";
    return name.starts_with(kNetworkPrefix) ? "\\\\" + name.substr(kNetworkPrefix.size()) : name;
}

std::string LoadText(HMODULE module, UINT id)
{
    // With a size of 0 the call points at the resource itself, whatever its length.
    const wchar_t* text = nullptr;
    const int length = LoadStringW(module, id, reinterpret_cast<wchar_t*>(&text), 0);
    return length > 0 ? Narrow({text, static_cast<size_t>(length)}) : std::string();
}

} // namespace base
