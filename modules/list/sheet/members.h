// A list's members as they are edited, until they are stored.
#pragma once

#include "modules/list/list_document.h"

namespace list {

class Members {
public:
    explicit Members(CListDoc& document) : m_document(document), m_list(document.List()) {}

    /// Tells the user if it could not read them all.
    void Read();
    const std::vector<dirvale::ListMember>& Entries() const { return m_entries; }
    /// Whatever its case; -1 for none.
    int Find(std::string_view name) const;

    void Add(dirvale::ListMember member) { m_entries.push_back(std::move(member)); }
    /// False, after a message, for an entry that the list cannot do without.
    bool Remove(int index);

    /// Writes the differences. False after a message: what the directory refused is then taken back, and what an
    /// outage stopped is left for the next call.
    bool Store(std::string_view caller);

private:
    /// Also true when the status says that the list is as wanted, as after a lost reply. False after a message.
    bool Reached(int32_t alreadySo) const;
    bool LeavesAnAdministrator(const dirvale::ListMember& leaving) const;

    const CListDoc& m_document;
    dirvale::CDirvaleListDriver& m_list;
    std::vector<dirvale::ListMember> m_stored;
    /// Whose change an outage stopped, so that the list may hold it or not.
    std::optional<dirvale::ListMember> m_unsure;
    std::vector<dirvale::ListMember> m_entries;
};

} // namespace list
