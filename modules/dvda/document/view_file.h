// The installation's attribute view file, which gives names to attributes and sorts them into collections.
#pragma once

#include "modules/dvda/formats/attribute_collection.h"
#include "orvex/attribute_views.h"

namespace dvda {

/// A process can have only one file open, so keep this for no longer than a query. Without a file, or while another
/// thread has one open, every answer is empty.
class ViewFile {
public:
    explicit ViewFile(const VEV_DV_SESS& session);
    ViewFile(const ViewFile&) = delete;
    ViewFile& operator=(const ViewFile&) = delete;
    ~ViewFile();

    std::vector<VEV_AVD_COLLECTION> CollectionsOf(NameClass nameClass) const;
    std::vector<VEV_AVD_ATTR> AttributesOf(uint32_t collectionKey) const;
    std::string NameOf(const CollectedAttribute& key) const;

private:
    std::optional<uint32_t> FilterOf(NameClass nameClass) const;

    char m_work[1024];
    bool m_open;
};

} // namespace dvda
