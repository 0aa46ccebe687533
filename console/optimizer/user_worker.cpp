// Finds the users who are disabled, have not logged in for long, or have an old password.
#include "console/optimizer/resource.h"
#include "console/optimizer/worker.h"
#include "orvex/accounts.h"
#include "orvex/servers.h"
#include "platform/base/local_time.h"

#include <algorithm>

namespace optimizer {
namespace {

constexpr Worker::Plan kPlan{"users.out", VEV_CLASS_USER, VEV_CHARSET_ASCII, VEV_CHARSET_ASCII, IDC_USER_STATUS};

constexpr int64_t kSecondsPerDay = 86'400;

uint32_t DaysBefore(uint32_t time, int32_t days)
{
    return static_cast<uint32_t>(std::clamp<int64_t>(time - days * kSecondsPerDay, 0, UINT32_MAX));
}

class UserWorker : public Worker {
public:
    explicit UserWorker(Run& run) : Worker(run, kPlan) {}

private:
    struct Account {
        uint16_t disabled = 0;
        VEV_TIME_T passwordChange = 0;
        VEV_TIME_T login = 0;
    };

    std::string PrepareGroup() override;
    void Check(const char* user) override;
    void WriteFindings(const Account& account);
    void WriteTime(uint32_t time, UINT text, UINT textForNever);

    USERCFGSTRUCT& m_settings = m_run.settings.users;
    decltype(Counters::users)& m_count = m_run.counters.users;
};

std::string UserWorker::PrepareGroup()
{
    VEV_TIME now;
    if (const VEV_STATUS status = VevGetLocalTime(Directory(), nullptr, &now))
        return appfw::FormatText(IDS_CLOCK_FAILED, status);
    m_settings.LoginCutoff = DaysBefore(now.raw, m_settings.LoginDays);
    m_settings.PWCutoff = DaysBefore(now.raw, m_settings.PWDays);
    return {};
}

void UserWorker::Check(const char* user)
{
    ++m_count.seen;
    ShowStatus(IDC_USER_STATUS, IDS_PROCESSING_USER, user);
    SetHead(user, false);
    if (m_settings.ShowAll)
        WriteHead();
    if (!m_settings.Validate)
        return;

    Account account;
    if (const VEV_STATUS status = VevGetSDvUserAttrib(Directory(), user, nullptr, nullptr, nullptr, &account.disabled,
                                                      nullptr, &account.passwordChange, &account.login))
        return NoteNotChecked(user, status);
    WriteFindings(account);
    if (m_settings.ShowLastLogin && IsHeadWritten())
        WriteTime(account.login, IDS_LAST_LOGIN, IDS_NEVER_LOGGED_IN);
    if (m_settings.ShowLastPWChange && IsHeadWritten())
        WriteTime(account.passwordChange, IDS_LAST_PASSWORD_CHANGE, IDS_NEVER_CHANGED);
}

void UserWorker::WriteFindings(const Account& account)
{
    // The records hold times in signed fields, but they go on past 2038.
    const auto isBefore = [](uint32_t time, uint32_t cutoff) { return time < cutoff; };
    if (account.disabled) {
        ++m_count.disabled;
        if (m_settings.Disabled)
            Print(IDS_ACCOUNT_DISABLED);
    }
    if (m_settings.LastLogin && isBefore(account.login, m_settings.LoginCutoff)) {
        ++m_count.oldLogin;
        Print(IDS_OLD_LOGIN, m_settings.LoginDays);
    }
    if (m_settings.PWChange && isBefore(account.passwordChange, m_settings.PWCutoff)) {
        ++m_count.oldPassword;
        Print(IDS_OLD_PASSWORD, m_settings.PWDays);
    }
}

void UserWorker::WriteTime(uint32_t time, UINT text, UINT textForNever)
{
    if (time == 0)
        Print(textForNever);
    else if (const auto formatted = base::LocalDateAndTime(time, ", "))
        Print(text, *formatted);
    else
        Print(IDS_TIME_FAILED, GetLastError());
}

} // namespace

std::unique_ptr<Worker> MakeUserWorker(Run& run)
{
    return std::make_unique<UserWorker>(run);
}

} // namespace optimizer
