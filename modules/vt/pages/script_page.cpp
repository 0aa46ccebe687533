#include "modules/vt/pages/script_page.h"

#include "modules/vt/pages/fields.h"
#include "modules/vt/resource.h"
#include "platform/appfw/file_chooser.h"

namespace vt {

CZelVTScriptFile::CZelVTScriptFile(Editing& editing) : CZelVTConnPg(IDD_SCRIPT_FILE, editing)
{
    ModifiedBy({IDC_SCRIPT_FILE});
    OnClick(IDC_BROWSE_SCRIPT, &CZelVTScriptFile::OnBrowse);
}

void CZelVTScriptFile::DoDataExchange(appfw::DataExchange& data)
{
    constexpr size_t kLongestPath = 255;
    ExchangeValue(data, IDC_SCRIPT_FILE, m_path, kEndsField, kLongestPath);
}

void CZelVTScriptFile::OnInitDialog()
{
    m_path = Connection().scriptFile;
    WriteControls();
}

appfw::WizardStep CZelVTScriptFile::OnWizardBack()
{
    m_editing.document.Connections().RemoveConnection(std::exchange(m_editing.connection, nullptr));
    return appfw::kAdjacentPage;
}

bool CZelVTScriptFile::Store()
{
    Connection().scriptFile = m_path;
    return true;
}

void CZelVTScriptFile::OnBrowse() const
{
    const appfw::FileChoice choice{.filter = appfw::LoadText(IDS_SCRIPT_FILTER),
                                   .defaultExtension =
                                       std::string(base::Trim(appfw::LoadText(IDS_SCRIPT_EXTENSION), "*.")),
                                   .path = GetItemText(IDC_SCRIPT_FILE)};
    if (const auto path = appfw::ChooseFileToOpen(choice))
        SetItemText(IDC_SCRIPT_FILE, *path);
}

} // namespace vt
