// From a captured port, through the print redirector, the spooler's interface and the provider, to the queue.
#include "lab/shared/host_calls.h"
#include "orvex/accounts.h"
#include "orvex/login.h"
#include "orvex/mappings.h"
#include "orvex/print_backend.h"
#include "orvex/profile.h"
#include "platform/base/files.h"
#include "platform/base/profile_file.h"
#include "tests/client/printing/print_test.h"
#include "tests/support/program_output.h"

#include <winspool.h>

namespace test {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

constexpr uint32_t kLpt2 = 1;
constexpr char kRedirector[] = "C:\\Orvex\\POPPRINT.exe";

void Set(uint32_t function, uint32_t number)
{
    PsbPsFunction(kLpt2, function, &number);
}

base::FileHandle OpenPort()
{
    return base::FileHandle(CreateFileA("LPT2", GENERIC_WRITE, 0, nullptr, OPEN_EXISTING, 0, nullptr));
}

bool Write(const base::FileHandle& port, std::string_view data)
{
    DWORD written = 0;
    return WriteFile(port.Get(), data.data(), data.size(), &written, nullptr);
}

/// On a connection of its own.
bool Print(std::string_view data)
{
    return Write(OpenPort(), data);
}

void RunProfile(const std::string& commands)
{
    ASSERT_EQ(VevSetDvProfile(lab::kAdministrator, commands.c_str(), commands.size() + 1), 0);
    EXPECT_EQ(VevProcessProfileEx(lab::kAdministrator, nullptr, nullptr, nullptr, false, false), 0);
}

class Capture : public PrintTest {
protected:
    Capture()
    {
        Await("the redirector", [] {
            return std::ranges::all_of(std::array{0, 1, 2},
                                       [](int port) { return PsbGetState(port, VEV_PSB_STATE_SERVING); });
        });
        Set(VEV_PSB_SET_TIMEOUT, 0);
        EXPECT_EQ(VevSetPrinterMapping("LPT2", "Laser"), 0);
    }
    ~Capture() { Cancel(); }

    void Cancel()
    {
        EXPECT_EQ(RunningProgram(kRedirector, "/cancel").ExitCode(), 0u);
        EXPECT_EQ(m_redirector->ExitCode(), 0u);
    }
    void Kill() { m_redirector.reset(); }
    void Restart() { m_redirector.emplace(kRedirector, "/START"); }

private:
    std::optional<RunningProgram> m_redirector{std::in_place, kRedirector, "/START"};
};

TEST_F(Capture, AFileArrivesByteForByteAndAPauseEndsTheDocument)
{
    Set(VEV_PSB_SET_TIMEOUT, 1);
    const std::string data = Sample(200'000);
    base::WriteWholeFile("sample.bin", data);
    ASSERT_TRUE(CopyFileA("sample.bin", "LPT2", FALSE));
    AwaitQueued(1);
    EXPECT_TRUE(DataOf(1) == data);
    EXPECT_STREQ(InfoOf(1).bannerText, "(input)");

    Set(VEV_PSB_SET_NO_BANNER, TRUE);
    const base::FileHandle port = OpenPort();
    for (const int job : {2, 3}) {
        ASSERT_TRUE(Write(port, "on one connection"));
        AwaitQueued(job);
        EXPECT_EQ(DataOf(job), "on one connection");
    }
    EXPECT_EQ(InfoOf(3).banner, 0);
    Set(VEV_PSB_SET_NO_BANNER, FALSE);
}

TEST_F(Capture, WithoutATimeOutTheDocumentLastsUntilItIsEndedOrThePortIsGivenBack)
{
    const std::string two = Sample(60'000);
    ASSERT_TRUE(Print("one ") && Print(two));
    // Its data is still on the way to the service.
    PsbSetCounter(kLpt2, 0);
    ASSERT_TRUE(Print("three"));
    AwaitQueued(1);
    EXPECT_TRUE(DataOf(1) == "one " + two);

    EXPECT_EQ(VevDeletePrinterMapping("LPT2"), 0);
    AwaitQueued(2);
    EXPECT_EQ(DataOf(2), "three");

    EXPECT_EQ(RunningProgram(kRedirector, "/START").ExitCode(), 0u) << "a second instance";
    const base::ProfileFile settings("ORVEX.INI");
    settings.Write("EventLog", "Status", "1");
    ASSERT_EQ(VevSetPrinterMapping("LPT2", "Laser"), 0);
    const base::FileHandle stillOpen = OpenPort();
    ASSERT_TRUE(Write(stillOpen, "four"));
    Cancel();
    settings.Write("EventLog", "Status", "0");
    EXPECT_EQ(DataOf(3), "four");
    EXPECT_FALSE(PsbGetQueue(kLpt2, nullptr));
    EXPECT_THAT(lab::HostCalls("event OrvexWorkstation 4 1 "),
                testing::IsSupersetOf({HasSubstr("Beginning redirection of LPT2:."),
                                       HasSubstr("Stopping redirection of LPT2:."),
                                       HasSubstr("Exiting daemon thread for LPT3:.")}));
}

TEST_F(Capture, ALogoutQueuesWhatWasPrintedAsTheUserWantedItAndForgetsHow)
{
    RunProfile("SETPRINT LPT2 Laser /nb");
    ASSERT_TRUE(Print("no secret"));
    RunProfile("SETPRINT LPT2 Laser /b:Confidential");
    const std::string data = Sample(60'000);
    ASSERT_TRUE(Print(data));
    ASSERT_EQ(VevPcLogout(), 0);
    AwaitQueued(2);
    EXPECT_TRUE(DataOf(2) == data);

    lab.LogIn();
    EXPECT_EQ(InfoOf(1).banner, 0);
    EXPECT_STREQ(InfoOf(2).bannerText, "Confidential");
    ASSERT_EQ(VevSetPrinterMapping("LPT2", "Laser"), 0);
    ASSERT_TRUE(Print("the next user's"));
    EXPECT_EQ(VevDeletePrinterMapping("LPT2"), 0);
    AwaitQueued(3);
    EXPECT_STREQ(InfoOf(3).bannerText, "(input)");
}

TEST_F(Capture, AProfileConnectsAPortByTheQueuesWindowsPath)
{
    RunProfile("SETPRINT LPT2 \\\\Dirvale\\Labels@Support@Acme");
    char queue[VEV_NAME_SIZE];
    EXPECT_EQ(VevGetPrinterMapping("LPT2", queue), 0);
    EXPECT_STREQ(queue, "Labels@Support@Acme");
}

TEST_F(Capture, ALogoutWaitsForADocumentThatIsBeingWritten)
{
    Set(VEV_PSB_SET_TIMEOUT, 5);
    base::FileHandle port = OpenPort();
    ASSERT_TRUE(Write(port, "1"));
    const Background writer([&] {
        for (const char* line : {"2", "3", "4"}) {
            Sleep(800);
            EXPECT_TRUE(Write(port, line));
        }
        port.Reset();
    });
    // As `login /PROCPROF` does.
    RunProfile("SETPRINT LPT2 Labels@Support@Acme");
    ASSERT_EQ(VevPcLogout(), 0);
    AwaitQueued(1);
    EXPECT_EQ(DataOf(1), "1234");
}

TEST_F(Capture, APortThatIsMappedToAnotherQueuePrintsThere)
{
    constexpr char kLabels[] = "Labels@Support@Acme";
    ASSERT_TRUE(Print("a letter"));
    ASSERT_EQ(VevSetPrinterMapping("LPT2", kLabels), 0);
    ASSERT_TRUE(Print("a label"));
    AwaitQueued(1);
    EXPECT_EQ(VevDeletePrinterMapping("LPT2"), 0);
    AwaitNotice(std::string("Job 1 is queued on ") + kLabels + '.');
    EXPECT_EQ(DataOf(1), "a letter");
    EXPECT_EQ(lab.Command("print.data", kLabels, 1), "a label");
}

TEST_F(Capture, WhatTheNextUserPrintsJoinsNoDocumentOfTheFormerOne)
{
    ASSERT_TRUE(Print("a letter"));
    ASSERT_EQ(VevUserLogout(), 0);
    lab.LogIn("Ann@Sales@Acme");
    ASSERT_TRUE(Print("Ann's letter"));
    AwaitQueued(1);
    EXPECT_EQ(VevDeletePrinterMapping("LPT2"), 0);
    AwaitQueued(2);
    EXPECT_EQ(DataOf(1), "a letter");
    EXPECT_STREQ(InfoOf(2).owner, "Ann@Sales@Acme");
}

TEST_F(Capture, ANewRedirectorServesThePortsThatAKilledOneLeftCaptured)
{
    Kill();
    Restart();
    Await("the new redirector", [] { return Print("again"); });
    Cancel();
    EXPECT_EQ(DataOf(1), "again");
}

TEST_F(Capture, ALogoutGivesThePortBackAlsoWhenTheRedirectorWentFirst)
{
    Kill();
    ASSERT_EQ(VevPcLogout(), 0);
    lab.LogIn("Ann@Sales@Acme");
    Restart();
    Await("the new redirector", [] { return VevSetPrinterMapping("LPT1", "Laser") == VEV_OK; });
    EXPECT_FALSE(Print("where Ann's port leads"));
    EXPECT_EQ(VevSetPrinterMapping("LPT2", "Laser"), 0);
    EXPECT_TRUE(Print("Ann's letter"));
    EXPECT_EQ(VevDeletePrinterMapping("LPT2"), 0);
    AwaitQueued(1);
    EXPECT_EQ(DataOf(1), "Ann's letter");
}

TEST_F(Capture, AWriterThatIsCutOffLeavesNoJobEvenWhenTheFirstCancelFails)
{
    const base::FileHandle port = OpenPort();
    ASSERT_TRUE(Write(port, "the beginning"));
    lab.FailNext(kCancel, 608);
    // Always with the next write under way, so that the port never looks idle.
    const Background writer([&] {
        while (Write(port, Sample(100'000))) {
        }
    });
    EXPECT_EQ(VevDeletePrinterMapping("LPT2"), 0);
    AwaitNotice("Not printed on Laser@Sales@Acme (error 505).");
    writer.Join();
    EXPECT_EQ(Spooling(), "0");
    EXPECT_EQ(InfoOf(1).number, 0u);
}

TEST_F(Capture, APortThatIsCapturedWithoutAPrinterPrintsNowhere)
{
    ASSERT_TRUE(Print("a letter"));
    ASSERT_EQ(VevDeletePrinterMapping("LPT2"), 0);
    AwaitQueued(1);
    ASSERT_EQ(PsbPsFunction(kLpt2, VEV_PSB_START_CAPTURE, nullptr), 0);
    ASSERT_TRUE(Print("for no printer"));
    Await("the failure", [] { return LastNotice().starts_with("Not printed on LPT2 (error "); });
    EXPECT_EQ(VevDeletePrinterMapping("LPT2"), 0);
    EXPECT_EQ(InfoOf(2).number, 0u);
}

TEST_F(Capture, APrinterThatFailsIsLoggedOnceForEachJob)
{
    const auto printTwice = [](const char* printer) {
        PsbPsFunction(kLpt2, VEV_PSB_SET_PRINTER, const_cast<char*>(printer));
        EXPECT_TRUE(Print("one") && Print("two"));
        Await("the job", [] { return PsbGetState(kLpt2, VEV_PSB_STATE_JOB_OPEN); });
        ASSERT_EQ(VevDeletePrinterMapping("LPT2"), 0);
        ASSERT_EQ(VevSetPrinterMapping("LPT2", "Laser"), 0);
    };
    printTwice("Nothing");
    AwaitNotice("Not printed on Nothing (error 123).");
    lab.FailNext(kCreateJob, 602);
    printTwice(kLaser);
    AwaitNotice("Not printed on Laser@Sales@Acme (error 5).");
    EXPECT_THAT(lab::HostCalls("event OrvexWorkstation 1 C0000002 "),
                ElementsAre(HasSubstr("Open printer Nothing returned 123."),
                            HasSubstr("Start document on printer Laser@Sales@Acme returned 5.")));
}

using Printing = PrintTest;

TEST_F(Printing, AProgramPrintsThroughTheSpoolersInterface)
{
    HANDLE printer = nullptr;
    std::string name = kLaser, data = Sample(3000);
    DOC_INFO_1A document{name.data()};
    DWORD written = 0;
    ASSERT_TRUE(OpenPrinterA(name.data(), &printer, nullptr));
    EXPECT_EQ(StartDocPrinterA(printer, 1, reinterpret_cast<BYTE*>(&document)), 1u);
    EXPECT_TRUE(WritePrinter(printer, data.data(), data.size(), &written) && EndDocPrinter(printer));
    EXPECT_TRUE(ClosePrinter(printer));
    EXPECT_EQ(DataOf(1), data);
}

TEST_F(Printing, TheSampleScriptPrintsAsAUserWhoseProfileCapturesAPort)
{
    lab.LogOut();
    EXPECT_THAT(OutputOf("C:\\Lab\\print_file.cmd"), HasSubstr("Job 1: 3000 bytes from Ruth Adeyemi@Sales@Acme"));
}

} // namespace
} // namespace test
