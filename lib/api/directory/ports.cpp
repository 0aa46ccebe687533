#include "lib/api/directory/ports.h"

#include "lib/wire/port.h"
#include "orvex/rpc.h"

namespace api {
namespace {

constexpr rpc::Procedure kSetPort{kDirectory, 23, 75_ticks};
constexpr rpc::Procedure kGetPort{kDirectory, 24, 75_ticks};
constexpr rpc::Procedure kServerAddress{kDirectory, 26, 75_ticks};

enum class PortKind : uint8_t {
    Rpc = 0,
    Spp = 1,
};

struct PortEntry {
    PortKind kind;
    VEV_PORT port;
};

void Fields(auto& io, wire::Record<PortEntry> auto& entry)
{
    io(entry.kind, entry.port);
}

constexpr uint16_t kOneEntry = 1;

Status ReadPort(VEV_DV_SESS* session, const Name& name, PortKind kind, Name& fullName, VEV_PORT& port)
{
    constexpr size_t kMostEntries = 5;
    std::vector<PortEntry> entries;
    if (const Status status = CallDirectory(session, kGetPort, rpc::In(name, kOneEntry, PortEntry{kind}),
                                            rpc::Out(fullName, wire::List(entries, kMostEntries))))
        return status;
    if (entries.empty())
        return VEV_BAD_MESSAGE;
    port = entries.front().port;
    return VEV_OK;
}

Status GetPort(VEV_DV_SESS* session, const char* name, PortKind kind, VEV_PORT* port, char* fullName, uint16_t* size)
{
    Name plain;
    if (const Status status = TakeName(session, name, plain))
        return status;
    Name complete;
    VEV_PORT found;
    if (const Status status = ReadPort(session, plain, kind, complete, found))
        return status;
    GiveValue(found, port);
    return GiveName(session, complete, fullName, size);
}

Status SetPort(VEV_DV_SESS* session, const char* name, const PortEntry& entry, char* fullName, uint16_t* size)
{
    Name plain;
    if (const Status status = TakeName(session, name, plain))
        return status;
    Name complete;
    Status status = CallDirectory(session, kSetPort, rpc::In(plain, kOneEntry, entry), rpc::Out(complete));
    if (VEV_PORT current;
        wire::MayBeDone(status) && !ReadPort(session, plain, entry.kind, complete, current) && current == entry.port)
        status = VEV_OK;
    return status ? status : GiveName(session, complete, fullName, size);
}

bool UsesNativeProtocol()
{
    const uint16_t available = VevGetProtocolAvail();
    if (available == (VEV_PROTOCOL_NATIVE | VEV_PROTOCOL_IP))
        return VevGetProtocolPref() == VEV_PROTOCOL_NATIVE;
    return available != VEV_PROTOCOL_IP;
}

VEV_PORT WellKnownPort(const VEV_PORT& machine, uint16_t type)
{
    return wire::WithNumber(machine, type & wire::kPortNumberMask);
}

} // namespace

Status ExchangeServerAddress(VEV_DV_SESS* session, VEV_PORT& port, ServerName& server)
{
    return CallDirectory(session, kServerAddress, rpc::In(port, server), rpc::Out(port, server));
}

} // namespace api

using namespace api;

VEV_STATUS WINAPI VevGetSRpcPort(VEV_DV_SESS* session, const char* name, VEV_PORT* port, char* fullName, uint16_t* size)
{
    return UsesNativeProtocol() ? GetPort(session, name, PortKind::Rpc, port, fullName, size) : VEV_BAD_FAMILY;
}

VEV_STATUS WINAPI VevSetSRpcPort(VEV_DV_SESS* session, const char* name, const VEV_PORT* port, char* fullName,
                                 uint16_t* size)
{
    const uint16_t family = wire::AddressOf(port ? *port : wire::kNullPort).family;
    if (family != VEV_FAMILY_NATIVE)
        return family ? family : VEV_BAD_FAMILY;
    return SetPort(session, name, {PortKind::Rpc, *port}, fullName, size);
}

VEV_STATUS WINAPI VevGetSSppPort(VEV_DV_SESS* session, const char* name, VEV_PORT* port, char* fullName, uint16_t* size)
{
    return GetPort(session, name, PortKind::Spp, port, fullName, size);
}

VEV_STATUS WINAPI VevSetSSppPort(VEV_DV_SESS* session, const char* name, const VEV_PORT* port, char* fullName,
                                 uint16_t* size)
{
    return SetPort(session, name, {PortKind::Spp, port ? *port : wire::kNullPort}, fullName, size);
}

VEV_STATUS WINAPI VevCreateSSvrWkp(VEV_DV_SESS* session, const char* server, uint16_t type, VEV_PORT* port)
{
    if (VevGetProtocolPref() != VEV_PROTOCOL_NATIVE)
        return VEV_BAD_FAMILY;
    if (!server)
        return VEV_DV_BAD_NAME;
    if (base::OrEmpty(server).size() >= VEV_NAME_SIZE)
        return VEV_NAME_TOO_LONG;
    VEV_PORT address{};
    ServerName name = server;
    if (const Status status = ExchangeServerAddress(session, address, name))
        return status;
    GiveValue(WellKnownPort(address, type), port);
    return VEV_OK;
}

VEV_STATUS WINAPI VevCreateLocalWkp(uint16_t type, VEV_PORT* port)
{
    const uint16_t preference = VevGetProtocolPref();
    if (preference != VEV_PROTOCOL_NATIVE)
        return preference == VEV_PROTOCOL_IP ? preference : VEV_BAD_FAMILY;
    VEV_PORT address{};
    uint16_t count = 1;
    if (const Status status = VevGetNetAddrs(&address, &count))
        return status;
    if (count == 0)
        return VEV_ADDRESS_NOT_AVAILABLE;
    GiveValue(WellKnownPort(address, type), port);
    return VEV_OK;
}

VEV_STATUS WINAPI VevGetSSvrName(VEV_DV_SESS* session, const VEV_PORT* port, char* server, uint16_t* size)
{
    VEV_PORT directory = port ? *port : wire::kNullPort;
    if (wire::Address address = wire::AddressOf(directory); address.family == VEV_FAMILY_NATIVE) {
        address.subnetwork = wire::kServerSubnetwork;
        address.number = VEV_SERVICE_DIRECTORY;
        directory = wire::PortAt(address);
    }
    ServerName name;
    if (const Status status = ExchangeServerAddress(session, directory, name))
        return status;
    return GiveText(name, server, size, VEV_DV_NAME_CUT);
}
