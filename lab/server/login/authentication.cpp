// Logging in: a nonce is handed out as a challenge, and becomes a credential once the password fits it.

#include "lab/server/credentials.h"
#include "lab/server/directory/sessions.h"
#include "lab/server/login/login_service.h"
#include "lab/server/server_service/server_clock.h"
#include "lib/api/scramble/password_scramble.h"
#include "orvex/login.h"
#include "platform/base/fixed_string.h"

namespace lab {
namespace {

enum Procedure : uint16_t {
    kPresentCredentials = 1,
    kReturnNonce = 2,
    kLocateService = 13,
    kFinishLogin = 23,
    kOldestRequestNonce = 27,
    kOldBeginLogin = 29,
    kOldRequestNonce = 33,
    kBeginLogin = 37,
    kRequestNonce = 46,
};

enum Disposition : uint16_t {
    kFinishHere = 0,
    kRefused = 1,
    kContinueElsewhere = 4,
};

// Begin and HandOutNonce give out challenges; Finish and FinishForService bring one back with a
// scrambled password, and both leave the checks and the confirming to Admit.
class Authentication : LoginServicePart {
public:
    explicit Authentication(Network& network) : LoginServicePart(network), m_credentials(network.Service<Credentials>())
    {
        network.Advertise(VEV_SERVICE_LOGIN);
        for (const uint16_t procedure : {kBeginLogin, kOldBeginLogin})
            Serve(procedure, [this](Call& call) { Begin(call); });
        for (const uint16_t procedure : {kRequestNonce, kOldRequestNonce, kOldestRequestNonce})
            Serve(procedure, [this](Call& call) { HandOutNonce(call); });
        Serve(kFinishLogin, [this](Call& call) { Finish(call); });
        Serve(kPresentCredentials, [this](Call& call) { FinishForService(call); });
        Serve(kLocateService, [this](Call& call) {
            call.out.Port(HomeOf(Principal(call.in.Text()), call).AddressOf(VEV_SERVICE_LOGIN).Record());
        });
        Serve(kReturnNonce, [this](Call& call) {
            // The client gets no reply to this call.
            call.answered = false;
            m_credentials.Revoke(call.in.Nonce());
        });

        network.OnCommand("login.advise-change", [this](const auto& words) {
            m_advised.insert(FoldName(words.at(0)));
            return "";
        });
    }

private:
    /// Services log in under their own names.
    DirectoryObject& Principal(std::string_view name)
    {
        // A service is looked for first, so it hides a user of the same name. A name that is
        // neither fails the call in UserNamed.
        DirectoryObject* service = m_directory.Resolve(name, VEV_CLASS_SERVICE);
        return service ? *service : UserNamed(name);
    }

    /// The server of the user's group, which alone may issue the user's credentials.
    const Server& HomeOf(const DirectoryObject& user, const Call& call)
    {
        // When the group or its server cannot be found, the called server stands in, so the login
        // is finished there.
        const DirectoryObject* group = m_directory.GroupOf(user.name);
        const Server* home = group ? m_network.FindServer(group->server) : nullptr;
        return home ? *home : call.server;
    }

    DirectoryObject* FirstUserOf(const std::vector<std::string>& names)
    {
        for (const std::string& name : names) {
            if (DirectoryObject* user = m_directory.Resolve(name, VEV_CLASS_USER))
                return user;
        }
        return nullptr;
    }

    static void SendNames(Call& call, const DirectoryObject* user)
    {
        // The count is 1 or 0, and an empty text closes the list in both cases.
        call.out.U16(user != nullptr);
        if (user)
            call.out.Text(user->name);
        call.out.Text("");
    }

    void Begin(Call& call)
    {
        const DirectoryObject* user = FirstUserOf(ReadNames(call));
        const Server& home = user ? HomeOf(*user, call) : call.server;
        // Servers are compared by address, so HomeOf must return references to the network's own
        // objects and not copies.
        const Disposition disposition = !user ? kRefused : &home == &call.server ? kFinishHere : kContinueElsewhere;

        // A nonce is issued only where the login can be finished; a refused or redirected client
        // gets zeros.
        call.out.Nonce(disposition == kFinishHere ? m_credentials.Challenge(call.server) : VEV_NONCE{});
        SendNames(call, user);
        // The reply to kOldBeginLogin has no location, so the port follows the names directly.
        if (call.procedure == kBeginLogin)
            SendLocation(call, call.sender);
        call.out.Port(home.AddressOf(VEV_SERVICE_LOGIN).Record()).U16(disposition);
    }

    void HandOutNonce(Call& call)
    {
        if (call.procedure != kOldestRequestNonce)
            SendLocation(call, call.sender);
        call.out.Nonce(m_credentials.Challenge(call.server));
    }

    /// Returns when the user last logged in.
    std::string Admit(const Call& call, const VEV_NONCE& nonce, DirectoryObject* user, const std::string& scrambled)
    {
        if (!m_credentials.IsChallenge(nonce))
            Fail(VEV_DV_FOREIGN_NONCE);
        // The stored password is scrambled in place with the first half of the nonce, and the
        // result must equal what the client sent. Without a user an empty password is scrambled,
        // but the test below refuses in any case, with the same status as for a wrong password.
        base::FixedString<api::kPasswordBufferSize> expected = user ? user->password : "";
        api::ScramblePassword(expected.Buffer(), nonce.first);
        if (!user || expected != scrambled)
            Fail(VEV_LOGIN_REFUSED);
        // Asked only once the password fits, so a caller with a wrong one does not learn that the
        // account is disabled.
        if (user->account.loginDisabled)
            Fail(VEV_LOGIN_NOT_ALLOWED);
        // Comes after all the checks: a failed login leaves the nonce a mere challenge.
        m_credentials.Confirm(nonce, user->name);

        const ServerClock& clock = m_network.Service<ServerClock>();
        // The old time must be saved before it is overwritten. Zero stands for no earlier login
        // and gives an empty text.
        const uint32_t last = user->account.lastLogin;
        user->account.lastLogin = clock.Now(call.server);
        return last ? clock.Spell(last, "%a %b %d %H:%M:%S %Y") : "";
    }

    uint16_t PasswordStateOf(const DirectoryObject& user) const
    {
        // A required change goes before mere advice. The advised names are folded here as they
        // were when they were stored, so case does not matter.
        if (user.account.mustChangePassword)
            return VEV_PASSWORD_MUST_CHANGE;
        return m_advised.contains(FoldName(user.name)) ? VEV_PASSWORD_SHOULD_CHANGE : VEV_PASSWORD_GOOD;
    }

    void Finish(Call& call)
    {
        const VEV_NONCE nonce = call.in.Nonce();
        DirectoryObject* user = FirstUserOf(ReadNames(call));
        const std::string lastLogin = Admit(call, nonce, user, call.in.Text());
        SendNames(call, user);
        // Admit fails the call for a null user, so the pointer can be followed from here on.
        call.out.Text(lastLogin).Raw(m_network.Service<DirectorySessions>().Open(nonce)).U16(PasswordStateOf(*user));
    }

    void FinishForService(Call& call)
    {
        const VEV_NONCE nonce = call.in.Nonce();
        // The name stands before the scrambled password in the call, so it must be read first.
        DirectoryObject& user = Principal(call.in.Text());
        const std::string lastLogin = Admit(call, nonce, &user, call.in.Text());
        call.out.Text(user.name).Text("").Text(lastLogin).U16(VEV_OK);
    }

    Credentials& m_credentials;
    /// The users who are told that they should change their passwords.
    std::set<std::string> m_advised;
};

const ServiceRegistration<Authentication> kRegistration;

} // namespace
} // namespace lab
