#include "installer/wizard/directory_page.h"

#include "installer/engine/drive_iterator.h"
#include "installer/resource.h"
#include "installer/wizard/directory_dialog.h"
#include "installer/wizard/install_app.h"

namespace installer {

CDirectoryPage::CDirectoryPage(CInstallApp& app, PageId id, PageId followUp) : CWizardPage(app, id, followUp)
{
    OnClick(IDC_BROWSE, &CDirectoryPage::Browse);
}

void CDirectoryPage::OnInitDialog()
{
    CWizardPage::OnInitDialog();
    CInstallPath location(SpecialFolder::Windows);
    if (CDriveIterator drive; drive.FindFixed())
        location.SetDrive(drive.GetLetter());
    location.SetDirectory(m_app.profile.destinations[kMainDestination].name);
    SetItemText(IDC_LOCATION, location.GetDriveAndDirectory());
}

PageId CDirectoryPage::Continue()
{
    const std::string typed(base::Trim(GetItemText(IDC_LOCATION)));
    const CInstallPath location = CInstallPath::OfFolder(typed).Canonical();
    if (CInstallPath(typed).IsFull() && location.CreateFolder()) {
        m_app.profile.ResolveDestinations(location);
        m_app.profile.SelectTypicalGroups();
        return m_followUp;
    }
    if (m_app.batchMode)
        return IDD_FAILURE;
    ShowMessage(IDS_CANNOT_CREATE_DIRECTORY, MB_ICONEXCLAMATION);
    Send(WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(Item(IDC_LOCATION).Handle()), TRUE);
    return kWait;
}

void CDirectoryPage::Browse()
{
    if (const auto chosen = CDirectoryDialog().Choose(*this, CInstallPath::OfFolder(GetItemText(IDC_LOCATION))))
        SetItemText(IDC_LOCATION, *chosen);
}

} // namespace installer
