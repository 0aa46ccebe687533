// The Windows 95 build of the provider, in a lab workstation whose client is that of Windows NT.
#pragma once

#include "lab/shared/host_calls.h"
#include "tests/client/provider.h"
#include "tests/support/staged_files.h"

namespace test {

class Windows95Test : public LoginTest {
protected:
    static constexpr char kClientKey[] = "SOFTWARE\\Tolmar\\Vev\\Client";
    /// What the library told the drivers when it started, in the program's first test.
    static inline Lines introduction;

    Windows95Test()
    {
        if (introduction.empty())
            introduction = lab::HostCalls("driver");
    }

    /// Clears the settings, and puts the drivers' texts where this workstation keeps resources.
    static const char* Install()
    {
        RegDeleteTreeA(HKEY_LOCAL_MACHINE, kClientKey);
        RegDeleteTreeA(HKEY_LOCAL_MACHINE, "Network\\Logon");
        RegDeleteTreeA(HKEY_CURRENT_USER, "Software\\Tolmar\\Network");
        for (const std::string library : {"IFSR.dll", "COMMR.dll"})
            PlaceCopy("C:\\Orvex95\\Resource\\USA\\" + library, "C:\\Orvex\\Resource\\USA\\" + library);
        return "C:\\Orvex95\\ORXNET32.dll";
    }

    const Provider<NETRESOURCEA> network{Install()};
    const base::RegistryKey client = base::RegistryKey::Create(HKEY_LOCAL_MACHINE, kClientKey);
};

} // namespace test
