#pragma once

#include "lib/wire/status.h"
#include "orvex/directory.h"

namespace mail {

/// A mail session's own, because several threads may have mail sessions of different users.
class DirectorySession {
public:
    DirectorySession() { VevInitDvSession(VEV_CHARSET_LATIN1, nullptr, &m_session); }
    DirectorySession(const DirectorySession&) = delete;
    DirectorySession& operator=(const DirectorySession&) = delete;
    ~DirectorySession() { VevEndDvSession(&m_session); }

    Status Start() { return VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, nullptr, &m_session); }
    /// A call that loses the session opens it again, and so changes the record.
    VEV_DV_SESS* Get() const { return &m_session; }

private:
    mutable VEV_DV_SESS m_session;
};

} // namespace mail
