// Buffers that end at a page which cannot be touched, so that writing or reading past them crashes the test.
#pragma once

#include "platform/base/handle.h"

#include <span>

namespace test {

class FencedBytes {
public:
    /// Filled with 0xCD.
    explicit FencedBytes(size_t size);

    template <typename T = char>
    T* Get() const
    {
        return reinterpret_cast<T*>(m_bytes.data());
    }
    size_t Size() const { return m_bytes.size(); }

private:
    static void Free(void* pages) { VirtualFree(pages, 0, MEM_RELEASE); }

    base::Handle<void*, Free> m_pages;
    std::span<uint8_t> m_bytes;
};

/// `count` records of a C interface; passes for a pointer to the first.
template <typename T>
class Fenced {
public:
    explicit Fenced(size_t count = 1) : m_bytes(count * sizeof(T)) {}

    T* Get() const { return m_bytes.Get<T>(); }
    T* operator->() const { return Get(); }
    operator T*() const { return Get(); }

private:
    FencedBytes m_bytes;
};

} // namespace test
