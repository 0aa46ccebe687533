// For C++ callers: the directory's paged listings as ranges.
//
//     auto users = orvex::DirectoryListing::Names(&session, "*@Sales@Acme", VEV_LEVEL_ITEM, VEV_CLASS_USER);
//     for (const char* name : users)
//         ...
//     if (users.Status())
//         ...
#pragma once

#include "orvex/directory.h"

#include <functional>
#include <iterator>
#include <string>
#include <string_view>

namespace orvex {

/// The name of a list's member, which may end in a remark: "Gateway@Mail@Acme[ann]".
inline std::string_view WithoutRemark(std::string_view member)
{
    return member.ends_with(']') ? member.substr(0, member.find('[')) : member;
}

/// Walks a listing once, fetching each page when it is needed. It passes over empty pages and accepts both ways in
/// which a directory ends a listing. A name is valid until the next is taken. A null session is the implicit one.
class DirectoryListing {
public:
    using Fetch = std::function<VEV_STATUS(uint16_t* cursor, VEV_ASSOC_RECORD* page)>;

    explicit DirectoryListing(Fetch fetch) : m_fetch(std::move(fetch)) {}

    static DirectoryListing Names(VEV_DV_SESS* session, std::string pattern, uint16_t level = VEV_LEVEL_ITEM,
                                  uint16_t objectClass = VEV_CLASS_ANY, const VEV_LIST_FILTER& filter = {})
    {
        return On(session, [=](VEV_DV_SESS* chosen, uint16_t* cursor, VEV_ASSOC_RECORD* page) {
            return VevListSDvNames(chosen, pattern.c_str(), level, objectClass, &filter, cursor, page);
        });
    }

    /// Holds every nickname of `target`, and maybe others whose target has the same hash.
    static DirectoryListing Nicknames(VEV_DV_SESS* session, std::string target, std::string pattern)
    {
        return On(session,
                  [=, hash = uint16_t{}](VEV_DV_SESS* chosen, uint16_t* cursor, VEV_ASSOC_RECORD* page) mutable {
                      return VevListSDvNicknames(chosen, target.c_str(), pattern.c_str(), cursor, &hash, page);
                  });
    }

    static DirectoryListing Members(VEV_DV_SESS* session, std::string list)
    {
        return On(session, [=](VEV_DV_SESS* chosen, uint16_t* cursor, VEV_ASSOC_RECORD* page) {
            return VevGetSDvListMembers(chosen, list.c_str(), cursor, page);
        });
    }

    /// The next name; null at the end and after a failure.
    const char* Next()
    {
        while (m_index == m_count && !m_finished)
            FetchPage();
        return m_index < m_count ? m_record.page.names[m_index++] : nullptr;
    }

    /// 0 unless the listing broke off.
    VEV_STATUS Status() const { return m_ending == VEV_DV_NO_MORE || m_ending == VEV_DV_NO_MATCH ? VEV_OK : m_ending; }
    /// The directory's last answer, also when that merely marked the end.
    VEV_STATUS Ending() const { return m_ending; }

    class Iterator {
    public:
        using value_type = const char*;
        using difference_type = ptrdiff_t;

        explicit Iterator(DirectoryListing& listing) : m_listing(&listing), m_name(listing.Next()) {}

        const char* operator*() const { return m_name; }
        Iterator& operator++()
        {
            m_name = m_listing->Next();
            return *this;
        }
        void operator++(int) { ++*this; }
        bool operator==(std::default_sentinel_t) const { return !m_name; }

    private:
        DirectoryListing* m_listing;
        const char* m_name;
    };

    Iterator begin() { return Iterator(*this); }
    std::default_sentinel_t end() const { return {}; }

private:
    template <typename FetchOnSession>
    static DirectoryListing On(VEV_DV_SESS* session, FetchOnSession fetch)
    {
        return DirectoryListing([=](uint16_t* cursor, VEV_ASSOC_RECORD* page) mutable {
            const VEV_STATUS status = session ? VEV_OK : VevGetImplicitDvSession(&session);
            return status ? status : fetch(session, cursor, page);
        });
    }

    void FetchPage()
    {
        const VEV_STATUS status = m_fetch(&m_cursor, &m_record);
        m_index = 0;
        m_count = status ? 0 : m_record.page.count;
        m_finished = status || m_cursor == 0;
        m_ending = status;
    }

    Fetch m_fetch;
    VEV_ASSOC_RECORD m_record{};
    uint16_t m_cursor = 0;
    uint16_t m_index = 0;
    uint16_t m_count = 0;
    bool m_finished = false;
    VEV_STATUS m_ending = VEV_OK;
};

} // namespace orvex
