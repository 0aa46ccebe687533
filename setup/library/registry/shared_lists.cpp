#include "setup/library/registry/shared_lists.h"

#include "platform/base/strings.h"
#include "setup/library/registry/keys.h"

#include <algorithm>

namespace setup {
namespace {

/// The value's bytes whatever its type, since other installers are careless with that.
std::optional<std::string> ReadRaw(const std::string& subkey, const char* name)
{
    base::RegistryKey::Value value;
    const LSTATUS error = OpenMachineKey(subkey).Read(name, value);
    if (error && error != ERROR_FILE_NOT_FOUND)
        return std::nullopt;
    return std::string(value.data.begin(), value.data.end());
}

std::optional<Strings> ReadMultiString(const std::string& subkey, const char* name)
{
    const auto raw = ReadRaw(subkey, name);
    return raw ? std::optional(SplitList(*raw, '\0')) : std::nullopt;
}

bool WriteMultiString(const std::string& subkey, const char* name, const Strings& list)
{
    const auto key = CreateMachineKey(subkey);
    return (list.empty() ? key.Write(name, REG_MULTI_SZ, "\0", 2) : key.WriteStrings(name, list)) == ERROR_SUCCESS;
}

bool Remove(Strings& list, std::string_view text)
{
    return std::erase_if(list, [&](const std::string& element) { return base::EqualsNoCase(element, text); }) > 0;
}

} // namespace

bool AddToMultiString(const std::string& subkey, const char* name, const std::string& text)
{
    auto list = ReadMultiString(subkey, name);
    if (!list || Contains(*list, text))
        return false;
    list->push_back(text);
    return WriteMultiString(subkey, name, *list);
}

void RemoveFromMultiString(const std::string& subkey, const char* name, std::string_view text)
{
    if (auto list = ReadMultiString(subkey, name); list && Remove(*list, text))
        WriteMultiString(subkey, name, *list);
}

std::optional<Strings> ReadCommaList(const std::string& subkey, const char* name)
{
    const auto raw = ReadRaw(subkey, name);
    return raw ? std::optional(SplitList(base::TextIn(*raw), ',')) : std::nullopt;
}

void WriteCommaList(const std::string& subkey, const char* name, const Strings& list)
{
    CreateMachineKey(subkey).WriteString(name, base::Join(list, ","));
}

void EditCommaList(const std::string& subkey, const char* name, const std::string& text, bool append)
{
    auto list = ReadCommaList(subkey, name);
    if (!list || (!Remove(*list, text) && !append))
        return;
    if (append)
        list->push_back(text);
    WriteCommaList(subkey, name, *list);
}

Strings SplitList(std::string_view text, char separator)
{
    Strings list;
    for (const std::string_view piece : base::Split(text, separator)) {
        if (const std::string_view element = base::Trim(piece); !element.empty())
            list.emplace_back(element);
    }
    return list;
}

bool Contains(const Strings& list, std::string_view text)
{
    return std::ranges::any_of(list, [&](const std::string& element) { return base::EqualsNoCase(element, text); });
}

} // namespace setup
