// The first page of a user: the description, and whether and until when logging in is allowed.
#pragma once

#include "modules/objects/object_sheet.h"
#include "modules/user/user_document.h"

namespace user {

class CUserSummary : public modules::CCountedPage {
public:
    explicit CUserSummary(CUserDocument& document);

private:
    struct Fields {
        std::string description;
        bool enabled = false;
        bool expires = false;
        std::string expirationDate;
    };

    void DoDataExchange(appfw::DataExchange& data) override;
    void OnInitDialog() override;
    bool Save() override;

    Fields HeldFields() const;
    void ShowLoginState() const;
    /// False after a message.
    bool SaveExpiration();
    void LogoutUser();

    dirvale::CDirvaleUserDriver& m_user;
    Fields m_fields;
};

} // namespace user
