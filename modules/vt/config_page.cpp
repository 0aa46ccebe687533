#include "modules/vt/config_page.h"

#include "modules/vt/resource.h"

namespace vt {

CZelVTConfig::CZelVTConfig(CZelVTDoc& document)
    : CPropertyPage(IDD_VT_CONFIGURATION), m_document(document), m_list(document, [this] { OnListChanged(); })
{
    OnClick(IDC_ADD_CONNECTION, [this] { m_list.RunCommand(ID_NEW_CONNECTION); });
    OnClick(IDC_MODIFY_CONNECTION, [this] { m_list.RunCommand(ID_CONNECTION_PROPERTIES); });
    OnClick(IDC_REMOVE_CONNECTION, [this] { m_list.RunCommand(ID_DELETE_CONNECTION); });
}

void CZelVTConfig::OnInitDialog()
{
    Item<appfw::CEdit>(IDC_DIAL_OUT_ACCESS).LimitText(VEV_NAME_SIZE);
    m_list.Attach(Item(IDC_CONNECTIONS));
    m_list.Init();
}

void CZelVTConfig::OnListChanged()
{
    EnableItem(IDC_ADD_CONNECTION, m_list.IsEditable());
    EnableItems({IDC_MODIFY_CONNECTION, IDC_REMOVE_CONNECTION}, m_list.CanEditSelection());
    SetModified(m_document.Connections().IsChanged());
}

bool CZelVTConfig::OnApply()
{
    const appfw::WaitCursor wait;
    const Status verified = IsModified() ? m_document.VerifyName() : VEV_OK;
    const Status status = verified ? verified : m_document.Connections().Save();
    if (status == VEV_ATTR_GONE)
        appfw::ShowMessage(dirvale::kSettingsGoneText, MB_ICONEXCLAMATION);
    else if (status != VEV_OK)
        appfw::ShowMessage(appfw::FormatText(IDS_NOT_SAVED, unsigned{status}), MB_ICONEXCLAMATION);
    return status == VEV_OK;
}

} // namespace vt
