#include "client/programs/common/network_files_95.h"

#include "client/shared/settings.h"
#include "platform/base/strings.h"

namespace programs {

bool RunsFromNetworkFiles()
{
    base::RegistryKey::Value drive;
    if (client::Settings().Read("ORVEXFiles", drive) != ERROR_SUCCESS || drive.data.empty())
        return false;
    const char quotedPathStart[] = {'"', static_cast<char>(drive.data.front()), ':'};
    return base::StartsWithNoCase(GetCommandLineA(), {quotedPathStart, sizeof quotedPathStart});
}

} // namespace programs
