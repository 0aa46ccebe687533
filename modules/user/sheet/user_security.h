// A user as the subject of the security pages.
#pragma once

#include "modules/objects/security/security_subject.h"
#include "modules/user/user_document.h"

namespace user {

class UserSecurity : public modules::SecuritySubjectOf<dirvale::CDirvaleUserDriver> {
public:
    explicit UserSecurity(CUserDocument& document)
        : SecuritySubjectOf(document.User(), dirvale::kUserSecurity, dirvale::kGroupSecurity), m_document(document)
    {
    }

private:
    modules::SecuritySettings ReadInherited() override
    {
        modules::SecuritySettings settings;
        modules::ReadSecurity(m_document.Group(), settings);
        return settings;
    }

    CUserDocument& m_document;
};

} // namespace user
