// The page for the commands that run when the user logs in.
#pragma once

#include "modules/objects/object_sheet.h"
#include "modules/user/sheet/user_security.h"

namespace user {

class CProfile : public modules::CCountedPage {
public:
    CProfile(CUserDocument& document, UserSecurity& security);

private:
    void OnInitDialog() override;
    bool Save() override;

    /// False after a message.
    bool Load();
    void ReadFromFile();
    void ReplaceText(const std::string& text);
    void WriteToFile() const;

    CUserDocument& m_document;
    UserSecurity& m_security;
    std::optional<std::string> m_stored;
    appfw::CMultiLineEdit m_edit;
};

} // namespace user
