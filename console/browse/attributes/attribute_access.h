// The attributes of directory objects, and the view file that names them. All of it shares one directory session.
#pragma once

#include "orvex/attribute_listing.h"

#include <string>
#include <vector>

namespace browse {

/// A process has one view file open at a time. This closes it only if it was the one to open it.
class AttributeViewFile {
public:
    AttributeViewFile() = default;
    AttributeViewFile(const AttributeViewFile&) = delete;
    AttributeViewFile& operator=(const AttributeViewFile&) = delete;
    ~AttributeViewFile();

    VEV_STATUS OpenAttributeViewFile(const std::string& path);

private:
    bool m_open = false;
};

// These need the view file to be open.
VEV_STATUS MapCategoryFilter(uint16_t category, VEV_AVD_FILTER& filter);
/// Empty for an attribute that the category's collections do not name.
std::string GetAttributeDisplayName(VEV_ATTR_ID id, uint16_t category);

struct DirectoryObject {
    std::string name;
    uint16_t objectClass;
};

/// The attributes that hold data.
VEV_STATUS ScanAttributes(const DirectoryObject& object, std::vector<VEV_ATTR_ID>& ids);
/// The start of a value, worded for its type. After a failure `text` says so.
VEV_STATUS GetAttributeValueText(const DirectoryObject& object, VEV_ATTR_ID id, std::string& text);

} // namespace browse
