// The user's Windows profile folder, kept in the directory so that it follows the user between workstations.
//
// Each file or folder is an attribute of the user, numbered from 18:100000 without gaps. Its value is a header of 256
// bytes, a kind and the path below the profile folder, and then a file's content.
#pragma once

namespace provider {

/// Replaces the local folder's content by what is stored for the logged-in user, if that user has no home directory.
void RestoreUserProfile();

/// Stores the folder again. It does nothing unless the folder holds this user's completely restored profile.
void StoreUserProfile();

} // namespace provider
