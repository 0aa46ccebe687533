// Both print providers, through their tables.
#include "client/providers/print/interface.h"
#include "client/providers/print/listener.h"
#include "orvex/dvda.h"
#include "orvex/login.h"
#include "orvex/print_queues.h"
#include "platform/base/library.h"
#include "platform/base/profile_file.h"
#include "platform/base/registry.h"
#include "platform/base/wide_strings.h"
#include "tests/client/printing/print_test.h"
#include "tests/support/change_sweep.h"
#include "tests/support/fenced.h"

#include <cstring>
#include <ctime>

namespace test {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsSupersetOf;

constexpr lab::Target kListJobs{5007, 194};
constexpr lab::Target kJobDetails{5007, 223};

DWORD ErrorOf(BOOL result)
{
    return result ? ERROR_SUCCESS : GetLastError();
}

class ProviderTest : public PrintTest {
protected:
    explicit ProviderTest(bool isNt = true)
        : m_isNt(isNt), m_library(LoadLibraryA(isNt ? "C:\\Orvex\\ORXPRN32.dll" : "C:\\Orvex95\\ORXPRN32.dll"))
    {
        const FencedBytes offered(isNt ? 220 : 200);
        base::FindExport<decltype(InitializePrintProvidor)>(m_library, "InitializePrintProvidor")(
            offered.Get<PRINTPROVIDOR>(), sizeof table, nullptr);
        std::memcpy(&table, offered.Get(), offered.Size());
    }
    ~ProviderTest()
    {
        for (const HANDLE handle : m_handles)
            table.fpClosePrinter(handle);
    }

    /// A text as this build takes it, and one as it gives it.
    wchar_t* In(const std::string& text)
    {
        m_narrow = text;
        m_wide = base::Widen(text);
        return m_isNt ? m_wide.data() : reinterpret_cast<wchar_t*>(m_narrow.data());
    }
    std::string Out(const char* text) const
    {
        return m_isNt ? base::Narrow(reinterpret_cast<const wchar_t*>(text)) : text;
    }

    HANDLE Open(const std::string& name = kLaser)
    {
        HANDLE handle = nullptr;
        if (table.fpOpenPrinter(In(name), &handle, nullptr))
            m_handles.push_back(handle);
        return handle;
    }
    DWORD Start(HANDLE printer, const std::string& name = "Letter")
    {
        DOC_INFO_1W document{In(name)};
        return table.fpStartDocPrinter(printer, 1, reinterpret_cast<BYTE*>(&document));
    }
    BOOL Write(HANDLE printer, std::string data)
    {
        for (DWORD written; !data.empty(); data.erase(0, written)) {
            if (!table.fpWritePrinter(printer, data.data(), data.size(), &written))
                return FALSE;
        }
        return TRUE;
    }
    DWORD Print(HANDLE printer, const std::string& name = "Letter")
    {
        const DWORD job = Start(printer, name);
        EXPECT_TRUE(Write(printer, "text") && table.fpEndDocPrinter(printer));
        return job;
    }

    /// Asks for the size, finds one byte less refused, and gets the answer in exactly that much.
    template <typename Query>
    static FencedBytes Answer(const Query& query)
    {
        DWORD needed = 0, again = 0;
        if (query(nullptr, 0, &needed))
            return FencedBytes(1);
        EXPECT_EQ(GetLastError(), ERROR_INSUFFICIENT_BUFFER);
        EXPECT_EQ(ErrorOf(query(FencedBytes(needed - 1).Get<BYTE>(), needed - 1, &again)), ERROR_INSUFFICIENT_BUFFER);
        EXPECT_EQ(again, needed);
        FencedBytes buffer(needed);
        EXPECT_TRUE(query(buffer.Get<BYTE>(), needed, &again));
        return buffer;
    }

    /// "NUMBER STATUS SIZE" for each.
    std::vector<std::string> Jobs(HANDLE printer, DWORD first = 0, DWORD most = ~0u)
    {
        DWORD count = 0;
        const FencedBytes buffer = Answer([&](BYTE* bytes, DWORD size, DWORD* needed) {
            return table.fpEnumJobs(printer, first, most, 2, bytes, size, needed, &count);
        });
        std::vector<std::string> jobs;
        for (const JOB_INFO_2A& job : std::span(buffer.Get<JOB_INFO_2A>(), count))
            jobs.push_back(std::to_string(job.JobId) + ' ' + Out(job.pStatus) + ' ' + std::to_string(job.Size));
        return jobs;
    }

    /// Returns when the listener has acted on it.
    void TellListener(UINT message, WPARAM wParam = 0) const
    {
        HWND window = nullptr;
        Await("the listener", [&] {
            window = FindWindowExA(nullptr, window, spooler::kListenerClass, nullptr);
            DWORD process = 0;
            GetWindowThreadProcessId(window, &process);
            return process == GetCurrentProcessId() &&
                   GetWindowLongA(window, GWL_HINSTANCE) == reinterpret_cast<LONG>(m_library);
        });
        SendMessageA(window, message, wParam, 0);
    }
    void AnnounceLogout() const { TellListener(RegisterWindowMessageA(VEV_LOGIN_LOGOUT_MESSAGE)); }

    PRINTPROVIDOR table{};

private:
    const bool m_isNt;
    const HMODULE m_library;
    std::string m_narrow;
    std::wstring m_wide;
    std::vector<HANDLE> m_handles;
};

class BothProviders : public ProviderTest, public testing::WithParamInterface<bool> {
protected:
    BothProviders() : ProviderTest(GetParam()) {}
};
INSTANTIATE_TEST_SUITE_P(Print, BothProviders, testing::Bool(), [](auto info) { return info.param ? "Nt" : "95"; });

TEST_P(BothProviders, PagesBecomeOneJobWhichCanBeListedAndControlled)
{
    const HANDLE printer = Open("\\\\dirvale\\Laser@Sales@Acme");
    const std::string data = Sample(6000);
    ASSERT_EQ(Start(printer), 1u);
    EXPECT_EQ(ErrorOf(Start(printer)), ERROR_INVALID_PRINTER_STATE);
    for (const size_t page : {0, 3000})
        ASSERT_TRUE(table.fpStartPagePrinter(printer) && Write(printer, data.substr(page, 3000)));

    const auto own = Answer([&](auto... buffer) { return table.fpGetJob(printer, 1, 2, buffer...); });
    EXPECT_EQ(own.Get<JOB_INFO_2A>()->Size, 6000u);
    const auto added = Answer([&](auto... buffer) { return table.fpAddJob(printer, 1, buffer...); });
    EXPECT_EQ(added.Size(), GetParam() ? 528u : 268u);
    EXPECT_EQ(added.Get<ADDJOB_INFO_1A>()->JobId, 1u);

    SetLastError(42);
    ASSERT_TRUE(table.fpEndDocPrinter(printer));
    EXPECT_EQ(GetLastError(), 42u);
    AwaitQueued(1);
    EXPECT_EQ(DataOf(1), data);
    EXPECT_STREQ(InfoOf(1).bannerText, "Windows document");
    EXPECT_THAT(Jobs(printer), ElementsAre("1 Waiting 6000"));

    EXPECT_TRUE(table.fpSetJob(printer, 1, 0, nullptr, JOB_CONTROL_PAUSE));
    const auto held = Answer([&](auto... buffer) { return table.fpGetJob(printer, 1, 1, buffer...); });
    EXPECT_EQ(Out(held.Get<JOB_INFO_1A>()->pUserName), lab::kAdministrator);
    EXPECT_EQ(Out(held.Get<JOB_INFO_1A>()->pDocument), "Job 1");
    EXPECT_EQ(Out(held.Get<JOB_INFO_1A>()->pStatus), "Held");
    EXPECT_GE(held.Get<JOB_INFO_1A>()->Submitted.wYear, 2020);

    EXPECT_TRUE(table.fpSetJob(printer, 1, 0, nullptr, JOB_CONTROL_CANCEL));
    EXPECT_THAT(Jobs(printer), ElementsAre());
    DWORD needed;
    EXPECT_EQ(ErrorOf(table.fpGetJob(printer, 1, 1, nullptr, 0, &needed)), ERROR_INVALID_PARAMETER);
    EXPECT_FALSE(table.fpSetJob(printer, 1, 0, nullptr, JOB_CONTROL_CANCEL));
    EXPECT_EQ(ErrorOf(table.fpSetJob(printer, 1, 0, nullptr, JOB_CONTROL_RESTART + 1)), ERROR_CALL_NOT_IMPLEMENTED);
}

TEST_P(BothProviders, AnOlderServiceGetsTheOlderProcedures)
{
    // A queue of its own, because the provider never forgets that one is older.
    constexpr char kOlder[] = "Labels@Support@Acme";
    lab.Command("print.older", kOlder);
    const HANDLE printer = Open(kOlder);
    EXPECT_THAT(Jobs(printer), ElementsAre());
    lab.ClearRequests();
    ASSERT_EQ(Start(printer), 1u);
    ASSERT_TRUE(Write(printer, Sample(1100)) && table.fpEndDocPrinter(printer));
    std::vector<int> procedures;
    for (const lab::Request& request : lab.Requests()) {
        if (request.target.interfaceId == 5007)
            procedures.push_back(request.target.procedure);
    }
    EXPECT_THAT(procedures, ElementsAre(187, 24, 22, 22, 22, 12));
    EXPECT_EQ(lab.Command("print.data", kOlder, 1), Sample(1100));
    const lab::Bytes creation = lab.Requests({5007, 24}).at(0).body;
    EXPECT_EQ(lab::Bytes(creation.begin() + sizeof(VEV_NONCE), creation.end()),
              FromHex("000F 57696E646F777320646F63756D656E00 0000 0010 57696E646F777320646F63756D656E74"
                      "0006 504374657874 00780000 00000000 0008 5374616E64617264"));

    for (int job = 2; job <= 12; ++job)
        Print(printer);
    EXPECT_TRUE(table.fpSetJob(printer, 11, 0, nullptr, JOB_CONTROL_PAUSE));
    EXPECT_THAT(Jobs(printer, 9), ElementsAre("10 Queued 4", "11 On hold 4", "12 Queued 4"));
    EXPECT_FALSE(table.fpSetPrinter(printer, 0, nullptr, PRINTER_CONTROL_RESUME));
    EXPECT_FALSE(table.fpSetJob(printer, 99, 0, nullptr, JOB_CONTROL_CANCEL));
    lab.FailNext({5007, 24}, 602);
    EXPECT_EQ(ErrorOf(Start(printer)), ERROR_ACCESS_DENIED);

    Start(printer);
    lab.DelayNext({5007, 12});
    EXPECT_TRUE(Write(printer, "text") && table.fpEndDocPrinter(printer));
    EXPECT_THAT(Jobs(printer, 12), ElementsAre("13 Queued 4"));

    Start(printer);
    lab.FailNext({5007, 22}, 512);
    EXPECT_FALSE(Write(printer, "lost") || table.fpEndDocPrinter(printer));
    EXPECT_EQ(lab.Command("print.spooling", kOlder), "0");
    EXPECT_TRUE(table.fpSetPrinter(printer, 0, nullptr, PRINTER_CONTROL_PURGE));
    EXPECT_THAT(Jobs(printer), ElementsAre());
}

TEST_P(BothProviders, DescribesItsPrinterAndRefusesWhatIsNotOne)
{
    const HANDLE printer = Open("Laser");
    const auto summary = Answer([&](auto... buffer) { return table.fpGetPrinter(printer, 1, buffer...); });
    EXPECT_EQ(summary.Size(), GetParam() ? 400u : 208u);
    EXPECT_EQ(Out(summary.Get<PRINTER_INFO_1A>()->pName), kLaser);
    const auto details = Answer([&](auto... buffer) { return table.fpGetPrinter(printer, 2, buffer...); });
    EXPECT_EQ(details.Size(), GetParam() ? 1752u : 964u);
    EXPECT_EQ(Out(details.Get<PRINTER_INFO_2A>()->pLocation), "Tolmar ORVEX Network");
    const DEVMODEW* mode = details.Get<PRINTER_INFO_2W>()->pDevMode;
    EXPECT_TRUE(GetParam() ? mode->dmSize == 220 && mode->dmFormName == std::wstring(L"Standard") : !mode);

    DWORD needed;
    EXPECT_EQ(ErrorOf(table.fpGetPrinter(printer, 3, nullptr, 0, &needed)), ERROR_BAD_NETPATH);
    EXPECT_EQ(ErrorOf(table.fpSetPrinter(printer, 2, details.Get<BYTE>(), 0)), ERROR_CALL_NOT_IMPLEMENTED);
    EXPECT_EQ(ErrorOf(table.fpAbortPrinter(printer)), ERROR_CALL_NOT_IMPLEMENTED);
    EXPECT_EQ(table.fpSetPrinterData(printer, In("Tray"), REG_SZ, nullptr, 0), ERROR_CALL_NOT_IMPLEMENTED);
    for (const std::string& name : {std::string("Nothing"), std::string("LPT3:"), std::string("\\\\DirvaleXLaser"),
                                    kLaser + std::string(60, ' '), std::string()})
        EXPECT_EQ(ErrorOf(Open(name) != nullptr), ERROR_INVALID_NAME) << name;

    EXPECT_EQ(table.fpDeletePrinter(printer), GetParam());
    EXPECT_TRUE(table.fpClosePrinter(printer));
    EXPECT_EQ(ErrorOf(table.fpClosePrinter(printer)), ERROR_INVALID_HANDLE);
}

TEST_F(ProviderTest, ADocumentIsQueuedWholeOrNotAtAll)
{
    DWORD job = 0;
    const struct {
        std::function<void(HANDLE)> mishap;
        int status;
    } kCases[] = {
        {[&](HANDLE) { lab.FailNext(kSpool, 608, {.skip = 1}); }, 512},
        {[&](HANDLE) { lab.IgnoreNext(kSpool); }, VEV_TIMED_OUT},
        {[&](HANDLE printer) { table.fpSetJob(printer, job, 0, nullptr, JOB_CONTROL_CANCEL); }, 505},
        {[&](HANDLE) { lab.Command("credentials.revoke-all"), AnnounceLogout(); }, 502},
    };
    for (const auto& [mishap, status] : kCases) {
        for (const auto end : {table.fpEndDocPrinter, table.fpClosePrinter}) {
            SCOPED_TRACE(++job);
            lab.LogIn();
            const HANDLE printer = Open();
            ASSERT_EQ(Start(printer), job);
            ASSERT_TRUE(Write(printer, "first"));
            mishap(printer);
            EXPECT_EQ(ErrorOf(Write(printer, Sample(3000))), ERROR_NOT_READY);
            EXPECT_FALSE(Write(printer, "last"));
            VevSendLocalMsg("nothing yet");
            EXPECT_EQ(ErrorOf(end(printer)), ERROR_NOT_READY);
            AwaitNotice("Not printed on Laser@Sales@Acme (error " + std::to_string(status) + ").");
            EXPECT_EQ(Spooling(), "0");
            table.fpClosePrinter(printer);
        }
    }
    lab.LogIn();
    EXPECT_THAT(Jobs(Open()), ElementsAre());
}

TEST_P(BothProviders, OnlyALostAnswerToItsEndLeavesADocumentQueued)
{
    constexpr char kNoJobs[] = "0002 0000 0000 0000";
    const std::string jobTwoIsQueued = "0002 0000 0000 0001 00000002 00000004 0010 " +
                                       lab::ToHex(lab::Bytes(lab::kAdministrator, std::end(lab::kAdministrator) - 1)) +
                                       "00000004 0000 0000";
    const struct {
        std::function<void()> mishap;
        std::string notice;
    } kCases[] = {
        {[&] { lab.DelayNext(kSpool); }, "Job 1 is queued on Laser@Sales@Acme."},
        {[&] { lab.FailNext(kSpool, 608), lab.ReplaceNext(kListJobs, jobTwoIsQueued); },
         "Not printed on Laser@Sales@Acme (error 512)."},
        {[&] { lab.IgnoreNext(kSpool); }, "Not printed on Laser@Sales@Acme (error 163)."},
        {[&] { lab.DelayNext(kSpool), lab.ReplaceNext(kListJobs, kNoJobs); },
         "Perhaps printed on Laser@Sales@Acme (error 163)."},
        {[&] { lab.IgnoreNext(kSpool), lab.IgnoreNext(kCancel); }, "Perhaps printed on Laser@Sales@Acme (error 163)."},
    };
    const HANDLE printer = Open();
    for (const auto& [mishap, notice] : kCases) {
        VevSendLocalMsg("nothing yet");
        Start(printer);
        ASSERT_TRUE(Write(printer, "text"));
        mishap();
        EXPECT_EQ(table.fpEndDocPrinter(printer), notice.starts_with("Job"));
        AwaitNotice(notice);
        lab.ClearFaults();
    }
    EXPECT_THAT(Jobs(printer), ElementsAre("1 Waiting 4", "4 Waiting 4"));
    EXPECT_EQ(Spooling(), "0");
}

TEST_F(ProviderTest, ResultsTellTheTruthWhicheverRequestFails)
{
    const auto queued = [&] {
        std::string data;
        for (int job = 1; job <= 4; ++job) {
            try {
                data += DataOf(job);
            } catch (const std::runtime_error&) {
                // There is no such job in the queue.
            }
        }
        return data;
    };
    // The spooler has one error for all, so in an outage it may stand for a change that was made.
    constexpr VEV_STATUS kFailed = VEV_TIMED_OUT;
    const auto print = [&] {
        const HANDLE printer = Open();
        const bool printed = Start(printer) && Write(printer, "text") && table.fpEndDocPrinter(printer);
        table.fpClosePrinter(printer);
        return printed ? VEV_OK : kFailed;
    };
    const auto control = [&](const auto& order) {
        const HANDLE printer = Open();
        const BOOL done = order(printer);
        table.fpClosePrinter(printer);
        return done ? VEV_OK : kFailed;
    };
    const auto cancel = [&](HANDLE printer) { return table.fpSetJob(printer, 1, 0, nullptr, JOB_CONTROL_CANCEL); };
    const auto purge = [&](HANDLE printer) { return table.fpSetPrinter(printer, 0, nullptr, PRINTER_CONTROL_PURGE); };
    SweepChanges(queued, {{"print", print},
                          {"cancel", [&] { return control(cancel); }, print},
                          {"purge", [&] { return control(purge); }, print}});
}

TEST_F(ProviderTest, ACancellationThatTheServiceMissedIsRepeatedAtTheNextUse)
{
    const HANDLE printer = Open();
    Start(printer);
    lab.IgnoreNext(kSpool);
    lab.IgnoreNext(kCancel);
    EXPECT_FALSE(Write(printer, "lost") || table.fpEndDocPrinter(printer));
    EXPECT_EQ(Spooling(), "1");
    EXPECT_THAT(Jobs(printer), ElementsAre());
    EXPECT_EQ(Spooling(), "0");
}

TEST_F(ProviderTest, AFailedStartLeavesNothingSpoolingAndABrokenSessionIsReopenedOnce)
{
    const HANDLE printer = Open();
    lab.FailNext(kCreateJob, 602);
    EXPECT_EQ(ErrorOf(Start(printer)), ERROR_ACCESS_DENIED);
    lab.FailNext(kCreateJob, 565, {.times = 2});
    EXPECT_EQ(ErrorOf(Start(printer)), ERROR_NOT_READY);
    EXPECT_FALSE(Write(printer, "no job"));

    lab.LoseNext(kJobDetails, VEV_NO_SUCH_PORT);
    EXPECT_EQ(Start(printer), 2u);
    EXPECT_EQ(Spooling(), "1");
    EXPECT_TRUE(Write(printer, "whole") && table.fpClosePrinter(printer));
    EXPECT_EQ(DataOf(2), "whole");
}

TEST_F(ProviderTest, HandlesShareASessionWhichIsReopenedAfterALogoutOrASweep)
{
    const HANDLE first = Open();
    const HANDLE second = Open("\\\\Laser");
    table.fpClosePrinter(first);
    Start(second);
    TellListener(WM_TIMER);
    TellListener(WM_TIMER);
    EXPECT_TRUE(Write(second, "patient") && table.fpEndDocPrinter(second));

    const std::function<void()> kEndings[] = {
        [&] { TellListener(WM_TIMER), TellListener(WM_TIMER); },
        [&] { AnnounceLogout(); },
        [&] { TellListener(WM_ENDSESSION, TRUE); },
    };
    const auto reopens = [&] {
        lab.ClearRequests();
        EXPECT_TRUE(table.fpSetJob(second, 1, 0, nullptr, JOB_CONTROL_RESUME));
        return lab.Requests().size() > 1;
    };
    for (const auto& endSession : kEndings) {
        EXPECT_FALSE(reopens());
        endSession();
        EXPECT_TRUE(reopens());
    }

    lab.LogIn("Ann@Sales@Acme");
    EXPECT_STREQ(InfoOf(Print(second)).owner, "Ann@Sales@Acme") << "after a logout that was not announced";
    lab.LogOut();
    EXPECT_EQ(Start(second), 0u);
}

TEST_F(ProviderTest, ListsAndPurgesMoreThanAPageOfJobs)
{
    const HANDLE printer = Open();
    for (int job = 1; job <= 18; ++job)
        Print(printer);
    lab.Command("print.set-state", kLaser, 16, 0x204);
    lab.Command("print.set-state", kLaser, 17, 0x2);
    EXPECT_THAT(Jobs(printer, 15, 2), ElementsAre("16 Needs paper 4", "17 Printing 4"));

    DWORD needed, count;
    for (const uint16_t status : {512, 101}) {
        lab.FailNext(kListJobs, status, {.skip = 1});
        EXPECT_EQ(ErrorOf(table.fpEnumJobs(printer, 0, 99, 1, nullptr, 0, &needed, &count)), ERROR_NOT_READY);
    }
    lab.FailNext(kCancel, 602);
    lab.IgnoreNext(kCancel);
    EXPECT_FALSE(table.fpSetPrinter(printer, 0, nullptr, PRINTER_CONTROL_PURGE));
    EXPECT_THAT(Jobs(printer), ElementsAre("1 Waiting 4", "2 Waiting 4"));

    VEV_PRINT_SESS session;
    VevStartPrintSession(kLaser, &session);
    for (const DWORD command : {PRINTER_CONTROL_PAUSE, PRINTER_CONTROL_RESUME}) {
        uint16_t prints = 0;
        EXPECT_TRUE(table.fpSetPrinter(printer, 0, nullptr, command));
        VevGetPrintingState(&session, &prints);
        EXPECT_EQ(prints != 0, command == PRINTER_CONTROL_RESUME);
    }
}

TEST_F(ProviderTest, SettingsComeFromTheDocumentsNameOrElseTheIniFile)
{
    const HANDLE printer = Open();
    const base::ProfileFile file("ORVEX.INI");
    EXPECT_EQ(file.Text("JobFormat", kLaser), "Standard");
    file.Write("JobCopies", kLaser, "3");
    file.Write("JobFormat", kLaser, "Legal");
    const std::string longText(63, 'x');
    const struct {
        std::string document, banner, format;
        int copies;
    } kCases[] = {
        {"Letter", "Windows document", "Legal", 3},
        {"\\\\ORVEX\\C:\\A.TXT\\Wide", "C:\\A.TXT", "Wide", 1},
        {"\\\\ORVEX\\Memo", "Memo", "Standard", 1},
        {"\\\\ORVEX\\\\\xC9tiquette", "", "\xC9tiquette", 1},
        {"\\\\ORVEX\\" + longText + "cut\\" + longText + "cut", longText, longText, 1},
    };
    for (const auto& [document, banner, format, copies] : kCases) {
        const VEV_PRINT_JOB_INFO job = InfoOf(Print(printer, document));
        EXPECT_EQ(std::tuple(std::string(job.bannerText), job.banner, std::string(job.paperFormat), job.copies),
                  std::tuple(banner, !banner.empty(), format, copies));
    }
    file.Write("JobCopies", kLaser, "0");
    EXPECT_EQ(InfoOf(Print(printer)).copies, 1);

    table.fpClosePrinter(printer);
    EXPECT_STREQ(InfoOf(Print(Open())).paperFormat, "Legal") << "a new session fills in only what is missing";
    file.Write("JobFormat", kLaser, "Standard");
}

TEST_F(ProviderTest, BrowsesFromTheNetworkDownToItsPrintServices)
{
    DWORD count = 0;
    const auto browse = [&](const std::string& container, size_t size) {
        const FencedBytes buffer = Answer([&](auto... answer) {
            return table.fpEnumPrinters(PRINTER_ENUM_REMOTE | PRINTER_ENUM_NAME, In(container), 1, answer..., &count);
        });
        EXPECT_GE(buffer.Size(), size);
        std::vector<std::string> names;
        for (const PRINTER_INFO_1A& printer : std::span(buffer.Get<PRINTER_INFO_1A>(), count))
            names.push_back(Out(printer.pName));
        return names;
    };
    EXPECT_THAT(browse("", 118), ElementsAre("ORVEX Printers"));
    VevAddDvdaContainer("*@Sales@Acme", TRUE);
    EXPECT_THAT(browse("orvex printers", 14400), Contains("*@Sales@Acme"));
    EXPECT_THAT(browse("*@Sales@Acme", 147456), ElementsAre(kLaser));
    EXPECT_THAT(browse("None*@*@*", 147456), ElementsAre());
    EXPECT_THAT(browse("*aser*@" + std::string(20, '*') + "Sales@Acme", 147456), ElementsAre(kLaser));

    DWORD needed;
    EXPECT_EQ(ErrorOf(table.fpEnumPrinters(PRINTER_ENUM_DEFAULT, nullptr, 1, nullptr, 0, &needed, &count)), 123u);
    EXPECT_EQ(ErrorOf(table.fpEnumPrinters(PRINTER_ENUM_LOCAL, nullptr, 1, nullptr, 0, &needed, &count)), 53u);
    EXPECT_EQ(ErrorOf(table.fpEnumPrinters(PRINTER_ENUM_REMOTE, nullptr, 2, nullptr, 0, &needed, &count)),
              ERROR_INVALID_LEVEL);

    Open("\\\\Dirvale\\Laser");
    Open("Nothing");
    const FencedBytes buffer = Answer([&](auto... answer) { return table.fpEnumPorts(nullptr, 1, answer..., &count); });
    std::vector<std::string> ports;
    for (const PORT_INFO_1A& port : std::span(buffer.Get<PORT_INFO_1A>(), count))
        ports.push_back(Out(port.pName));
    EXPECT_THAT(ports, IsSupersetOf({"\\\\Dirvale\\Laser", kLaser}));
    EXPECT_THAT(ports, testing::Not(Contains("Nothing")));
}

struct Provider95Test : ProviderTest {
    Provider95Test() : ProviderTest(false) {}
};

TEST_F(Provider95Test, SettingsComeFromTheWindowsPrinterOnThePort)
{
    constexpr char kPort[] = "\\\\Laser@Sales@Acme";
    const auto printer =
        base::RegistryKey::Create(HKEY_LOCAL_MACHINE, "System\\CurrentControlSet\\control\\Print\\Printers\\Office");
    printer.WriteString("Location", "Tolmar ORVEX Network");
    printer.WriteString("Port", kPort);
    const auto settings = base::RegistryKey::Create(printer.Get(), "Tolmar");
    const std::time_t now = std::time(nullptr), before = now - 60;
    char clock[6];
    std::strftime(clock, sizeof clock, "%H:%M", std::localtime(&before));
    for (const auto& [name, text] :
         {std::pair("BannerTitle", "Offer"), {"AltRecipient", "Ann"}, {"PaperFormat", "Wide"}, {"PrintTime", clock}})
        settings.WriteString(name, text);
    for (const auto& [name, number] :
         {std::pair("PrintBanner", 0), {"PrintImmediate", 0}, {"DelQTime", 600}, {"StatusMsg", 7}})
        settings.WriteDword(name, number);

    const VEV_PRINT_JOB_INFO job = InfoOf(Print(Open(kPort)));
    RegDeleteTreeA(printer.Get(), nullptr);
    EXPECT_THAT((std::vector<std::string>{job.bannerText, job.userName, job.paperFormat}),
                ElementsAre("Offer", "Ann", "Wide"));
    EXPECT_EQ(std::tuple(job.banner, job.deleteSeconds, job.statusMessages, job.copies), std::tuple(0, 600u, 1, 1));
    EXPECT_NEAR(job.startTime - now, 86340, 90);
}

} // namespace
} // namespace test
