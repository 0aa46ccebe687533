// The listings that the router opens, reads a buffer at a time, and closes.
#pragma once

#include "client/providers/network/resource.h"

#include <deque>
#include <functional>
#include <memory>
#include <vector>

namespace provider {

/// Fetches the next resources; none at the end and after a failure.
using Source = std::function<std::vector<Resource>()>;

/// A source of what is known already.
Source Listed(std::vector<Resource> resources);

/// How large a buffer must be, and how much one call returns at most. No limit lets an entry overrun the buffer.
struct Portions {
    DWORD leastBuffer = 0;
    DWORD mostEntries = MAXDWORD;
    /// The buffer must have so many bytes for each entry that is asked for.
    DWORD demandedPerEntry = 0;
    /// No more entries are returned than the buffer holds at so many bytes each.
    DWORD reckonedPerEntry = 1;
};

class Enumeration {
public:
    /// Without sources it is empty.
    Enumeration() = default;
    /// Reads the sources one after the other.
    Enumeration(std::deque<Source> sources, Portions portions) : m_sources(std::move(sources)), m_portions(portions) {}

    template <typename NetResource>
    DWORD Read(DWORD& count, void* buffer, DWORD& size);

private:
    /// Null at the end.
    const Resource* Peek();

    std::deque<Source> m_sources;
    Portions m_portions;
    std::deque<Resource> m_fetched;
};

/// The checks that every scope shares; `open` then makes the enumeration, or returns why not.
DWORD OpenEnumeration(HANDLE* handle, const std::function<DWORD(Enumeration&)>& open);
/// Null for a handle that is not open.
std::shared_ptr<Enumeration> FindEnumeration(HANDLE handle);
DWORD CloseEnumeration(HANDLE handle);

template <typename NetResource>
DWORD ReadEnumeration(HANDLE handle, DWORD* count, void* buffer, DWORD* size, DWORD leastBuffer = 0)
{
    const auto enumeration = FindEnumeration(handle);
    if (!enumeration)
        return WN_BAD_HANDLE;
    if (!count || !size || *count == 0)
        return ERROR_INVALID_PARAMETER;
    if (*size < leastBuffer) {
        *size = leastBuffer;
        return WN_MORE_DATA;
    }
    return enumeration->Read<NetResource>(*count, buffer, *size);
}

template <typename NetResource>
DWORD Enumeration::Read(DWORD& count, void* buffer, DWORD& size)
{
    DWORD wanted = std::min(count, m_portions.mostEntries);
    const bool ended = m_sources.empty() && m_fetched.empty();
    if (const DWORD needed = std::max(m_portions.leastBuffer, wanted * m_portions.demandedPerEntry);
        !ended && size < needed) {
        size = needed;
        return WN_MORE_DATA;
    }

    wanted = std::min(wanted, size / m_portions.reckonedPerEntry);
    ResourceBuffer<NetResource> out(buffer, size);
    DWORD filled = 0;
    for (const Resource* next; filled < wanted && (next = Peek()) && out.SizeOf(*next) <= out.Room(); ++filled) {
        out.Add(*next);
        m_fetched.pop_front();
    }
    if (const Resource* tooLarge = filled == 0 ? Peek() : nullptr) {
        size = std::max<DWORD>(out.SizeOf(*tooLarge), m_portions.reckonedPerEntry);
        return WN_MORE_DATA;
    }
    count = filled;
    return filled ? WN_SUCCESS : WN_NO_MORE_ENTRIES;
}

} // namespace provider
