// How a service that is hosted on a Windows NT server makes its process known to that server.

#include "lib/api/directory/session.h"
#include "lib/api/servers/server_service.h"
#include "orvex/rpc.h"
#include "orvex/services.h"
#include "platform/base/guarded.h"
#include "platform/base/registry.h"

namespace api {
namespace {

constexpr rpc::Procedure kRegisterProcess{kServerService, 64, 900_ticks};

enum class Registration : uint16_t {
    Add = 0,
    Remove = 1,
};

VEV_PORT g_server = wire::kNullPort;
/// The server service knows the process by this handle's value, so it stays open.
base::KernelHandle g_process;

Status Announce(Registration registration)
{
    return rpc::Call(g_server, kRegisterProcess, rpc::In(uint32_t{HandleToULong(g_process.Get())}, registration));
}

LSTATUS ReadOwnServerName(std::string& name)
{
    const auto key = base::RegistryKey::Open(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar\\Administration");
    base::RegistryKey::Value value;
    const LSTATUS error = key.Read("DVServerName", value);
    name.assign(value.data.begin(), std::ranges::find(value.data, 0));
    return error;
}

Status FindServerService(const std::string& server)
{
    TemporarySession session;
    if (const Status status = EnsureOpen(*session.Get()))
        return status;
    return VevCreateSSvrWkp(session.Get(), server.c_str(), VEV_SERVICE_SERVER, &g_server);
}

uint32_t RegisterProcess()
{
    std::string server;
    if (const LSTATUS error = ReadOwnServerName(server))
        return error;
    if (const Status status = FindServerService(server))
        return status;
    if (!g_process)
        g_process.Reset(OpenProcess(PROCESS_ALL_ACCESS, TRUE, GetCurrentProcessId()));
    return g_process ? Announce(Registration::Add) : GetLastError();
}

} // namespace
} // namespace api

using namespace api;

uint32_t WINAPI VevRegisterNTSvrSvc()
{
    return base::Guarded<uint32_t>(VEV_NO_MEMORY, RegisterProcess);
}

uint32_t WINAPI VevUnregisterNTSvrSvc()
{
    return g_process ? Announce(Registration::Remove) : VEV_NO_DESTINATION;
}
