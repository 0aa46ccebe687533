// Network resources and texts on their way between the router, whose strings are wide under Windows NT and ANSI under
// Windows 95, and the provider, which works in ANSI.
#pragma once

#include "client/providers/network/library.h"
#include "platform/base/strings.h"
#include "platform/base/wide_strings.h"

#include <algorithm>
#include <cstring>

namespace provider {

struct Resource {
    DWORD scope = RESOURCE_GLOBALNET;
    DWORD type = RESOURCETYPE_ANY;
    DWORD displayType = RESOURCEDISPLAYTYPE_GENERIC;
    DWORD usage = 0;
    std::string remote;
    std::string local;
    std::string comment;
};

inline std::string TakeText(const char* text)
{
    return std::string(base::OrEmpty(text));
}

inline std::string TakeText(const wchar_t* text)
{
    return text ? base::Narrow(text) : "";
}

/// A null pointer reads as a resource without names.
template <typename NetResource>
Resource TakeResource(const NetResource* given)
{
    if (!given)
        return {.scope = 0};
    return {given->dwScope,
            given->dwType,
            given->dwDisplayType,
            given->dwUsage,
            TakeText(given->lpRemoteName),
            TakeText(given->lpLocalName)};
}

template <typename Char>
std::basic_string<Char> RouterText(std::string_view text)
{
    if constexpr (std::is_same_v<Char, char>)
        return std::string(text);
    else
        return base::Widen(text);
}

/// Copies a text into `*size` characters, or else asks for room for it, its terminator and `slack` more.
template <typename Char>
DWORD GiveText(std::string_view text, Char* buffer, DWORD* size, size_t slack = 0)
{
    if (!size)
        return ERROR_INVALID_PARAMETER;
    const auto converted = RouterText<Char>(text);
    if (const size_t needed = converted.size() + 1 + slack; !buffer || *size < needed) {
        *size = needed;
        return WN_MORE_DATA;
    }
    std::copy_n(converted.c_str(), converted.size() + 1, buffer);
    return WN_SUCCESS;
}

/// Fills a caller's buffer with records from its start and their strings from its end. An empty text becomes null.
template <typename NetResource>
class ResourceBuffer {
public:
    using Char = std::remove_pointer_t<decltype(NetResource::lpProvider)>;

    ResourceBuffer(void* buffer, size_t size)
        : m_next(static_cast<NetResource*>(buffer)), m_room(buffer ? size - size % sizeof(Char) : 0)
    {
    }

    static size_t SizeOf(std::string_view text)
    {
        return text.empty() ? 0 : (RouterText<Char>(text).size() + 1) * sizeof(Char);
    }

    static size_t SizeOf(const Resource& resource)
    {
        return sizeof(NetResource) + SizeOf(resource.local) + SizeOf(resource.remote) + SizeOf(resource.comment) +
               SizeOf(kProviderName);
    }

    size_t Room() const { return m_room; }

    /// The caller has made sure that there is room.
    Char* Add(std::string_view text)
    {
        if (text.empty())
            return nullptr;
        const size_t size = SizeOf(text);
        m_room -= size;
        return static_cast<Char*>(
            std::memcpy(reinterpret_cast<char*>(m_next) + m_room, RouterText<Char>(text).c_str(), size));
    }

    void Add(const Resource& resource)
    {
        *m_next = {resource.scope,      resource.type,        resource.displayType,  resource.usage,
                   Add(resource.local), Add(resource.remote), Add(resource.comment), Add(kProviderName)};
        ++m_next;
        m_room -= sizeof(NetResource);
    }

private:
    NetResource* m_next;
    size_t m_room;
};

/// Returns one resource and, if it is wanted, a text beside it; or else asks for the bytes that they need.
template <typename NetResource, typename Char = typename ResourceBuffer<NetResource>::Char>
DWORD GiveResource(const Resource& resource, void* buffer, DWORD* size, std::string_view text = "",
                   Char** textOut = nullptr)
{
    if (!size)
        return ERROR_INVALID_PARAMETER;
    ResourceBuffer<NetResource> out(buffer, *size);
    if (const size_t needed = out.SizeOf(resource) + out.SizeOf(text); needed > out.Room()) {
        *size = needed;
        return WN_MORE_DATA;
    }
    out.Add(resource);
    if (textOut)
        *textOut = out.Add(text);
    return WN_SUCCESS;
}

} // namespace provider
