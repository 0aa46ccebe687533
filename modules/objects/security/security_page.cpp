#include "modules/objects/security/security_page.h"

namespace modules {

CSecurityPage::CSecurityPage(UINT templateId, SecurityChoiceIds choiceIds, SecuritySubject& subject)
    : CCountedPage(templateId), m_choiceIds(choiceIds), m_subject(subject)
{
    OnClick(choiceIds.inherited, &CSecurityPage::SetGroupLevel);
    OnClick(choiceIds.own, &CSecurityPage::SetUserLevel);
}

void CSecurityPage::EditedBy(std::initializer_list<UINT> ids)
{
    for (const UINT id : ids) {
        OnClick(id, &CSecurityPage::SetUserLevel);
        OnChange(id, &CSecurityPage::SetUserLevel);
    }
}

void CSecurityPage::OnInitDialog()
{
    m_administrator = m_subject.IsAnAdministrator();
    EnableItems({m_choiceIds.inherited, m_choiceIds.own}, m_administrator);
    ShowLevel(m_subject.Choice());
}

void CSecurityPage::DisablePage() const
{
    for (HWND control = GetTopWindow(*this); control; control = GetWindow(control, GW_HWNDNEXT))
        EnableWindow(control, FALSE);
    Enable(false);
}

bool CSecurityPage::OnSetActive()
{
    TakeCount();
    SyncSecurity();
    return true;
}

void CSecurityPage::SyncSecurity()
{
    if (const SecurityChoice choice = m_subject.Choice(); choice != m_shown || !IsEdited())
        ShowLevel(choice);
}

void CSecurityPage::ShowLevel(SecurityChoice choice)
{
    const NoticeLock quiet(*this);
    Load(m_subject.Read(choice));
    m_editedIn = kNoRound;
    MarkChoice(choice);
}

void CSecurityPage::MarkChoice(SecurityChoice choice)
{
    m_shown = choice;
    SetChecked(m_choiceIds.inherited, choice == SecurityChoice::Inherited);
    SetChecked(m_choiceIds.own, choice == SecurityChoice::Own);
}

void CSecurityPage::SetUserLevel()
{
    SetModified();
    if (!m_administrator)
        return;
    m_subject.Choose(SecurityChoice::Own);
    m_editedIn = m_subject.Round();
    MarkChoice(SecurityChoice::Own);
}

void CSecurityPage::SetGroupLevel()
{
    // Windows has moved the mark already; it belongs back where it was if the inherited settings cannot be read.
    MarkChoice(m_shown);
    ShowLevel(SecurityChoice::Inherited);
    m_subject.Choose(SecurityChoice::Inherited);
    SetModified();
}

bool CSecurityPage::Save()
{
    if (!m_administrator)
        return true;
    SyncSecurity();
    if (IsEdited()) {
        SecuritySettings settings = m_subject.Read(SecurityChoice::Own);
        if (!Collect(settings))
            return false;
        if (!m_subject.WriteOwn(settings)) {
            ShowObjectError();
            return false;
        }
        m_editedIn = kNoRound;
    }
    m_subject.WriteChoice();
    return true;
}

} // namespace modules
