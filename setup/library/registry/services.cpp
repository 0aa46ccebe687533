#include "setup/library/registry/services.h"

#include "orvex/setup.h"
#include "platform/base/service.h"
#include "platform/base/wide_strings.h"
#include "setup/library/registry/keys.h"

namespace setup {
namespace {

DWORD ErrorUnless(BOOL succeeded)
{
    return succeeded ? ERROR_SUCCESS : GetLastError();
}

DWORD ErrorUnlessAbsent(const base::Service& service)
{
    return service.OpenError() == ERROR_SERVICE_DOES_NOT_EXIST ? ERROR_SUCCESS : service.OpenError();
}

/// A list of dependencies goes through the wide calls, because not every system converts more than its first text.
std::wstring WideList(const Strings& texts)
{
    std::wstring list;
    for (const std::string& text : texts)
        list.append(base::Widen(text)).push_back(L'\0');
    return list + L'\0';
}

std::wstring Dependency(const ServiceDescription& service)
{
    return WideList({SC_GROUP_IDENTIFIERA + std::string(service.dependencyGroup)});
}

DWORD Reconfigure(const ServiceDescription& service, const std::string& imagePath)
{
    return ErrorUnless(ChangeServiceConfigW(base::Service(service.name, SERVICE_CHANGE_CONFIG).Get(), service.type,
                                            service.startType, SERVICE_ERROR_NORMAL, base::Widen(imagePath).c_str(),
                                            base::Widen(service.group).c_str(), nullptr, Dependency(service).c_str(),
                                            nullptr, nullptr, nullptr));
}

} // namespace

DWORD SetupCreateService(const ServiceDescription& service)
{
    const base::ServiceHandle manager = base::OpenServiceManager(SC_MANAGER_ALL_ACCESS);
    if (!manager)
        return GetLastError();
    const std::wstring name = base::Widen(service.name);
    const base::ServiceHandle created(
        CreateServiceW(manager.Get(), name.c_str(), name.c_str(), SERVICE_ALL_ACCESS, service.type, service.startType,
                       SERVICE_ERROR_NORMAL, base::Widen(service.imagePath).c_str(), base::Widen(service.group).c_str(),
                       nullptr, Dependency(service).c_str(), nullptr, nullptr));
    return ErrorUnless(static_cast<bool>(created));
}

DWORD RegisterService(const ServiceDescription& service)
{
    const DWORD error = SetupCreateService(service);
    return error == ERROR_SERVICE_EXISTS ? Reconfigure(service, service.imagePath) : error;
}

DWORD SetupSetTcpipDependency(const char* name, Strings dependencies, const char* dependencyGroup)
{
    const base::Service service(name, SERVICE_CHANGE_CONFIG);
    if (!service)
        return service.OpenError();
    dependencies.push_back(SC_GROUP_IDENTIFIERA + std::string(dependencyGroup));
    return ErrorUnless(ChangeServiceConfigW(service.Get(), SERVICE_NO_CHANGE, SERVICE_NO_CHANGE, SERVICE_NO_CHANGE,
                                            nullptr, nullptr, nullptr, WideList(dependencies).c_str(), nullptr, nullptr,
                                            nullptr));
}

DWORD SetupDeleteService(const char* name)
{
    const base::Service service(name, DELETE);
    return service ? ErrorUnless(DeleteService(service.Get())) : ErrorUnlessAbsent(service);
}

DWORD SetupStopService(const char* name)
{
    const base::Service service(name, SERVICE_QUERY_STATUS | SERVICE_STOP);
    if (!service)
        return ErrorUnlessAbsent(service);
    auto status = service.Status();
    if (!status)
        return GetLastError();
    if (status->dwCurrentState == SERVICE_STOPPED)
        return ERROR_SUCCESS;
    if (!status->dwControlsAccepted)
        return ERROR_BAD_COMMAND;
    const DWORD error = ErrorUnless(ControlService(service.Get(), SERVICE_CONTROL_STOP, &*status));
    // A service can stop and end before its answer has reached the manager, which then reports a broken pipe.
    status = service.Status();
    return status && status->dwCurrentState == SERVICE_STOPPED ? ERROR_SUCCESS : error;
}

void RegisterDriver(const ServiceDescription& driver)
{
    if (SetupCreateService(driver) == ERROR_SUCCESS)
        return;
    // The manager is told too, or it would write the path that it remembers over ours at the next change.
    const std::string imagePath = "\\DosDevices\\" + driver.imagePath;
    Reconfigure(driver, imagePath);
    const auto key = CreateMachineKey(ServiceKey(driver.name));
    key.WriteString("ImagePath", imagePath, REG_EXPAND_SZ);
    key.WriteStrings("DependOnGroup", Strings{driver.dependencyGroup});
    key.WriteString("DisplayName", driver.name);
    key.WriteDword("ErrorControl", SERVICE_ERROR_NORMAL);
    key.WriteDword("Start", driver.startType);
    key.WriteDword("Type", driver.type);
    key.WriteString("Group", driver.group);
}

void KeepService(const char* name)
{
    OpenMachineKey(ServiceKey(name), KEY_SET_VALUE).DeleteValue("DeleteFlag");
}

void UnregisterDriver(const char* name)
{
    if (SetupDeleteService(name) == ERROR_SUCCESS)
        return;
    DeleteMachineKey(ServiceKey(name) + "\\Security");
    DeleteMachineKey(ServiceKey(name));
}

LSTATUS CreateEventSource(const std::string& source, const std::string& messageFile)
{
    DeleteEventSource(source);
    const auto key = CreateMachineKey(ServiceKey("EventLog\\" + source));
    key.WriteDword("TypesSupported", EVENTLOG_ERROR_TYPE | EVENTLOG_WARNING_TYPE | EVENTLOG_INFORMATION_TYPE);
    return key.WriteString("EventMessageFile", messageFile, REG_EXPAND_SZ);
}

void DeleteEventSource(const std::string& source)
{
    DeleteMachineKey(ServiceKey("EventLog\\" + source));
}

} // namespace setup

BOOL WINAPI IsUserWorkstationAdministrator()
{
    return static_cast<bool>(base::OpenServiceManager(SC_MANAGER_ALL_ACCESS));
}
