// The page that lists the nicknames of its sheet's object: a user, a list, a nickname or a service.
#pragma once

#include "console/plugin/dvda_client.h"
#include "platform/appfw/property_sheet.h"

namespace modules {

class CNickNicknamesPage : public appfw::CPropertyPage {
public:
    struct Ids {
        UINT dialog;
        UINT objectName, group, search, found, incompleteNote;
        /// Strings, which the group's name follows.
        UINT noneFound, noMoreFound;
    };

    /// With a client, it asks directory assistance first if the user has chosen that in the console.
    explicit CNickNicknamesPage(const Ids& ids, console::CDvdaClient* client = nullptr);

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    void OnInitDialog() override;

    void Search();
    /// Adds to what was found before. False, after a message, when the object is unknown.
    bool AddNicknames();
    void FillList() const;

    const Ids& m_ids;
    console::CDvdaClient* m_client;
    std::string m_objectName;
    std::string m_groupPattern;
    std::vector<std::string> m_found;
};

} // namespace modules
