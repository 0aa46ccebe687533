#pragma once

#include "setup/update/program/revision_table.h"

namespace update {

/// Asks one server, or with no name all that answer. Returns at least one entry, in the order in which to show them,
/// or throws Failure.
std::vector<REV_LIST_ENTRY> FindRevisions(const std::string& server);

} // namespace update
