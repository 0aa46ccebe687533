#include "lib/mail/mailboxes/administrators.h"

namespace mail {

Status CheckAdministrator(const Session& session)
{
    constexpr uint16_t kMembershipOption = 1;
    const std::string_view service = session.service;
    const std::string list = "Adminlist" + std::string(service.substr(std::min(service.find('@'), service.size())));
    uint16_t isMember = 0;
    if (const Status status = VevTestSDvMembership(session.directory.Get(), session.ownMailbox.c_str(), list.c_str(),
                                                   kMembershipOption, &isMember))
        return FromDirectory(status);
    return isMember ? VEV_OK : VEV_MAIL_NOT_ADMINISTRATOR;
}

Status CheckMayAdminister(const Session& session, const char* mailbox)
{
    if (const Status status = CheckAdministrator(session))
        return status;
    // Names mean the same mailbox in any case, so the service's is protected in any case.
    return base::EqualsNoCase(session.service, base::OrEmpty(mailbox)) ? VEV_MAIL_SERVICE_MAILBOX : VEV_OK;
}

Status FromDirectory(Status status)
{
    if (status == VEV_OK)
        return VEV_OK;
    return status == VEV_DV_UNAVAILABLE ? VEV_MAIL_NAME_UNAVAILABLE : VEV_MAIL_BAD_ARGUMENT;
}

} // namespace mail
