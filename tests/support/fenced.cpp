/*
 * Places a buffer's last byte directly before a page that is reserved but never committed.
 */
#include "tests/support/fenced.h"

#include <algorithm>
#include <new>

namespace test {

FencedBytes::FencedBytes(size_t size)
{
    constexpr size_t kPage = 4096;
    // Always at least one page, even for size 0; 4096 bytes get two.
    const size_t usable = (size / kPage + 1) * kPage;
    m_pages.Reset(VirtualAlloc(nullptr, usable + kPage, MEM_RESERVE, PAGE_NOACCESS));
    if (!m_pages || !VirtualAlloc(m_pages.Get(), usable, MEM_COMMIT, PAGE_READWRITE))
        throw std::bad_alloc();
    m_bytes = std::span(static_cast<uint8_t*>(m_pages.Get()), usable).last(size);
    std::ranges::fill(m_bytes, 0xCD);
}

} // namespace test
