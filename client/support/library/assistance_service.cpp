// Finds the directory-assistance service that the logged-in user is meant to use.
#include "orvex/dvda_dialogs.h"
#include "orvex/login.h"
#include "orvex/sockets.h"
#include "orvex/workstation.h"
#include "platform/base/guarded.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace support {
namespace {

constexpr uint16_t kGreetingPort = 22;

struct ProfileEntry {
    std::string server;
    /// Whether any other service will do; nothing when the entry does not say.
    std::optional<bool> allowsOthers;
    bool isOff = false;
};

ProfileEntry ParseEntry(std::string_view text)
{
    ProfileEntry entry;
    while (!(text = base::Trim(text)).empty() && !entry.isOff && (entry.server.empty() || !entry.allowsOthers)) {
        const bool isQuoted = text.starts_with('"');
        text.remove_prefix(isQuoted);
        const size_t end = text.find(isQuoted ? '"' : ' ');
        const std::string_view word = text.substr(0, end);
        text.remove_prefix(std::min(word.size() + 1, text.size()));

        if (isQuoted)
            entry.server = end == std::string_view::npos ? "" : word;
        else if (base::EqualsNoCase(word, "/off"))
            entry.isOff = true;
        else if (base::EqualsNoCase(word, "/ALT"))
            entry.allowsOthers = true;
        else if (base::EqualsNoCase(word, "/noalt"))
            entry.allowsOthers = false;
        else
            entry.server = word;
    }
    return entry;
}

ProfileEntry ReadEntry(char* userName)
{
    char value[VEV_PROFILE_VALUE_SIZE] = "";
    char remark[VEV_PROFILE_TEXT_SIZE];
    if (VevGetUserName(userName) || VevGetDvProfileEntry(userName, "!SetDVDA", value, remark))
        return {};
    return ParseEntry(base::TextIn(value));
}

/// Learns the name of the service that answers at a port.
VEV_STATUS Greet(VEV_PORT& port, std::string_view server, char* serviceName)
{
    constexpr uint32_t kTicks = 15;
    constexpr uint8_t kHops = 4;
    char label[VEV_DVDA_LABEL_SIZE] = "";
    base::CopyText(label, server);
    uint32_t socket = 0;
    uint32_t replyWord = 0;
    const VEV_STATUS status = VevOpenDvdaSocket(&port, FALSE, label, serviceName, kTicks, kHops, &socket, &replyWord);
    if (!status)
        VevCloseSocket(socket);
    return status;
}

bool OpenNamedService(const std::string& server, VEV_DVDA_SESSION* session, VEV_PORT& port, char* serviceName)
{
    return !server.empty() && !VevCreateSvrWkp(server.c_str(), kGreetingPort, &port) &&
           !Greet(port, server, serviceName) && !VevGetRpcPort(serviceName, &port, nullptr) &&
           !VevStartDvdaSession(&port, session);
}

bool OpenAnyService(VEV_DVDA_SESSION* session, VEV_PORT& port, char* serviceName)
{
    std::ranges::fill(port.bytes, 0xFF);
    if (VevStartDvdaSession(&port, session))
        return false;
    VevSetPortFields(nullptr, nullptr, nullptr, &kGreetingPort, nullptr, nullptr, nullptr, &port);
    return !Greet(port, "", serviceName);
}

} // namespace
} // namespace support

int WINAPI VevGetDVDAService(VEV_DVDA_SESSION* session, VEV_PORT* port, char* userName, char* serviceName)
{
    if (!session || !port || !userName || !serviceName)
        return VEV_DVDA_UNREACHABLE;
    return base::Guarded(VEV_DVDA_UNREACHABLE, [&] {
        const support::ProfileEntry entry = support::ReadEntry(userName);
        if (entry.isOff)
            return VEV_DVDA_SWITCHED_OFF;
        VEV_PORT found{};
        if (!support::OpenNamedService(entry.server, session, found, serviceName) &&
            !(entry.allowsOthers.value_or(true) && support::OpenAnyService(session, found, serviceName)))
            return VEV_DVDA_UNREACHABLE;
        *port = found;
        return 0;
    });
}
