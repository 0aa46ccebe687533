// Copying the client's files, putting them in place and removing them.
#include "lab/hosts/program_manager/program_manager.h"
#include "lab/hosts/restart/restart.h"
#include "platform/base/strings.h"
#include "setup/library/dialogs/gauge.h"
#include "tests/setup/library/setup_fixture.h"

namespace test {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

class Install : public SetupTest {
protected:
    Install()
    {
        WriteSetupIni(kSections);
        FillSet("old");
    }

    static constexpr char kSections[] = "[master]\r\n0:1=apps\r\n0:2=apps\\v1.0\r\n0:3=perf\r\nno colon=x\r\n"
                                        "1:x.ini=X.INI\r\n1:x.inf=X.INF\r\n1:readme=apps\\v1.0\\README\r\n"
                                        "[master_USA]\r\n1:USA\\orxctrs.ini=resource\\USA\\orxctrs.ini\r\n"
                                        "1:USA\\orxclir.dll=resource\\USA\\orxclir.dll\r\n"
                                        "[ws1]\r\n1:orxapi.b=*orxapi.b\r\n";

    /// Each file holds its own name and the set's edition.
    static void FillSet(const std::string& edition)
    {
        for (const std::string name : {"x.ini", "x.inf", "readme", "USA\\orxctrs.ini", "orxapi.b"})
            PlaceFile("C:\\Set\\" + name, name + " " + edition);
        PlaceCopy("C:\\Orvex\\Resource\\USA\\ORXCLIR.dll", "C:\\Set\\USA\\orxclir.dll");
    }

    /// The steps of setup, each time as a new process.
    bool Copy(BOOL fromRegistry = FALSE)
    {
        ReloadLibrary();
        EXPECT_EQ(SETUP(VevSetupGetConfig)(nullptr, FALSE, TRUE, fromRegistry, nullptr), IDOK);
        return SETUP(VevSetupCopyFiles)(nullptr);
    }

    void InstallFiles()
    {
        ASSERT_TRUE(Copy());
        SETUP(VevSetupNameFiles)(0);
        lab::SimulateRestart();
    }

    static base::FileHandle Hold(const std::string& path)
    {
        return base::FileHandle(
            CreateFileA(path.c_str(), GENERIC_READ, FILE_SHARE_READ, nullptr, OPEN_EXISTING, 0, nullptr));
    }

    const std::string systemFile = base::JoinPath(base::SystemFolder(), "orxapi.b");
};

TEST_F(Install, FilesWaitUnderTemporaryNamesAndRemovalTakesAllThatWasRecorded)
{
    WriteSetupIni(std::string("patch=Fix1\r\n") + kSections);
    ASSERT_TRUE(Copy());
    EXPECT_THAT(FilesIn("C:\\Client"), ElementsAre("X.IN$", "X.IN$$", "apps\\v1.0\\README.$",
                                                   "resource\\USA\\orxclir.dl$", "resource\\USA\\orxctrs.in$"));
    EXPECT_TRUE(base::FileExists(systemFile + "$"));

    SETUP(VevSetupNameFiles)(0);
    EXPECT_EQ(Content("C:\\Client\\X.INI") + ", " + Content("C:\\Client\\X.INF"), "x.ini old, x.inf old");
    EXPECT_EQ(Value(kTolmar + "OrvexWorkstation\\Tree", "Dir1"), "C:\\Client\\apps\\v1.0");
    char patches[6];
    EXPECT_EQ(SETUP(GetPatchList)(patches, sizeof patches), 0);
    EXPECT_THAT(patches, testing::ElementsAreArray("Fix1\0"));
    EXPECT_EQ(SETUP(GetPatchList)(patches, 5), ERROR_MORE_DATA);
    EXPECT_TRUE(base::FileExists("C:\\Client\\boot"));
    lab::SimulateRestart();

    // Removal runs without an install path.
    Key(kTolmar).WriteString("Home", "C:\\Client");
    Key(kTolmar + "Setup").DeleteValue("OrvexPath");
    PlaceFile("C:\\Client\\Setup\\guisetup.exe", "staged");
    PlaceFile("C:\\Setup\\guisetup.exe", "somebody else's");
    EXPECT_TRUE(SETUP(VevSetupDeleteFiles)(FALSE));
    SETUP(VevSetupInstallCleanup)();
    EXPECT_THAT(FilesIn("C:\\Client"), IsEmpty());
    EXPECT_FALSE(base::FileExists(systemFile));
    EXPECT_TRUE(base::FileExists("C:\\Setup\\guisetup.exe"));
    EXPECT_THAT(Key(kTolmar + "OrvexWorkstation").SubkeyNames(), ElementsAre("Trash"));
    EXPECT_TRUE(SETUP(RemoveTrashList)(0));
    EXPECT_FALSE(base::FolderExists("C:\\Client"));
    EXPECT_FALSE(SETUP(VevSetupDeleteFiles)(FALSE));
}

TEST_F(Install, AFileThatRemovalFindsOpenGoesAtTheRestartUnlessItIsInstalledAgain)
{
    for (const bool isInstalledAgain : {false, true}) {
        InstallFiles();
        auto locked = Hold("C:\\Client\\X.INI");
        EXPECT_TRUE(SETUP(VevSetupDeleteFiles)(FALSE));
        EXPECT_THAT(FilesIn("C:\\Client"), ElementsAre("X.INI"));
        locked.Reset();
        if (isInstalledAgain)
            InstallFiles();
        else
            lab::SimulateRestart();
        EXPECT_EQ(Content("C:\\Client\\X.INI"), isInstalledAgain ? "x.ini old" : "(none)");
    }
}

TEST_F(Install, APatchAddsToTheRecordedFolders)
{
    InstallFiles();
    WriteSetupIni("patch=Fix1\r\n[master]\r\n0:1=docs\r\n1:x.inf=docs\\X.INF\r\n");
    InstallFiles();
    EXPECT_TRUE(SETUP(VevSetupDeleteFiles)(FALSE));
    EXPECT_FALSE(base::FolderExists("C:\\Client"));
}

TEST_F(Install, AnUpgradeKeepsTheSettingsAndReplacesFilesInUse)
{
    lab::ProgramManager shell;
    InstallFiles();
    Key(kTolmar).WriteString("Home", "C:\\Client");
    Key(kServices + "Vev\\Parameters").WriteDword("HeapSize", 512);
    Key(kTolmar + "Login").WriteStrings("Groups", Texts{"Sales@Acme"});
    FillSet("new");
    auto locked = Hold("C:\\Client\\X.INI");

    ASSERT_TRUE(Copy(TRUE)); // which also loads the installed resource library
    SETUP(VevSetupUnload)(TRUE);
    SETUP(VevSetupDeleteFiles)(TRUE);
    SETUP(VevSetupNameFiles)(0);
    SETUP(VevSetupSetConfig)(TRUE, TRUE);
    EXPECT_EQ(Content("C:\\Client\\X.INI"), "x.ini old");
    locked.Reset();
    FreeResources();
    lab::SimulateRestart();

    EXPECT_EQ(Content("C:\\Client\\X.INI"), "x.ini new");
    EXPECT_THAT(FilesIn("C:\\Client"), ElementsAre("X.INF", "X.INI", "apps\\v1.0\\README", "perf\\orxctrs.ini",
                                                   "resource\\USA\\orxclir.dll", "resource\\USA\\orxctrs.ini"));
    EXPECT_EQ(Value(kServices + "Vev\\Parameters", "HeapSize"), "512");
    EXPECT_EQ(Value(kTolmar + "Login", "Groups"), "Sales@Acme");
    EXPECT_EQ(Value(kTolmar, "Home"), "C:\\Client");
}

TEST_F(Install, AFailedCopyLeavesTheInstalledClientAsItWas)
{
    InstallFiles();
    const Texts installed = FilesIn("C:\\Client");
    FillSet("new");
    DeleteFileA("C:\\Set\\x.inf");

    const ExpectedMessageBox error;
    EXPECT_FALSE(Copy());
    EXPECT_EQ(error.Shown().caption, "Copy Error");
    EXPECT_EQ(error.Text(), "Error copying file C:\\Client\\X.INF, error = 2");
    SETUP(VevSetupRemoveTempFiles)();
    EXPECT_EQ(FilesIn("C:\\Client"), installed);

    SETUP(VevSetupNameFiles)(0); // a caller that goes on regardless
    EXPECT_EQ(Content("C:\\Client\\X.INF"), "x.inf old");
}

/// A hook for the copying thread, which no user could keep up with.
LRESULT CALLBACK CancelAfterEachFile(int code, WPARAM wParam, LPARAM lParam)
{
    const auto& sent = *reinterpret_cast<const CWPSTRUCT*>(lParam);
    if (code == HC_ACTION && sent.message == setup::kGaugeStepForward && GetDlgCtrlID(sent.hwnd) == IDC_GAUGE)
        PostMessageA(GetParent(sent.hwnd), WM_COMMAND, IDCANCEL, 0);
    return CallNextHookEx(nullptr, code, wParam, lParam);
}

TEST_F(Install, CancelWhileCopyingLeavesTheInstalledClientAsItWas)
{
    InstallFiles();
    const Texts installed = FilesIn("C:\\Client");
    FillSet("new");

    const auto copy = [&] {
        const base::Handle<HHOOK, UnhookWindowsHookEx> hook(
            SetWindowsHookExA(WH_CALLWNDPROC, CancelAfterEachFile, nullptr, GetCurrentThreadId()));
        return Copy();
    };
    EXPECT_FALSE(Interact(copy, [] {
        EXPECT_THAT(AnswerMessageBox(IDNO), testing::HasSubstr("exit Setup?"));
        AnswerMessageBox(IDYES);
    }));
    EXPECT_EQ(FilesIn("C:\\Client").size(), installed.size() + 2);

    SETUP(VevSetupRemoveTempFiles)();
    EXPECT_EQ(FilesIn("C:\\Client"), installed);
    EXPECT_EQ(Content("C:\\Client\\X.INI"), "x.ini old");
}

TEST_F(Install, FurtherDisksAreAskedForAndOptionsOffered)
{
    WriteSetupIni("disks=3\r\n[master]\r\n3:x.inf=three\r\n2:x.ini=two\r\n[options]\r\nextra=Extras\r\nmore=\r\n"
                  "[extra]\r\n1:readme=one\r\n[more]\r\n1:readme=unwanted\r\n");
    PlaceFile("C:\\Set\\USA\\setup.dsc", "[install]\r\nDisk2=Programs\r\n");
    EXPECT_FALSE(Interact([&] { return Copy(); },
                          [] {
                              EXPECT_THAT(AnswerMessageBox(IDYES), testing::EndsWith("Extras"));
                              EXPECT_THAT(AnswerMessageBox(IDNO), testing::EndsWith("more"));
                              const auto prompt = Window::Await("Insert Disk");
                              EXPECT_THAT(prompt.Text(IDC_DISK_PROMPT), testing::HasSubstr("\"Disk2\" into drive C:"));
                              EXPECT_EQ(prompt.Text(IDC_DISK_LABEL), "Programs");
                              PlaceFile("C:\\Disk2", "");
                              prompt.CloseWith(IDOK);

                              const auto next = Window::Await("Insert Disk");
                              const auto progress = Window::Await("ORVEX Setup");
                              EXPECT_EQ(SendMessageA(progress.Item(IDC_GAUGE).Handle(), setup::kGaugeGetPosition, 0, 0),
                                        2);
                              SetWindowPos(next.Handle(), nullptr, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
                              progress.Screenshot("setup_progress");
                              next.CloseWith(IDCANCEL);
                          }));
    EXPECT_THAT(FilesIn("C:\\Client"), ElementsAre("one.$", "two.$"));
    SETUP(VevSetupRemoveTempFiles)();
    EXPECT_FALSE(base::FolderExists("C:\\Client"));

    // Another attempt finds the second disk still in the drive.
    WriteSetupIni("disks=2\r\n[master]\r\n1:first=one\r\n2:x.ini=two\r\n");
    EXPECT_FALSE(Interact([&] { return Copy(); },
                          [] {
                              const auto prompt = Window::Await("Insert Disk");
                              EXPECT_THAT(prompt.Text(IDC_DISK_PROMPT), testing::HasSubstr("\"Disk1\""));
                              prompt.CloseWith(IDCANCEL);
                          }));
}

TEST_F(Install, AnOldServerKeepsTheToolkitForItself)
{
    MakeServer("75000");
    PlaceCopy("C:\\Set\\USA\\orxclir.dll", "C:\\Server\\Vev\\Resource\\USA\\orxclir.dll");
    InstallFiles();
    EXPECT_EQ(Value(kTolmar + "Uninstall\\Dirvale Client Workstation\\Files", base::ToUpper(systemFile).c_str()),
              "75050");
    SETUP(VevSetupDeleteFiles)(FALSE);
    EXPECT_FALSE(base::FileExists("C:\\Server\\Vev\\X.INI"));
    EXPECT_EQ(Content(systemFile), "orxapi.b old");
}

TEST_F(Install, SetupMovesToTheLocalDiskOnlyWithAllThatItNeeds)
{
    Key(kTolmar + "Setup").WriteString("SetupPath", "C:\\Set");
    BOOL copied = TRUE;
    EXPECT_TRUE(SETUP(VevSetupInstallBegin)(nullptr, FALSE, &copied));
    EXPECT_FALSE(copied) << "a single disk runs from where it is";

    for (const std::string name : {"guisetup.exe", "USA\\guisetupr.dll", "orxcmn.dll"})
        PlaceFile("C:\\Set\\" + name, name);
    EXPECT_FALSE(SETUP(VevSetupInstallBegin)(nullptr, TRUE, &copied));
    EXPECT_EQ(Value(kTolmar + "Setup", "SetupPath") + Value(kTolmar + "Setup", "IniPath"), "C:\\SetC:\\Set");

    PlaceFile("C:\\Set\\orxcli.dll", "");
    EXPECT_TRUE(SETUP(VevSetupInstallBegin)(nullptr, TRUE, &copied));
    EXPECT_TRUE(copied);
    EXPECT_EQ(Value(kTolmar + "Setup", "SetupPath"), "C:\\Client\\Setup");
    EXPECT_THAT(FilesIn("C:\\Client\\Setup"),
                UnorderedElementsAre("guisetup.exe", "orxcmn.dll", "orxcli.dll", "setup.ini", "language.ini",
                                     "USA\\guisetupr.dll", "USA\\orxclir.dll"));
    SETUP(VevSetupInstallCleanup)();
    EXPECT_FALSE(base::FolderExists("C:\\Client\\Setup") || KeyExists(kTolmar + "Setup"));
}

} // namespace
} // namespace test
