// What the parts of the login service share.
#pragma once

#include "lab/server/directory/directory.h"
#include "lab/server/network.h"
#include "orvex/rpc.h"

namespace lab {

/// The base of each part.
class LoginServicePart {
protected:
    explicit LoginServicePart(Network& network) : m_network(network), m_directory(network.Service<Directory>()) {}

    void Serve(uint16_t procedure, Network::CallHandler handler)
    {
        m_network.Serve(VEV_SERVICE_LOGIN, VEV_SERVICE_LOGIN, procedure, std::move(handler));
    }

    /// Fails the call when the name is no user's.
    DirectoryObject& UserNamed(std::string_view name);

    /// A list of at most three names.
    static std::vector<std::string> ReadNames(Call& call);
    /// Where a machine is attached to the network.
    static void SendLocation(Call& call, const Address& machine);

    Network& m_network;
    Directory& m_directory;
};

} // namespace lab
