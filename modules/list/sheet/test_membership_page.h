// The page that asks the directory whether a name is in the list, also by way of patterns and other lists.
#pragma once

#include "modules/list/list_document.h"
#include "platform/appfw/property_sheet.h"

namespace list {

class CListTestMembershipPage : public appfw::CPropertyPage {
public:
    explicit CListTestMembershipPage(CListDoc& document);

private:
    std::string Test(const std::string& typed) const;

    CListDoc& m_document;
};

} // namespace list
