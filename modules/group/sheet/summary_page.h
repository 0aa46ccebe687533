// The first page of a group, which names the server that holds it.
#pragma once

#include "modules/group/group_document.h"
#include "modules/group/resource.h"
#include "modules/objects/object_sheet.h"

namespace group {

class CSummaryPage : public modules::CCountedPage {
public:
    explicit CSummaryPage(CGroupDoc& document) : CCountedPage(IDD_SUMMARY), m_document(document) {}

private:
    void OnInitDialog() override { EnableItems({IDC_HOME_SERVER_LABEL, IDC_HOME_SERVER}, m_document.MayChange()); }

    /// The Sites page may have made a shadow the master meanwhile.
    bool OnSetActive() override
    {
        SetItemText(IDC_HOME_SERVER, m_document.Master());
        return CCountedPage::OnSetActive();
    }

    bool Save() override { return true; }

    CGroupDoc& m_document;
};

} // namespace group
