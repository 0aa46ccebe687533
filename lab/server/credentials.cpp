/*
 * Keeps the nonces that the network has issued, in two sets: challenges that await confirmation,
 * and credentials that each belong to a user. Challenge creates a nonce, Confirm moves it from the
 * first set to the second, and Issue does both at once. Lookups go by the encoded bytes of the
 * whole nonce, so one that differs in any encoded field is unknown.
 */
#include "lab/server/credentials.h"

#include "lab/shared/workstation.h"
#include "orvex/workstation.h"
#include "platform/base/fixed_string.h"

#include <algorithm>

namespace lab {
namespace {

const ServiceRegistration<Credentials> kRegistration;

Bytes KeyOf(const VEV_NONCE& nonce)
{
    // The encoded bytes can be ordered, as the map and the set need, and HeldBy decodes them back
    // into the nonce.
    return Encoder().Nonce(nonce).Written();
}

void SetWorkstationUser(const base::FixedString<VEV_NAME_SIZE>& user, const VEV_NONCE& nonce)
{
    FindWorkstation()->variables[VEV_VAR_USER_NAME].Write(&user, sizeof user);
    FindWorkstation()->variables[VEV_VAR_NONCE].Write(&nonce, sizeof nonce);
}

} // namespace

Credentials::Credentials(Network& network)
{
    // Short cuts for the tests that are not about logging in.
    network.OnCommand("credentials.log-in", [this, &network](const auto& words) {
        SetWorkstationUser(words.at(0), Issue(words.at(0), network.Servers().front()));
        return "";
    });
    network.OnCommand("credentials.log-out", [](const auto&) { return SetWorkstationUser({}, {}), ""; });
    // Challenges that are not yet confirmed stay outstanding.
    network.OnCommand("credentials.revoke-all", [this](const auto&) { return m_users.clear(), ""; });
}

VEV_NONCE Credentials::Issue(const std::string& user, const Server& issuer)
{
    const VEV_NONCE nonce = Challenge(issuer);
    Confirm(nonce, user);
    return nonce;
}

VEV_NONCE Credentials::Challenge(const Server& issuer)
{
    // The count survives a reset, so that a credential from before it never becomes somebody else's.
    static uint32_t issued;
    // The initialisers run in order, so the second number uses the raised count. The product wraps
    // at 32 bits: the first nonce holds 1 and 2654435761, the next 2 and 1013904226.
    VEV_NONCE nonce{.first = ++issued, .second = issued * 2654435761u};
    std::ranges::copy(Encoder().U32(issuer.network).U16(kServerSubnetwork).Written(), nonce.origin);
    m_challenges.insert(KeyOf(nonce));
    return nonce;
}

bool Credentials::IsChallenge(const VEV_NONCE& nonce) const
{
    return m_challenges.contains(KeyOf(nonce));
}

void Credentials::Confirm(const VEV_NONCE& challenge, const std::string& user)
{
    m_challenges.erase(KeyOf(challenge));
    m_users[KeyOf(challenge)] = user;
}

std::vector<VEV_NONCE> Credentials::HeldBy(std::string_view user) const
{
    std::vector<VEV_NONCE> nonces;
    for (const auto& [key, holder] : m_users) {
        // Case is ignored here, although the map keeps the name as it was given to Confirm.
        if (base::EqualsNoCase(holder, user))
            nonces.push_back(Decoder(key).Nonce());
    }
    return nonces;
}

const std::string* Credentials::UserOf(const VEV_NONCE& nonce) const
{
    const auto found = m_users.find(KeyOf(nonce));
    return found == m_users.end() ? nullptr : &found->second;
}

void Credentials::Revoke(const VEV_NONCE& nonce)
{
    m_challenges.erase(KeyOf(nonce));
    m_users.erase(KeyOf(nonce));
}

} // namespace lab
