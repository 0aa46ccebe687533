#include "modules/user/mail/mail_client.h"

#include "orvex/login.h"
#include "orvex/workstation.h"
#include "platform/base/fixed_string.h"

#include <utility>

namespace user {
namespace {

using Name = base::FixedString<VEV_NAME_SIZE>;

/// The stored digits of MailPriority count up from this one.
constexpr int kLowPriority = '2';
constexpr int kHighPriority = '4';

/// The entry may be quoted, and may end in options in square brackets.
std::string ServiceIn(std::string_view entry)
{
    constexpr std::string_view kSurroundings = " \t\"";
    entry = base::Trim(entry, kSurroundings);
    if (entry.ends_with(']'))
        entry = entry.substr(0, entry.rfind('['));
    return std::string(base::Trim(entry, kSurroundings));
}

MailPriority PriorityOf(int digit)
{
    const bool known = digit >= kLowPriority && digit <= kHighPriority;
    return known ? static_cast<MailPriority>(digit - kLowPriority) : MailPriority::Normal;
}

} // namespace

VEV_STATUS CMailClient::FindMailService(const std::string& user, std::string& service)
{
    base::FixedString<VEV_PROFILE_VALUE_SIZE> entry;
    base::FixedString<VEV_PROFILE_TEXT_SIZE> remark;
    const VEV_STATUS status = VevGetDvProfileEntry(user.c_str(), "SETMAIL", entry.data(), remark.data());
    if (!status)
        service = ServiceIn(entry);
    return status;
}

std::string CMailClient::WorkstationUser()
{
    Name user;
    VevGetUserName(user.data());
    return user.c_str();
}

VEV_STATUS CMailClient::StartMailSession(const std::string& service)
{
    EndMailSession();
    Name name(service);
    int16_t revision = 0;
    const VEV_STATUS status = VevStartMailSession(WorkstationUser().c_str(), name.data(), &revision, &m_session);
    // Those who are refused can still look at their own mailbox.
    if (!status)
        VevRequestAdminAccess(m_session);
    return status;
}

void CMailClient::EndMailSession()
{
    if (m_session)
        VevEndMailSession(std::exchange(m_session, nullptr));
}

VEV_STATUS CMailClient::GetMailboxStats(const std::string& user, MailboxStats& stats) const
{
    VEV_MAIL_MAILBOX_INFO info{};
    const VEV_STATUS status = VevGetMailboxStats(m_session, user.c_str(), "", &info);
    stats = {info.messages, info.unread};
    return status;
}

VEV_STATUS CMailClient::GetUserMailInfo(const std::string& user, MailSettings& settings) const
{
    VEV_MAIL_USER_INFO2 info{};
    const VEV_STATUS status = VevGetUserMailInfo2(m_session, user.c_str(), &info);
    if (!status) {
        settings = {.messageLimit = info.messageLimit,
                    .sendWildcards = static_cast<WildcardLevel>(info.priorityClass),
                    .receiveWildcards = info.flagB != 0,
                    .enabled = info.flagC != 0,
                    .priority = PriorityOf(info.value)};
    }
    return status;
}

VEV_STATUS CMailClient::SetUserMailInfo(const std::string& user, const MailSettings& settings) const
{
    const VEV_MAIL_USER_INFO2 info{.messageLimit = settings.messageLimit,
                                   .priorityClass = static_cast<int16_t>(settings.sendWildcards),
                                   .flagB = settings.receiveWildcards,
                                   .flagC = settings.enabled,
                                   .value = static_cast<int16_t>(kLowPriority + static_cast<int>(settings.priority))};
    const VEV_STATUS status = VevSetUserMailInfo2(m_session, user.c_str(), &info);
    return status == VEV_MAIL_LIMIT_TOO_HIGH ? kMessageLimitRefused : status;
}

} // namespace user
