#include "installer/wizard/group_page.h"

#include "installer/engine/program_manager.h"
#include "installer/resource.h"
#include "installer/wizard/install_app.h"

namespace installer {

CGroupPage::CGroupPage(CInstallApp& app, PageId id, PageId followUp) : CWizardPage(app, id, followUp)
{
    OnSelect(IDC_GROUPS, [this] { Choose(IDC_EXISTING_GROUP); });
    OnChange(IDC_GROUP_NAME, [this] { Choose(IDC_NEW_GROUP); });
}

void CGroupPage::OnInitDialog()
{
    Choose(IDC_NEW_GROUP);
    if (!m_app.batchMode) {
        Item<appfw::CListBox>(IDC_GROUPS).SetLines(CProgmanConversation().RequestGroups());
        SetItemText(IDC_GROUP_NAME, m_app.groupName);
    }
    CWizardPage::OnInitDialog();
    // On a radio button, the letters of a name typed right away would choose other buttons, and even Continue.
    Send(WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(Item(IDC_GROUP_NAME).Handle()), TRUE);
}

PageId CGroupPage::Continue()
{
    const std::string name =
        IsChecked(IDC_NEW_GROUP) ? GetItemText(IDC_GROUP_NAME) : Item<appfw::CListBox>(IDC_GROUPS).SelectedText();
    // Without a name the items would land in whichever group is active, so the default stays.
    if (!base::Trim(name).empty())
        m_app.groupName = name;
    return m_followUp;
}

void CGroupPage::Choose(UINT button) const
{
    CheckRadioButton(*this, IDC_NEW_GROUP, IDC_EXISTING_GROUP, button);
}

} // namespace installer
