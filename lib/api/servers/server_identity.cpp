// A server's name, revision and international locations.

#include "lib/api/directory/session.h"
#include "lib/api/servers/server_service.h"
#include "orvex/rpc.h"
#include "orvex/servers.h"

namespace api {
namespace {

constexpr rpc::Procedure kRevision{kServerService, 39, 900_ticks};
constexpr rpc::Procedure kLocations{kServerService, 43, 900_ticks};
/// For servers that the directory knows no server service of.
constexpr rpc::Procedure kRevisionByDirectory{kDirectory, 65, 75_ticks};

struct ServerIdentity {
    ServerName name;
    uint32_t revision = 0;
    base::FixedString<VEV_SERVER_REVISION_TEXT_SIZE> text;
    uint32_t serialNumber = 0;
};

VEV_PORT WellKnownPortBeside(const VEV_PORT& port, uint16_t number)
{
    return wire::PortAt({.network = wire::AddressOf(port).network,
                         .subnetwork = wire::kServerSubnetwork,
                         .number = number,
                         .firstExtra = UINT8_MAX,
                         .secondExtra = UINT8_MAX,
                         .extraWord = UINT32_MAX});
}

Status ReadIdentity(const VEV_PORT& port, ServerIdentity& identity)
{
    const auto ask = [&](const VEV_PORT& destination, const rpc::Procedure& procedure) {
        return rpc::Call(destination, procedure, rpc::In(),
                         rpc::Out(identity.name, identity.revision, identity.text, identity.serialNumber));
    };
    const uint16_t protocol = VevGetProtocolPref();
    if (protocol == VEV_PROTOCOL_IP) {
        // The directory knows native ports only, so the port itself has to say what it is.
        const Status status = ask(port, kRevision);
        return status == VEV_NO_SUCH_PROCEDURE ? ask(port, kRevisionByDirectory) : status;
    }
    if (protocol != VEV_PROTOCOL_NATIVE)
        return VEV_BAD_FAMILY;

    ServerName server;
    if (const Status status = VevGetSvrName(&port, server.data()))
        return status;
    VEV_PORT entry;
    const Status lookUp = VevGetRpcPort(ServerEntryName(server).c_str(), &entry, nullptr);
    if (lookUp == VEV_DV_NOT_FOUND)
        return ask(WellKnownPortBeside(port, VEV_SERVICE_DIRECTORY), kRevisionByDirectory);
    return lookUp ? lookUp : ask(WellKnownPortBeside(port, VEV_SERVICE_SERVER), kRevision);
}

} // namespace
} // namespace api

using namespace api;

VEV_STATUS WINAPI VevGetSvrLRev(const VEV_PORT* port, char* name, uint16_t* nameSize, uint32_t* revision, char* text,
                                uint16_t* textSize, uint32_t* serialNumber)
{
    if (!port)
        return VEV_NO_DESTINATION;
    ServerIdentity identity;
    if (const Status status = Guarded([&] { return ReadIdentity(*port, identity); }))
        return status;
    GiveValue(identity.revision, revision);
    GiveValue(identity.serialNumber, serialNumber);
    const Status nameCut = GiveText(identity.name, name, nameSize, VEV_DV_NAME_CUT);
    const Status textCut = GiveText(identity.text, text, textSize);
    return textCut ? textCut : nameCut;
}

VEV_STATUS WINAPI VevGetSvrRev(const VEV_PORT* port, char* name, uint16_t* revision, char* text, uint32_t* serialNumber)
{
    uint16_t nameSize = VEV_SERVER_NAME_SIZE;
    uint16_t textSize = VEV_SERVER_REVISION_TEXT_SIZE;
    uint32_t longRevision = 0;
    if (const Status status = VevGetSvrLRev(port, name, &nameSize, &longRevision, text, &textSize, serialNumber))
        return status;
    GiveValue(static_cast<uint16_t>(longRevision), revision);
    return VEV_OK;
}

VEV_STATUS WINAPI VevGetSvrIntlLocs(const VEV_DV_SESS*, VEV_PORT* port, VEV_INTL_LOCS* locations)
{
    if (!locations)
        return VEV_NO_DESTINATION;
    VEV_PORT server;
    if (const Status status = GivenOrAnyService(VEV_SERVICE_SERVER, port, server))
        return status;
    return rpc::Call(server, kLocations, rpc::In(), rpc::Out(wire::CountedArray(locations->count, locations->names)));
}
