#include "console/types/installed_types.h"

#include "console/plugin/settings.h"
#include "console/resources/resource.h"
#include "platform/base/guarded.h"
#include "platform/base/registry.h"
#include "platform/base/strings.h"

#include <ranges>

namespace console {
namespace {

using appfw::CBitmap;
using base::RegistryKey;

constexpr size_t kMostModules = 1000;
constexpr WORD kMostBitsOfPalette = 8;

struct OwnType {
    TypeId id;
    UINT smallImage;
    UINT largeImage;
};

/// The first gives image 0, which stands for whatever is unknown.
constexpr OwnType kOwnTypes[] = {
    {kUnknownType, IDB_UNKNOWN_SMALL, IDB_UNKNOWN_LARGE},
    {kDirectoryRootType, IDB_DIRECTORY_ROOT_SMALL, IDB_DIRECTORY_ROOT_LARGE},
    {kServersRootType, IDB_SERVERS_ROOT_SMALL, IDB_SERVERS_ROOT_LARGE},
    {kDirectoryPatternType, IDB_DIRECTORY_PATTERN_SMALL, IDB_DIRECTORY_PATTERN_LARGE},
    {kServerPatternType, IDB_SERVER_PATTERN_SMALL, IDB_SERVER_PATTERN_LARGE},
};

/// The greys of a bitmap with a palette become the system's button colours; one in full colour keeps its alpha.
CBitmap LoadModuleBitmap(const base::Library& module, DWORD id)
{
    if (!module || id == 0 || id > MAXWORD)
        return {};
    CBitmap bitmap(
        static_cast<HBITMAP>(LoadImageA(module.Get(), MAKEINTRESOURCEA(id), IMAGE_BITMAP, 0, 0, LR_CREATEDIBSECTION)));
    BITMAP format{};
    if (GetObjectA(bitmap.Get(), sizeof format, &format) && format.bmBitsPixel <= kMostBitsOfPalette)
        bitmap.Reset(CreateMappedBitmap(module.Get(), id, 0, nullptr, 0));
    return bitmap;
}

std::optional<TypeRecord> ReadModuleRecord(const std::string& keyName, UINT& nextCommand)
{
    const auto key = RegistryKey::Open(HKEY_LOCAL_MACHINE, keyName);
    RegistryKey::Value path;
    RegistryKey::Value typeId{.type = REG_DWORD};
    key.Read(record::kPath, path);
    if (path.type != REG_SZ || (key.Read(record::kTypeId, typeId) == ERROR_SUCCESS && typeId.type != REG_DWORD))
        return std::nullopt;

    TypeRecord type{.typeId = static_cast<int32_t>(key.ReadDword(record::kTypeId).value_or(kUnknownType)),
                    .categories = ParseCategories(key.ReadString(record::kCategories).value_or("")),
                    .description = key.ReadString(record::kDescription).value_or(""),
                    .path = key.ReadString(record::kPath).value_or("")};

    const base::Library module(LoadLibraryExA(type.path.c_str(), nullptr, LOAD_LIBRARY_AS_DATAFILE));
    const auto readButton = [&](const char* value, UINT& command, CBitmap& image) {
        if (const DWORD id = key.ReadDword(value).value_or(0)) {
            command = nextCommand++;
            image = LoadModuleBitmap(module, id);
        }
    };
    const auto readImage = [&](const char* value, UINT fallback) {
        CBitmap image = LoadModuleBitmap(module, key.ReadDword(value).value_or(0));
        return image ? std::move(image) : CBitmap::Load(fallback);
    };
    readButton(record::kCreatable, type.newCommand, type.newButton);
    readButton(record::kBrowseable, type.browseCommand, type.browseButton);
    type.smallImage = readImage(record::kSmallImage, IDB_MODULE_SMALL);
    type.largeImage = readImage(record::kLargeImage, IDB_MODULE_LARGE);
    return type;
}

std::vector<std::string> ModuleNames()
{
    return RegistryKey::Open(HKEY_LOCAL_MACHINE, kModulesKey).SubkeyNames();
}

} // namespace

CTypeList LoadInstalledTypes()
{
    CTypeList types;
    UINT nextCommand = ID_FIRST_TYPE_COMMAND;
    for (const OwnType& own : kOwnTypes) {
        types.Add({.typeId = own.id,
                   .newCommand = nextCommand++,
                   .browseCommand = nextCommand++,
                   .smallImage = CBitmap::Load(own.smallImage),
                   .largeImage = CBitmap::Load(own.largeImage)});
    }
    for (const std::string& name : ModuleNames()) {
        if (auto record = ReadModuleRecord(kModulesKey + name, nextCommand))
            types.Add(std::move(*record));
    }
    return types;
}

void RegisterInstalledModules()
{
    const std::vector<std::string> names = ModuleNames();
    for (const std::string& name : names | std::views::take(kMostModules)) {
        const auto path = RegistryKey::Open(HKEY_LOCAL_MACHINE, kModulesKey + name).ReadString(record::kPath);
        const base::Library module(path && !path->empty() ? LoadLibraryA(path->c_str()) : nullptr);
        if (const auto entry = base::FindExport<decltype(VevRegisterDLL)>(module.Get(), "VevRegisterDLL"))
            base::Guarded([&] { entry(kModulesKey, 0); });
    }
}

} // namespace console
