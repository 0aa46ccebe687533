#include "client/support/common/resource_ids.h"
#include "lab/shared/host_calls.h"
#include "orvex/client_common.h"
#include "platform/base/library.h"
#include "platform/base/process.h"
#include "platform/base/registry.h"
#include "tests/support/fenced.h"
#include "tests/support/lab_test.h"
#include "tests/support/staged_files.h"
#include "tests/support/wait.h"
#include "tests/support/window_driver.h"

namespace test {
namespace {

using base::RegistryKey;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr char kSomeLibrary[] = "C:\\Orvex\\Resource\\USA\\ORXCLIR.dll";

class Common : public LabTest {
protected:
    Common()
    {
        machine.WriteString("Home", "C:\\Home");
        machine.WriteString("Location", "USA");
        user.DeleteValue("Location");
        RegDeleteKeyA(machine.Get(), "Setup");
        RegDeleteKeyA(machine.Get(), "Administration");
    }

    static std::string ResourcePath(decltype(&GetOrvexResourcePath) get = GetOrvexResourcePath, DWORD size = 256)
    {
        const Fenced<char> buffer(size);
        const BOOL found = get(buffer, &size);
        EXPECT_EQ(found != FALSE, *buffer.Get() != '\0');
        return buffer.Get();
    }

    static base::KernelHandle StartProbeAs(const std::string& name, const std::string& arguments = "")
    {
        PlaceCopy("C:\\Lab\\common_probe.exe", "C:\\Probes\\" + name);
        return base::StartProcess("C:\\Probes\\" + name + " " + arguments);
    }

    const RegistryKey machine = RegistryKey::Create(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar");
    const RegistryKey user = RegistryKey::Create(HKEY_CURRENT_USER, "Software\\Tolmar");
};

TEST_F(Common, TheUsersLocationWinsUnlessItIsTooLongOrNoLongerInstalled)
{
    machine.WriteString("Location", "FRANCE");
    user.WriteString("Location", "ITALY");
    EXPECT_EQ(ResourcePath(), "C:\\Home\\Resource\\FRANCE");
    base::CreateFolders("C:\\Home\\Resource\\FIFTEEN_LETTERS");
    user.WriteString("Location", "FIFTEEN_LETTERS");
    EXPECT_EQ(ResourcePath(), "C:\\Home\\Resource\\FIFTEEN_LETTERS");
    user.WriteString("Location", "SIXTEEN__LETTERS");
    EXPECT_EQ(ResourcePath(), "C:\\Home\\Resource\\FRANCE");
    machine.DeleteValue("Location");
    EXPECT_EQ(ResourcePath(), "C:\\Home\\Resource\\USA");
    EXPECT_EQ(ResourcePath(GetOrvexResourcePath, 20), "") << "one byte short";
}

TEST_F(Common, OnlyTheNtBuildFallsBackToTheAdministrationHome)
{
    const base::Library windows95(LoadLibraryA("C:\\Orvex95\\ORXCMN.dll"));
    const auto path95 = base::FindExport<decltype(GetOrvexResourcePath)>(windows95.Get(), "GetOrvexResourcePath");
    machine.DeleteValue("Home");
    RegistryKey::Create(machine.Get(), "Administration").WriteString("Home", "D:\\ADMIN");
    EXPECT_EQ(ResourcePath(), "D:\\ADMIN\\Vev\\Resource\\USA");
    char path[MAX_PATH];
    DWORD size = sizeof path;
    EXPECT_TRUE(GetOrvexResourcePath(path, &size));
    EXPECT_EQ(size, sizeof "D:\\ADMIN");
    EXPECT_EQ(ResourcePath(path95), "");

    EXPECT_EQ(GetProcAddress(windows95.Get(), MAKEINTRESOURCEA(9)), GetProcAddress(windows95.Get(), "DLLEntryPoint"));
    EXPECT_FALSE(GetProcAddress(windows95.Get(), "SpawnProgram"));
}

TEST_F(Common, AMissingLibraryIsAskedForUntilItLoadsOrTheUserGivesUp)
{
    user.WriteString("Location", "GERMANY");
    PlaceCopy(kSomeLibrary, "C:\\Home\\Resource\\GERMANY\\here.dll");
    EXPECT_EQ(base::ModulePath(base::Library(LoadResourceLibrary("here.dll")).Get()),
              "C:\\Home\\Resource\\GERMANY\\here.dll");

    PlaceCopy(kSomeLibrary, "C:\\Elsewhere\\moved.dll");
    base::Library moved, gone;
    const Background load([&] {
        moved.Reset(LoadResourceLibrary("moved.dll"));
        gone.Reset(LoadResourceLibrary("gone.dll"));
    });
    auto dialog = Window::Await("LIBRARY LOAD FAILED");
    EXPECT_EQ(dialog.Text(IDC_FILE_NAME), "MOVED.DLL");
    EXPECT_EQ(dialog.Text(IDC_PATH), "C:\\HOME\\RESOURCE\\GERMANY");
    dialog.Type(IDC_PATH, "C:\\Elsewhere\\");
    dialog.CloseWith(IDC_RETRY);

    dialog = Window::Await("LIBRARY LOAD FAILED");
    EXPECT_EQ(dialog.Text(IDC_PATH), "C:\\HOME\\RESOURCE\\GERMANY") << "the typed folder served one call only";
    dialog.CloseWith(IDC_FAIL);
    load.Join();
    EXPECT_EQ(base::ModulePath(moved.Get()), "C:\\Elsewhere\\moved.dll");
    EXPECT_FALSE(gone);
}

TEST_F(Common, SetupTakesItsResourcesFromTheInstallSet)
{
    const auto lost = StartProbeAs("guisetup.exe", "texts.dll");
    const auto dialog = Window::Await("LIBRARY LOAD FAILED");
    EXPECT_EQ(dialog.Text(IDC_PATH), "\\$BADPATH");
    dialog.Close();
    EXPECT_EQ(base::WaitForExit(lost.Get(), kPatience), 1u);

    RegistryKey::Create(machine.Get(), "Setup").WriteString("SetupPath", "C:\\Set");
    PlaceCopy(kSomeLibrary, "C:\\Set\\FRANCE\\texts.dll");
    EXPECT_EQ(base::WaitForExit(StartProbeAs("REVTHUNK.EXE", "texts.dll").Get(), kPatience), 0u);
}

TEST_F(Common, SetupsLockStopsEveryProgramButTheRemover)
{
    EXPECT_TRUE(VevIsLibraryLoadAllowed("ORXSUP32"));
    // Another account's setup may have made it, open to nobody else.
    SECURITY_DESCRIPTOR closed;
    ACL nobody;
    InitializeSecurityDescriptor(&closed, SECURITY_DESCRIPTOR_REVISION);
    InitializeAcl(&nobody, sizeof nobody, ACL_REVISION);
    SetSecurityDescriptorDacl(&closed, TRUE, &nobody, FALSE);
    SECURITY_ATTRIBUTES attributes{sizeof attributes, &closed};
    const base::KernelHandle lock(CreateSemaphoreA(&attributes, 0, 1, "VevLibraryLoadLocked"));
    EXPECT_FALSE(VevIsLibraryLoadAllowed("ORXSUP32"));
    EXPECT_EQ(base::WaitForExit(StartProbeAs("OldRevRm.exe").Get(), kPatience), 0u);
}

TEST_F(Common, HelpAndEventsReachTheHost)
{
    OrvexHelpContext(nullptr, "MESSAGES.HLP>secondar", 12);
    OrvexHelpQuit(nullptr, "MESSAGES.HLP");
    OrvexLogInformation(1, "begun");
    OrvexLogError("broken", 0xC0000002);
    EXPECT_THAT(lab::HostCalls(),
                ElementsAre("help C:\\Home\\Resource\\USA\\MESSAGES.HLP>secondar 1 12",
                            "help C:\\Home\\Resource\\USA\\MESSAGES.HLP 2 0", "event OrvexWorkstation 4 1 begun",
                            "event OrvexWorkstation 1 C0000002 broken"));
}

TEST_F(Common, ATranslatedErrorIsTheLastErrorAndIsLoggedOnRequest)
{
    for (const auto& [status, error] : {std::pair<VEV_STATUS, DWORD>{1816, 0},
                                        {1817, ERROR_LOGON_FAILURE},
                                        {1833, ERROR_NETWORK_BUSY},
                                        {1828, 0xFFFFFFFF},
                                        {1800, ERROR_BAD_NET_NAME},
                                        {1838, ERROR_BAD_NET_NAME}}) {
        SetLastError(ERROR_INVALID_DATA);
        const DWORD result = OrvexTranslateError(status, "NPAddConnection");
        EXPECT_EQ(GetLastError(), error) << status;
        EXPECT_EQ(result, error) << status;
    }
    EXPECT_THAT(lab::HostCalls(), IsEmpty());

    WritePrivateProfileStringA("EventLog", "FunctionErrors", "1", "ORVEX.INI");
    OrvexTranslateError(1801, "NPAddConnection");
    EXPECT_EQ(GetLastError(), DWORD{ERROR_NETWORK_ACCESS_DENIED});
    EXPECT_THAT(lab::HostCalls(), ElementsAre("event OrvexWorkstation 1 C0000005 NPAddConnection|1801"));
    WritePrivateProfileStringA("EventLog", nullptr, nullptr, "ORVEX.INI");
}

TEST_F(Common, ASpawnedProgramGetsTheArgumentsAsItsWholeCommandLine)
{
    PlaceRecorder("C:\\Apps\\child.exe");
    SetEnvironmentVariableA("LAB_EXIT_CODE", "7");
    EXPECT_EQ(SpawnProgram("C:\\Apps\\child.exe", "/START now", nullptr, TRUE, TRUE), 7u);
    EXPECT_EQ(SpawnProgram("C:\\Apps\\child.exe", "/TOP", "C:\\Lab", TRUE, FALSE), 0u);
    EXPECT_EQ(SpawnProgram("C:\\Apps\\nobody.exe", "", nullptr, TRUE, TRUE), DWORD{ERROR_FILE_NOT_FOUND});
    ASSERT_TRUE(Eventually([] { return lab::HostCalls().size() == 2; }));
    EXPECT_THAT(lab::HostCalls(), ElementsAre("run child.exe in C:\\Apps:/START now", "run child.exe in C:\\Lab:/TOP"));
}

TEST_F(Common, LogosKeepTheirProportionsAndSurviveAnotherLibrarysDetach)
{
    const auto entryPoint = base::FindExport<decltype(DLLEntryPoint)>(GetModuleHandleA("ORXCMN"), "DLLEntryPoint");
    ASSERT_TRUE(entryPoint(GetModuleHandleA(nullptr), DLL_PROCESS_DETACH, nullptr));

    const struct {
        const char* windowClass;
        SIZE window;
        SIZE picture;
    } kCases[] = {
        {VEV_TITLE_CLASS, {700, 200}, {325, 78}},
        {VEV_TITLE_CLASS, {200, 39}, {163, 39}},
        {VEV_LOGO_CLASS, {182, 500}, {182, 468}},
    };
    for (const auto& [windowClass, size, picture] : kCases) {
        const base::Handle<HWND, DestroyWindow> logo(CreateWindowA(
            windowClass, "", WS_POPUP | WS_VISIBLE, 0, 0, size.cx, size.cy, nullptr, nullptr, nullptr, nullptr));
        ASSERT_TRUE(logo) << windowClass;
        EXPECT_EQ(SendMessageA(logo.Get(), WM_GETDLGCODE, 0, 0), DLGC_STATIC);
        UpdateWindow(logo.Get());
        const HDC dc = GetDC(logo.Get());
        const auto isPicture = [&](int x, int y) { return GetPixel(dc, x, y) != GetSysColor(COLOR_3DFACE); };
        EXPECT_TRUE(isPicture(picture.cx - 1, picture.cy - 1)) << windowClass;
        EXPECT_FALSE(picture.cx < size.cx && isPicture(picture.cx, 0)) << windowClass;
        EXPECT_FALSE(picture.cy < size.cy && isPicture(0, picture.cy)) << windowClass;
        ReleaseDC(logo.Get(), dc);
    }
}

} // namespace
} // namespace test
