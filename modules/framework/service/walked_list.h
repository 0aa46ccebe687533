// A list that is handed out one entry at a time.
#pragma once

#include <vector>

namespace modules {

template <typename Entry>
class WalkedList {
public:
    /// The walk starts again at the first entry.
    void Assign(std::vector<Entry> entries)
    {
        m_entries = std::move(entries);
        m_next = 0;
    }
    void Clear() { Assign({}); }

    /// Null at the end. An entry stays valid until the list is assigned or cleared.
    const Entry* Next() { return m_next < m_entries.size() ? &m_entries[m_next++] : nullptr; }

private:
    std::vector<Entry> m_entries;
    size_t m_next = 0;
};

} // namespace modules
