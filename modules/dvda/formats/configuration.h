// The configuration text, from which a directory-assistance service learns its role, schedule and exclusions.
#pragma once

#include "modules/dvda/formats/entries.h"

namespace dvda {

/// The hour of every day, and then those of Sunday to Saturday.
using RebuildHours = std::array<uint32_t, 8>;
constexpr uint32_t kNoRebuild = 99;

constexpr size_t kLongestUserPattern = 63;
/// What the exclusions and exceptions may cost together, where the text is kept in records.
constexpr size_t kExclusionBudget = 2871;

struct Configuration {
    bool satellite = true;
    /// Who may connect to the service.
    std::string userPattern;
    RebuildHours rebuildHours{};
    /// The service enters it.
    std::string indexFile;
    PatternLists patterns;

    bool operator==(const Configuration&) const = default;
};

enum class Storage {
    /// Older servers expect a header of a fixed length, padded where the index file would be named.
    Records,
    Attribute,
};

/// Takes what it can of any text. An empty one is a satellite with the usual schedule.
Configuration ParseConfiguration(std::string_view value);
/// The value to store, which ends in two zeros.
std::string FormatConfiguration(const Configuration& configuration, Storage storage);

/// The length of an entry's line.
size_t CostOf(const CDvdaPatternEntry& exclusion);

} // namespace dvda
