// What every call from a DOS program needs: its memory, and the ways to refuse it.
#pragma once

#include "client/hooks/dos_device/emulator/emulator.h"

#include <span>
#include <string>

namespace dos {

/// What DOS gets in AX.
using Result = uint16_t;
constexpr Result kUnsupported = 51;

struct FarPointer {
    uint16_t offset;
    uint16_t segment;

    uint32_t Packed() const { return uint32_t{segment} << 16 | offset; }
};

inline FarPointer At(uint16_t segment, uint16_t offset)
{
    return {offset, segment};
}

/// Thrown for memory that is not the DOS program's. The entry that was called turns it into a result.
struct BadAddress {};

/// The one way to DOS memory.
std::span<char> Bytes(FarPointer address, size_t size);

/// A packed record in DOS memory.
template <typename T>
T& Record(FarPointer address)
{
    return *reinterpret_cast<T*>(Bytes(address, sizeof(T)).data());
}

/// The text in a buffer of `size` bytes, as far as it leaves room for a terminator.
std::string TextAt(FarPointer address, size_t size);

/// Shows an information box.
void Tell(const std::string& text);
/// Tells the user of a request that this library does not know, and returns kUnsupported.
Result Unsupported(const char* description, unsigned number);

/// The drivers' "invalid parameter" is an unsupported function to DOS.
inline Result ToResult(uint32_t status)
{
    constexpr Result kInvalidParameter = 13;
    return static_cast<Result>(status) == kInvalidParameter ? kUnsupported : static_cast<Result>(status);
}

} // namespace dos
