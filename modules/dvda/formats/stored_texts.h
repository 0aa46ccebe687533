// The shorter texts that the service reads from its records and attributes. They are formatted without the zero that
// ends them in the directory. Lines that a parser does not understand are passed over.
#pragma once

#include "modules/dvda/formats/entries.h"

namespace dvda {

/// What the entries of both server lists may cost together, on a server that keeps its configuration in records.
constexpr size_t kServerListBudget = 1024;

ServerLists ParseServerLists(std::string_view value);
std::string FormatServerLists(const ServerLists& lists);
/// The length of a server's line.
size_t CostOf(const std::string& server);

/// The sort keys and the ignored fields.
PatternLists ParseDisplayRecord(std::string_view value);
std::string FormatDisplayRecord(const PatternLists& lists);
/// The number of a field, 1 to 3, and then F for forward or B for back.
bool IsSortKey(std::string_view text);

/// The hours in which something must not start. Both 0 is none.
struct QuietPeriod {
    uint32_t start = 0;
    uint32_t end = 0;

    bool operator==(const QuietPeriod&) const = default;
};

QuietPeriod ParseQuietPeriod(std::string_view value);
/// Empty for none.
std::string FormatQuietPeriod(const QuietPeriod& period);

struct DownloadKinds {
    bool names = false;
    bool inclusions = false;

    bool operator==(const DownloadKinds&) const = default;
};

/// A server or group to gather names from. Only downloads have kinds.
struct Source {
    std::string name;
    DownloadKinds kinds;

    bool operator==(const Source&) const = default;
};

/// Adds the kinds to those of the source of that name, or appends one.
void MergeSource(std::vector<Source>& sources, const Source& source);

/// What the service is asked to gather from scratch.
struct RequestList {
    bool rebuild = false;
    std::vector<Source> sources;
};

enum class Gathering {
    Download,
    Enumeration,
};

RequestList ParseRequestList(std::string_view value, Gathering gathering);
std::string FormatRequestList(const RequestList& requests, Gathering gathering);

} // namespace dvda
