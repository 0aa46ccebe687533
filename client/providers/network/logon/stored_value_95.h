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

    /// An attribute that does not exist reads as empty. Nothing when it cannot be read to its end.
    std::optional<std::string> Read() const;
    /// Replaces the value by `header` and `content`.
    bool Write(std::string_view header, std::string_view content) const;
    VEV_STATUS Delete() const;
};

/// A keyword's text in the logged-in user's login profile; nothing when it has none.
std::optional<std::string> ProfileEntry(const char* keyword);

/// A path below the directory of Windows.
std::string WindowsPath(const char* relative);

} // namespace provider
