// Buffers that cross a library boundary, and buffers that held a secret.
#pragma once

#include <cstddef>
#include <cstdlib>
#include <memory>
#include <type_traits>

namespace base {

struct FreeDeleter {
    void operator()(void* block) const { std::free(block); }
};

/// Owns a block from `malloc`, the one allocator that all libraries share.
template <typename T>
using MallocPtr = std::unique_ptr<T, FreeDeleter>;

/// `count` zeroed elements; null when memory has run out.
template <typename T>
MallocPtr<T> Allocate(size_t count = 1)
{
    return MallocPtr<T>(static_cast<T*>(std::calloc(count ? count : 1, sizeof(T))));
}

/// Clears memory in a way that the compiler may not leave out.
inline void Wipe(void* block, size_t size)
{
    auto* bytes = static_cast<volatile unsigned char*>(block);
    for (size_t i = 0; i < size; ++i)
        bytes[i] = 0;
}

/// Clears a password's buffer when the scope ends. The buffer must not move meanwhile.
class WipeOnExit {
public:
    WipeOnExit(void* block, size_t size) : m_block(block), m_size(size) {}
    template <typename T>
    explicit WipeOnExit(T& object) : WipeOnExit(&object, sizeof object)
    {
        static_assert(std::is_trivially_copyable_v<T> && !std::is_pointer_v<T>);
    }
    WipeOnExit(const WipeOnExit&) = delete;
    WipeOnExit& operator=(const WipeOnExit&) = delete;
    ~WipeOnExit() { Wipe(m_block, m_size); }

private:
    void* m_block;
    size_t m_size;
};

} // namespace base
