// Lists the attributes of an object that hold data, each with the start of its value.
#pragma once

#include "attredit/objects/attr_items.h"
#include "platform/appfw/dialog.h"
#include "platform/appfw/list_control.h"

namespace attredit {

class CAttrRecordsDlg : public appfw::CDialog {
public:
    explicit CAttrRecordsDlg(CAttrObject& object);

    /// Null unless the user has confirmed a row.
    const CAttrAttributeItem* SelectedRecord() const { return m_selected; }

    const DWORD* GetHelpIds() const override;

private:
    void OnInitDialog() override;
    void OnOK() override;

    appfw::CListCtrl List() const;
    void AddColumns() const;
    void ScanAttributes();

    CAttrObject& m_object;
    /// In the order of the rows.
    std::vector<CAttrAttributeItem> m_records;
    const CAttrAttributeItem* m_selected = nullptr;
};

} // namespace attredit
