// The profile folder of a user without a home directory, which follows that user between workstations.
#pragma once

namespace provider {

/// Brings the local folder up to date with what other computers have stored for the logged-in user.
void RestoreUserProfile();

/// Stores what has changed in the folder and empties it. What cannot be stored waits for the user's next logon here.
void StoreUserProfile();

} // namespace provider
