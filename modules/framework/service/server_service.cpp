#include "modules/framework/service/server_service.h"

#include "console/plugin/settings.h"
#include "lib/wire/await_answer.h"
#include "lib/wire/outcome.h"
#include "lib/wire/rpc.h"
#include "orvex/rpc.h"
#include "orvex/workstation.h"
#include "platform/base/protected_text.h"
#include "platform/base/registry.h"

namespace modules {
namespace {

// The agents are older than the toolkit's remote calls, and expect every procedure under interface 0.
constexpr uint16_t kVersion = 1;
constexpr uint16_t kDeleteName = 2;
constexpr uint16_t kDeleteService = 22;
constexpr uint16_t kDescribeServer = 26;
constexpr uint16_t kRegistryValue = 29;
constexpr uint16_t kListDrives = 63;
constexpr uint16_t kErrorText = 200;
constexpr uint16_t kControlService = 254;

constexpr uint16_t kReadValue = 5;
constexpr uint32_t kReplyTicks = 300;
constexpr size_t kLargestMessage = 2048;

constexpr size_t kLongestName = 64;
constexpr size_t kLongestText = 100;
constexpr size_t kLongestValueName = 13;
constexpr size_t kLongestDriveName = 60;
constexpr size_t kLongestLocation = 16;
constexpr size_t kLongestErrorText = 64;
constexpr size_t kLongestPassword = 12;

constexpr char kUsualPassword[] = "Zero Secret";

auto Counted(auto&& text, size_t longest)
{
    return wire::Text(text, longest + 1);
}

void ReadAgentPassword(std::span<char> password)
{
    const auto settings = base::RegistryKey::Open(HKEY_LOCAL_MACHINE, console::kModulesKey);
    if (!base::RevealText(settings.ReadString(kAgentPasswordValue).value_or(""), password))
        base::CopyText(password, kUsualPassword);
}

Status Outcome(Status called, const VEV_SOCKET_REQ& request)
{
    return called ? called : static_cast<Status>(request.status);
}

} // namespace

VEV_PORT HexStringToPort(std::string_view digits)
{
    VEV_PORT port;
    if (digits.size() < 2 * sizeof port.bytes)
        return wire::kNullPort;
    for (uint8_t& byte : port.bytes) {
        const auto value = base::ParseUnsigned(digits.substr(0, 2), 16);
        if (!value)
            return wire::kNullPort;
        byte = *value;
        digits.remove_prefix(2);
    }
    return port;
}

void CServerService::Reset()
{
    CloseSocket();
    m_agentPort = m_filePort = m_printPort = wire::kNullPort;
    m_osType.clear();
}

void CServerService::CloseSocket()
{
    if (const auto socket = std::exchange(m_socket, std::nullopt))
        VevCloseSocketEx(*socket, GetCurrentThreadId());
}

Status CServerService::Exchange(const VEV_PORT& port, wire::Bytes& message, wire::Bytes& reply)
{
    const DWORD thread = GetCurrentThreadId();
    if (!m_socket) {
        uint32_t socket = 0;
        VEV_PORT own = wire::kNullPort;
        if (const Status status = VevOpenSocketEx(&socket, VEV_FAMILY_NATIVE, VEV_SOCKET_DATAGRAM, VEV_ANY_PROTOCOL,
                                                  &own, VEV_ANY_PORT, thread))
            return status;
        m_socket = socket;
    }

    VEV_SOCKET_REQ request{.socket = *m_socket,
                           .data = message.data(),
                           .length = message.size(),
                           .flags = VEV_SOCKET_DIRECTED,
                           .peer = port,
                           .kind = VEV_DATAGRAM_DATA};
    if (const Status status = Outcome(VevSocketSendEx(&request, thread), request))
        return status;
    request.data = reply.data();
    request.length = reply.size();
    const auto receive = [&](uint32_t ticks) {
        request.timeout = ticks;
        return Outcome(VevSocketReceiveEx(&request, thread), request);
    };
    const auto isFromAgent = [&] { return wire::CanAnswer(request.peer, port); };
    if (const Status status = wire::AwaitAnswer(kReplyTicks, receive, isFromAgent))
        return status;
    reply.resize(std::min<size_t>(request.count, reply.size()));
    return VEV_OK;
}

Status CServerService::Transact(const VEV_PORT& port, wire::Bytes& message)
{
    if (port == wire::kNullPort)
        return VEV_NO_DESTINATION;
    wire::Bytes reply(kLargestMessage);
    {
        const base::WipeOnExit mayHoldPassword(message.data(), message.size());
        if (const Status status = Exchange(port, message, reply)) {
            // A reply that is still on its way would be taken for that of the next request.
            CloseSocket();
            return status;
        }
    }

    wire::Reader reader(reply);
    uint8_t type = 0;
    if (!reader(wire::Unused{1}, type, wire::Unused{2}))
        return VEV_BAD_MESSAGE;
    if (type == VEV_RPC_ERROR || type == VEV_RPC_REJECTION) {
        const Status status = reader.Read<Status>();
        return status ? status : VEV_BAD_MESSAGE;
    }
    message.assign(reply.begin() + VEV_RPC_REPLY_HEADER_SIZE, reply.end());
    return VEV_OK;
}

template <typename Request, typename Answer>
Status CServerService::Call(const VEV_PORT& port, uint16_t procedure, const Request& in, const Answer& out)
{
    wire::Writer writer(kLargestMessage);
    writer(wire::Unused{offsetof(VEV_RPC_HEADER, version)}, kVersion, procedure, in);
    if (const Status status = Transact(port, writer.Written()))
        return status;
    wire::Reader reader(writer.Written());
    return reader(out) ? VEV_OK : VEV_BAD_MESSAGE;
}

Status CServerService::SetServer(const VEV_PORT& agentPort)
{
    m_agentPort = agentPort;
    m_filePort = m_printPort = wire::kNullPort;
    m_osType.clear();
    if (const Status status = QueryServerInfo(); status || !IsNT())
        return status;
    // A server may host only one of the two services.
    const Status file = ReadRegistryPort("DVFilePort", m_filePort);
    const Status print = ReadRegistryPort("DVPrintPort", m_printPort);
    return wire::IsOutage(file) ? file : print;
}

Status CServerService::QueryServerInfo()
{
    std::string name, osType;
    const Status status =
        Call(m_agentPort, kDescribeServer, rpc::In(),
             rpc::Out(wire::Unused{sizeof(uint16_t)}, Counted(name, kLongestText), wire::Unused{sizeof(uint16_t)},
                      Counted(osType, kLongestText), wire::Unused{sizeof(uint32_t)}));
    if (status == VEV_OK)
        m_osType = osType;
    return status;
}

const std::string& CServerService::GetOSType()
{
    if (m_osType.empty() && QueryServerInfo() != VEV_OK)
        m_osType = "ORVEX";
    return m_osType;
}

Status CServerService::ReadRegistryPort(std::string_view valueName, VEV_PORT& port)
{
    VEV_NONCE nonce{};
    if (const Status status = VevGetNonce(&nonce))
        return status;
    base::FixedString<kLongestText + 1> ignored, digits;
    if (const Status status = Call(m_agentPort, kRegistryValue,
                                   rpc::In(nonce, kReadValue, "", Counted(valueName, kLongestValueName), "", ""),
                                   rpc::Out(ignored, ignored, digits)))
        return status;
    port = wire::NullIfBlank(HexStringToPort(digits));
    return VEV_OK;
}

Status CServerService::ControlNTService(std::string_view service, const VEV_PORT& port, uint16_t command)
{
    VEV_NONCE nonce{};
    if (const Status status = VevGetNonce(&nonce))
        return status;
    base::FixedString<kLongestPassword + 1> password;
    const base::WipeOnExit wipe(password);
    ReadAgentPassword(password.Buffer());
    return Call(port, kControlService, rpc::In(Counted(service, kLongestName), command, password, nonce), rpc::Out());
}

Status CServerService::DeleteNTService(const VEV_DV_SESS& session, std::string_view service)
{
    VEV_NONCE nonce{};
    if (const Status status = VevGetNonce(&nonce))
        return status;
    const auto name = Counted(service, kLongestName);
    if (const Status status = Call(m_agentPort, kDeleteService, rpc::In(nonce, name), rpc::Out());
        status && status != kNotOnThisServer)
        return status;
    return Call(session.port, kDeleteName,
                rpc::In(session.id, uint16_t{VEV_CLASS_SERVICE}, uint16_t{VEV_RECORD_MAIN}, name), rpc::Out());
}

Status CServerService::GetNTErrorText(const VEV_PORT& port, Status code, std::string_view location, std::string& text)
{
    base::FixedString<kLongestErrorText + 1> answer;
    const Status status = Call(port, kErrorText, rpc::In(code, Counted(location, kLongestLocation)), rpc::Out(answer));
    if (status == VEV_OK)
        text = answer;
    return status;
}

Status CServerService::ListDrives(const VEV_PORT& port, std::vector<CServerDrive>& drives)
{
    const auto readDrives = [&drives](wire::Reader& reader) {
        CServerDrive drive;
        for (auto count = reader.Read<uint16_t>();
             count > 0 && reader(Counted(drive.name, kLongestDriveName), drive.totalBlocks, drive.usedBlocks); --count)
            drives.push_back(drive);
    };
    uint32_t cursor = 0;
    do {
        if (const Status status = Call(port, kListDrives, rpc::In(cursor), rpc::Out(cursor, readDrives)))
            return status;
    } while (cursor != 0);
    return VEV_OK;
}

} // namespace modules
