// The directory session that each object has to itself.
#pragma once

#include "lib/wire/status.h"
#include "orvex/directory.h"

namespace ole {

class CDirectorySession {
public:
    static constexpr int kUsualAttempts = 5;

    CDirectorySession() { Close(); }
    CDirectorySession(const CDirectorySession&) = delete;
    CDirectorySession& operator=(const CDirectorySession&) = delete;
    ~CDirectorySession() { Close(); }

    /// Opens the session for the logged-in user, unless it is open.
    Status Ensure(int attempts = kUsualAttempts);
    void Close();
    bool IsOpen() const { return m_record.open; }
    VEV_DV_SESS* Get() { return &m_record; }

    /// Whether names keep their accents. A change closes the session.
    bool IsInternational() const { return m_charset != VEV_CHARSET_ASCII; }
    void SetInternational(bool international);

private:
    VEV_DV_SESS m_record{};
    uint16_t m_charset = VEV_CHARSET_LATIN1;
};

} // namespace ole
