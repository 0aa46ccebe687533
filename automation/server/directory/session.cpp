/*
 * Opens the directory session on demand with a limited number of attempts, and initializes the
 * record again after a failed start or a close.
 */
#include "automation/server/directory/session.h"

namespace ole {

Status CDirectorySession::Ensure(int attempts)
{
    Status status = VEV_OK;
    for (int attempt = 0; attempt < attempts && !IsOpen(); ++attempt) {
        status = VevStartDvSession(nullptr, m_charset, nullptr, &m_record);
        if (status)
            VevInitDvSession(m_charset, nullptr, &m_record);
    }
    return status;
}

void CDirectorySession::Close()
{
    if (IsOpen())
        VevEndDvSession(&m_record);
    VevInitDvSession(m_charset, nullptr, &m_record);
}

void CDirectorySession::SetInternational(bool international)
{
    if (international == IsInternational())
        return;
    m_charset = international ? VEV_CHARSET_LATIN1 : VEV_CHARSET_ASCII;
    // Close initializes the record with m_charset, so the new charset has to be set before it.
    Close();
}

} // namespace ole
