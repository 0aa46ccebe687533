// Replacing the installed client by one from a server. Both functions throw Failure.
#pragma once

#include "setup/update/program/revision_table.h"

namespace update {

/// The new client is on the disk twice for a while.
void RequireRoomFor(const std::string& source);

/// `logOutEarly` leaves the network as soon as the new files have arrived.
void ReplaceClient(const REV_LIST_ENTRY& chosen, uint32_t installedRevision, bool logOutEarly);

inline bool IsUpgrade(const REV_LIST_ENTRY& chosen, uint32_t installedRevision)
{
    return chosen.revision >= installedRevision;
}

} // namespace update
