// REVUPDATE with its thunk libraries, between the lab's file services and its stand-ins for the 16-bit side.
#include "client/shared/login_state.h"
#include "lab/hosts/restart/restart.h"
#include "lab/shared/host_calls.h"
#include "orvex/login.h"
#include "platform/base/strings.h"
#include "setup/update/program/revision_table.h"
#include "setup/update/resources/resource_ids.h"
#include "tests/setup/support/machine_state.h"
#include "tests/support/lab_test.h"
#include "tests/support/running_program.h"
#include "tests/support/staged_files.h"

#include <map>

namespace test {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr char kDialog[] = "Orvex Client Revisions";
constexpr lab::Target kListLocations{469, 1}, kDescribe{469, 11}, kBeginLogin{19, 37};

const std::string kClient = "C:\\PROGRA~1\\TOLMAR32\\";
const std::string kShare = "C:\\volumes\\orvex files@s1@servers\\win32\\usa\\pcinit\\windows\\";

/// A checksum for each file, by its name alone.
std::map<std::string, size_t> Contents(const std::string& folder)
{
    std::map<std::string, size_t> contents;
    for (const std::string& file : FilesIn(folder))
        contents[base::ToUpper(base::FileNameOf(file))] = std::hash<std::string>()(Content(folder + file));
    return contents;
}

/// It takes no room, since nothing is written to it.
void PlaceFileAsLargeAsTheFreeSpace(const std::string& path)
{
    LARGE_INTEGER size;
    GetDiskFreeSpaceExA("C:\\", reinterpret_cast<ULARGE_INTEGER*>(&size), nullptr, nullptr);
    const base::FileHandle file(CreateFileA(path.c_str(), GENERIC_WRITE, 0, nullptr, CREATE_NEW, 0, nullptr));
    ASSERT_TRUE(SetFilePointerEx(file.Get(), size, nullptr, FILE_BEGIN) && SetEndOfFile(file.Get()));
}

class RevisionUpdate : public LabTest {
protected:
    ~RevisionUpdate() override { SetEnvironmentVariableA("LAB_FAILING_STEP", nullptr); }

    static void Prepare(const std::string& revisions = "")
    {
        lab::SimulateRestart();
        DeleteFolder("C:\\PROGRA~1");
        DeleteFolder("C:\\volumes\\orvex files@s1@servers\\win32");
        ASSERT_EQ(RunningProgram("C:\\Lab\\labupdate.exe", "labupdate " + revisions).ExitCode(), 0u);
    }

    static RunningProgram Start(const std::string& arguments = "")
    {
        return {kClient + "REVUPDATE.EXE", "REVUPDATE " + arguments};
    }
};

TEST_F(RevisionUpdate, ReplacesTheClientAndSparesSharedFiles)
{
    Prepare("70650 80050");
    lab.LogIn();
    for (const char* name : {"A_SHARED.DLL", "OBSOLETE.DLL"})
        PlaceFile(kClient + name, name);
    Key("SOFTWARE\\Microsoft\\Windows\\CurrentVersion\\SharedDLLs")
        .WriteDword("c:\\progra~1\\tolmar32\\a_shared.dll", 1);

    const auto update = Start();
    const auto dialog = Window::Await(kDialog);
    EXPECT_THAT(dialog.Rows(IDC_REVISIONS), ElementsAre(ElementsAre("8.00 (0)", "USA", "----", "S1, S2")));
    EXPECT_EQ(lab.Requests(kListLocations).front().body, FromHex("0005 57494e3332 00"));
    EXPECT_EQ(lab.Requests(kDescribe).front().body, FromHex("0005 57494e3332 00 0003 555341 00"));
    dialog.Click(IDC_TAKE_SELECTED);
    ASSERT_TRUE(dialog.IsOpen()) << "no row is selected";
    dialog.CloseWith(IDC_TAKE_FIRST);
    Window::Await("Upgrading the client from server S1");
    EXPECT_EQ(AnswerCaptionedMessageBox().caption, "REVUPDATE");
    EXPECT_EQ(update.ExitCode(), 0u);

    EXPECT_THAT(lab::HostCalls(), ElementsAre("update copy \\\\ORVEX FILES@S1@Servers\\WIN32\\USA\\PCINIT above 70650",
                                              "update save", "update list", "update compare", "update remove",
                                              "update install 999.99.9.10 from 8.56.0.0", "update replace",
                                              "update delete", "update restore", "update clean", "restart Windows"));
    EXPECT_TRUE(base::FileExists(kClient + "A_SHARED.DLL"));
    EXPECT_FALSE(base::FileExists(kClient + "OBSOLETE.DLL"));
    EXPECT_EQ(Value(kTolmar + "Vev\\Client", "VConfig"), "None");
    EXPECT_EQ(client::LoggedInUser(), "");
}

TEST_F(RevisionUpdate, FollowsALoginThatWasRefusedForTheClientsAge)
{
    Prepare();
    lab.FailNext(kBeginLogin, VEV_LOGIN_CLIENT_OUTDATED, kAlways);
    const RunningProgram login(kClient + "login.exe", "login /USERNAME:Ann@Sales@Acme /GO");
    const auto dialog = Window::Await(kDialog);
    EXPECT_THAT(dialog.Rows(IDC_REVISIONS), ElementsAre(ElementsAre("8.56 (0)", "USA", "----", "S1, S2")));
    dialog.CloseWith(IDC_TAKE_FIRST);
    EXPECT_EQ(login.ExitCode(), 0u);
    lab::SimulateRestart();

    auto expected = Contents(kShare);
    expected.erase("REVTHUNK16.DLL");
    expected.erase("REVTHUNK32.DLL");
    EXPECT_EQ(Contents(kClient), expected);
    EXPECT_FALSE(base::FolderExists(kClient + "xxxxxxxx"));
    EXPECT_EQ(Value(kTolmar, "Version"), "85650");
    EXPECT_EQ(lab::HostCalls("restart").size(), 1u);
}

TEST_F(RevisionUpdate, IsOfferedAgainByTheNextLoginWhenItHasFailed)
{
    Prepare();
    lab.FailNext(kBeginLogin, VEV_LOGIN_CLIENT_OUTDATED, kAlways);
    const auto logIn = [] { return RunningProgram(kClient + "login.exe", "login /USERNAME:Ann@Sales@Acme /GO"); };
    SetEnvironmentVariableA("LAB_FAILING_STEP", "install");
    const auto failed = logIn();
    Window::Await(kDialog).CloseWith(IDC_TAKE_FIRST);
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("could not be installed"));
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("has failed"));
    failed.ExitCode();

    const auto repeated = logIn();
    Window::Await(kDialog).Close();
    EXPECT_EQ(repeated.ExitCode(), 0u);
}

TEST_F(RevisionUpdate, ASecondRunLeavesTheFirstAlone)
{
    Prepare();
    lab.LogIn();
    const auto update = Start();
    const auto dialog = Window::Await(kDialog);
    const auto second = Start("/AUTO");
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("already"));
    EXPECT_EQ(second.ExitCode(), 0u);
    EXPECT_NE(client::LoggedInUser(), "");
    dialog.Close();
    EXPECT_EQ(update.ExitCode(), 0u);
}

TEST_F(RevisionUpdate, TheChosenRowDecidesTheDirection)
{
    Prepare();
    lab.LogIn();
    lab.Command("revisions.offer", "S2", "USA", 70650, "Laptop");
    lab.Command("revisions.offer", "S1", "FRANCE", 90050);
    lab.Command("revisions.offer", "S1", "..\\ELSEWHERE", 90050);
    SetEnvironmentVariableA("LAB_FAILING_STEP", "restore");
    const auto update = Start();
    const auto dialog = Window::Await(kDialog);
    EXPECT_THAT(dialog.Column(IDC_REVISIONS), ElementsAre("8.56 (0)", "7.06 (0)", "9.00 (0)"));
    dialog.SelectRow(IDC_REVISIONS, "7.06 (0)");
    dialog.Screenshot("revision_update");
    EXPECT_EQ(LOWORD(SendMessageA(dialog.Handle(), DM_GETDEFID, 0, 0)), IDC_TAKE_SELECTED);
    dialog.CloseWith(IDC_TAKE_SELECTED);
    Window::Await("Downgrading the client from server S2");
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("default settings"));
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("has been updated"));
    EXPECT_EQ(update.ExitCode(), 0u);
    EXPECT_THAT(lab::HostCalls("update copy"), ElementsAre(HasSubstr("@S2@Servers\\WIN32\\USA\\PCINIT below 85550")));
}

TEST_F(RevisionUpdate, SaysWhyThereIsNothingToChoose)
{
    Prepare();
    const auto refusal = [](const char* arguments) {
        const auto update = Start(arguments);
        const std::string text = AnswerMessageBox();
        EXPECT_EQ(update.ExitCode(), 1u);
        return text;
    };
    EXPECT_THAT(refusal(""), HasSubstr("Log in"));
    lab.LogIn();
    EXPECT_THAT(refusal("S9"), HasSubstr("network error 1012"));

    const auto named = Start("S2");
    const auto dialog = Window::Await(kDialog);
    EXPECT_THAT(dialog.Column(IDC_REVISIONS, 3), ElementsAre("S2"));
    dialog.Close();
    EXPECT_EQ(named.ExitCode(), 0u);

    Key(kTolmar).DeleteValue("Version");
    EXPECT_THAT(refusal(""), HasSubstr("installed client cannot be read"));
    lab.ShortenNext(kListLocations, 3);
    lab.FailNext(kDescribe, 2);
    EXPECT_THAT(refusal(""), HasSubstr("could not be read"));
    lab.Reset();
    lab.LogIn();
    EXPECT_THAT(refusal("/auto"), HasSubstr("No server offers"));
    EXPECT_EQ(client::LoggedInUser(), "");
}

TEST_F(RevisionUpdate, AFailureBeforeTheRemovalLeavesTheClientAsItWas)
{
    const auto failAt = [](const char* step) { return [=] { SetEnvironmentVariableA("LAB_FAILING_STEP", step); }; };
    const struct {
        std::function<void()> damage;
        Texts messages;
        size_t cleanUps;
    } kCases[] = {
        {[] { DeleteFolder(base::FolderOf(kShare)); }, {"was not found at"}, 0},
        {[] { PlaceFileAsLargeAsTheFreeSpace(kShare + "huge"); }, {"bytes of disk space"}, 0},
        {[] { DeleteFileA((kShare + "messages\\REVUPRES16.DLL").c_str()); }, {"REVUPRES16.DLL is missing"}, 0},
        {[] { PlaceCopy("C:\\Lab\\OLDREVRM16.dll", kShare + "REVTHUNK32.dll"); }, {"REVTHUNK32.DLL lacks"}, 0},
        {[] { PlaceFile(kShare + "REVTHUNK16.dll", "damaged"); }, {"thk_ThunkConnect32() failed.", "damaged"}, 0},
        {failAt("compare"), {"The update failed"}, 1},
    };
    for (const auto& [damage, messages, cleanUps] : kCases) {
        SCOPED_TRACE(messages.front());
        lab.Reset();
        Prepare();
        lab.LogIn();
        damage();
        const auto former = Contents(kClient);
        const auto update = Start("/AUTO");
        Window::Await(kDialog).CloseWith(IDC_TAKE_FIRST);
        for (const std::string& message : messages)
            EXPECT_THAT(AnswerMessageBox(), HasSubstr(message));
        EXPECT_EQ(update.ExitCode(), 1u);

        auto left = Contents(kClient);
        std::erase_if(left, [](const auto& file) { return file.first.starts_with("REVUPRES"); });
        EXPECT_EQ(left, former);
        EXPECT_EQ(lab::HostCalls("update clean").size(), cleanUps);
        EXPECT_THAT(lab::HostCalls("restart"), IsEmpty());
        EXPECT_EQ(client::LoggedInUser(), "");
    }
}

TEST(RevisionTable, HoldsOnlyWhatItHasRoomForAndWhatIsSafeInAPath)
{
    update::RevisionTable table;
    for (const char* name : {"", "a\\b", "a/b", "c:", "a@b", "..", "a\nb"}) {
        table.Add(name, 1, "USA", "");
        table.Add("S1", 1, name, "");
    }
    EXPECT_THAT(table.Sorted("USA"), IsEmpty());

    for (const char* server : {"A", "a", "B", "C", "D", "E", "F", "G", "H", "I", "J", "K"})
        table.Add(server, 1, "USA", "x\r\n[y]");
    for (char location = 'A'; location <= 'M'; ++location)
        table.Add("S1", 1, {location}, "");
    const auto entries = table.Sorted("usa");
    EXPECT_EQ(entries.size(), 12u);
    EXPECT_EQ(entries.front().ServerList(), "A, B, C, D, E, F, G, H, I, J, ...");
    EXPECT_EQ(entries.front().configuration, "x[y]");
}

} // namespace
} // namespace test
