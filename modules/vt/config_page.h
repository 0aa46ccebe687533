// The VT Configuration page: the service's connections. Edits stay in the document until the page is applied.
#pragma once

#include "modules/vt/connection_list_ctrl.h"
#include "platform/appfw/property_sheet.h"

namespace vt {

class CZelVTConfig : public appfw::CPropertyPage {
public:
    explicit CZelVTConfig(CZelVTDoc& document);

    const DWORD* GetHelpIds() const override { return nullptr; }

private:
    void OnInitDialog() override;
    bool OnApply() override;
    void OnListChanged();

    CZelVTDoc& m_document;
    CConnectionListCtrl m_list;
};

} // namespace vt
