// What the DOS side learns of the client, and reads by offset.
#pragma once

#include <cstdint>

namespace dos {

struct VersionBlock {
    char version[6];
    char build[16];
    uint16_t interrupt;
    char searchGroups[3][32];
    // The resident programs expect these words as they are.
    uint16_t firstWords[5] = {0, 0, 0, 26, 0};
    uint8_t unused[120];
    uint16_t secondWords[7] = {60, 100, 60, 0, 100, 12, 6};
    char location[20];
};
static_assert(sizeof(VersionBlock) == 284);

/// Built at its first use.
const VersionBlock& TheVersionBlock();
void NoteInterrupt(uint16_t number);

} // namespace dos
