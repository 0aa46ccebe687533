#include "client/providers/last_login.h"
#include "platform/base/scope_exit.h"
#include "tests/client/service/companions.h"
#include "tests/support/lab_test.h"
#include "tests/support/message_boxes.h"
#include "tests/support/workstation_service.h"

namespace {

using namespace test;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::UnorderedElementsAre;

using Starter = LabTest;

TEST_F(Starter, StartsAStoppedServiceAndPassesTheLoginSwitchesOn)
{
    StopWorkstationService();
    provider::WriteLastLogin("left from a logon that has ended");
    EXPECT_EQ(LaunchStarter("-nm /NL /go /other /USERNAME:Ann-Marie").ExitCode(), 0u);
    EXPECT_EQ(WorkstationServiceState(), DWORD{SERVICE_RUNNING});
    EXPECT_THAT(StartedCompanions(2),
                UnorderedElementsAre("POPPRINT.EXE:/START", "LOGIN.EXE: /go /USERNAME:Ann-Marie"));
    EXPECT_EQ(provider::ReadLastLogin(), "");
}

TEST_F(Starter, StopEndsTheCompanionsAndThenTheService)
{
    StartWorkstationService();
    EXPECT_EQ(LaunchStarter("-stop").ExitCode(), 0u);
    EXPECT_THAT(StartedCompanions(2), ElementsAre("POPMSG.EXE:/CANCEL", "POPPRINT.EXE:/CANCEL"));
    EXPECT_EQ(WorkstationServiceState(), DWORD{SERVICE_STOPPED});
}

TEST_F(Starter, SaysWhyTheServiceRefusesUntilTheRestart)
{
    StopWorkstationService();
    PlaceFile("C:\\Orvex\\boot", "");
    const base::ScopeExit restart([] { DeleteFileA("C:\\Orvex\\boot"); });
    const auto starter = LaunchStarter();
    const ShownMessage shown = AnswerCaptionedMessageBox();
    EXPECT_EQ(shown.caption, "TOL");
    EXPECT_THAT(shown.text, HasSubstr("Restart Windows"));
    EXPECT_EQ(starter.ExitCode(), 1u);
    EXPECT_THAT(lab::HostCalls("run"), testing::IsEmpty());
}

TEST_F(Starter, DoesNothingWithoutAHomeDirectory)
{
    const auto product = base::RegistryKey::Create(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar");
    for (const char* library : {"TOLR.dll", "ORXAPIR.dll"})
        PlaceCopy(base::JoinPath("C:\\Orvex\\Resource\\USA", library), base::JoinPath(base::SystemFolder(), library));
    product.DeleteValue("Home");
    const base::ScopeExit restore([&] { product.WriteString("Home", "C:\\Orvex"); });
    const auto starter = LaunchStarter();
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("Run Setup again"));
    EXPECT_EQ(starter.ExitCode(), 0u);
}

} // namespace
