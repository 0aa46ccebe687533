/*
 * Checks the property sheet of the LDAP module, mainly what its tool button leaves in the registry
 * for an external configuration program. A test opens the sheet for a service, presses the button
 * and then reads the message box, the values under HKEY_CURRENT_USER or the record of a started
 * program. Whether a program is found depends on its App Paths key, which the fixture deletes
 * before each test and one test writes again.
 */
#include "lab/shared/host_calls.h"
#include "modules/framework/service/pages/resource.h"
#include "tests/modules/module_host.h"
#include "tests/modules/service/service_test.h"
#include "tests/support/staged_files.h"
#include "tests/support/window_driver.h"

namespace test {
namespace {

using base::RegistryKey;
using testing::HasSubstr;
using testing::StartsWith;

constexpr char kService[] = "Address Book@Sales@Acme";
constexpr char kManager[] = "SOFTWARE\\Tolmar Applications\\Quarvo Manager";
constexpr char kProgramKey[] = "SOFTWARE\\Microsoft\\Windows\\CurrentVersion\\App Paths\\quarvo.exe";

class LdapSheet : public ServiceTest {
protected:
    LdapSheet() { RegDeleteKeyA(HKEY_LOCAL_MACHINE, kProgramKey); }

    Window Open()
    {
        host.Show("ShowProperties", kService);
        return Window::Await(kService);
    }

    ModuleHost host{"ZelLdap"};
};

TEST_F(LdapSheet, TellsTheConfigurationProgramWhereTheServiceIs)
{
    const std::tuple<const char*, const char*, DWORD> cases[] = {
        {"ldap://host1:1389", "host1", 1389},
        {"ldap://host2", "host2", 389},
        {"ldap://host3:any", "host3", 389},
        {"host4:1389", "host4:1389", 389},
        {"", "", 389},
    };
    OpenService document(kService);
    const Window sheet = Open();
    for (const auto& [address, hostName, port] : cases) {
        // The address changes while the sheet stays open, so the button has to read it anew at
        // each click.
        ASSERT_EQ(document.SetStringAttr({0, 4119}, address), VEV_OK);
        sheet.Click(IDC_TOOL);
        // The values below are written even though no program is found to read them.
        EXPECT_EQ(AnswerMessageBox(), "Error, no registry entry found for LDAP configuration program.");
        const auto network = RegistryKey::Open(HKEY_CURRENT_USER, std::string(kManager) + "\\Network");
        EXPECT_EQ(network.ReadString("LdapAddressLastConfigured"), hostName);
        EXPECT_EQ(network.ReadDword("LdapPortLastConfigured"), port);
        EXPECT_EQ(network.ReadString("LdapServerLastConfigured"), "Address Book,Sales,Acme");
    }
    // Otherwise the program would open the service that it was last started for.
    lab.FailNext({9004, 45}, VEV_DV_BUSY);
    sheet.Click(IDC_TOOL);
    EXPECT_EQ(AnswerMessageBox(), "Service is in an unmanageable state. The directory is busy");
    const auto manager = RegistryKey::Open(HKEY_CURRENT_USER, kManager);
    EXPECT_EQ(manager.ReadDword("AutoLoadFiles"), 1u);
    EXPECT_EQ(manager.ReadString("ConfigType"), "Network");
}

TEST_F(LdapSheet, StartsTheProgramAlsoWhileTheServiceIsStopped)
{
    constexpr char kProgram[] = "C:\\Quarvo Manager\\quarvo.exe";
    // The key names a program file that is not there yet, so the first click gets as far as
    // starting it and fails.
    RegistryKey::Create(HKEY_LOCAL_MACHINE, kProgramKey).WriteString("", kProgram);
    ASSERT_TRUE(OpenService(kService).Stop());
    const Window sheet = Open();
    EXPECT_EQ(sheet.Text(IDC_TYPE), "LDAP Service");
    sheet.Click(IDC_TOOL);
    EXPECT_THAT(AnswerMessageBox(), HasSubstr(std::string("in executing Ldap management program ") + kProgram));

    PlaceRecorder(kProgram);
    sheet.Click(IDC_TOOL);
    // The program runs as a process of its own, so its record may appear only after the click has
    // returned.
    Await("the program", [] { return !lab::HostCalls("run quarvo.exe").empty(); });
}

TEST_F(LdapSheet, IsOnlyForServicesAndTheirAdministrators)
{
    host.Show("ShowProperties", "Nobody@Sales@Acme");
    EXPECT_THAT(AnswerMessageBox(), StartsWith("Service is in an unmanageable state. "));
    lab.LogIn(kAnn);
    EXPECT_FALSE(Open().IsEnabled(IDC_TOOL));
}

TEST_F(LdapSheet, RegistersWithoutAPath)
{
    // The export appends the module's name to the prefix, which therefore ends in a backslash.
    // With 0 as its second argument the record gets a category but no path.
    host.Export<decltype(VevRegisterDLL)>("VevRegisterDLL")("Software\\Test Records\\", 0);
    const auto record = RegistryKey::Open(HKEY_LOCAL_MACHINE, "Software\\Test Records\\ZelLDAP");
    EXPECT_EQ(record.ReadString("ServiceCategory"), "55");
    EXPECT_FALSE(record.ReadString("Path"));
}

} // namespace
} // namespace test
