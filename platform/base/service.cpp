#include "platform/base/service.h"

namespace base {

ServiceHandle OpenServiceManager(DWORD access)
{
    return ServiceHandle(OpenSCManagerA(nullptr, SERVICES_ACTIVE_DATABASEA, access));
}

Service::Service(const char* name, DWORD access)
    : m_manager(OpenServiceManager(SC_MANAGER_CONNECT)),
      m_service(m_manager ? OpenServiceA(m_manager.Get(), name, access) : nullptr),
      m_openError(m_service ? ERROR_SUCCESS : GetLastError())
{
}

std::optional<SERVICE_STATUS> Service::Status() const
{
    SERVICE_STATUS status;
    if (!m_service || !QueryServiceStatus(Get(), &status))
        return std::nullopt;
    return status;
}

} // namespace base
