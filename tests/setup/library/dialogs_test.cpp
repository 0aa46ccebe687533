// The dialogs of the configuration areas, worked as a user would.
#include "lab/hosts/program_manager/program_manager.h"
#include "lab/shared/host_calls.h"
#include "platform/base/profile_file.h"
#include "tests/setup/library/setup_fixture.h"

namespace test {
namespace {

using testing::ElementsAre;
using testing::EndsWith;

const std::string kParameters = kServices + "Vev\\Parameters";

class Dialogs : public SetupTest {
protected:
    /// As the configuration program does it.
    void Configure(decltype(&VevSetupWsGetConfig) get, decltype(&VevSetupWsSetConfig) set, const char* title,
                   const std::function<void(const Window&)>& user)
    {
        const auto work = [&] {
            const auto dialog = Window::Await(title);
            user(dialog);
            dialog.CloseWith(IDOK);
        };
        ASSERT_EQ(Interact([&] { return get(nullptr, TRUE, FALSE, TRUE, nullptr); }, work), IDOK);
        set(FALSE);
    }

    void ConfigureTransport(const std::function<void(const Window&)>& user)
    {
        Configure(SETUP(VevSetupCommsGetConfig), SETUP(VevSetupCommsSetConfig), "Orvex Communications", user);
    }

    static void OfferThreeLocations()
    {
        PlaceFile("C:\\Set\\language.ini", "[locations]\r\nUSA=English\r\nFRANCE=Francais\r\nGERMANY=Deutsch\r\n");
    }
};

TEST_F(Dialogs, TheTransportRefusesNumbersOutOfRangeAndBindsTheChosenAdapter)
{
    Key(kTolmar + "OrvexWorkstation\\Tree").WriteString("Dir1", "C:\\Client");
    PlaceFile("C:\\Client\\orxadv.dll", "");
    ConfigureTransport([](const Window& dialog) {
        EXPECT_THAT(dialog.Lines(IDC_ADAPTER), ElementsAre("First adapter", "Service(Net2)"));
        dialog.Screenshot("setup_transport");
        for (const char* size : {"15", "4097", ""}) {
            dialog.Type(IDC_HEAP_SIZE, size);
            dialog.Click(IDOK);
            EXPECT_THAT(AnswerMessageBox(), EndsWith("16 - 4096."));
        }
        dialog.Click(IDC_TRANSPORT_DEFAULTS);
        dialog.Type(IDC_SOCKETS, "500");
        dialog.Choose(IDC_ADAPTER, "Service(Net2)");
        dialog.Click(IDC_SETUP_HELP);

        dialog.Click(IDC_ADVANCED);
        Window::Await("Advanced").CloseWith(IDOK);
        const auto advanced = Window::Await("Advanced");
        EXPECT_EQ(advanced.Text(IDC_NDIS_PACKETS), "Auto");
        advanced.Type(IDC_NDIS_BUFFERS, "40");
        advanced.Choose(IDC_ROUTING_METRIC, "28");
        advanced.CloseWith(IDOK);
    });
    EXPECT_THAT(lab::HostCalls("help"),
                ElementsAre(EndsWith("\\ORXSETUP.HLP>proced 1 5"), EndsWith("\\ORXSETUP.HLP 2 0")));
    for (const auto& [name, value] : {std::pair{"HeapSize", "256"},
                                      {"NumberOfSockets", "500"},
                                      {"Bind", "\\Device\\Net2"},
                                      {"NumberNDISBuffers", "40"},
                                      {"NumberNDISPackets", "0"},
                                      {"RoutingMetric", "28"}})
        EXPECT_EQ(Value(kParameters, name), value) << name;
}

TEST_F(Dialogs, OverTcpipTheTransportNeedsAddressesAndNoAdapter)
{
    const auto mode = [] {
        return Value(kTolmar + "Vev\\CurrentVersion\\NetRules", "use") + "/" + Value(kParameters, "Bind") + "/" +
               Value(kServices + "Vev\\Linkage", "OtherDependencies") + "/" +
               Value(kServices + "Vev", "DependOnService");
    };
    ConfigureTransport([](const Window& dialog) {
        dialog.Check(IDC_ENCAPSULATE);
        EXPECT_FALSE(dialog.IsVisible(IDC_ADAPTER));
        dialog.Type(IDC_LAN_SERVER_1, "192.0.2.1");
        dialog.Type(IDC_DIAL_UP_SERVER_2, "192.0.2.256");
        dialog.Click(IDOK);
        EXPECT_THAT(AnswerMessageBox(), EndsWith("Dialup Server 2"));
        dialog.Type(IDC_DIAL_UP_SERVER_2, "192.0.2.2");
    });
    EXPECT_EQ(mode(), "transport yes no//Tcpip/Tcpip");
    EXPECT_EQ(Value(kParameters, "IPOrxServer1") + " " + Value(kParameters, "DialUpIPOrxServer2"),
              "192.0.2.1 192.0.2.2");

    // Back again, through the network control panel, which reviews the bindings itself.
    lab.Reset();
    const char* result = nullptr;
    Interact([&] { return SETUP(VevConfigOrvexTransport)(0, nullptr, &result); },
             [] {
                 const auto dialog = Window::Await("Orvex Communications");
                 dialog.Check(IDC_ENCAPSULATE, false);
                 dialog.CloseWith(IDOK);
             });
    EXPECT_STREQ(result, "0");
    EXPECT_EQ(mode(), "transport yes yes/\\Device\\Net1//");
    EXPECT_THAT(lab::HostCalls("run"), testing::IsEmpty());

    RegDeleteTreeA(HKEY_LOCAL_MACHINE, kNetworkCards.c_str());
    const ExpectedMessageBox noAdapters;
    EXPECT_EQ(SETUP(VevSetupCommsGetConfig)(nullptr, TRUE, FALSE, TRUE, nullptr), -1);
}

TEST_F(Dialogs, TheWindowsLogonNeedsAnAutomaticStartAndTheStarter)
{
    Key(kTolmar).WriteString("Home", "C:\\Client");
    Key(kWinlogon).WriteString("Userinit", "userinit,");
    Key(kServices + "OrvexWorkstation").WriteDword("Start", SERVICE_DEMAND_START);
    const auto configure = [&](const std::function<void(const Window&)>& user) {
        Configure(SETUP(VevSetupWsGetConfig), SETUP(VevSetupWsSetConfig), "Orvex Workstation", user);
    };
    configure([](const Window& dialog) {
        dialog.Type(IDC_SEARCH_GROUP_1, "Sales@Acme");
        dialog.Type(IDC_SEARCH_GROUP_3, "Support@Acme");
        dialog.Check(IDC_WINDOWS_LOGON);
        dialog.Check(IDC_CLOSE_STATUS);
    });
    EXPECT_EQ(Value(kTolmar + "Login", "Groups"), "Sales@Acme|Support@Acme");
    EXPECT_EQ(Value(kTolmar + "Login", "StatusDialogTimeout"), "6");
    EXPECT_EQ(Value(kServices + "OrvexWorkstation", "Start"), "2");
    EXPECT_EQ(Value(kWinlogon, "Userinit"), "userinit,c:\\client\\apps\\tol.exe");

    configure([](const Window& dialog) { dialog.Check(IDC_WINDOWS_LOGON, false); });
    EXPECT_EQ(Value(kWinlogon, "Userinit"), "userinit");
}

TEST_F(Dialogs, TheUserCanDoWithoutTheProgramGroupAndDosSupport)
{
    lab::ProgramManager shell;
    WriteSetupIni("[progman]\r\nlogin=apps\\login.exe\r\n");
    const std::string autoexec = base::JoinPath(base::SystemFolder(), "autoexec.nt");
    PlaceFile(autoexec, "lh dosx\r\n");
    base::CreateFolders("C:\\Client");

    const auto decline = [] {
        Window::Await("Orvex Workstation").CloseWith(IDOK);
        const auto desktop = Window::Await("Desktop");
        EXPECT_EQ(desktop.Text(IDC_GROUP_NAME), "ORVEX");
        desktop.Check(IDC_CREATE_GROUP, false);
        EXPECT_FALSE(desktop.IsEnabled(IDC_GROUP_NAME));
        desktop.Check(IDC_DOS_SUPPORT, false);
        desktop.CloseWith(IDOK);
    };
    ASSERT_EQ(Interact([&] { return SETUP(VevSetupWsGetConfig)(nullptr, TRUE, TRUE, FALSE, nullptr); }, decline), IDOK);
    SETUP(VevSetupWsSetConfig)(TRUE);
    EXPECT_EQ(Value(kTolmar + "Desktop", "ProgmanGroup"), "(none)");
    EXPECT_EQ(Content(autoexec), "lh dosx\r\n");
}

TEST_F(Dialogs, TheComputerHasAtMostTenGroupsAndTheFileServiceItsDefaults)
{
    Configure(SETUP(VevSetupCpnGetConfig), SETUP(VevSetupCpnSetConfig), "Computer Name", [](const Window& dialog) {
        EXPECT_NE(dialog.Text(IDC_COMPUTER_NAME), "");
        dialog.Type(IDC_COMPUTER_GROUPS, "a, b,,c,d,e,f,g,h,i,j,k");
    });
    EXPECT_EQ(Value(kTolmar + "Computer", "Name"), "") << "it was only proposed";
    EXPECT_EQ(Value(kTolmar + "Computer", "Groups"), "a|b|c|d|e|f|g|h|i|j");

    Key(kTolmar + "Login").WriteDword("AlternateOrvexFilesMin", 1);
    Configure(SETUP(VevSetupFileServiceGetConfig), SETUP(VevSetupFileServiceSetConfig), "ORVEX Files",
              [](const Window& dialog) {
                  EXPECT_EQ(dialog.Text(IDC_ALTERNATE_MIN), "1");
                  dialog.Click(IDC_FILE_SERVICE_DEFAULTS);
                  dialog.Type(IDC_PREFERRED_MIN, "80000");
              });
    EXPECT_EQ(Value(kTolmar + "Login", "PreferredOrvexFilesMin"), "80000");
    EXPECT_EQ(Value(kTolmar + "Login", "AlternateOrvexFilesMin"), "53000");
}

TEST_F(Dialogs, QuittingSetupIsConfirmedAndRecorded)
{
    OfferThreeLocations();
    Key(kTolmar).WriteString("Home", "C:\\Client");
    Key(kTolmar + "International").WriteString("JAPAN", "");
    PlaceFile("C:\\Client\\ORVEX.INI", "");
    EXPECT_EQ(Interact([&] { return SETUP(VevSetupGetConfig)(nullptr, TRUE, TRUE, FALSE, nullptr); },
                       [] {
                           EXPECT_THAT(AnswerMessageBox(IDYES), testing::StartsWith("JAPAN"));
                           const auto languages = Window::Await("Language Support");
                           languages.Choose(IDC_AVAILABLE, "GERMANY");
                           languages.Click(IDC_ADD_LANGUAGE);
                           languages.Choose(IDC_CHOSEN, "USA");
                           EXPECT_FALSE(languages.IsEnabled(IDC_REMOVE_LANGUAGE));
                           languages.Notify(IDC_CHOSEN, LBN_DBLCLK);
                           EXPECT_THAT(languages.Lines(IDC_CHOSEN), ElementsAre("GERMANY", "USA"));
                           languages.CloseWith(IDOK);

                           const auto transport = Window::Await("Orvex Communications");
                           EXPECT_EQ(transport.Text(IDCANCEL), "Exit Setup");
                           for (const int answer : {IDNO, IDYES}) {
                               transport.Click(IDCANCEL);
                               AnswerMessageBox(answer);
                           }
                       }),
              IDCANCEL);
    EXPECT_EQ(Value(kTolmar + "Setup", "Boot"), "0");
    EXPECT_FALSE(base::FileExists("C:\\Client\\ORVEX.INI"));
    SETUP(VevSetupLocSetConfig)(TRUE);
    EXPECT_EQ(Value(kTolmar + "International", "GERMANY"), "Deutsch");
}

TEST_F(Dialogs, ALocationIsAskedForOnlyWhenThereIsAChoice)
{
    BOOL chosen = TRUE;
    EXPECT_EQ(SETUP(VevSetupChooseUserLocation)(nullptr, TRUE, &chosen), 0);
    EXPECT_FALSE(chosen);
    EXPECT_EQ(SETUP(VevSetupLocGetConfig)(nullptr, TRUE, TRUE, FALSE, nullptr), IDOK);
    SETUP(VevSetupLocSetConfig)(TRUE);
    EXPECT_EQ(Value(kTolmar + "International", "USA"), "English");

    OfferThreeLocations();
    Key(kTolmar + "International").WriteString("GERMANY", "Deutsch");
    Interact([&] { return SETUP(VevSetupChooseUserLocation)(nullptr, TRUE, &chosen); },
             [] {
                 const auto dialog = Window::Await("Language");
                 dialog.Screenshot("setup_location");
                 dialog.Command(IDC_FIRST_LOCATION_PICTURE + 1);
                 dialog.CloseWith(IDOK);
             });
    EXPECT_TRUE(chosen);
    EXPECT_EQ(Value(kTolmar + "Setup", "Location"), "FRANCE");

    Interact([&] { return SETUP(VevSetupChooseUserLocation)(nullptr, FALSE, &chosen); },
             [] {
                 const auto dialog = Window::Await("Language");
                 EXPECT_THAT(dialog.SelectedLines(IDC_LOCATIONS), ElementsAre("USA"));
                 dialog.Choose(IDC_LOCATIONS, "GERMANY");
                 dialog.CloseWith(IDOK);
             });
    char location[VEV_LOCATION_NAME_SIZE];
    EXPECT_EQ(SETUP(VevGetUserLocation)(location), 0);
    EXPECT_EQ(location + Value(kTolmar, "Location"), "GERMANYGERMANY");
}

TEST_F(Dialogs, TheInstallPathMustBeUsable)
{
    EXPECT_EQ(SETUP(VevSetupChoosePath)(nullptr, FALSE), IDCANCEL);
    Key(kTolmar).WriteString("Home", "C:\\Client");
    Key(kTolmar).WriteDword("Version", 70650);
    Interact([&] { return SETUP(VevSetupChoosePath)(nullptr, TRUE); },
             [] {
                 const auto dialog = Window::Await("Install Directory");
                 EXPECT_THAT(dialog.Text(IDC_INSTALL_NOTE), testing::MatchesRegex(".*7.06.0.*8.56.1.*"));
                 for (const char* path : {"relative", "Q:\\nowhere", "C:\\Acme, Inc"}) {
                     dialog.Type(IDC_INSTALL_PATH, path);
                     dialog.Click(IDOK);
                     AnswerMessageBox();
                 }
                 dialog.Type(IDC_INSTALL_PATH, "C:\\My Client\\new\\");
                 dialog.CloseWith(IDOK);
             });
    char path[MAX_PATH];
    EXPECT_TRUE(SETUP(VevSetupReturnPath)(path));
    EXPECT_STREQ(path, "C:\\My Client\\new");
    EXPECT_TRUE(base::FolderExists(path));
}

TEST_F(Dialogs, JobOptionsAreSavedForTheQueueThatTheyWereTypedFor)
{
    const base::ProfileFile options("ORVEX.INI");
    options.Write("JobCopies", "Laser", "1");
    options.Write("JobCopies", "Labels", "5");
    options.Write("JobBanner", "Labels", "Mine");
    EXPECT_EQ(Interact([&] { return SETUP(VevSetupConfigurePrinters)(nullptr); },
                       [] {
                           const auto dialog = Window::Await("Print Job Options");
                           dialog.Type(IDC_JOB_COPIES, "2");
                           dialog.Choose(IDC_QUEUES, "Labels");
                           EXPECT_EQ(AnswerMessageBox(IDYES), "Save option changes to current print queue ?");
                           Await("the second queue", [&] { return dialog.Text(IDC_JOB_COPIES) == "5"; });
                           dialog.Check(IDC_PRINT_BANNER, false);
                           dialog.CloseWith(IDOK);
                       }),
              IDOK);
    EXPECT_EQ(options.Text("JobCopies", "Laser") + options.Text("JobFormat", "Laser"), "2Standard");
    EXPECT_EQ(options.Text("JobCopies", "Labels") + options.Text("JobBanner", "Labels"), "5");
}

} // namespace
} // namespace test
