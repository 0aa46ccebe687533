#include "client/support/common/resource_folder.h"

#include "client/support/common/edition.h"
#include "orvex/client_common.h"
#include "platform/base/files.h"
#include "platform/base/guarded.h"
#include "platform/base/library.h"
#include "platform/base/strings.h"

namespace common {
namespace {

using base::RegistryKey;

constexpr char kProductKey[] = "SOFTWARE\\Tolmar";
constexpr char kSetupKey[] = "SOFTWARE\\Tolmar\\Setup";
/// Nothing loads from here, so the user is shown it and can type something better.
constexpr char kNoSetupFolder[] = "\\$badpath";

struct Home {
    std::string recorded;
    /// Where the client lies in it.
    const char* subfolder = "";
};

std::optional<Home> ReadHome()
{
    if (const auto home = RegistryKey::Open(HKEY_LOCAL_MACHINE, kProductKey).ReadString("Home"))
        return Home{*home};
    const auto home = AdministrationHome();
    return home ? std::optional(Home{*home, "\\Vev"}) : std::nullopt;
}

std::string InstalledFolder(const Home& home)
{
    const std::string resources = home.recorded + home.subfolder + "\\Resource\\";
    const auto location = ReadLocation(RegistryKey::Open(HKEY_CURRENT_USER, kProductKey));
    // A later installation may have left the user's language out.
    if (location && base::FolderExists(resources + *location))
        return resources + *location;
    return resources + ReadLocation(RegistryKey::Open(HKEY_LOCAL_MACHINE, kProductKey)).value_or(kDefaultLocation);
}

std::string SetupFolder()
{
    const auto setup = RegistryKey::Open(HKEY_LOCAL_MACHINE, kSetupKey);
    if (!setup)
        return kNoSetupFolder;
    return setup.ReadString("SetupPath").value_or(kNoSetupFolder) + "\\" + SetupLocation(setup);
}

} // namespace

std::optional<std::string> ReadLocation(const RegistryKey& key, size_t longest)
{
    const auto location = key.ReadString("Location");
    return location && location->size() <= longest ? location : std::nullopt;
}

std::string ResourceFolder()
{
    if (ProgramIs("GUISETUP.EXE") || ProgramIs("REVTHUNK.EXE"))
        return SetupFolder();
    const auto home = ReadHome();
    return home ? InstalledFolder(*home) : base::SystemFolder();
}

bool ProgramIs(std::string_view fileName)
{
    return base::EqualsNoCase(base::FileNameOf(base::ModulePath()), fileName);
}

} // namespace common

BOOL WINAPI GetOrvexResourcePath(char* buffer, DWORD* size)
{
    if (!buffer || !size)
        return FALSE;
    const std::span<char> path(buffer, *size);
    const bool found = base::Guarded(false, [&] {
        const auto home = common::ReadHome();
        if (!home)
            return false;
        *size = home->recorded.size() + 1;
        return base::CopyText(path, common::InstalledFolder(*home));
    });
    if (!found)
        base::CopyText(path, "");
    return found;
}
