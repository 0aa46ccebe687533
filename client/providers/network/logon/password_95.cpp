// Changing the network password together with Windows', which asks in steps: check the old one, then set the new.
#include "client/providers/names/directory_session.h"
#include "client/providers/network/interface_95.h"
#include "client/providers/network/library.h"
#include "client/shared/login_state.h"
#include "platform/base/immortal.h"

#include <optional>

namespace provider {
namespace {

/// A change whose old password has been checked, and for whom.
struct CheckedChange {
    std::string user = client::LoggedInUser();
    DirectorySession session;
};

base::Immortal<std::optional<CheckedChange>> g_change;

DWORD CheckOldPassword(const LogonInfo* current)
{
    CheckedChange& change = g_change->emplace();
    if (!change.session)
        return ERROR_UNEXP_NET_ERR;
    return current && VevVerifySPassword(change.session.Get(), change.user.c_str(), current->password,
                                         VEV_LOGIN_PASSWORD) == VEV_OK
               ? WN_SUCCESS
               : WN_BAD_PASSWORD;
}

DWORD SetNewPassword(const LogonInfo* wanted)
{
    std::optional<CheckedChange>& change = *g_change;
    return change && wanted &&
                   VevSetSPassword(change->session.Get(), change->user.c_str(), wanted->password, VEV_LOGIN_PASSWORD) ==
                       VEV_OK
               ? WN_SUCCESS
               : WN_NOT_AUTHENTICATED;
}

} // namespace
} // namespace provider

DWORD WINAPI NPChangePassword(provider::LogonInfo* wanted, provider::LogonInfo* current, DWORD action)
{
    using namespace provider;
    const DWORD result = Entry([&]() -> DWORD {
        if (action == kCheckOldPassword)
            return CheckOldPassword(current);
        return action == kSetNewPassword ? SetNewPassword(wanted) : WN_SUCCESS;
    });
    if (result != WN_SUCCESS || action == kSetNewPassword || action == kChangeAbandoned)
        g_change->reset();
    return result;
}
