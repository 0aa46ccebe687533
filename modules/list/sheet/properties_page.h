// The page for the kinds of name that a list takes, and for how far ordinary users may change it.
#pragma once

#include "modules/list/list_document.h"
#include "modules/objects/object_sheet.h"

namespace list {

class CListPropertiesPage : public modules::CCountedPage {
public:
    explicit CListPropertiesPage(CListDoc& document);

private:
    void OnInitDialog() override;
    bool Save() override;

    dirvale::CDirvaleListDriver& m_list;
};

} // namespace list
