// The fixture of the tests that run login and logout.
#pragma once

#include "lab/shared/host_calls.h"
#include "platform/base/registry.h"
#include "tests/api/login/login_test.h"
#include "tests/support/running_program.h"
#include "tests/support/staged_files.h"
#include "tests/support/window_driver.h"

namespace test {

constexpr char kNt[] = "C:\\Orvex";
constexpr char k95[] = "C:\\Orvex95";
constexpr uint32_t kDriveF = 6;
constexpr char kDocs[] = "Docs@Sales@Acme";

inline base::RegistryKey Settings(const std::string& subkey = "")
{
    return base::RegistryKey::Create(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar\\" + subkey);
}

class ProgramTest : public LoginTest {
public:
    /// The toolkit finds the Windows NT client's setup library on this workstation's path, whichever client is at home.
    static void SetUpTestSuite()
    {
        PlaceCopy("C:\\Orvex\\Resource\\USA\\ORXCLIR.dll", "C:\\Orvex95\\Resource\\USA\\ORXCLIR.dll");
    }

protected:
    ~ProgramTest() override
    {
        VevPcLogout();
        Settings().WriteString("Home", kNt);
        Settings("Login").DeleteValue("StatusDialogTimeout");
        RegDeleteTreeA(Settings().Get(), "Vev\\Client");
        WritePrivateProfileStringA("Login", nullptr, nullptr, "ORVEX.INI");
    }

    /// Starts a program of the client in that folder as the shell would.
    static RunningProgram Start(const char* client, const std::string& program, const std::string& switches = "")
    {
        Settings().WriteString("Home", client);
        const std::string path = std::string(client) + '\\' + program + ".exe";
        return {path, base::QuoteArgument(path) + ' ' + switches};
    }
};

/// For what both clients do alike.
class BothClients : public ProgramTest, public testing::WithParamInterface<const char*> {
protected:
    static bool IsNt() { return GetParam() == std::string_view(kNt); }
};

inline std::string ClientName(const testing::TestParamInfo<const char*>& client)
{
    return client.index == 0 ? "Nt" : "95";
}

} // namespace test
