// The steps that the logins of a workstation, a user and a service have in common.
#pragma once

#include "lib/api/login/login_procedures.h"

namespace api {

/// A login service that takes logins, sought over a kind of socket; the scope is at first the narrow one.
Status FindLoginService(uint32_t socketKind, VEV_PORT& port);

/// This machine's addresses of one family, as the login service wants them.
Status ListOwnAddresses(uint16_t family, std::vector<VEV_PORT>& addresses);

/// Acts on the disposition of an offer. Afterwards its nonce and port are the ones for the password step.
Status FollowOffer(const LoginClient& client, LoginOffer& offer);

/// The password step, after which the offer's first name is the accepted one. It leaves no password behind.
Status ProvePassword(const char* password, LoginOffer& offer, LoginResult& result);

/// Fetches the user's value for VEV_VAR_PROFILE_KEY; a failure leaves the variable as it was.
void StoreProfileKey(const VEV_PORT& loginPort, const Name& user);

/// Makes the user the one who is logged in. When that cannot be stored, the credential is given back.
Status StoreUser(const VEV_PORT& loginPort, const char* user, const VEV_NONCE& nonce);

/// Makes a directory service and the login's session with it the workstation's default. Returns its revision.
uint32_t StoreDefaultDirectory(const VEV_PORT& port, uint32_t session);

/// The session that a login opened, as a record.
VEV_DV_SESS LoginSession(const VEV_PORT& directory, uint32_t id);

/// Whether the last login has not been logged out, even if its credential is lost.
bool LacksLogout();

/// Takes back what the last login has set up, and forgets its user. VEV_NOBODY_TO_LOG_OUT when there was only the
/// environment to clean.
Status EndLogin();

/// Tells all top-level windows.
void AnnounceLoginState(bool loggedIn);

} // namespace api
