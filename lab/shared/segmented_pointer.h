// The lab's 16:16 pointers. Like the real ones, they lead nowhere unless they are mapped.
#pragma once

#include "setup/update/thunks/partners.h"

namespace lab {

inline update::SegmentedPointer ToSegmented(void* flat)
{
    return update::SegmentedPointer{0 - reinterpret_cast<uint32_t>(flat)};
}

inline void* ToFlat(update::SegmentedPointer pointer)
{
    return reinterpret_cast<void*>(0 - static_cast<uint32_t>(pointer));
}

} // namespace lab
