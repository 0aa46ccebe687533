#include "modules/framework/registration.h"

#include "platform/base/registry.h"

namespace modules {
namespace {

namespace value = console::record;

std::string BelowMachineRoot(std::string_view key)
{
    constexpr std::string_view kRoot = "\\HKEY_LOCAL_MACHINE\\";
    const size_t root = key.find(kRoot);
    return std::string(root == key.npos ? key : key.substr(root + kRoot.size()));
}

void Write(const std::string& keyName, const TypeRecord& record, const std::optional<std::string>& path)
{
    const auto key = base::RegistryKey::Create(HKEY_LOCAL_MACHINE, keyName);
    key.WriteDword(value::kTypeId, record.type);
    key.WriteString(value::kCategories, record.categories);
    key.WriteString(value::kDescription, appfw::LoadText(record.description));
    key.WriteDword(value::kLargeImage, record.largeImage);
    key.WriteDword(value::kSmallImage, record.smallImage);
    if (path)
        key.WriteString(value::kPath, *path);
    key.WriteDword(value::kCreatable, record.newButton);
    key.WriteDword(value::kBrowseable, record.browseButton);
}

} // namespace

void Register(const ModuleDescription& module, std::string_view key)
{
    const std::string parent = BelowMachineRoot(key);
    const std::string ownKey = parent + appfw::ThisModule().Name();
    const auto path = base::RegistryKey::Create(HKEY_LOCAL_MACHINE, ownKey).ReadString(value::kPath);
    if (!path && module.needsPath)
        return;
    Write(ownKey, module.record, path);
    for (const FurtherType& type : module.furtherTypes)
        Write(parent + type.key, type.record, path);
}

} // namespace modules
