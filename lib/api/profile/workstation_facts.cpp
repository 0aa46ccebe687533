#include "lib/api/profile/workstation_facts.h"

#include "lib/api/profile/syntax.h"
#include "lib/wire/port.h"
#include "orvex/sockets.h"
#include "platform/base/registry.h"

namespace api::profile {
namespace {

constexpr char kClientKey[] = "SOFTWARE\\Tolmar\\Vev\\Client";

DWORD TimeProbes(uint32_t socket, const VEV_PORT& own)
{
    constexpr uint16_t kDiscardPort = 254;
    constexpr int kProbes = 5;
    const DWORD start = GetTickCount();
    for (int i = 0; i < kProbes; ++i) {
        uint8_t data[2] = {};
        VEV_SOCKET_REQ request{.socket = socket,
                               .data = data,
                               .length = sizeof data,
                               .flags = VEV_SOCKET_DIRECTED,
                               .peer = wire::ServerPort(wire::AddressOf(own).network, kDiscardPort),
                               .kind = VEV_DATAGRAM_DATA};
        VevSocketSend(&request);
    }
    return GetTickCount() - start;
}

} // namespace

std::string CommandPrefix()
{
    return UsablePrefix(
        base::RegistryKey::Open(HKEY_LOCAL_MACHINE, kClientKey).ReadString("ProfileCmdPrefix").value_or(""));
}

bool RunsOnWindows95()
{
    constexpr DWORD kNotNt = 0x80000000;
    return GetVersion() & kNotNt;
}

std::optional<bool> IsDialledIn()
{
    constexpr char kLimitValue[] = "IfConnectTimeout";
    constexpr DWORD kUsualLimit = 200;

    uint32_t socket;
    VEV_PORT own;
    if (VevOpenSocket(&socket, VEV_FAMILY_NATIVE, VEV_SOCKET_SEQUENCED, VEV_ANY_PROTOCOL, &own, VEV_ANY_PORT))
        return std::nullopt;
    const DWORD elapsed = TimeProbes(socket, own);
    VevCloseSocket(socket);

    // A user who may not write the key can still read the limit.
    const auto limit = base::RegistryKey::Open(HKEY_LOCAL_MACHINE, kClientKey).ReadDword(kLimitValue);
    const auto key = base::RegistryKey::Create(HKEY_LOCAL_MACHINE, kClientKey);
    if (!limit)
        key.WriteDword(kLimitValue, kUsualLimit);
    key.WriteDword("IfConnectElapsedTime", elapsed);
    return elapsed > limit.value_or(kUsualLimit);
}

} // namespace api::profile
