// The install set on a workstation that has no client. Every test leaves it so.
#include "lab/shared/host_calls.h"
#include "platform/base/late_call.h"
#include "platform/base/strings.h"
#include "setup/passes/resources/resource_ids.h"
#include "tests/setup/support/machine_state.h"
#include "tests/support/lab_test.h"
#include "tests/support/running_program.h"
#include "tests/support/staged_files.h"
#include "tests/support/workstation_service.h"

#include <algorithm>
#include <set>

namespace test {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

// Of the setup library's dialogs
constexpr UINT kPathField = 2301, kPathNote = 2302, kSearchGroupField = 2401, kWindowsLogonBox = 2404;
constexpr UINT kProgramGroupBox = 3501;

constexpr char kSetup[] = "C:\\Set\\setup.exe";
constexpr char kWelcome[] = "Welcome to ORVEX Setup";
constexpr char kComplete[] = "Setup Is Complete";

using State = std::set<std::string>;

void AddKey(State& state, HKEY root, const std::string& path)
{
    const auto key = base::RegistryKey::Open(root, path);
    if (key)
        state.insert(base::ToLower(path));
    for (const std::string& name : key.ValueNames()) {
        base::RegistryKey::Value value;
        key.Read(name.c_str(), value);
        std::string data(value.data.begin(), value.data.end());
        std::ranges::replace(data, '\0', '|');
        state.insert(base::ToLower(path + ':' + name + '=').append(base::Trim(data, "|")));
    }
    for (const std::string& subkey : key.SubkeyNames())
        AddKey(state, root, path + '\\' + subkey);
}

/// Whatever setup could touch, but for what is meant to outlast a client.
State MachineState(const std::string& home)
{
    State state{Content(base::JoinPath(base::SystemFolder(), "autoexec.nt"))};
    for (const char* path :
         {"SOFTWARE\\Tolmar", "SOFTWARE\\Program Groups", "SOFTWARE\\Microsoft\\Rpc", "SOFTWARE\\Microsoft\\Ncpa",
          "SOFTWARE\\Microsoft\\Windows NT\\CurrentVersion\\Winlogon", "SOFTWARE\\Classes\\*",
          "SOFTWARE\\Classes\\Directory", "SOFTWARE\\Classes\\Drive", "SOFTWARE\\Classes\\Printers",
          "SOFTWARE\\Classes\\Network", "SOFTWARE\\Classes\\CLSID\\{43D936E0-7BBC-11CE-A7FD-00001B50F81A}",
          "SOFTWARE\\Microsoft\\Windows\\CurrentVersion\\Shell Extensions", "SYSTEM\\CurrentControlSet\\Services"})
        AddKey(state, HKEY_LOCAL_MACHINE, path);
    for (const char* path : {"Print", "NetworkProvider", "ServiceProvider", "VirtualDeviceDrivers"})
        AddKey(state, HKEY_LOCAL_MACHINE, kControl + path);
    AddKey(state, HKEY_CURRENT_USER, "Software\\Tolmar");
    std::erase_if(state, [](const std::string& line) {
        return line.starts_with("software\\tolmar:version") || line.starts_with("software\\tolmar:location");
    });
    for (const std::string& folder : {base::SystemFolder(), home, home + "\\drivers"}) {
        if (base::FolderExists(folder))
            state.insert(folder);
        for (const std::string& file : FilesIn(folder))
            state.insert(folder + '\\' + file);
    }
    return state;
}

Texts Differences(const State& one, const State& other)
{
    Texts lines;
    std::ranges::set_symmetric_difference(one, other, std::back_inserter(lines));
    return lines;
}

RunningProgram Start(const std::string& program, const std::string& switches = "")
{
    return {program, base::QuoteArgument(program) + ' ' + switches};
}

void Restart()
{
    ASSERT_EQ(Start("C:\\Lab\\labrestart.exe").ExitCode(), 0u);
}

/// It runs on from the pass that asks for the path.
Window Welcome()
{
    Window::Await(kWelcome).Click(IDOK);
    return Window::Await("Install Directory");
}

void ChoosePath(const Window& dialog, const std::string& home)
{
    dialog.Type(kPathField, home);
    dialog.CloseWith(IDOK);
}

/// Returns the search group that was proposed. A program group takes Program Manager a quarter of a minute.
std::string AnswerSettings(bool withProgramGroup = false, bool withWindowsLogon = false)
{
    Window::Await("Orvex Communications").CloseWith(IDOK);
    const auto workstation = Window::Await("Orvex Workstation");
    const std::string proposed = workstation.Text(kSearchGroupField);
    workstation.Type(kSearchGroupField, "Sales@Acme");
    workstation.Check(kWindowsLogonBox, withWindowsLogon);
    workstation.CloseWith(IDOK);
    const auto desktop = Window::Await("Desktop");
    desktop.Check(kProgramGroupBox, withProgramGroup);
    desktop.CloseWith(IDOK);
    Window::Await("Computer Name").CloseWith(IDOK);
    Window::Await("ORVEX Files Service").CloseWith(IDOK);
    return proposed;
}

void ExitSetup(const Window& dialog)
{
    dialog.Click(IDCANCEL);
    AnswerMessageBox(IDYES);
}

/// A file or folder that is somewhere else for a while.
class Moved {
public:
    explicit Moved(std::string path, const char* place = "C:\\mislaid") : m_path(std::move(path)), m_place(place)
    {
        MoveFileA(m_path.c_str(), m_place);
    }
    ~Moved() { MoveFileA(m_place, m_path.c_str()); }

private:
    std::string m_path;
    const char* m_place;
};

class InstallSet : public LabTest {
protected:
    void ExpectFormerState() const { EXPECT_THAT(Differences(former, MachineState(home)), IsEmpty()); }

    void Uninstall() const
    {
        EXPECT_EQ(Start(kSetup, "/UNINSTALL").ExitCode(), 0u);
        ExpectFormerState();
    }

    std::string home = "C:\\orvex";
    State former = MachineState(home);
};

TEST_F(InstallSet, InstallsAClientThatLogsInAndRemovesItAgain)
{
    const auto setup = Start(kSetup);
    const auto welcome = Window::Await(kWelcome);
    EXPECT_EQ(welcome.Text(IDC_VERSION), "8.56(0)");
    welcome.Screenshot("setup_welcome");
    const auto path = Welcome();
    EXPECT_EQ(path.Text(kPathField), home);
    path.CloseWith(IDOK);
    AnswerSettings(/*withProgramGroup*/ true, /*withWindowsLogon*/ true);
    Window::Await(kComplete).CloseWith(IDCANCEL);
    ASSERT_EQ(setup.ExitCode(), 0u);

    EXPECT_EQ(Value(kTolmar, "Version"), "85650");
    EXPECT_THAT(FilesIn(home), AllOf(Contains("boot"), Not(Contains(HasSubstr("$")))));
    EXPECT_TRUE(KeyExists("SOFTWARE\\Program Groups\\ORVEX"));
    EXPECT_EQ(Value("SOFTWARE\\Classes\\Drive\\shellex\\PropertySheetHandlers\\Orvex", nullptr),
              "{43D936E0-7BBC-11CE-A7FD-00001B50F81A}");
    for (const char* library : {"orxpsh.dll", "orxcmh.dll", "orxprn32.dll", "wshorx.dll", "orxperf.dll", "orxlsa.dll"})
        EXPECT_TRUE(base::FileExists(base::JoinPath(base::SystemFolder(), library))) << library << " is registered";
    EXPECT_THAT(lab::HostCalls("restart"), IsEmpty());
    const auto tooEarly = Start(kSetup, "/UNINSTALL");
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("waiting for Windows to be restarted"));
    EXPECT_EQ(tooEarly.ExitCode(), 1u);

    // The starter leaves the pop-up program and the print redirector running, for the removal to stop.
    Restart();
    Window::Await("Log In to ORVEX").CloseWith(IDCANCEL);
    const auto login = Start(home + "\\apps\\login.exe", "/USERNAME:Ann /PASSWORD:tulip-42 /GO");
    const auto profile = Window::Await("ORVEX Login Profile");
    Await("the profile to end", [&] { return profile.IsEnabled(IDOK); });
    profile.CloseWith(IDOK);
    EXPECT_EQ(login.ExitCode(), 1u);
    EXPECT_TRUE(GetLogicalDrives() & 1 << ('Z' - 'A'));

    Key(kWinlogon).WriteString("GinaDLL", "c:\\orxgina.dll");
    const auto refused = Start(kSetup, "-uninstall");
    EXPECT_EQ(AnswerMessageBox(), "Cannot uninstall ORVEX client with ORVEX GINA installed.");
    EXPECT_EQ(refused.ExitCode(), 1u);
    Key(kWinlogon).DeleteValue("GinaDLL");
    Uninstall();
    EXPECT_FALSE(GetLogicalDrives() & 1 << ('Z' - 'A')) << "Ann was logged out";
}

TEST_F(InstallSet, FromTheNetworkItMovesToTheLocalDiskAndAnUpgradeKeepsTheSettings)
{
    home = "C:\\Orvex Cli\xE9nt";
    base::CreateFolders("C:\\volumes");
    {
        const Moved set("C:\\Set", "C:\\volumes\\set");
        const auto setup = Start("\\\\Dirvale\\set\\setup.exe");
        ChoosePath(Welcome(), home);
        Window::Await("Orvex Communications");
        EXPECT_EQ(Value(kTolmar + "Setup", "SetupPath"), home + "\\Setup");
        AnswerSettings(/*withProgramGroup*/ true);
        Window::Await(kComplete).CloseWith(IDOK);
        EXPECT_EQ(setup.ExitCode(), 0u);
    }
    EXPECT_EQ(lab::HostCalls("restart").size(), 1u);
    Restart();

    const State installed = MachineState(home);
    {
        const Moved library("C:\\Set\\FILES\\ORXNT.dll");
        const auto setup = Start(kSetup);
        Welcome().CloseWith(IDOK);
        AnswerSettings();
        EXPECT_THAT(AnswerMessageBox(), HasSubstr("Error copying file"));
        EXPECT_EQ(setup.ExitCode(), 1u);
    }
    EXPECT_THAT(Differences(installed, MachineState(home)), IsEmpty());
    Restart();

    const auto setup = Start(kSetup, "/N");
    const auto path = Welcome();
    EXPECT_THAT(path.Text(kPathNote), HasSubstr("keep its settings"));
    path.CloseWith(IDOK);
    Window::Await("Orvex Communications");
    EXPECT_EQ(WorkstationServiceState(), DWORD{SERVICE_RUNNING}) << "it serves the set";
    EXPECT_EQ(AnswerSettings(/*withProgramGroup*/ true), "Sales@Acme");
    Window::Await(kComplete).CloseWith(IDCANCEL);
    EXPECT_EQ(setup.ExitCode(), 0u);
    Restart();
    EXPECT_EQ(WorkstationServiceState(), DWORD{SERVICE_RUNNING});
    Uninstall();
}

TEST_F(InstallSet, TheNetworkControlPanelInstallsItAndAPatchReplacesFilesOnly)
{
    const base::LateCall<BOOL WINAPI(DWORD, char**, const char**)> install("C:\\Set\\OEMINST.DLL", "VevOeminst");
    ASSERT_TRUE(install);
    const char* result = nullptr;
    {
        const Moved program(kSetup);
        EXPECT_FALSE(install(0, nullptr, &result));
        EXPECT_STREQ(result, "Can't execute ORVEX installation application");
    }
    const Background panel([&] { EXPECT_TRUE(install(0, nullptr, &result)); });
    Window::Await("Install Directory").CloseWith(IDOK);
    AnswerSettings();
    panel.Join();
    EXPECT_STREQ(result, "Ok");
    Restart();

    const auto startPatch = [] {
        for (const char* name : {"SetupPath", "SourcePath"})
            Key(kTolmar + "Setup").WriteString(name, "C:\\Set\\FILES");
        Key(kTolmar + "Setup").WriteString("Location", "USA");
        return RunningProgram("C:\\Set\\FILES\\GUISETUP.EXE", "/PASS2 /PATCH");
    };
    Key(kTolmar).WriteDword("Version", 70650);
    const auto misfit = startPatch();
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("another version"));
    EXPECT_EQ(misfit.ExitCode(), 0u);

    Key(kTolmar).WriteDword("Version", 85650);
    PlaceFile(home + "\\orxbind.inf", "damaged");
    const auto patch = startPatch();
    const auto welcome = Window::Await(kWelcome);
    EXPECT_EQ(welcome.Text(IDC_KIND_OF_SETUP), "Update");
    welcome.CloseWith(IDOK);
    Window::Await(kComplete).CloseWith(IDCANCEL);
    EXPECT_EQ(patch.ExitCode(), 0u);
    EXPECT_EQ(Content(home + "\\orxbind.inf"), Content("C:\\Set\\FILES\\orxbind.inf"));
    EXPECT_EQ(Value(kTolmar + "Login", "Groups"), "Sales@Acme");
    Restart();

    // A folder that is in use goes at the restart.
    SetCurrentDirectoryA((home + "\\apps").c_str());
    EXPECT_EQ(Start(kSetup, "/UNINSTALL").ExitCode(), 0u);
    SetCurrentDirectoryA("C:\\");
    Restart();
    ExpectFormerState();
}

TEST_F(InstallSet, CancelOrAFailureLeavesNothingBehind)
{
    // Without a home directory, neither may be taken for the client's.
    base::CreateFolders("C:\\boot");
    PlaceRecorder("C:\\OLDREVRM.EXE");
    const struct {
        const char* switches;
        const char* missingFile;
        std::function<void()> user;
    } kCases[] = {
        {"", "C:\\Set\\FILES\\GUISETUP.exe", [] {}},
        {"", "", [] { Window::Await(kWelcome).CloseWith(IDCANCEL); }},
        {"", "", [] { ExitSetup(Welcome()); }},
        {"/NETWORK", "",
         [] {
             Welcome().CloseWith(IDOK);
             ExitSetup(Window::Await("Orvex Communications"));
         }},
        {"/NETWORK", "C:\\Set\\FILES\\language.ini",
         [] {
             Welcome().CloseWith(IDOK);
             EXPECT_THAT(AnswerMessageBox(), HasSubstr("could not copy its own files"));
         }},
        {"", "C:\\Set\\FILES\\login.exe",
         [] {
             Welcome().CloseWith(IDOK);
             AnswerSettings();
             EXPECT_THAT(AnswerMessageBox(), HasSubstr("Error copying file"));
         }},
    };
    for (const auto& [switches, missingFile, user] : kCases) {
        SCOPED_TRACE(std::string(switches) + ' ' + missingFile);
        const Moved file(missingFile);
        const auto setup = Start(kSetup, switches);
        user();
        EXPECT_EQ(setup.ExitCode(), 1u);
        ExpectFormerState();
    }
    EXPECT_THAT(lab::HostCalls("run"), IsEmpty());
}

} // namespace
} // namespace test
