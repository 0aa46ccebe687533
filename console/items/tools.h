// The programs to which the console hands an object.
#pragma once

#include "platform/base/handle.h"

#include <string>

namespace console {

/// Each is empty when it is not installed.
struct ToolPaths {
    std::string attributeEditor;
    std::string mailTool;
    std::string ldapTool;
    std::string genericServiceModule;

    static ToolPaths Installed();
};

/// Starts a program on an object, unless `process`, its earlier run, has not ended yet.
void StartTool(const std::string& path, const std::string& objectName, base::KernelHandle& process);

/// Starts the LDAP configuration program on a service, for those who administer it.
void StartLdapTool(const std::string& path, const std::string& service);

} // namespace console
