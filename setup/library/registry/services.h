// Creating, stopping and deleting the client's services and drivers. Results are Win32 errors.
#pragma once

#include "setup/library/setting.h"

namespace setup {

constexpr char kTransportService[] = "Vev";
constexpr char kRedirectorService[] = "OrvexIFS";

// Each of the three services loads in a group of its own, after the group of the one below it.
constexpr char kTransportGroup[] = "TolmarComms";
constexpr char kRedirectorGroup[] = "TolmarRedirector";
constexpr char kWorkstationGroup[] = "TolmarOrvexNetwork";

struct ServiceDescription {
    const char* name;
    DWORD type;
    DWORD startType;
    std::string imagePath;
    const char* group;
    const char* dependencyGroup;
};

DWORD SetupCreateService(const ServiceDescription& service);
/// Creates the service, or gives the one that exists this description.
DWORD RegisterService(const ServiceDescription& service);
/// The group is named again, because the manager replaces both kinds of dependencies at once.
DWORD SetupSetTcpipDependency(const char* name, Strings dependencies, const char* dependencyGroup);
/// No error when the service is not installed.
DWORD SetupDeleteService(const char* name);
/// Only asks it to stop. No error when it is stopped or not installed.
DWORD SetupStopService(const char* name);

/// Creates a driver's service; where the manager refuses, as it does for one that exists, writes its key directly.
void RegisterDriver(const ServiceDescription& driver);
/// Takes back a deletion that is still to happen at the next restart.
void KeepService(const char* name);
/// Deletes a driver's service, through the manager or else directly.
void UnregisterDriver(const char* name);

/// Replaces the key of an event source, given as log\source.
LSTATUS CreateEventSource(const std::string& source, const std::string& messageFile);
void DeleteEventSource(const std::string& source);

} // namespace setup
