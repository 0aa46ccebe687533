// What the login service does for and about those who are logged in. All of them are at the lab's one workstation.

#include "lab/server/credentials.h"
#include "lab/server/login/login_service.h"
#include "lab/shared/workstation.h"
#include "orvex/login.h"

#include <algorithm>

namespace lab {
namespace {

enum Procedure : uint16_t {
    kForwardMessage = 8,
    kKillLogins = 9,
    kResetCapabilities = 20,
    kPhysicalLocation = 21,
    kIdentifyNonce = 28,
    kOldUserPorts = 32,
    kUserPorts = 39,
};

/// Where the workstation service listens; also the number of its interface.
constexpr uint16_t kWorkstationPort = 3;
constexpr uint16_t kMessageToUser = 0;

Address WorkstationListener()
{
    // This is a copy, so setting the port leaves the workstation's own address as it is.
    Address listener = FindWorkstation()->address;
    listener.port = kWorkstationPort;
    return listener;
}

class Logins : LoginServicePart {
public:
    explicit Logins(Network& network) : LoginServicePart(network), m_credentials(network.Service<Credentials>())
    {
        Serve(kForwardMessage, [this](Call& call) { ForwardMessage(call); });
        Serve(kKillLogins, [this](Call& call) { Kill(call); });
        Serve(kIdentifyNonce, [this](Call& call) { call.out.Text(Holder(call)).U32(0).U16(0).U16(0).U16(0); });
        Serve(kPhysicalLocation, [](Call& call) { SendLocation(call, Address::From(call.in.Port())); });
        for (const uint16_t procedure : {kUserPorts, kOldUserPorts})
            Serve(procedure, [this](Call& call) { ListPorts(call); });
        // Nothing is cached here, so there is nothing to reset.
        Serve(kResetCapabilities, [](Call& call) { call.in.Text(); });
    }

private:
    std::string Holder(Call& call) const
    {
        // Takes the nonce from the call, so it must run before later fields are read. A nonce that
        // belongs to nobody fails the call.
        if (const std::string* user = m_credentials.UserOf(call.in.Nonce()))
            return *user;
        Fail(VEV_DV_FOREIGN_NONCE);
    }

    std::vector<VEV_NONCE> LoginsOf(std::string_view name)
    {
        // An unknown name gives an empty list instead of a failure, so ForwardMessage passes over
        // it and ListPorts answers with a count of zero.
        const DirectoryObject* user = m_directory.Resolve(name, VEV_CLASS_USER);
        return user ? m_credentials.HeldBy(user->name) : std::vector<VEV_NONCE>();
    }

    void ForwardMessage(Call& call)
    {
        // The sender gets no reply, and so does not learn whether anyone received the message.
        call.answered = false;
        const std::string sender = call.in.Text();
        const auto recipients = ReadNames(call);
        const Bytes message = call.in.Raw(call.in.U16());
        // The text ends at the message's first zero byte, or at its end if there is none: "hi"
        // from ANN becomes "From ANN: hi".
        const std::string text = "From " + sender + ": " + std::string(message.begin(), std::ranges::find(message, 0));

        Encoder datagram;
        // Built once before the loop, as it does not name the recipient. Its length word is that
        // of the whole text, with the "From" part.
        datagram.U32(VEV_RPC_CALL).U16(kWorkstationPort).U16(0).U16(1).U16(kMessageToUser);
        datagram.U16(0).U8(0).U16(text.size()).Raw(text);
        for (const std::string& recipient : recipients) {
            // Several logins of one recipient still bring a single datagram, because they share
            // the one workstation.
            if (!LoginsOf(recipient).empty())
                m_network.Send(call.server.AddressOf(call.port), WorkstationListener(), datagram.Written());
        }
    }

    void Kill(Call& call)
    {
        const std::string administrator = Holder(call);
        const std::string user = UserNamed(call.in.Text()).name;
        // The rights are checked against the name as the directory has it, before any login ends.
        if (!m_directory.IsAdministrator(administrator, user))
            Fail(VEV_LOGIN_NOT_ADMINISTRATOR);
        // LoginsOf returns a vector of its own, so revoking does not disturb the loop.
        for (const VEV_NONCE& nonce : LoginsOf(user))
            m_credentials.Revoke(nonce);
    }

    void ListPorts(Call& call)
    {
        std::vector<VEV_NONCE> logins = LoginsOf(call.in.Text());
        // The client's VEV_USER_PORTS has a fixed number of entries. The minimum means that this
        // only ever shortens the list.
        logins.resize(std::min(logins.size(), std::extent_v<decltype(VEV_USER_PORTS::entries)>));
        call.out.U16(logins.size());
        for (const VEV_NONCE& nonce : logins) {
            call.out.U16(0).Port(WorkstationListener().Record()).U32(nonce.first);
            // Entries for kOldUserPorts end with the nonce's first half; the newer call adds a
            // word to each.
            if (call.procedure == kUserPorts)
                call.out.U16(VEV_LOGIN_WORKSTATION);
        }
    }

    Credentials& m_credentials;
};

const ServiceRegistration<Logins> kRegistration;

} // namespace
} // namespace lab
