// Whether groups are read from the directory or through directory assistance.
#pragma once

#include "console/plugin/dvda_client.h"

namespace console {

struct BrowseSettings {
    bool useDvda = true;
    bool showDescription = true;
    std::string server;

    static BrowseSettings Load();
    void Save() const;
    /// Whether groups would be read from somewhere else.
    bool DiffersInSource(const BrowseSettings& other) const;
};

/// The client is one object for good, because workers and sheets hold on to it; it is only connected and disconnected.
class BrowseSource {
public:
    /// Connects even when groups are read from the directory, for the sake of the Nicknames command.
    BrowseSource();

    const BrowseSettings& Settings() const { return m_settings; }
    /// Null while it is not connected.
    CDvdaClient* Client() const { return m_client->IsConnected() ? m_client.get() : nullptr; }
    /// Null unless groups are to be read through it.
    std::shared_ptr<CDvdaClient> ClientForGroups() const { return m_settings.useDvda ? m_client : nullptr; }

    /// Connects only when the source changes. False when directory assistance was asked for and cannot be had; it is
    /// then off.
    bool Apply(BrowseSettings settings);
    void FallBackToDirectory();
    /// Whether it is not the user who chose the directory.
    bool HasFallenBack() const { return m_fallenBack; }

private:
    bool SetDvda(const std::string& server);

    BrowseSettings m_settings = BrowseSettings::Load();
    bool m_fallenBack = false;
    std::shared_ptr<CDvdaClient> m_client = std::make_shared<CDvdaClient>();
};

} // namespace console
