// The page for a user's mailbox. It writes straight to the mail service, and has no part in the commit of the user.
#pragma once

#include "modules/user/user_document.h"
#include "platform/appfw/property_sheet.h"

namespace user {

class CZelMailSummaryPage : public appfw::CPropertyPage {
public:
    explicit CZelMailSummaryPage(CUserDocument& document);

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    void OnInitDialog() override;
    bool OnApply() override;

    /// These answer false after a message.
    bool FindService();
    bool StartSession();
    bool Load();
    bool Save();

    CUserDocument& m_document;
    std::string m_user;
    std::string m_service;
    MailSettings m_settings;
};

} // namespace user
