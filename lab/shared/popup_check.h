// What the redirector tells the pop-up program to do with a message.
#pragma once

#include "lab/shared/workstation.h"

#include <optional>

namespace lab {

/// As a test has set it; without one, every message is shown.
inline std::optional<uint32_t>& PopupAnswer()
{
    return SharedBlock<std::optional<uint32_t>>("pop-up check");
}

} // namespace lab
