#include "setup/library/registry/settings_key.h"

#include "setup/library/registry/keys.h"

namespace setup {
namespace {

void ReadValue(const base::RegistryKey& key, const SettingsKey::Value& value)
{
    if (DWORD* const* number = std::get_if<DWORD*>(&value.field))
        **number = key.ReadDword(value.name).value_or(**number);
    else if (std::string* const* text = std::get_if<std::string*>(&value.field))
        **text = key.ReadString(value.name).value_or("");
    else
        *std::get<Strings*>(value.field) = key.ReadStrings(value.name).value_or(Strings());
}

LSTATUS WriteValue(const base::RegistryKey& key, const SettingsKey::Value& value)
{
    if (DWORD* const* number = std::get_if<DWORD*>(&value.field))
        return key.WriteDword(value.name, **number);
    if (std::string* const* text = std::get_if<std::string*>(&value.field))
        return key.WriteString(value.name, **text);
    return key.WriteStrings(value.name, *std::get<Strings*>(value.field));
}

} // namespace

LSTATUS SettingsKey::Read() const
{
    const auto key = OpenMachineKey(path);
    if (key) {
        for (const Value& value : values)
            ReadValue(key, value);
    }
    return key.OpenError();
}

LSTATUS SettingsKey::Write() const
{
    const auto key = CreateMachineKey(path);
    for (const Value& value : values) {
        if (const LSTATUS error = WriteValue(key, value))
            return error;
    }
    return ERROR_SUCCESS;
}

} // namespace setup
