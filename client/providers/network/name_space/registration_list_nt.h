// The stored form of an object's registrations. Other programs write it too, so it is not trusted.
#pragma once

#include "orvex/types.h"

#include <windows.h>

#include <optional>
#include <string>

namespace provider {

struct Registration {
    /// Of the whole entry, which may go on behind these fields.
    uint32_t size = sizeof(Registration);
    GUID serviceClass{};
    uint32_t kind = 2;
    char comment[256] = {};
    VEV_PORT address{};
};
static_assert(sizeof(Registration) == 296);

class RegistrationList {
public:
    static constexpr size_t kLargest = 65535;

    std::string& Bytes() { return m_bytes; }

    /// It is made of whole entries and nothing else. Only such a list may be changed.
    bool IsSound() const;
    /// Searches as far as the entries are whole.
    std::optional<Registration> Find(const GUID& serviceClass) const;

    /// Changes the address of the class's entry, or else appends this one. False when there is no room.
    bool Put(const Registration& entry);
    /// False when the class had no entry.
    bool Remove(const GUID& serviceClass);

private:
    std::optional<Registration> At(size_t offset) const;
    std::optional<size_t> OffsetOf(const GUID& serviceClass) const;

    std::string m_bytes;
};

} // namespace provider
