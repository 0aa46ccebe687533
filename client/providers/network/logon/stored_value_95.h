// Attributes that hold files, moved in pieces.
#pragma once

#include "client/providers/names/directory_session.h"
#include "orvex/attributes.h"

#include <optional>
#include <string>

namespace provider {

/// Where a value is kept.
struct StoredValue {
    DirectorySession& session;
    std::string object;
    uint16_t objectClass;
    VEV_ATTR_ID id;

    /// An attribute that does not exist reads as empty.
    VEV_STATUS Read(std::string& value) const;
    /// Replaces the value. The first byte of a long one is 0 until all of it is there. VEV_DV_VALUE_CUT when it
    /// breaks off after the former value has gone.
    VEV_STATUS Write(std::string value) const;
    /// True when there is none any more.
    bool Delete() const;
};

/// A keyword's text in the logged-in user's login profile; nothing when it has none. Fails only without an answer.
VEV_STATUS ReadProfileEntry(const char* keyword, std::optional<std::string>& text);

/// A path below the directory of Windows.
std::string WindowsPath(const char* relative);

} // namespace provider
