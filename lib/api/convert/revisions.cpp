#include "orvex/convert.h"
#include "orvex/setup.h"
#include "platform/base/late_call.h"

#include <cstdio>

namespace {

/// The last two digits of a revision count beta builds below this, and releases from it on.
constexpr uint32_t kFirstRelease = 50;

int WriteVersion(char* text, size_t size, uint32_t major, uint32_t number)
{
    const uint32_t build = number % 100;
    return std::snprintf(text, size, "%u.%2.2u (%s%u)", major, number / 100 % 100, build < kFirstRelease ? "Beta-" : "",
                         build % kFirstRelease);
}

/// The client for Windows 95 has no such library, and its installer may write numbers as binary values.
uint32_t VersionWithoutSetupLibrary()
{
    uint32_t version;
    DWORD size = sizeof version;
    const LSTATUS error =
        RegGetValueA(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar", "Version", RRF_RT_DWORD, nullptr, &version, &size);
    return error ? 0 : version;
}

} // namespace

int WINAPI VevConvRevToAscii(uint32_t revision, char text[VEV_REVISION_TEXT_SIZE])
{
    return text ? WriteVersion(text, VEV_REVISION_TEXT_SIZE, revision / 10000 % 100, revision) : 0;
}

uint32_t WINAPI VevGetClientVersionNumber()
{
    const base::LateCall<decltype(GetClientVersion)> getVersion(VEV_SETUP_LIBRARY, "GetClientVersion");
    return getVersion ? getVersion() : VersionWithoutSetupLibrary();
}

uint32_t WINAPI VevGetClientVersionString(char text[VEV_VERSION_TEXT_SIZE])
{
    const uint32_t version = VevGetClientVersionNumber();
    if (text)
        WriteVersion(text, VEV_VERSION_TEXT_SIZE, version / 10000, version);
    return version;
}
