// The page for the hours at which logging in is allowed.
#pragma once

#include "modules/objects/grid/login_time_grid.h"
#include "modules/objects/security/security_page.h"

namespace modules {

class CLoginTimesPage : public CSecurityPage {
public:
    struct Ids {
        UINT dialog;
        SecurityChoiceIds choice;
        UINT gridPlace, clear, askToLogOut, forceToLogOut;
        /// Strings; see CLoginTimeGrid for the first.
        UINT firstGridLabel, noRanges, tooManyRanges;
    };

    CLoginTimesPage(const Ids& ids, SecuritySubject& subject);

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    void OnInitDialog() override;
    void Load(const SecuritySettings& settings) override;
    bool Collect(SecuritySettings& settings) override;

    void LoadTimes();
    void NoteGridChange();
    bool ValidateTimes() const;

    const Ids& m_ids;
    CLoginTimeGrid m_grid;
    LoginTimes m_times;
    /// The grid rounds to quarters, so the times that were read stand until it is touched.
    bool m_gridChanged = false;
};

} // namespace modules
