// Lists that are fetched in batches with a 32-bit cursor.
#pragma once

#include "lab/server/network.h"

#include <algorithm>

namespace lab {

/// Reads the request's cursor, writes the next one (0 after the last batch) and the count, and yields the entries.
template <typename Entry>
std::span<const Entry> StartBatch(Call& call, const std::vector<Entry>& entries, size_t most)
{
    const size_t first = std::min<size_t>(call.in.U32(), entries.size());
    const size_t count = std::min(most, entries.size() - first);
    call.out.U32(first + count == entries.size() ? 0 : first + count).U16(count);
    return std::span(entries).subspan(first, count);
}

/// The answers of a server and of a NetWare gateway alike.
void SendPrograms(Call& call, const std::vector<Config>& programs);
void SendServices(Call& call, const std::vector<std::pair<std::string, uint16_t>>& namesAndTypes);

} // namespace lab
