/*
 * Reports, starts, checks and ends the login at this workstation. The object keeps no login state:
 * Logout and ValidateLogin pass through RequireUser, which asks for the user's name again, and
 * Login makes the same test the other way round. Outcomes end up in the stored status, which Login
 * reaches through Reported and the other members set themselves.
 */
#include "automation/server/objects/logged_in.h"

#include "automation/server/application.h"
#include "lib/wire/unended_login.h"
#include "orvex/login.h"
#include "orvex/workstation.h"

namespace ole {
namespace {

using Self = CLoggedIn;

// An empty name decides, and the status of the call is not looked at.
bool IsSomebodyLoggedIn()
{
    NameBuffer user;
    VevGetUserName(user.data());
    return !user.empty();
}

// Tests the login by obtaining a nonce and having it verified at once. The first failure is the
// answer, and the user name that comes back is not used.
Status VerifyCredential()
{
    VEV_PORT ownPort{};
    VevGetGlobalVar(VEV_VAR_ROUTING_PORT, &ownPort, sizeof ownPort);
    VEV_NONCE nonce{};
    if (const Status status = VevGetNonce(&nonce))
        return status;
    NameBuffer user;
    return VevVerifyNonce(&nonce, user.data(), &ownPort);
}

} // namespace

const DispatchTable& CLoggedIn::Members() const
{
    static const DispatchTable kTable{ILoggedIn,
                                      {
                                          ReadOnly("Location", &Self::Location),
                                          ReadOnly("UserName", &Self::UserName),
                                          Method("Login", Reported(&Self::Login)),
                                          Method("Logout", &Self::Logout),
                                          Method("ValidateLogin", &Self::ValidateLogin),
                                      },
                                      {StatusMembers()}};
    return kTable;
}

std::string CLoggedIn::Location()
{
    base::FixedString<VEV_LOCATION_SIZE> location;
    FinishStatus(VevGetIntlLoc(location.data()));
    return location.c_str();
}

std::string CLoggedIn::UserName()
{
    NameBuffer user;
    FinishStatus(VevGetUserName(user.data()));
    return user.c_str();
}

Status CLoggedIn::Login(const std::string& user, const appfw::Secret& password)
{
    if (IsSomebodyLoggedIn())
        return VEV_ALREADY_LOGGED_IN;
    NameBuffer name;
    // A cut name could be another user's, so one that does not fit is refused.
    if (!base::CopyText(name.Buffer(), user))
        return VEV_NAME_TOO_LONG;
    uint16_t passwordState = VEV_PASSWORD_GOOD;
    return VevPcLogin(name.data(), password.text.c_str(), &passwordState, nullptr);
}

// Stores a status only when nobody is logged in; otherwise the caller has to store one.
bool CLoggedIn::RequireUser()
{
    const bool loggedIn = IsSomebodyLoggedIn();
    if (!loggedIn)
        StoreStatus(VEV_NOBODY_TO_LOG_OUT, App().Text(IDS_NOT_LOGGED_IN));
    return loggedIn;
}

bool CLoggedIn::Logout()
{
    // The session, opened only to word a status, belongs to the user who is leaving.
    m_session.Close();
    if (RequireUser())
        return FinishStatus(VevPcLogout());
    // No user is named, yet a login may be left over to end. The status stored by RequireUser
    // remains the answer.
    wire::EndLostLogin();
    return false;
}

bool CLoggedIn::ValidateLogin()
{
    // Without a user no nonce is asked for, and the status from RequireUser stands.
    return RequireUser() && FinishStatus(VerifyCredential());
}

} // namespace ole
