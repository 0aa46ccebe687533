#pragma once

#include "setup/update/program/revision_table.h"

#include <span>

namespace update {

/// The entry that the user wants installed; null after Cancel. Throws Failure when they cannot be asked.
const REV_LIST_ENTRY* ChooseRevision(std::span<const REV_LIST_ENTRY> entries);

} // namespace update
