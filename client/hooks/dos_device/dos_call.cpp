#include "client/hooks/dos_device/dos_call.h"

#include "platform/base/strings.h"

namespace dos {
namespace {

constexpr size_t kSegmentSize = 0x10000;

} // namespace

std::span<char> Bytes(FarPointer address, size_t size)
{
    void* flat = size <= kSegmentSize - address.offset ? MGetVdmPointer(address.Packed(), size, getMSW() & 1) : nullptr;
    if (!flat)
        throw BadAddress();
    return {static_cast<char*>(flat), size};
}

std::string TextAt(FarPointer address, size_t size)
{
    // A short text may stand at the very end of its segment.
    return std::string(base::TextIn(Bytes(address, std::min(size - 1, kSegmentSize - address.offset))));
}

void Tell(const std::string& text)
{
    MessageBoxA(nullptr, text.c_str(), "ORXVDD.DLL", MB_ICONINFORMATION);
}

Result Unsupported(const char* description, unsigned number)
{
    Tell(description + std::to_string(number));
    return kUnsupported;
}

} // namespace dos
