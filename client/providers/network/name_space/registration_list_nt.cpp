/*
 * Keeps registrations back to back in one byte string and finds its way by the size that leads
 * each entry. The walks share At, which copies an entry out and yields nothing at the end of the
 * bytes or at an entry that is not whole. IsSound tells those two endings apart.
 */
#include "client/providers/network/name_space/registration_list_nt.h"

#include <cstring>

namespace provider {

std::optional<Registration> RegistrationList::At(size_t offset) const
{
    Registration entry;
    const size_t rest = m_bytes.size() - offset;
    if (rest < sizeof entry)
        return std::nullopt;
    std::memcpy(&entry, &m_bytes[offset], sizeof entry);
    // A size below 296 is refused, which also keeps a walk from standing still on 0; one beyond
    // `rest` would carry the next offset past the end.
    return entry.size >= sizeof entry && entry.size <= rest ? std::optional(entry) : std::nullopt;
}

std::optional<size_t> RegistrationList::OffsetOf(const GUID& serviceClass) const
{
    size_t offset = 0;
    while (const auto entry = At(offset)) {
        if (entry->serviceClass == serviceClass)
            return offset;
        offset += entry->size;
    }
    return std::nullopt;
}

bool RegistrationList::IsSound() const
{
    size_t offset = 0;
    while (const auto entry = At(offset))
        offset += entry->size;
    return offset == m_bytes.size();
}

std::optional<Registration> RegistrationList::Find(const GUID& serviceClass) const
{
    const auto offset = OffsetOf(serviceClass);
    return offset ? At(*offset) : std::nullopt;
}

bool RegistrationList::Put(const Registration& entry)
{
    if (const auto offset = OffsetOf(entry.serviceClass)) {
        // The old entry's comment, kind and any bytes behind its fields stay.
        std::memcpy(&m_bytes[*offset + offsetof(Registration, address)], &entry.address, sizeof entry.address);
        return true;
    }
    if (m_bytes.size() + sizeof entry > kLargest)
        return false;
    m_bytes.append(reinterpret_cast<const char*>(&entry), sizeof entry);
    return true;
}

bool RegistrationList::Remove(const GUID& serviceClass)
{
    const size_t before = m_bytes.size();
    // Duplicates go too, since the search starts over after each removal.
    while (const auto offset = OffsetOf(serviceClass))
        m_bytes.erase(*offset, At(*offset)->size);
    return m_bytes.size() < before;
}

} // namespace provider
