// One dialog's session with directory assistance, and the page of names that it has reached.
#pragma once

#include "console/browse/search_filter.h"
#include "platform/base/handle.h"

namespace browse {

/// Tells the user that directory assistance has failed.
void ShowServiceFailure(VEV_STATUS status);

class DvdaSearch {
public:
    struct Record {
        std::string name;
        std::string description;
        /// What a list shows: the name, or its Japanese form.
        std::string label;
    };

    struct Request {
        uint16_t op = VEV_DVDA_FIRST_PAGE;
        /// For a next or previous page: a percentage of the whole result, unless it adjoins the current page.
        uint16_t position = VEV_DVDA_CONTINUE;
        /// For VEV_DVDA_PAGE_AT_PREFIX.
        std::string prefix;
    };

    explicit DvdaSearch(bool japanese);

    /// With the service that the user's profile names, or else with any, if the profile allows that.
    VEV_STATUS OpenDvdaSession();
    void EndDvdaSession() { m_dvdaSession.Reset(); }
    const std::string& ServerName() const { return m_serverName; }

    /// A failure leaves the current page as it was.
    VEV_STATUS Fetch(const Request& request, uint16_t category, const SearchFilter& filter);

    void ForgetPage() { m_records.clear(); }

    const std::vector<Record>& Records() const { return m_records; }
    bool IsPageFull() const { return m_records.size() == VEV_DVDA_PAGE_SIZE; }
    /// Where the page's first and last names lie in the whole result, in percent.
    int StartPosition() const { return m_query.startPosition; }
    int EndPosition() const { return m_query.endPosition; }

private:
    bool m_japanese;
    base::Handle<VEV_DVDA_SESSION, VevEndDvdaSession> m_dvdaSession;
    std::string m_serverName;
    VEV_DVDA_QUERY m_query{};
    std::vector<Record> m_records;
};

} // namespace browse
