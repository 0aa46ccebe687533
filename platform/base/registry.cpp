#include "platform/base/registry.h"

#include "platform/base/strings.h"

#include <cstring>

namespace base {
namespace {

constexpr DWORD kLongestName = 16383;

std::span<const char> Characters(const RegistryKey::Value& value)
{
    return {reinterpret_cast<const char*>(value.data.data()), value.data.size()};
}

template <typename Enumerate>
std::vector<std::string> Names(Enumerate enumerate)
{
    std::vector<std::string> names;
    std::vector<char> name(kLongestName + 1);
    for (DWORD length = name.size(); enumerate(names.size(), name.data(), &length) == ERROR_SUCCESS;
         length = name.size())
        names.emplace_back(name.data(), length);
    return names;
}

} // namespace

RegistryKey RegistryKey::Open(HKEY parent, const std::string& path, REGSAM access)
{
    RegistryKey key;
    key.m_openError = RegOpenKeyExA(parent, path.c_str(), 0, access, key.m_key.Receive());
    return key;
}

RegistryKey RegistryKey::Create(HKEY parent, const std::string& path, REGSAM access)
{
    RegistryKey key;
    key.m_openError = RegCreateKeyExA(parent, path.c_str(), 0, nullptr, REG_OPTION_NON_VOLATILE, access, nullptr,
                                      key.m_key.Receive(), nullptr);
    return key;
}

LSTATUS RegistryKey::Read(const char* name, Value& value) const
{
    if (!m_key)
        return m_openError;
    DWORD size = MAX_PATH;
    LSTATUS error;
    do {
        value.data.resize(size);
        error = RegQueryValueExA(Get(), name, nullptr, &value.type, value.data.data(), &size);
    } while (error == ERROR_MORE_DATA);
    value.data.resize(error == ERROR_SUCCESS ? size : 0);
    return error;
}

std::optional<DWORD> RegistryKey::ReadDword(const char* name) const
{
    Value value;
    DWORD number = 0;
    if (Read(name, value) || (value.type != REG_DWORD && value.type != REG_BINARY) ||
        value.data.size() != sizeof number)
        return std::nullopt;
    std::memcpy(&number, value.data.data(), sizeof number);
    return number;
}

std::optional<std::string> RegistryKey::ReadString(const char* name) const
{
    Value value;
    if (Read(name, value) || (value.type != REG_SZ && value.type != REG_EXPAND_SZ))
        return std::nullopt;
    return std::string(TextIn(Characters(value)));
}

std::optional<std::vector<std::string>> RegistryKey::ReadStrings(const char* name) const
{
    Value value;
    if (Read(name, value) || value.type != REG_MULTI_SZ)
        return std::nullopt;
    std::vector<std::string> texts;
    for (const std::string_view text : Split({Characters(value).data(), value.data.size()}, '\0')) {
        if (text.empty())
            break;
        texts.emplace_back(text);
    }
    return texts;
}

std::optional<std::vector<uint8_t>> RegistryKey::ReadBinary(const char* name) const
{
    Value value;
    if (Read(name, value))
        return std::nullopt;
    return std::move(value.data);
}

LSTATUS RegistryKey::Write(const char* name, DWORD type, const void* data, size_t size) const
{
    return m_key ? RegSetValueExA(Get(), name, 0, type, static_cast<const BYTE*>(data), size) : m_openError;
}

LSTATUS RegistryKey::WriteDword(const char* name, DWORD value) const
{
    return Write(name, REG_DWORD, &value, sizeof value);
}

LSTATUS RegistryKey::WriteString(const char* name, const std::string& text, DWORD type) const
{
    return Write(name, type, text.c_str(), text.size() + 1);
}

LSTATUS RegistryKey::WriteStrings(const char* name, std::span<const std::string> texts) const
{
    std::string block;
    for (const std::string& text : texts)
        block.append(text).push_back('\0');
    return WriteString(name, block, REG_MULTI_SZ);
}

LSTATUS RegistryKey::DeleteValue(const char* name) const
{
    return m_key ? RegDeleteValueA(Get(), name) : m_openError;
}

std::vector<std::string> RegistryKey::SubkeyNames() const
{
    return Names([this](DWORD index, char* name, DWORD* length) {
        return RegEnumKeyExA(Get(), index, name, length, nullptr, nullptr, nullptr, nullptr);
    });
}

std::vector<std::string> RegistryKey::ValueNames() const
{
    return Names([this](DWORD index, char* name, DWORD* length) {
        return RegEnumValueA(Get(), index, name, length, nullptr, nullptr, nullptr, nullptr);
    });
}

} // namespace base
