#include "lib/mail/session/shared_directory.h"

#include "platform/base/immortal.h"
#include "platform/base/sync.h"

namespace mail {
namespace {

base::Immortal<base::CriticalSection> usersLock;
VEV_DV_SESS directorySession;
int users = 0;

} // namespace

Status SharedDirectory::Join()
{
    const std::scoped_lock lock(*usersLock);
    if (users == 0) {
        if (const Status status = VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, nullptr, &directorySession))
            return status;
    }
    ++users;
    m_session = &directorySession;
    return VEV_OK;
}

SharedDirectory::~SharedDirectory()
{
    const std::scoped_lock lock(*usersLock);
    if (m_session && --users == 0)
        VevEndDvSession(m_session);
}

} // namespace mail
