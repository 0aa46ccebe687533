/*
 * Shows one box for each message, with its time, its date and, where it can be found out, the user
 * at the sending station. UserAt asks that station over the network, and no answer simply selects
 * the text without a sender.
 */
#include "client/programs/messages/details.h"

#include "client/programs/common/program.h"
#include "client/programs/messages/resources/resource_ids.h"
#include "orvex/accounts.h"
#include "orvex/client_support.h"
#include "orvex/login.h"
#include "orvex/sockets.h"
#include "platform/base/wait_cursor.h"

#include <optional>

namespace messages {
namespace {

/// Below it are the servers, at which nobody is logged in.
constexpr uint16_t kFirstWorkstationSubnetwork = 0x8000;
constexpr uint16_t kWorkstationServicePort = 3;

// Takes the port by value, because it is redirected below and the caller's message must stay as it
// is.
std::optional<std::string> UserAt(VEV_PORT sender)
{
    VEV_PORT nobody;
    VevSetPortNull(&nobody);
    uint16_t subnetwork = 0;
    VevGetPortFields(&sender, nullptr, nullptr, &subnetwork, nullptr, nullptr, nullptr, nullptr);
    // A null port or a subnetwork such as 0x0100, below 0x8000, has no user to ask for, so the
    // network query is spared.
    if (subnetwork < kFirstWorkstationSubnetwork || VevComparePorts(&sender, &nobody))
        return std::nullopt;

    const base::WaitCursor waiting;
    // Keeps the station but aims at its workstation service instead of the port that sent the
    // message.
    VevSetPortFields(nullptr, nullptr, nullptr, &kWorkstationServicePort, nullptr, nullptr, nullptr, &sender);
    char user[VEV_NAME_SIZE] = "";
    return VevGetRemoteUserName(&sender, user) == VEV_OK && *user ? std::optional<std::string>(user) : std::nullopt;
}

} // namespace

void ShowDetails(HWND owner, std::span<const VEV_NETMSG_BODY> messages)
{
    TimeResetInternational();
    for (const VEV_NETMSG_BODY& message : messages) {
        char time[VEV_TIME_TEXT_SIZE] = "";
        char date[VEV_DATE_TEXT_SIZE] = "";
        const time_t seconds = message.time;
        // If the time cannot be converted, both texts stay empty and the box is still shown.
        if (const tm* local = localtime(&seconds)) {
            TimeFormatTime(time, local, VEV_TIME_NO_SECONDS);
            TimeFormatDate(date, local, 0);
        }
        const auto sender = UserAt(message.sender);
        // The temporary string made by value_or lives until the call has returned, so its pointer
        // stays valid throughout.
        IDMessageBoxf(programs::Resources(), owner, sender ? IDS_DETAILS_WITH_SENDER : IDS_DETAILS, IDS_DETAILS_CAPTION,
                      MB_ICONINFORMATION, time, date, sender.value_or("").c_str());
    }
}

} // namespace messages
