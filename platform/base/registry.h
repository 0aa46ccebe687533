#pragma once

#include "platform/base/handle.h"

#include <optional>
#include <span>
#include <string>
#include <vector>

namespace base {

/// An open registry key. A key that could not be opened tests false, reads nothing and refuses writes with the
/// error of the opening, so callers need not check before use. Writes return a Win32 error code.
class RegistryKey {
public:
    struct Value {
        DWORD type = REG_NONE;
        std::vector<uint8_t> data;
    };

    RegistryKey() = default;
    static RegistryKey Open(HKEY parent, const std::string& path, REGSAM access = KEY_READ);
    static RegistryKey Create(HKEY parent, const std::string& path, REGSAM access = KEY_READ | KEY_WRITE);

    explicit operator bool() const { return static_cast<bool>(m_key); }
    HKEY Get() const { return m_key.Get(); }
    LSTATUS OpenError() const { return m_openError; }

    /// A value of any type and size. Unlike the typed reads it tells a missing value from one that cannot be read.
    LSTATUS Read(const char* name, Value& value) const;
    std::optional<DWORD> ReadDword(const char* name) const;
    /// A REG_SZ or REG_EXPAND_SZ value, not expanded.
    std::optional<std::string> ReadString(const char* name) const;
    std::optional<std::vector<std::string>> ReadStrings(const char* name) const;
    std::optional<std::vector<uint8_t>> ReadBinary(const char* name) const;

    LSTATUS Write(const char* name, DWORD type, const void* data, size_t size) const;
    LSTATUS WriteDword(const char* name, DWORD value) const;
    LSTATUS WriteString(const char* name, const std::string& text, DWORD type = REG_SZ) const;
    LSTATUS WriteStrings(const char* name, std::span<const std::string> texts) const;
    LSTATUS DeleteValue(const char* name) const;

    std::vector<std::string> SubkeyNames() const;
    std::vector<std::string> ValueNames() const;

private:
    Handle<HKEY, RegCloseKey> m_key;
    LSTATUS m_openError = ERROR_INVALID_HANDLE;
};

} // namespace base
