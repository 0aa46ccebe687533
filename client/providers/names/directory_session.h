#pragma once

#include "orvex/directory.h"

namespace provider {

/// A session with the directory for the logged-in user, in Windows' character set. Tests false when it did not open.
class DirectorySession {
public:
    DirectorySession() : m_status(VevStartDvSession(nullptr, VEV_CHARSET_ANSI, nullptr, &m_session)) {}
    DirectorySession(const DirectorySession&) = delete;
    DirectorySession& operator=(const DirectorySession&) = delete;
    ~DirectorySession() { VevEndDvSession(&m_session); }

    explicit operator bool() const { return m_status == VEV_OK; }
    VEV_STATUS Status() const { return m_status; }
    VEV_DV_SESS* Get() { return &m_session; }

private:
    VEV_DV_SESS m_session{};
    VEV_STATUS m_status;
};

} // namespace provider
