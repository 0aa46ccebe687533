#include "client/programs/common/settings_95.h"

#include "platform/base/strings.h"

namespace programs {

base::RegistryKey ClientSettings()
{
    return base::RegistryKey::Open(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar\\Vev\\Client");
}

std::optional<std::string> ProgramFolder()
{
    const auto folder = ClientSettings().ReadString("DestDir");
    return folder && !folder->empty() ? folder : std::nullopt;
}

bool RunsFromNetworkFiles()
{
    base::RegistryKey::Value drive;
    if (ClientSettings().Read("ORVEXFiles", drive) != ERROR_SUCCESS || drive.data.empty())
        return false;
    const char quotedPathStart[] = {'"', static_cast<char>(drive.data.front()), ':'};
    return base::StartsWithNoCase(GetCommandLineA(), {quotedPathStart, sizeof quotedPathStart});
}

} // namespace programs
