// Who may administer a mail service: the members of "Adminlist" in the service's group.
#pragma once

#include "lib/mail/session/session.h"

namespace mail {

/// VEV_MAIL_NOT_ADMINISTRATOR unless the session's user is one.
Status CheckAdministrator(const Session& session);
/// The same, and `mailbox` must not be the service's own.
Status CheckMayAdminister(const Session& session, const char* mailbox);

/// The mail status for the directory's answer about a name.
Status FromDirectory(Status status);

} // namespace mail
