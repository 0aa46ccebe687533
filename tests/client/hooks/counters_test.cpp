/*
 * Calls the Open, Collect and Close exports of orxperf.dll directly, then checks that a separate
 * program reads the same 33 counters. The fixture holds the loaded library and one buffer of 1524
 * bytes, the size of a full answer. Opens are counted: data is returned from the first successful
 * Open until the matching last Close, and only while the drivers run. The second test changes
 * values under the service's Performance key and puts them back.
 */
#include "client/hooks/counters/definition.h"
#include "lab/shared/host_calls.h"
#include "platform/base/library.h"
#include "platform/base/profile_file.h"
#include "platform/base/registry.h"
#include "tests/support/fenced.h"
#include "tests/support/lab_test.h"
#include "tests/support/program_output.h"

namespace test {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class Counters : public LabTest {
protected:
    // The function type is built from the arguments as passed, so these must match the export's
    // parameters.
    template <typename... Argument>
    DWORD Call(const std::string& step, Argument... arguments) const
    {
        return base::FindExport<DWORD WINAPI(Argument...)>(library.Get(),
                                                           (step + "VevPerformanceData").c_str())(arguments...);
    }
    DWORD Open() const { return Call("Open", nullptr); }

    /// Returns the size, or the error.
    DWORD Collect(const wchar_t* query, DWORD size = 1524) const
    {
        // The room offered ends where the buffer ends: a size of 1523 starts one byte in. The 7 in
        // `objects` shows up if the call leaves it unset.
        char* const start = buffer.Get() + buffer.Size() - size;
        char* next = start;
        DWORD objects = 7;
        const DWORD error = Call("Collect", query, &next, &size, &objects);
        EXPECT_EQ(next, start + size);
        EXPECT_EQ(objects, size / 1524);
        return error ? error : size;
    }

    const base::Library library{LoadLibraryA("orxperf.dll")};
    const FencedBytes buffer{1524};
};

TEST_F(Counters, AnswerTheQueriesThatNameThemWhileTheyAreOpen)
{
    EXPECT_EQ(Collect(L"Global"), 0u);
    ASSERT_EQ(Open(), 0u);
    Call("Close");
    // Two opens and one close leave a count of one, so the queries below must still be answered.
    ASSERT_EQ(Open() | Open(), 0u);
    Call("Close");
    for (const wchar_t* query : {L"Global", L"", L"Costly", L"2 1000 4"})
        EXPECT_EQ(Collect(query), 1524u);
    const auto& object = *buffer.Get<counters::PerformanceObject>();
    // Counter n has name index 1000 + 2n and help index 1001 + 2n, so counter 33, at position 32,
    // has help 1067.
    EXPECT_THAT((std::array<DWORD, 5>{object.type.ObjectNameTitleIndex, object.definitions[32].CounterHelpTitleIndex,
                                      object.definitions[5].CounterType, object.definitions[31].CounterType,
                                      object.block.ByteLength}),
                ElementsAre(1000, 1067, 0x40030403, 0x10410400, 136));

    // The object's number, 1000, must match as a whole number and not as part of 10000.
    for (const wchar_t* query : {L"Foreign", L"10000 100"})
        EXPECT_EQ(Collect(query), 0u);
    // One byte too few gives ERROR_MORE_DATA.
    EXPECT_EQ(Collect(L"Global", 1523), 234u);
    lab.SetDriversRunning(false);
    EXPECT_EQ(Collect(L"Global"), 0u);
    lab.SetDriversRunning(true);
    Call("Close");
    EXPECT_EQ(Collect(L"Global"), 0u);
}

TEST_F(Counters, AFailedOpenIsLoggedAndNotCounted)
{
    const auto key =
        base::RegistryKey::Create(HKEY_LOCAL_MACHINE, "SYSTEM\\CurrentControlSet\\Services\\Vev\\Performance");
    lab.SetDriversRunning(false);
    EXPECT_EQ(Open(), 2u);
    lab.SetDriversRunning(true);
    key.DeleteValue("First Help");
    key.WriteDword("EventLogLevel", 2);
    EXPECT_EQ(Open(), 2u);
    key.WriteDword("First Help", 1001);
    key.DeleteValue("EventLogLevel");

    const std::vector<std::string> events = lab::HostCalls("event ORVEX Communications");
    EXPECT_THAT(events, ElementsAre(HasSubstr("1 C00007D0"), HasSubstr("4 4000076C"), HasSubstr("1 C00007D4"),
                                    HasSubstr("4 400007CF")));
    // Includes ids that were not logged above: the library must hold a text for each.
    for (const DWORD id : {0xC00007D0u, 0xC00007D2u, 0xC00007D3u, 0xC00007D4u, 0x4000076Cu, 0x400007CFu}) {
        char text[200];
        EXPECT_TRUE(FormatMessageA(FORMAT_MESSAGE_FROM_HMODULE, library.Get(), id, 0, text, sizeof text, nullptr))
            << id;
    }
}

TEST_F(Counters, ReachAProgramThroughTheRegistry)
{
    std::string expected = "Object 1000 has 33 counters\n";
    for (int counter = 1; counter <= 33; ++counter)
        expected += std::to_string(1000 + 2 * counter) + ": " + std::to_string(counter) + '\n';
    EXPECT_EQ(OutputOf("read_counters 1000"), expected);

    const std::string folder = "C:\\Orvex\\Resource\\USA\\";
    const base::ProfileFile names(folder + "orxctrs.ini");
    // Two keys for each of 34 titles: the object and its 33 counters.
    EXPECT_EQ(names.Keys("text").size(), 2 * 34u);
    EXPECT_THAT(base::ReadWholeFile(folder + names.Text("info", "symbolfile")).value(), HasSubstr("VEV_COUNTER_33 66"));
}

} // namespace
} // namespace test
