// The client of a server's agent, which answers what the directory does not hold and controls the services that a
// Windows NT server hosts.
#pragma once

#include "lib/wire/codec.h"
#include "lib/wire/port.h"
#include "lib/wire/status.h"
#include "orvex/directory.h"

#include <optional>
#include <string>

namespace modules {

/// What a server answers to a request that its operating system has no use for.
constexpr Status kNotOnThisServer = 5015;

/// The value, under the machine's console::kModulesKey, that holds the password which the hosted services ask for, in
/// the form of base::ProtectText.
constexpr char kAgentPasswordValue[] = "ProtectedAgentPassword";

struct CServerDrive {
    std::string name;
    uint32_t totalBlocks = 0;
    uint32_t usedBlocks = 0;
};

/// 32 hexadecimal digits; anything else is the null port.
VEV_PORT HexStringToPort(std::string_view digits);

/// Use it on one thread only: its socket belongs to the thread of the first request.
class CServerService {
public:
    CServerService() = default;
    CServerService(const CServerService&) = delete;
    CServerService& operator=(const CServerService&) = delete;
    ~CServerService() { CloseSocket(); }

    /// Forgets the server and closes the socket.
    void Reset();
    /// Asks the agent at this port what it runs on and, on Windows NT, where its file and print services listen.
    Status SetServer(const VEV_PORT& agentPort);

    Status QueryServerInfo();
    /// "ORVEX" when the agent does not say.
    const std::string& GetOSType();
    bool IsNT() { return GetOSType() == "NT"; }
    Status ReadRegistryPort(std::string_view valueName, VEV_PORT& port);
    /// The null port when the server hosts no such service.
    const VEV_PORT& GetNTFilePort() const { return m_filePort; }
    const VEV_PORT& GetNTPrinterPort() const { return m_printPort; }

    /// `command` is VEV_COMMAND_START or VEV_COMMAND_STOP.
    Status ControlNTService(std::string_view service, const VEV_PORT& port, uint16_t command);
    /// Deletes a hosted service, and then its name.
    Status DeleteNTService(const VEV_DV_SESS& session, std::string_view service);
    Status GetNTErrorText(const VEV_PORT& port, Status code, std::string_view location, std::string& text);
    /// Appends what was read, also when a later page fails.
    Status ListDrives(const VEV_PORT& port, std::vector<CServerDrive>& drives);

private:
    template <typename Request, typename Answer>
    Status Call(const VEV_PORT& port, uint16_t procedure, const Request& in, const Answer& out);
    /// Sends a message and replaces it with the body of the reply.
    Status Transact(const VEV_PORT& port, wire::Bytes& message);
    Status Exchange(const VEV_PORT& port, wire::Bytes& request, wire::Bytes& reply);
    void CloseSocket();

    VEV_PORT m_agentPort = wire::kNullPort;
    VEV_PORT m_filePort = wire::kNullPort;
    VEV_PORT m_printPort = wire::kNullPort;
    std::string m_osType;
    std::optional<uint32_t> m_socket;
};

} // namespace modules
