#include "orvex/setup.h"
#include "platform/base/guarded.h"
#include "setup/library/install/install_set.h"
#include "setup/library/registry/keys.h"

#include <cstdio>

namespace {

constexpr DWORD kMajorUnit = 10000;
constexpr DWORD kMinorUnit = 100;
/// Lower builds are betas.
constexpr int kFirstRelease = 50;

} // namespace

using namespace setup;

DWORD WINAPI GetClientVersion()
{
    return base::Guarded<DWORD>(0, [] { return OpenMachineKey(kProductKey).ReadDword("Version").value_or(0); });
}

DWORD WINAPI GetIniVersion()
{
    return base::Guarded<DWORD>(0, [] {
        // The file holds the build as it is stored, not as it is shown.
        int major = 0, minor = 0, build = 0;
        std::sscanf(CurrentSetupIni().Text("install", "version", "0.00(0)").c_str(), "%d .%d (%d", &major, &minor,
                    &build);
        return major * kMajorUnit + minor * kMinorUnit + build;
    });
}

int WINAPI VersionToString(DWORD version, char* text)
{
    if (!text)
        return 0;
    const int major = version / kMajorUnit;
    const int minor = version % kMajorUnit / kMinorUnit;
    const int build = version % kMinorUnit;
    return build >= kFirstRelease
               ? std::snprintf(text, VEV_CLIENT_VERSION_SIZE, "%d.%02d(%d)", major, minor, build - kFirstRelease)
               : std::snprintf(text, VEV_CLIENT_VERSION_SIZE, "%d.%02d (Beta-%d)", major, minor, build);
}

LONG WINAPI GetPatchList(char* buffer, DWORD size)
{
    if (!buffer || size < 2)
        return ERROR_INVALID_PARAMETER;
    buffer[0] = buffer[1] = '\0';
    return base::Guarded<LONG>(ERROR_NOT_ENOUGH_MEMORY, [&]() -> LONG {
        const auto patches = OpenMachineKey(kPatchesKey);
        size_t used = 0;
        for (const std::string& name : patches.SubkeyNames()) {
            if (used + name.size() + 2 > size)
                return ERROR_MORE_DATA;
            used += name.copy(buffer + used, name.size()) + 1;
            buffer[used - 1] = buffer[used] = '\0';
        }
        return patches.OpenError();
    });
}
