// The installer itself, worked through its windows.
#include "installer/resource.h"
#include "lab/control/lab.h"
#include "lab/hosts/program_manager/program_manager.h"
#include "lab/shared/host_calls.h"
#include "tests/installer/addon_test.h"
#include "tests/support/running_program.h"
#include "tests/support/window_driver.h"

#include <dlgs.h>

namespace test {
namespace {

using installer::kMethodDeflated;
using installer::kMethodStored;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr char kSample[] = "C:\\Lab\\Trevvo\\DISK01\\install.exe";
constexpr char kInstaller[] = "C:\\Disks\\DISK01\\install.exe";
constexpr char kControlLibrary[] = "C:\\windows\\system32\\CTL3D32.DLL";
constexpr char kAppPath[] = "App Paths\\trvclnt.exe";
constexpr char kUninstall[] = "Uninstall\\Trevvo Console";

class Wizard : public AddonTest {
protected:
    Wizard()
    {
        lab::Lab().Reset();
        for (const char* key : {kAppPath, kUninstall})
            RegDeleteKeyA(HKEY_LOCAL_MACHINE, (kCurrentVersion + std::string(key)).c_str());
        PlaceRecorder("C:\\windows\\system32\\_trvinst.exe");
        PlaceFile(kControlLibrary, "the system's own");
    }

    static RunningProgram Start(const std::string& path, const std::string& arguments = "")
    {
        return {path, '"' + path + "\" " + arguments};
    }

    static RunningProgram StartFromDiskette(const std::string& arguments)
    {
        PlaceCopy(kSample, kInstaller);
        return Start(kInstaller, arguments);
    }

    static void ContinueThrough(std::initializer_list<const char*> titles)
    {
        for (const char* title : titles)
            Window::Await(title).CloseWith(IDOK);
    }

    static void ExpectFailure(const RunningProgram& setup)
    {
        Window::Await("Setup Not Complete").Close();
        EXPECT_EQ(setup.ExitCode(), 1u);
    }

    static std::string Registered(const char* key, const char* value)
    {
        const auto opened = base::RegistryKey::Open(HKEY_LOCAL_MACHINE, kCurrentVersion + std::string(key));
        return opened ? opened.ReadString(value).value_or("") : "(no key)";
    }

    void ExpectRemoved(const std::string& profile)
    {
        EXPECT_EQ(Registered(kAppPath, "Path"), "(no key)");
        EXPECT_EQ(Registered(kUninstall, "DisplayName"), "(no key)");
        EXPECT_FALSE(manager.CurrentGroups().contains("Trevvo"));
        Await("the clean-up program", [] { return !lab::HostCalls("run ").empty(); });
        EXPECT_THAT(lab::HostCalls("run "), ElementsAre(EndsWith("\\system32\\_trvinst.exe /U /PP:" + profile)));
    }

    lab::ProgramManager manager{{{"Main", {}}, {"Tools", {}}}};
};

TEST_F(Wizard, InstallsTheSampleAndRemovesIt)
{
    DeleteFileA(kControlLibrary);
    const RunningProgram setup = Start(kSample);
    ContinueThrough({"Welcome"});
    const Window directory = Window::Await("Select Directory");
    EXPECT_EQ(directory.Text(IDC_LOCATION), "C:\\Trevvo");
    directory.Screenshot("installer-directory");
    ContinueThrough({"Select Directory", "Select Program Manager Group", "Setup Complete"});
    EXPECT_EQ(setup.ExitCode(), 0u);
    EXPECT_THAT(Content(kControlLibrary), HasSubstr("Windows NT"));
    EXPECT_THAT(Names(base::TempFolder()), testing::Each(testing::Not(HasSubstr("CTL3D32"))));
    EXPECT_EQ(manager.CurrentGroups()["Trevvo"].size(), 1u);

    const RunningProgram console = Start(Registered(kAppPath, nullptr));
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("installed and runs"));
    console.ExitCode();

    const RunningProgram removal("C:\\Trevvo\\install.exe", Registered(kUninstall, "UninstallString"));
    ContinueThrough({"Removing Trevvo Console"});
    Window::Await("Removal Complete").Close();
    EXPECT_EQ(removal.ExitCode(), 0u);
    EXPECT_THAT(Names("C:\\Trevvo"), ElementsAre("install.exe"));
    ExpectRemoved("C:\\Trevvo\\install.ini");
}

TEST_F(Wizard, ABatchRunAsksNothing)
{
    const std::string program = Noise(100'000);
    Pack({{.name = "plain.txt", .content = "plain", .modifyTime = 123'456'789}},
         {{"skipped", Noise(5000), -1}, {"trvclnt.exe", program, 0, kMethodDeflated, 2}, {"caf\xE9.txt", "last", 2}});
    EXPECT_EQ(Start(kSample, "/B /D:C:\\Disks\\DISK01").ExitCode(), 0u);

    EXPECT_THAT(Names("C:\\Trevvo"), ElementsAre("Docs", "plain.txt", "trvclnt.exe"));
    EXPECT_TRUE(Content("C:\\Trevvo\\trvclnt.exe") == program);
    EXPECT_EQ(Content("C:\\Trevvo\\plain.txt") + Content("C:\\Trevvo\\Docs\\Deep\\caf\xE9.txt"), "plainlast");
    EXPECT_EQ(installer::ReadFileStatus("C:\\Trevvo\\plain.txt").modifyTime, 123'456'789u);
    EXPECT_EQ(installer::ReadFileStatus("C:\\Trevvo\\trvclnt.exe").modifyTime, 1'000'000'000u);
    EXPECT_EQ(Content(kControlLibrary), "the system's own");

    EXPECT_EQ(Logged("trvclnt.exe"), "0|1|0");
    EXPECT_EQ(Logged("1", "destinations"), "Docs|0|C:\\Trevvo\\Docs\\");
    EXPECT_EQ(Logged("Program", "groups"), "a|b|0|1|0");
    EXPECT_EQ(Logged("trvclnt.exe", "targets"), "2|-1|1|Console (main)|/x||C:\\Trevvo\\trvclnt.exe");
    EXPECT_EQ(Registered(kAppPath, "Path"), "C:\\Trevvo");
    EXPECT_EQ(Registered(kUninstall, "UninstallString"), "C:\\Trevvo\\install.exe /U");
    EXPECT_THAT(manager.CurrentGroups()["Trevvo"], ElementsAre(testing::Contains("C:\\Trevvo\\trvclnt.exe /x")));

    EXPECT_EQ(StartFromDiskette("/U /B").ExitCode(), 0u);
    EXPECT_FALSE(base::FolderExists("C:\\Trevvo"));
    ExpectRemoved("C:\\Disks\\DISK01\\install.ini");

    PlaceFile("C:\\Trevvo", "in the way of the directory");
    EXPECT_EQ(Start(kInstaller, "/B").ExitCode(), 1u);
}

TEST_F(Wizard, ADamagedMemberIsReportedAndReplacesNothing)
{
    Pack({}, {{"a.txt", "new"}});
    PlaceFile("C:\\Disks\\DISK01\\trevvo.001", Content("C:\\Disks\\DISK01\\trevvo.001").replace(354, 1, "N"));
    PlaceOldFile("C:\\Trevvo\\a.txt");
    const RunningProgram setup = StartFromDiskette("");
    ContinueThrough({"Welcome", "Select Directory", "Select Program Manager Group"});

    const Window warning = Window::Await("Warning");
    EXPECT_EQ(warning.Text(IDC_OPERATION), "Cannot install files from 'trevvo.001':");
    EXPECT_EQ(warning.Text(IDC_SHORT_TEXT), "Archive file damaged (CRC Mismatch)");
    EXPECT_EQ(warning.Text(IDCANCEL), "Cancel Operation");
    EXPECT_FALSE(warning.IsEnabled(IDC_LONG_TEXT));
    warning.Screenshot("installer-warning");
    warning.Click(IDC_MORE);
    EXPECT_EQ(warning.Text(IDC_MORE), "&More<<");
    EXPECT_TRUE(warning.IsEnabled(IDC_ERROR_INFORMATION));
    EXPECT_EQ(warning.Text(IDC_ERROR_INFORMATION), "17.5 (CMultiFileException)");
    warning.Screenshot("installer-warning-more");
    warning.CloseWith(IDCANCEL);

    ExpectFailure(setup);
    EXPECT_THAT(Names("C:\\Trevvo"), ElementsAre("a.txt"));
    EXPECT_EQ(Content("C:\\Trevvo\\a.txt"), "old");
}

TEST_F(Wizard, DiskettesAreAskedForWhileTheBillboardsPass)
{
    Pack({}, {{"a.txt", Noise(400'000), 0, kMethodStored, 4}});
    for (const char* name : {"DISK02", "DISK03", "DISK04"})
        MoveFileA(base::Format("C:\\Disks\\%s", name).c_str(), base::Format("C:\\Disks\\%s.out", name).c_str());
    const RunningProgram setup = StartFromDiskette("");
    ContinueThrough({"Welcome", "Select Directory", "Select Program Manager Group"});
    const Window page = Window::Await("Copying Files");
    // One Enter too many on the page before must not press it.
    EXPECT_NE(GetDlgCtrlID(GetNextDlgTabItem(page.Handle(), nullptr, FALSE)), IDCANCEL);
    const auto insert = [](const Window& prompt, int number) {
        PlaceCopy(base::Format("C:\\Disks\\DISK0%d.out\\trevvo.00%d", number, number),
                  base::Format("C:\\Disks\\DISK01\\trevvo.00%d", number));
        prompt.CloseWith(IDOK);
    };

    Window prompt = Window::Await("Insert Diskette");
    EXPECT_EQ(prompt.Text(IDC_DISK_PROMPT), "Please insert the diskette labelled 'Second' in drive C:");
    EXPECT_TRUE(Window::Find("Thank You!"));
    prompt.Click(IDOK);
    EXPECT_TRUE(prompt.IsOpen());
    // Neither Enter nor a Cancel that is not confirmed ends the page.
    page.Send(WM_COMMAND, IDOK);
    page.Send(WM_COMMAND, IDCANCEL);
    insert(prompt, 2);
    AnswerMessageBox(IDNO);

    prompt = Window::Await("Insert Diskette");
    EXPECT_EQ(prompt.Text(IDC_DISK_PROMPT), "Please insert diskette 3 in drive C:");
    EXPECT_FALSE(Window::Find("Thank You!") || Window::Find("Trevvo 3.0 (2) Setup"));
    insert(prompt, 3);

    prompt = Window::Await("Insert Diskette");
    EXPECT_TRUE(Window::Find("Trevvo 3.0 (2) Setup"));
    EXPECT_EQ(page.Text(IDC_DESTINATION_FILE), "C:\\Trevvo\\a.txt");
    page.Send(WM_COMMAND, IDCANCEL);
    insert(prompt, 4);
    AnswerMessageBox(IDYES);

    ExpectFailure(setup);
    EXPECT_THAT(Names("C:\\Trevvo"), IsEmpty());
    EXPECT_EQ(Registered(kUninstall, "DisplayName"), "(no key)");
}

TEST_F(Wizard, TheUserChoosesDirectoryAndGroup)
{
    Pack({{"trvclnt.exe", "new"}}, {});
    base::CreateFolders("C:\\Trevvo\\Old");
    DeleteFileA(kControlLibrary);
    const RunningProgram setup = StartFromDiskette("");
    ContinueThrough({"Welcome"});

    const Window directory = Window::Await("Select Directory");
    for (const char* location : {"", "Trevvo", "C:", "C:\\a|b"}) {
        directory.Type(IDC_LOCATION, location);
        directory.Click(IDOK);
        EXPECT_EQ(AnswerMessageBox(), "Cannot Create Directory") << location;
    }
    directory.Type(IDC_LOCATION, "C:\\Trevvo\\Old\\Missing");
    directory.Click(IDC_BROWSE);
    const Window browser = Window::Await("Browse");
    browser.Choose(lst2, "[..]");
    browser.Press(VK_RETURN);
    Await("the directory", [&] { return browser.Text(IDC_CHOSEN_DIRECTORY) == "C:\\Trevvo"; });
    browser.Type(IDC_NEW_SUBDIRECTORY, "My Console");
    browser.Screenshot("installer-browse");
    browser.CloseWith(IDOK);
    Await("the choice", [&] { return directory.Text(IDC_LOCATION) == "C:\\Trevvo\\My Console"; });
    directory.CloseWith(IDOK);

    const Window group = Window::Await("Select Program Manager Group");
    EXPECT_TRUE(group.HasFocus(IDC_GROUP_NAME));
    EXPECT_THAT(group.Lines(IDC_GROUPS), ElementsAre("Main", "Tools"));
    group.Choose(IDC_GROUPS, "Tools");
    group.CloseWith(IDOK);

    EXPECT_THAT(AnswerMessageBox(IDNO), HasSubstr("unable to copy the correct CTL3D32"));
    ExpectFailure(setup);
    EXPECT_EQ(manager.CurrentGroups()["Tools"].size(), 1u);
    EXPECT_EQ(Registered(kUninstall, "UninstallString"), "\"C:\\Trevvo\\My Console\\install.exe\" /U");
}

TEST_F(Wizard, ARunThatIsCancelledOrCannotGoOnEndsOnTheFailurePage)
{
    const RunningProgram cancelled = Start(kSample);
    ContinueThrough({"Welcome"});
    Window::Await("Select Directory").Click(IDCANCEL);
    EXPECT_THAT(AnswerMessageBox(IDYES), HasSubstr("Do you really want to exit Setup?"));
    ExpectFailure(cancelled);
    EXPECT_FALSE(base::FolderExists("C:\\Trevvo"));

    const RunningProgram closed = Start(kSample, "/U");
    Window::Await("Removing Trevvo Console");
    PostMessageA(Window::Await("Trevvo Console Setup").Handle(), WM_CLOSE, 0, 0);
    ExpectFailure(closed);

    const RunningProgram withoutLog = Start(kSample, "/U");
    ContinueThrough({"Removing Trevvo Console"});
    const Window warning = Window::Await("Warning");
    EXPECT_EQ(warning.Text(IDC_SHORT_TEXT), "Incomplete or missing profile.");
    EXPECT_EQ(warning.Text(IDC_ERROR_INFORMATION), "9.0 (CInstallProfileException)");
    EXPECT_FALSE(warning.IsVisible(IDCANCEL));
    warning.CloseWith(IDOK);
    ExpectFailure(withoutLog);
    EXPECT_THAT(lab::HostCalls("run "), IsEmpty());
}

} // namespace
} // namespace test
