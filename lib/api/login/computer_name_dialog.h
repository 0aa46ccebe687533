// The question to a user whose computer's name is registered for another machine.
#pragma once

#include "lib/api/directory/caller_text.h"

namespace api {

/// The values are the dialog's commands.
enum class NameChoice {
    UseTypedName = 4,
    TakeOver = 6,
    Leave = 7,
};

struct NameConflict {
    Name computer; ///< receives the typed name
    Name formerUser;
};

/// Without the resource library there is no dialog, and the name is taken over.
NameChoice AskAboutComputerName(NameConflict& conflict);

} // namespace api
