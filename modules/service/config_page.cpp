#include "modules/service/config_page.h"

#include "modules/service/resource.h"

namespace service {
namespace {

/// Services read 1024 bytes, the terminator included.
constexpr size_t kLongestText = 1023;

} // namespace

CZelServiceConfig::CZelServiceConfig(modules::CZelServiceDoc& document)
    : CPropertyPage(IDD_CONFIGURATION), m_document(document)
{
    ModifiedBy({IDC_CONFIGURATION});
}

void CZelServiceConfig::DoDataExchange(appfw::DataExchange& data)
{
    data.Text(IDC_CONFIGURATION, m_text);
}

void CZelServiceConfig::OnInitDialog()
{
    m_edit.Attach(Item(IDC_CONFIGURATION));
    m_edit.LimitText(kLongestText);
    if (Sheet().IsWizard())
        return;

    const appfw::WaitCursor wait;
    const bool isAdministrator = m_document.GetIsAnAdministrator();
    m_text = m_document.GetServiceConfig();
    WriteControls();
    // What could not be read must not be replaced by whatever is typed into the empty edit.
    const bool wasRead = m_document.GetResult() == VEV_OK || m_document.GetResult() == VEV_ATTR_NOT_FOUND;
    EnableItem(IDC_CONFIGURATION, isAdministrator && wasRead);
    if (!wasRead)
        appfw::ShowMessage(m_document.GetErrorString());
}

bool CZelServiceConfig::OnApply()
{
    if (!IsModified())
        return true;
    const appfw::WaitCursor wait;
    m_document.SetServiceConfig(m_text);
    if (m_document.CommitServiceConfig())
        return true;
    appfw::ShowMessage(m_document.GetErrorString());
    return false;
}

appfw::WizardStep CZelServiceConfig::OnWizardNext()
{
    m_document.SetServiceConfig(m_text);
    return appfw::kAdjacentPage;
}

} // namespace service
