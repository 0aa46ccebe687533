// The connections through which a sheet, a wizard or a dialog works on one user.
#pragma once

#include "automation/client/container_driver.h"
#include "automation/client/name_space_driver.h"
#include "automation/client/user_driver.h"
#include "modules/objects/object_messages.h"
#include "modules/user/mail/mail_client.h"

namespace user {

using modules::Succeeded;

class CUserDocument {
public:
    /// Reads a user. False after a message.
    bool Open(const std::string& name);

    dirvale::CDirvaleNameSpaceDriver& Name() { return m_name; }
    dirvale::CDirvaleUserDriver& User() { return m_user; }
    /// The user's group, which is read when it is first needed. Throws the reason when it cannot be.
    dirvale::CDirvaleContainerDriver& Group();
    CMailClient& Mail() { return m_mail; }

    std::string GetErrorString() const { return m_user.ErrorString(); }

private:
    dirvale::CDirvaleNameSpaceDriver m_name;
    dirvale::CDirvaleUserDriver m_user;
    dirvale::CDirvaleContainerDriver m_group;
    bool m_groupRead = false;
    CMailClient m_mail;
};

} // namespace user
