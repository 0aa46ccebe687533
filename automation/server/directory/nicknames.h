// The nicknames that point to an object.
#pragma once

#include "automation/server/directory/lookup.h"
#include "orvex/directory_listing.h"

namespace ole {

/// The pattern for the objects of an organization or of a group. Any other scope is a pattern already.
std::string PatternOfScope(const std::string& scope);

/// Searches the target's own group when `pattern` is empty. The directory compares only a hash of the target, so the
/// nicknames of other objects may be among them.
orvex::DirectoryListing ListNicknames(VEV_DV_SESS* session, const std::string& target, const std::string& pattern);

/// Deletes the nicknames that really point to `target`, and those that point to them.
Status EraseNicknames(VEV_DV_SESS* session, const std::string& target, const std::string& pattern);

} // namespace ole
