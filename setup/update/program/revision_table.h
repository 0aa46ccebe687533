// The revisions of the client that the servers offer.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace update {

/// Shown for a revision that has no configuration.
constexpr char kNoConfiguration[] = "----";
constexpr size_t kMostLocations = 12;
constexpr size_t kMostServers = 50;

struct REV_LIST_ENTRY {
    uint32_t revision;
    std::string location;
    std::string configuration;
    /// Never empty.
    std::vector<std::string> servers;

    /// The first ten.
    std::string ServerList() const;
    /// The folder of the new client on the first server.
    std::string Source() const;
};

/// Whether a name from the network can stand in a path without leading elsewhere.
bool IsPlainName(std::string_view name);

class RevisionTable {
public:
    /// Passes over an offer whose names are unfit for a path, or for which there is no room.
    void Add(const std::string& server, uint32_t revision, const std::string& location, std::string configuration);
    /// The user's location first, and within a location the highest revision.
    std::vector<REV_LIST_ENTRY> Sorted(std::string_view userLocation) const;

private:
    bool HasRoomFor(const std::string& location) const;

    std::vector<REV_LIST_ENTRY> m_entries;
};

} // namespace update
