// The page for the kinds of workstation, the number of sessions and the locations from which logging in is allowed.
#pragma once

#include "modules/objects/security/add_login_locations.h"
#include "modules/objects/security/security_page.h"
#include "platform/appfw/list_control.h"

namespace modules {

class CLoginRestrictionsPage : public CSecurityPage {
public:
    struct Ids {
        UINT dialog;
        SecurityChoiceIds choice;
        /// In the order of their bits in the client mask.
        std::array<UINT, 4> clients;
        UINT noLimit, hasLimit, sessions;
        UINT locations, addLocation, removeLocation;
        CAddLoginLocs::Ids addDialog;
        /// Strings. The headings are those of the system, the server, the link and the node.
        std::array<UINT, 4> headings;
        UINT systemName, tooManyLocations;
    };

    CLoginRestrictionsPage(const Ids& ids, SecuritySubject& subject);

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    void OnInitDialog() override;
    void Load(const SecuritySettings& settings) override;
    bool Collect(SecuritySettings& settings) override;

    void ReadClients();
    void NoteSessionsChange();
    bool IsNewLocation(const dirvale::LoginLocation& place) const;
    void AddLocation();
    void RemoveLocation();
    int ShowLocation(const dirvale::LoginLocation& place) const;
    appfw::CListCtrl List() const { return Item<appfw::CListCtrl>(m_ids.locations); }

    const Ids& m_ids;
    /// Its locations are the list's rows.
    LoginRestrictions m_restrictions;
    bool m_hasLimit = false;
    int16_t m_sessions = 1;
    bool m_sessionsChanged = false;
};

} // namespace modules
