#include "lab/shared/frame.h"

#include <initializer_list>

namespace lab {

Address Address::From(const VEV_PORT& record)
{
    const auto word = [&](size_t at) { return static_cast<uint16_t>(record.bytes[at] << 8 | record.bytes[at + 1]); };
    return {static_cast<uint32_t>(word(2)) << 16 | word(4), word(6), static_cast<uint16_t>(word(8) % kPortCount)};
}

VEV_PORT Address::Record() const
{
    VEV_PORT record{};
    uint8_t* next = record.bytes;
    for (const uint32_t word :
         {uint32_t{VEV_FAMILY_NATIVE}, network >> 16, network, uint32_t{subnetwork}, uint32_t{port}}) {
        *next++ = static_cast<uint8_t>(word >> 8);
        *next++ = static_cast<uint8_t>(word);
    }
    return record;
}

} // namespace lab
