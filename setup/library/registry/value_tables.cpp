#include "orvex/setup.h"
#include "platform/base/guarded.h"
#include "platform/base/registry.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace setup {
namespace {

using base::RegistryKey;
using Rows = std::span<const VEV_REG_VALUE>;

constexpr LONG kValueNotRead = 1;

Rows TableAt(const VEV_REG_VALUE* table)
{
    size_t count = 0;
    while (table && table[count].name)
        ++count;
    return {table, count};
}

Rows SingleRow(const VEV_REG_VALUE* entry)
{
    return {entry, entry ? 1u : 0u};
}

size_t TerminatorsOf(DWORD type)
{
    if (type == REG_MULTI_SZ)
        return 2;
    return type == REG_SZ || type == REG_EXPAND_SZ;
}

bool ReadRow(const RegistryKey& key, const VEV_REG_VALUE& row)
{
    const std::span buffer(static_cast<uint8_t*>(row.data), row.data ? row.length : 0);
    RegistryKey::Value value;
    const bool isRead = key.Read(row.name, value) == ERROR_SUCCESS && value.data.size() <= buffer.size();
    if (!isRead)
        value.data.clear();
    std::ranges::copy(value.data, buffer.begin());

    // Where the buffer is full, the terminators take the place of the last bytes.
    const size_t terminators = std::min(TerminatorsOf(row.type), buffer.size());
    std::ranges::fill(buffer.subspan(std::min(value.data.size(), buffer.size() - terminators), terminators), 0);
    return isRead;
}

LONG ReadRows(HKEY root, std::string_view subkey, Rows rows)
{
    const auto key = RegistryKey::Open(root, std::string(subkey), KEY_QUERY_VALUE);
    LONG result = key.OpenError();
    for (const VEV_REG_VALUE& row : key ? rows : Rows())
        result = ReadRow(key, row) ? ERROR_SUCCESS : kValueNotRead;
    return result;
}

LONG WriteRows(HKEY root, std::string_view subkey, Rows rows, bool overwrite)
{
    const std::string path(subkey);
    auto key = RegistryKey::Open(root, path, KEY_SET_VALUE);
    if (key && !overwrite)
        return ERROR_FILE_EXISTS;
    if (key.OpenError() == ERROR_FILE_NOT_FOUND)
        key = RegistryKey::Create(root, path, KEY_SET_VALUE);
    for (const VEV_REG_VALUE& row : rows) {
        if (const LSTATUS error = key.Write(row.name, row.type, row.data, row.length))
            return error;
    }
    return key.OpenError();
}

LONG DeleteRows(HKEY root, std::string_view subkey, Rows rows)
{
    const auto key = RegistryKey::Open(root, std::string(subkey), KEY_SET_VALUE);
    LONG result = key.OpenError();
    for (const VEV_REG_VALUE& row : rows)
        result = key.DeleteValue(row.name);
    return result;
}

template <typename... Arguments>
LONG Apply(LONG (*operation)(HKEY, std::string_view, Arguments...), HKEY root, const char* subkey,
           Arguments... arguments)
{
    return base::Guarded<LONG>(ERROR_NOT_ENOUGH_MEMORY,
                               [&] { return operation(root, base::OrEmpty(subkey), arguments...); });
}

} // namespace
} // namespace setup

using namespace setup;

LONG WINAPI RegistryConfigureKey(HKEY root, const char* subkey, const VEV_REG_VALUE* table, BOOL overwrite)
{
    return Apply(WriteRows, root, subkey, TableAt(table), overwrite != FALSE);
}

LONG WINAPI RegistryConfigureSingleKey(HKEY root, const char* subkey, const VEV_REG_VALUE* entry, BOOL overwrite)
{
    return Apply(WriteRows, root, subkey, SingleRow(entry), overwrite != FALSE);
}

LONG WINAPI RegistryReadKey(HKEY root, const char* subkey, const VEV_REG_VALUE* table)
{
    return Apply(ReadRows, root, subkey, TableAt(table));
}

LONG WINAPI RegistryReadSingleKey(HKEY root, const char* subkey, const VEV_REG_VALUE* entry)
{
    return Apply(ReadRows, root, subkey, SingleRow(entry));
}

LONG WINAPI RegistryDeleteValues(HKEY root, const char* subkey, const VEV_REG_VALUE* table)
{
    return Apply(DeleteRows, root, subkey, TableAt(table));
}

LONG WINAPI RegistryDeleteKey(HKEY root, const char* subkey)
{
    return RegDeleteKeyA(root, subkey);
}
