// A session with a user's mail service, for the mailbox's figures and the user's mail settings.
#pragma once

#include "orvex/mail.h"

#include <string>

namespace user {

/// The service does not take such a message limit.
constexpr VEV_STATUS kMessageLimitRefused = 3105;

/// The widest part of an address in which a sender may use wildcards.
enum class WildcardLevel : int16_t {
    Organization = 0,
    Group = 1,
    None = 2,
};

enum class MailPriority {
    Low,
    Normal,
    High
};

struct MailSettings {
    int16_t messageLimit = 0;
    WildcardLevel sendWildcards = WildcardLevel::None;
    bool receiveWildcards = false;
    bool enabled = false;
    MailPriority priority = MailPriority::Normal;
};

struct MailboxStats {
    uint16_t total = 0;
    uint16_t unread = 0;
};

class CMailClient {
public:
    CMailClient() = default;
    CMailClient(const CMailClient&) = delete;
    CMailClient& operator=(const CMailClient&) = delete;
    ~CMailClient() { EndMailSession(); }

    /// The service that the user's login profile names.
    static VEV_STATUS FindMailService(const std::string& user, std::string& service);
    static std::string WorkstationUser();

    /// As the workstation's user, whichever mailbox is to be looked at. VEV_NO_SUCH_PORT when the service is stopped.
    VEV_STATUS StartMailSession(const std::string& service);
    void EndMailSession();

    VEV_STATUS GetMailboxStats(const std::string& user, MailboxStats& stats) const;
    VEV_STATUS GetUserMailInfo(const std::string& user, MailSettings& settings) const;
    VEV_STATUS SetUserMailInfo(const std::string& user, const MailSettings& settings) const;

private:
    VEV_MAIL_SESSION* m_session = nullptr;
};

} // namespace user
