// Who is logged in to the network. The login service issues credentials; every other service checks them here.
#pragma once

#include "lab/server/network.h"

namespace lab {

class Credentials {
public:
    explicit Credentials(Network& network);

    VEV_NONCE Issue(const std::string& user, const Server& issuer);
    /// A nonce that is nobody's credential until it is confirmed.
    VEV_NONCE Challenge(const Server& issuer);
    bool IsChallenge(const VEV_NONCE& nonce) const;
    void Confirm(const VEV_NONCE& challenge, const std::string& user);

    std::vector<VEV_NONCE> HeldBy(std::string_view user) const;
    /// The full name of the user; null for a credential that was never issued or has been revoked.
    const std::string* UserOf(const VEV_NONCE& nonce) const;
    void Revoke(const VEV_NONCE& nonce);

private:
    std::map<Bytes, std::string> m_users;
    std::set<Bytes> m_challenges;
};

} // namespace lab
