// What the areas register with Windows, and what they leave of others' entries.
#include "lab/hosts/program_manager/program_manager.h"
#include "lab/shared/host_calls.h"
#include "platform/base/service.h"
#include "tests/setup/library/setup_fixture.h"
#include "tests/support/wait.h"

#include <cstring>

namespace test {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Registration = SetupTest;

const std::string kParameters = kServices + "Vev\\Parameters";
const std::string kLinkage = kServices + "Vev\\Linkage";

std::string AutoexecPath()
{
    return base::JoinPath(base::SystemFolder(), "autoexec.nt");
}

std::string ShortPath(const char* path)
{
    char shortened[MAX_PATH] = "";
    GetShortPathNameA(path, shortened, sizeof shortened);
    return shortened;
}

void WriteLinkage(const std::string& key, const Texts& adapters)
{
    for (const auto& [name, prefix] : {std::pair{"Bind", "\\Device\\"}, {"Export", "\\Device\\Vev_"}, {"Route", ""}}) {
        Texts list;
        for (const std::string& adapter : adapters)
            list.push_back(prefix + adapter);
        Key(key).WriteStrings(name, list);
    }
}

std::string Linkage(const std::string& key)
{
    return Value(key, "Bind") + " " + Value(key, "Export") + " " + Value(key, "Route");
}

TEST_F(Registration, OthersEntriesInSharedListsSurviveInstallationAndRemoval)
{
    lab::ProgramManager shell;
    const struct {
        std::string key;
        const char* name;
        bool isMultiString;
        std::string before, installed;
    } kLists[] = {
        {kControl + "NetworkProvider\\Order", "ProviderOrder", false, "Orvex,Other", "OrvexWorkstation,Orvex,Other"},
        {kWinlogon, "Userinit", false, "userinit,c:\\my", "userinit,c:\\my,\"c:\\my client\\apps\\tol.exe\""},
        {kControl + "Print\\Providers", "Order", true, "Orvex", "Orvex|Orvex Print Services"},
        {kControl + "ServiceProvider\\Order", "ProviderOrder", true, "Ve", "Ve|Vev"},
        {kControl + "VirtualDeviceDrivers", "VDD", true, "", "C:\\My Client\\orxws\\orxvdd.dll"},
        {kServices + "WinSock\\Parameters", "Transports", true, "Tcpip", "Tcpip|Vev"},
        {"SOFTWARE\\Microsoft\\Ncpa\\CurrentVersion", "ReviewPrograms", true, "a.inf",
         "a.inf|C:\\My Client\\orxcnfg.inf"},
    };
    for (const auto& list : kLists)
        list.isMultiString ? Key(list.key).WriteStrings(list.name, Texts{list.before})
                           : Key(list.key).WriteString(list.name, list.before);
    const std::string longLine = "REM " + std::string(2000, 'x') + "\r\n";
    const std::string dpmi = "REM Install DPMI support\r\nlh c:\\dosx\r\n";
    PlaceFile(AutoexecPath(), longLine + "REM Install DPMI support\nlh c:\\dosx");
    Key(kTolmar + "Setup").WriteString("OrvexPath", "C:\\My Client");
    PlaceFile("C:\\My Client\\resource\\USA\\orxctrs.ini", "counters");
    base::CreateFolders("C:\\My Client\\perf");
    PlaceFile("C:\\Set\\ORVEX.INI", "[wssvc]\r\ncommonlogin=1\r\n[vdd]\r\nTolvInterrupt=6F\r\n");

    ASSERT_EQ(SETUP(VevSetupGetConfig)(nullptr, FALSE, TRUE, FALSE, nullptr), IDOK);
    SETUP(VevSetupSetConfig)(TRUE, FALSE);
    EXPECT_THAT(lab::HostCalls("run"),
                ElementsAre("run unlodctr.exe in C:\\windows\\system32: vev ",
                            "run lodctr.exe in C:\\My Client\\Perf: orxctrs.ini ",
                            "run setup.exe in C:\\windows\\system32: /f /i \"C:\\My Client\\orxbind.inf\""));
    EXPECT_EQ(Value(kServices + "OrvexIFS", "ImagePath"), "C:\\My Client\\drivers\\OrvexIFS.sys");
    SETUP(VevSetupSetConfig)(TRUE, TRUE);
    EXPECT_EQ(Value(kServices + "OrvexIFS", "ImagePath"), "\\DosDevices\\C:\\My Client\\drivers\\OrvexIFS.sys")
        << "it existed";

    EXPECT_EQ(Value(kServices + "Vev", "ImagePath"), "\\DosDevices\\C:\\My Client\\drivers\\Vev.sys");
    for (const auto& list : kLists)
        EXPECT_EQ(Value(list.key, list.name), list.installed);
    EXPECT_EQ(Value(kServices + "OrvexWorkstation", "ImagePath"), "\"C:\\My Client\\orxws\\orxws.exe\"");
    EXPECT_EQ(Value(kServices + "OrvexWorkstation", "DependOnGroup"), "TolmarRedirector");
    EXPECT_EQ(Value(kServices + "OrvexWorkstation\\networkprovider", "Name"), "Tolmar ORVEX Network");
    EXPECT_EQ(Key(kParameters + "\\Winsock").ReadBinary("Mapping")->size(), 92u);
    EXPECT_EQ(Value(kTolmar, "Home") + " " + Value(kTolmar, "Version"), "C:\\My Client 85651");
    EXPECT_EQ(Value(kTolmar + "VDD", "TolvInterrupt"), "111");
    EXPECT_EQ(Content(AutoexecPath()), longLine + "REM Install Tolmar redirector\r\n" + ShortPath("C:\\My Client") +
                                           "\\apps\\tolsvc\r\n" + dpmi);
    EXPECT_EQ(SETUP(VevSetupInitEventLog)(), 0);
    EXPECT_EQ(Value(kServices + "EventLog\\System\\OrvexIFS", "EventMessageFile"),
              "C:\\My Client\\Resource\\USA\\orvexmsg.dll");

    Key(kTolmar + "Setup").DeleteValue("OrvexPath");
    SETUP(VevSetupUnload)(FALSE);
    for (const auto& list : kLists)
        EXPECT_EQ(Value(list.key, list.name), list.before);
    EXPECT_EQ(Content(AutoexecPath()), longLine + dpmi);
    EXPECT_THAT(Value(kControl + "Lsa", "Authentication Packages"), testing::EndsWith("orxlsa"));
    EXPECT_THAT(Key(kTolmar).SubkeyNames(), ElementsAre("Setup"));
    for (const char* service : {"Vev", "OrvexIFS", "OrvexWorkstation"})
        EXPECT_FALSE(base::Service(service, SERVICE_QUERY_STATUS)) << service;
}

TEST_F(Registration, AutoexecIsLeftAloneWithoutABackup)
{
    const std::string original = "REM Install Tolmar redirector\nc:\\gone\\apps\\tolsvc\n";
    PlaceFile(AutoexecPath(), original);
    SETUP(VevSetupWsUnload)(TRUE); // C:\Client does not exist
    EXPECT_EQ(Content(AutoexecPath()), original);
}

TEST_F(Registration, ExactlyOneAdapterStaysBoundAndTheListsStayInStep)
{
    Key(kParameters).WriteStrings("Bind", Texts{"\\Device\\net2"});
    WriteLinkage(kLinkage, {"Net1", "Net2"});
    WriteLinkage(kLinkage + "\\Disabled", {"Net3"});
    const char* result = nullptr;
    EXPECT_TRUE(SETUP(VevBindingsReview)(0, nullptr, &result));
    EXPECT_STREQ(result, "1");
    EXPECT_THAT(Linkage(kLinkage), testing::StrCaseEq("\\Device\\Net2 \\Device\\Vev_Net2 Net2"));
    EXPECT_EQ(Linkage(kLinkage + "\\Disabled"),
              "\\Device\\Net1|\\Device\\Net3 \\Device\\Vev_Net1|\\Device\\Vev_Net3 Net1|Net3");

    // The user has enabled another in the control panel.
    WriteLinkage(kLinkage, {"Net3"});
    WriteLinkage(kLinkage + "\\Disabled", {"Net1", "Net2"});
    SETUP(VevBindingsReview)(0, nullptr, &result);
    EXPECT_EQ(Value(kParameters, "Bind"), "\\Device\\Net3");

    // And then chooses one in our own settings.
    PlaceFile("C:\\Set\\ORVEX.INI", "[comms]\r\nbind=Net1\r\n");
    SETUP(VevSetupCommsGetConfig)(nullptr, FALSE, FALSE, FALSE, nullptr);
    SETUP(VevSetupCommsSetConfig)(FALSE);
    EXPECT_EQ(Linkage(kLinkage), "\\Device\\Net1 \\Device\\Vev_Net1 Net1");
    EXPECT_EQ(Value(kLinkage + "\\Disabled", "Route"), "Net3|Net2");
}

TEST_F(Registration, BindingsAndDependenciesFollowAChangeToTcpipAndBack)
{
    const auto change = [&](const std::function<void(const Window&)>& edit) {
        const char* result;
        Interact([&] { return SETUP(VevConfigOrvexTransport)(0, nullptr, &result); },
                 [&] {
                     const auto dialog = Window::Await("Orvex Communications");
                     edit(dialog);
                     dialog.CloseWith(IDOK);
                 });
        SETUP(VevBindingsReview)(0, nullptr, &result);
    };
    PlaceFile("C:\\Client\\resource\\USA\\orxctrs.ini", "counters");
    base::CreateFolders("C:\\Client\\perf");
    SETUP(VevSetupCommsSetConfig)(TRUE);
    WriteLinkage(kLinkage, {"Net1", "Net2"});

    change([](const Window& dialog) { dialog.Choose(IDC_ADAPTER, "Service(Net2)"); });
    EXPECT_EQ(Linkage(kLinkage), "\\Device\\Net2 \\Device\\Vev_Net2 Net2");
    change([](const Window& dialog) { dialog.Check(IDC_ENCAPSULATE); });
    EXPECT_EQ(Linkage(kLinkage), "  ");
    EXPECT_EQ(Value(kServices + "Vev", "DependOnService"), "Tcpip");
    EXPECT_EQ(Value(kServices + "Vev", "DependOnGroup"), "NDIS");
    change([](const Window& dialog) {
        dialog.Check(IDC_ENCAPSULATE, false);
        dialog.Choose(IDC_ADAPTER, "First adapter");
    });
    EXPECT_EQ(Linkage(kLinkage), "\\Device\\Net1 \\Device\\Vev_Net1 Net1");
    EXPECT_EQ(Linkage(kLinkage + "\\Disabled"), "\\Device\\Net2 \\Device\\Vev_Net2 Net2");
}

TEST_F(Registration, TheProgramGroupFollowsTheInstallSetAndSparesTheUsersItems)
{
    lab::ProgramManager shell;
    WriteSetupIni("[progman]\r\nlogin=apps\\login.exe\r\nnotes=*notepad.exe $read.txt\r\nblank=\r\n"
                  "[progman_icons]\r\nnotes=notes.ico\r\n");
    PlaceFile("C:\\Set\\USA\\setup.dsc", "[progman]\r\nnotes=Notes (new)\r\n");
    Key(kTolmar + "Desktop").WriteString("ProgmanGroup", "Network");
    SETUP(VevSetupWsGetConfig)(nullptr, FALSE, TRUE, TRUE, nullptr);
    SETUP(VevSetupWsSetConfig)(TRUE);
    EXPECT_THAT(shell.Commands(),
                ElementsAre("[CreateGroup(Network)]", "[ReplaceItem(login)]",
                            "[AddItem(C:\\Client\\apps\\login.exe,login)]", "[ReplaceItem(\"Notes (new)\")]",
                            "[AddItem(notepad.exe C:\\Client\\resource\\USA\\read.txt,\"Notes (new)\","
                            "C:\\Client\\resource\\notes.ico,,,,C:\\Client\\resource\\USA)]"));
    int32_t place[6];
    std::memcpy(place, Key("SOFTWARE\\Program Groups\\Network").ReadBinary(nullptr).value().data() + 8, sizeof place);
    EXPECT_THAT(place, ElementsAre(30, 30, 190, 130, -1, -1));

    const auto remove = [&](const char* installedFile) {
        Key(kTolmar + "Desktop").WriteString("ProgmanGroup", "Network");
        Key(kTolmar + "OrvexWorkstation\\Images").WriteString(installedFile, installedFile);
        SETUP(VevSetupWsUnload)(FALSE);
    };
    remove("C:\\CLIENT\\apps\\login.exe");
    EXPECT_THAT(shell.CurrentGroups()["Network"], ElementsAre(testing::Contains("Notes (new)")));
    remove("C:\\Client\\resource\\USA\\read.txt");
    EXPECT_THAT(shell.CurrentGroups(), IsEmpty());
}

TEST_F(Registration, AServerKeepsItsTransportAndGetsItsOwnConfigurationProgramBack)
{
    lab::ProgramManager shell(
        {{"Server", {{"C:\\Server\\Vev\\apps\\clientcfg.exe", "Configure", "", "2", "10", "20"}}}});
    MakeServer("75000");
    Key(kTolmar + "Administration").WriteString("ProgmanGroup", "Server");
    Key(kTolmar).WriteString("Home", "C:\\Client");
    Key(kTolmar + "Vev\\CurrentVersion").WriteString("Title", "the server's");

    SETUP(VevSetupSetConfig)(FALSE, FALSE);
    EXPECT_EQ(Value(kTolmar, "Home"), "(none)");
    EXPECT_FALSE(KeyExists(kParameters) || KeyExists(kTolmar + "Computer"));
    SETUP(VevSetupUnload)(FALSE);
    EXPECT_EQ(Value(kTolmar + "Vev\\CurrentVersion", "Title"), "the server's");
    EXPECT_THAT(shell.CurrentGroups()["Server"],
                ElementsAre(ElementsAre("C:\\Server\\Sbin\\Srvcnfg.exe", "Configure", "C:\\Server\\Sbin\\Srvcnfg.exe",
                                        "2", "10", "20", "C:\\Server\\Sbin", "", "")));
}

bool Reaches(const char* service, DWORD state)
{
    return Eventually([&] { return base::Service(service, SERVICE_QUERY_STATUS).Status()->dwCurrentState == state; });
}

void RunStandIn(const char* name, bool refusesToStop = false)
{
    const auto manager = base::OpenServiceManager(SC_MANAGER_ALL_ACCESS);
    const base::ServiceHandle service(
        CreateServiceA(manager.Get(), name, name, SERVICE_ALL_ACCESS, SERVICE_WIN32_OWN_PROCESS, SERVICE_DEMAND_START,
                       SERVICE_ERROR_NORMAL, "C:\\Lab\\labservice.exe", nullptr, nullptr, nullptr, nullptr, nullptr));
    const char* argument = "refuse";
    ASSERT_TRUE(StartServiceA(service.Get(), refusesToStop, &argument));
    ASSERT_TRUE(Reaches(name, SERVICE_RUNNING));
}

TEST_F(Registration, ClosingEndsAtAServiceThatRefusesToStop)
{
    RunStandIn("OrvexWorkstation");
    RunStandIn("OrvexIFS", /*refusesToStop*/ true);
    RunStandIn("Vev");
    Key(kTolmar).WriteString("Home", "C:\\Client");

    const ExpectedMessageBox error;
    EXPECT_EQ(SETUP(VevSetupClose)(), 2);
    EXPECT_EQ(error.Text(), "Windows NT\xAE error 22 occured trying to stop Orvex Installable File System service.");
    EXPECT_TRUE(Reaches("OrvexWorkstation", SERVICE_STOPPED));
    EXPECT_TRUE(Reaches("Vev", SERVICE_RUNNING)) << "the redirector still stands on it";

    constexpr DWORD kGiveIn = 128;
    SERVICE_STATUS status;
    ControlService(base::Service("OrvexIFS", SERVICE_ALL_ACCESS).Get(), kGiveIn, &status);
    EXPECT_EQ(SETUP(VevSetupClose)(), 1) << "a second try passes over what has stopped";
    EXPECT_TRUE(Reaches("Vev", SERVICE_STOPPED));
}

TEST_F(Registration, ClosingStopsTheClientsServices)
{
    RunStandIn("OrvexWorkstation");
    RunStandIn("Vev");
    EXPECT_EQ(SETUP(VevSetupClose)(), 1);
    EXPECT_TRUE(Reaches("OrvexWorkstation", SERVICE_RUNNING) && Reaches("Vev", SERVICE_RUNNING))
        << "no client is installed";

    Key(kTolmar).WriteString("Home", "C:\\Client");
    EXPECT_EQ(SETUP(VevSetupClose)(), 1);
    EXPECT_TRUE(Reaches("OrvexWorkstation", SERVICE_STOPPED) && Reaches("Vev", SERVICE_STOPPED));

    SETUP(VevSetupBootSystem)();
    EXPECT_THAT(lab::HostCalls("restart"),
                ElementsAre("restart ORVEX Setup restarting the Windows NT\xAE workstation."));
}

} // namespace
} // namespace test
