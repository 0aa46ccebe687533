#include "client/providers/network/logon/attempt.h"

#include "client/providers/network/library.h"
#include "client/providers/network/resources/resource_ids.h"
#include "client/shared/login_state.h"
#include "orvex/profile.h"

#include <algorithm>

namespace provider {

LogonAttempt LogOn(UserName user, const char* password)
{
    LogonAttempt attempt;
    char lastLogin[VEV_LAST_LOGIN_SIZE] = "";
    attempt.status = VevPcLogin(user.data(), password, &attempt.passwordState, lastLogin);
    const std::string_view text = lastLogin;
    attempt.lastLogin = text.substr(0, text.find('\n'));
    return attempt;
}

bool BlamesCredentials(VEV_STATUS status)
{
    constexpr VEV_STATUS kNameRefused = 1050;
    constexpr VEV_STATUS kStatuses[] = {
        VEV_DV_ITEM_TOO_LONG, VEV_DV_BAD_NEW_PASSWORD, VEV_DV_INVALID_PASSWORD,     kNameRefused,
        VEV_LOGIN_BAD_NAME,   VEV_LOGIN_REFUSED,       VEV_LOGIN_TOO_MANY_FAILURES, VEV_LOGIN_NO_SUCH_USER};
    return std::ranges::count(kStatuses, status) > 0;
}

std::string DescribeFailure(VEV_STATUS status)
{
    constexpr VEV_STATUS kRestrictions[] = {1047, 1048};
    return Text(std::ranges::count(kRestrictions, status) ? IDS_LOGON_RESTRICTED : IDS_LOGON_FAILED,
                std::to_string(status));
}

void RunProfileSilently()
{
    VevProcessProfile(client::LoggedInUser().c_str(), nullptr, nullptr, true);
}

} // namespace provider
