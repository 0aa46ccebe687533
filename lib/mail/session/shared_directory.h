// The one directory session that all mail sessions of the process use.
#pragma once

#include "lib/wire/status.h"
#include "orvex/directory.h"

namespace mail {

/// A mail session's share in it. The first to join opens the directory session, and the last to go ends it.
class SharedDirectory {
public:
    SharedDirectory() = default;
    SharedDirectory(const SharedDirectory&) = delete;
    SharedDirectory& operator=(const SharedDirectory&) = delete;
    ~SharedDirectory();

    Status Join();
    /// Null before Join has succeeded.
    VEV_DV_SESS* Get() const { return m_session; }

private:
    VEV_DV_SESS* m_session = nullptr;
};

} // namespace mail
