// The modes of a list box: each asks directory assistance for its pages in another way.
#pragma once

#include "client/support/library/list_box/page.h"
#include "client/support/library/list_box/query.h"
#include "client/support/library/list_box/requests.h"

#include <memory>

namespace support {

/// How the calls for data and for the index may say that there are no more names.
constexpr VEV_STATUS kNoMoreNames = 101;

class Source {
public:
    /// Null for DL_MODE_EMPTY.
    static std::unique_ptr<Source> OfMode(int mode);
    virtual ~Source() = default;

    virtual int Mode() const = 0;
    /// The end of the names is an empty page, and may come with kNoMoreNames.
    virtual VEV_STATUS Fetch(const Scope& scope, const PageRequest& request, Page& page) = 0;

    /// Null in a mode without one.
    const Query* CurrentQuery() const { return m_query ? &*m_query : nullptr; }
    const VEV_DVDA_ATTR_LIST& Returned() const { return m_returned; }

    /// False, with nothing changed, when the mode cannot serve the record.
    bool SetQuery(const VEV_DVDA_ATTR_SEL& record);
    bool SetReturned(const VEV_DVDA_ATTR_LIST& record);

protected:
    virtual bool CanAsk(const Query&) const { return true; }
    virtual bool CanReturn(const VEV_ATTR_ID& attribute) const;

    std::optional<Query> m_query = Query();
    VEV_DVDA_ATTR_LIST m_returned{
        .maxReplySize = 5000, .maxValueSize = 1000, .count = 1, .attributes = {kDescriptionAttribute}};
};

/// The longest description pattern that DL_MODE_NAMES takes.
constexpr size_t kLongestNamesPattern = 32;

} // namespace support
