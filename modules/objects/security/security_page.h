// What the pages with "Security in effect" have in common.
#pragma once

#include "modules/objects/object_sheet.h"
#include "modules/objects/security/security_subject.h"

namespace modules {

/// The two radio buttons of "Security in effect".
struct SecurityChoiceIds {
    UINT inherited;
    UINT own;
};

/// Shows its part of the settings that are in effect. Any edit puts the object's own into effect, and what the page
/// then shows becomes its part of them. A page that was only looked at writes nothing.
class CSecurityPage : public CCountedPage {
protected:
    CSecurityPage(UINT templateId, SecurityChoiceIds choiceIds, SecuritySubject& subject);

    /// Shows the page's part, and enables the controls to match.
    virtual void Load(const SecuritySettings& settings) = 0;
    /// Replaces the page's part. False, after a message, when it is not acceptable.
    virtual bool Collect(SecuritySettings& settings) = 0;

    void OnInitDialog() override;
    bool OnSetActive() override;
    bool Save() override;

    SecuritySubject& Subject() const { return m_subject; }
    bool IsAdministrator() const { return m_administrator; }
    /// Follows every edit.
    void SetUserLevel();
    /// Calls SetUserLevel for any click or edit in these controls.
    void EditedBy(std::initializer_list<UINT> ids);
    /// For a viewer who may change nothing here.
    void DisablePage() const;

private:
    static constexpr int kNoRound = -1;

    bool IsEdited() const { return m_editedIn == m_subject.Round(); }
    void SetGroupLevel();
    /// Follows the choice made on another page, and what a commit has done to the settings.
    void SyncSecurity();
    void ShowLevel(SecurityChoice choice);
    void MarkChoice(SecurityChoice choice);

    SecurityChoiceIds m_choiceIds;
    SecuritySubject& m_subject;
    bool m_administrator = false;
    SecurityChoice m_shown = SecurityChoice::Inherited;
    int m_editedIn = kNoRound;
};

} // namespace modules
