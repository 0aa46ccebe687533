// Services and drivers, as the service control manager of this machine knows them.
#pragma once

#include "platform/base/handle.h"

#include <optional>

namespace base {

/// Empty on failure, whose cause is in GetLastError.
ServiceHandle OpenServiceManager(DWORD access);

/// An open service; tests false when it could not be opened.
class Service {
public:
    Service(const char* name, DWORD access);

    explicit operator bool() const { return static_cast<bool>(m_service); }
    SC_HANDLE Get() const { return m_service.Get(); }
    DWORD OpenError() const { return m_openError; }
    /// False when the opening failed already at the manager.
    bool HasManager() const { return static_cast<bool>(m_manager); }

    /// Needs SERVICE_QUERY_STATUS.
    std::optional<SERVICE_STATUS> Status() const;

private:
    ServiceHandle m_manager;
    ServiceHandle m_service;
    DWORD m_openError;
};

} // namespace base
