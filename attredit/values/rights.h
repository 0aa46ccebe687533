// Who may do what with an attribute follows from the range in which its number lies.
#pragma once

#include <cstdint>

namespace attredit {

enum Right : uint32_t {
    kSearchRight = 1,
    kReadRight = 2,
    kWriteRight = 4,
};

/// The bits of Right.
uint32_t RightsOn(uint32_t attribute, bool isOwner, bool isAdministrator);

} // namespace attredit
