// The provider of Windows NT: connections, names and browsing.
#include "tests/client/provider.h"
#include "tests/support/staged_files.h"
#include "tests/support/window_driver.h"

namespace {

using namespace test;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

const std::string kDocs = "\\\\Dirvale\\Docs@Sales@Acme";
constexpr lab::Target kVerifyPassword{15, 12};
const std::string kDocsFolder = "C:\\volumes\\docs@sales@acme";

class Network : public AdminTest {
protected:
    Network() { VevGetDefaultDvdaService(nullptr); }
    ~Network() override
    {
        VevDeletePrinterMapping("LPT2");
        WritePrivateProfileStringA("DVDA", nullptr, nullptr, "ORVEX.INI");
    }

    const Provider<NETRESOURCEW> network{"ORXNET32.dll"};
    const PrintRedirectorStandIn printRedirector{2};
};

TEST_F(Network, AnyProgramMapsADriveThroughTheRouter)
{
    PlaceFile(kDocsFolder + "\\docs\\prices.txt", "12.50");
    GivenResource<NETRESOURCEA> resource({.type = kDisk, .remote = kDocs + "\\docs", .local = "F:"});
    ASSERT_EQ(WNetAddConnection2A(resource.Get(), nullptr, nullptr, 0), 0u);
    EXPECT_EQ(Mapping('F'), "Docs@Sales@Acme|\\docs");
    EXPECT_EQ(base::ReadWholeFile("F:\\prices.txt"), "12.50");

    HANDLE listing = nullptr;
    NETRESOURCEW listed[32];
    DWORD count = 1;
    DWORD size = sizeof listed;
    ASSERT_EQ(WNetOpenEnumW(RESOURCE_CONNECTED, kDisk, 0, nullptr, &listing), 0u);
    ASSERT_EQ(WNetEnumResourceW(listing, &count, listed, &size), 0u);
    EXPECT_EQ(Describe(listed[0]), "F: " + kDocs + "\\docs 1/3/1");
    WNetCloseEnum(listing);

    ASSERT_EQ(WNetCancelConnection2A("F:", 0, FALSE), 0u);
    EXPECT_EQ(network.Ask("NPGetConnection", "F:"), "error 2250");
    EXPECT_FALSE(base::FileExists("F:\\prices.txt"));
}

TEST_F(Network, AConnectionIsMadeOnlyForTheLoggedInUser)
{
    lab.LogIn(kAnn);
    const std::string right = lab.Command("directory.password", kAnn);
    const std::tuple<const char*, const char*, DWORD> cases[] = {
        {"", "", 0},
        {kAnn, nullptr, 0},
        {"ann", right.c_str(), 0},
        {nullptr, right.c_str(), 0},
        {nullptr, "wrong", ERROR_INVALID_PASSWORD},
        {kAnn, "wrong", ERROR_INVALID_PASSWORD},
        {kSam, right.c_str(), ERROR_SESSION_CREDENTIAL_CONFLICT},
        {"ACME\\Ann", nullptr, ERROR_SESSION_CREDENTIAL_CONFLICT},
    };
    GivenResource<NETRESOURCEA> resource({.type = kDisk, .remote = kDocs, .local = "F:"});
    for (const auto& [user, password, result] : cases) {
        EXPECT_EQ(WNetAddConnection2A(resource.Get(), password, user, 0), result) << base::OrEmpty(user);
        EXPECT_EQ(Mapping('F').empty(), result != 0);
        network.Cancel("F:");
    }
    // Other networks' paths: a share with the name of a service, and the computer of one who is a user here. They must
    // get them also while the directory is busy.
    lab.ClearRequests();
    for (const char* remote : {"\\\\fileserver\\docs", "\\\\Ann\\c"}) {
        GivenResource<NETRESOURCEW> foreign({.type = kDisk, .remote = remote, .local = "F:"});
        for (const wchar_t* user : {L"ACME\\Ann", L""})
            EXPECT_EQ(network.Call("NPAddConnection", foreign.Get(), L"secret", user), DWORD{WN_BAD_NETNAME}) << remote;
        lab.FailNext({15, 0}, VEV_DV_UNAVAILABLE, kAlways);
        EXPECT_EQ(network.Call("NPAddConnection", foreign.Get(), L"secret", L""), DWORD{WN_BAD_NETNAME}) << remote;
        lab.ClearFaults();
    }
    EXPECT_THAT(lab.Requests(kVerifyPassword), IsEmpty()) << "its password is no attempt at the user's own";
    EXPECT_EQ(network.Connect("LPT2", "\\\\Ann\\laser", kPrinter), DWORD{WN_BAD_NETNAME});

    lab.IgnoreNext(kVerifyPassword, kAlways);
    EXPECT_EQ(WNetAddConnection2A(resource.Get(), "wrong", nullptr, 0), DWORD{ERROR_UNEXP_NET_ERR});
}

TEST_F(Network, RemoteNamesAreSplitIntoServiceAndRoot)
{
    const std::tuple<const char*, std::string, DWORD, const char*> cases[] = {
        {"g:", "\\\\DIRVALE\\Docs@Sales@Acme", 0, "Docs@Sales@Acme|"},
        {"G:", "\\\\Docs@Sales@Acme\\a\\b", 0, "Docs@Sales@Acme|\\a\\b"},
        {"G:", "Docs@Sales@Acme  /root:  a\\b", 0, "Docs@Sales@Acme|a\\b"},
        {"G:", "\\\\Dirvale\\Sales@Acme", 67, ""},
        {"G:", "\\\\Dirvale\\Nothing@Sales@Acme", 67, ""},
        {"G:", "Nothing@Sales@Acme", 1203, ""},
        {"G:", " /ROOT:a", 1203, ""},
        {"G:", "\\\\*@Sales@Acme", 0, ""},
        {"G:", "", 1245, ""},
        {"1:", kDocs, 1200, ""},
        {"", kDocs + "\\a", 0, ""},
        {"", "\\\\Docs@Sales@Acme", 67, ""},
    };
    for (const auto& [local, remote, result, mapping] : cases) {
        EXPECT_EQ(network.Connect(local, remote), result) << remote;
        EXPECT_EQ(Mapping('G'), mapping) << remote;
        network.Cancel("G:");
    }
}

TEST_F(Network, ANameThatOnlyBeginsLikeTheKeyStaysWhole)
{
    AddServices("Dirvale", 1, 3);
    ASSERT_EQ(network.Connect("LPT2", "\\\\Dirvale10@Sales@Acme", kPrinter), 0u);
    EXPECT_EQ(network.Ask("NPGetConnection", "LPT2"), "Dirvale10@Sales@Acme");
}

TEST_F(Network, ConnectionsAreToldListedAndCancelled)
{
    ASSERT_EQ(network.Connect("F:", kDocs), 0u);
    ASSERT_EQ(network.Connect("LPT2", "\\\\Dirvale\\Laser@Sales@Acme", kPrinter), 0u);
    EXPECT_EQ(network.Connect("LPT7", "Laser@Sales@Acme", kPrinter), 67u);
    EXPECT_EQ(network.Ask("NPGetConnection", "f:", kDocs.size() + 1), kDocs);
    EXPECT_EQ(network.Ask("NPGetConnection", "f:", kDocs.size()), Failure(WN_MORE_DATA, kDocs.size() + 1));
    for (const std::string& name : {std::string(), std::string("F:"), kDocs})
        EXPECT_EQ(network.Ask("NPGetUser", name), lab::kAdministrator);
    EXPECT_EQ(network.Ask("NPGetUser", "H:"), "error 2250");

    const std::string drive = "F: " + kDocs + " 1/3/1";
    EXPECT_THAT(network.List(RESOURCE_CONNECTED, kAnyType), ElementsAre(drive));
    EXPECT_THAT(network.List(RESOURCE_CONNECTED, kDisk | kPrinter, "", 240),
                ElementsAre(drive, "LPT2 Laser@Sales@Acme 2/3/1"));
    EXPECT_THAT(network.List(RESOURCE_CONNECTED, kDisk, "", 238), ElementsAre("needs 240"));

    lab.Command("drives.open-files", 6, 1);
    EXPECT_EQ(network.Cancel("F:"), 2401u);
    EXPECT_EQ(network.Cancel("F:", TRUE), 0u);
    EXPECT_EQ(network.Cancel("F:"), 2250u);
    EXPECT_EQ(network.Cancel("?:"), 5u);
    EXPECT_EQ(network.Cancel("LPT2"), 0u);

    lab.LogOut();
    EXPECT_EQ(network.Ask("NPGetUser", ""), "error 1245");
    EXPECT_THAT(network.List(RESOURCE_CONNECTED, kDisk), ElementsAre("error 1245"));
}

TEST_F(Network, AConnectionLongerThanItsReckonedSizeAsksForMoreRoom)
{
    const std::string remote = kDocs + '\\' + std::string(100, 'r');
    ASSERT_EQ(network.Connect("F:", remote), 0u);
    EXPECT_THAT(network.List(RESOURCE_CONNECTED, kDisk, "", 240), ElementsAre("needs 334"));
    EXPECT_THAT(network.List(RESOURCE_CONNECTED, kDisk, "", 334), ElementsAre(HasSubstr(remote)));
}

TEST_F(Network, PathsAreResolvedThroughTheDirectory)
{
    const std::string share = kDocs + " 0/3/1|";
    const std::pair<const char*, std::string> cases[] = {
        {"\\\\Docs", share},
        {"\\\\Dirvale\\docs", share},
        {"\\\\Dirvale\\Docs@Sales@Acme\\a\\b", share + "\\a\\b"},
        {"\\\\Docs@Sales\\a\\b", share + "\\a\\b"},
        {"\\\\Docs\\a", share + "\\a"},
        {"\\\\Dirvale\\Docs\\a", share + "\\a"},
        {"\\\\Dirvale\\Sales", "\\\\Dirvale\\Sales@Acme 0/0/2|"},
        {"\\\\Dirvale\\Sales@Acme\\a", "error 67"},
        {"\\\\Acme", "error 67"},
        {"\\\\Docs\\Acme", "error 67"},
        {"\\\\Docs@Sales\\Docs@Sales", "error 67"},
        {"Docs@Sales@Acme", "error 67"},
    };
    for (const auto& [remote, information] : cases)
        EXPECT_EQ(network.Information(remote), information) << remote;
    EXPECT_EQ(network.Information(kDocs + "\\a", 131), "needs 132");
    EXPECT_EQ(network.Information(kDocs + "\\a", 132), share + "\\a");

    EXPECT_EQ(network.Parent("\\\\Docs\\a\\b"), kDocs + "\\a 1/9/1");
    EXPECT_EQ(network.Parent(kDocs + "\\a"), kDocs + " 1/3/1");
    EXPECT_EQ(network.Parent(kDocs), "0/0/0");
    EXPECT_EQ(network.Format(kDocs, 0), "Dirvale\\Docs@Sales@Acme");
    EXPECT_EQ(network.Format(kDocs, WNFMT_INENUM), "Docs@Sales@Acme");
    EXPECT_EQ(network.Format(kDocs, WNFMT_ABBREVIATED, 16), "needs 17");
}

TEST_F(Network, BrowsingLeadsFromPatternsThroughServicesToFolders)
{
    WritePrivateProfileStringA("DVDA", "Patterns", "*@Sales@*,Manuals@Support@Acme", "ORVEX.INI");
    EXPECT_THAT(network.List(RESOURCE_GLOBALNET, kDisk), ElementsAre("*@Sales@* 1/1/2", "Manuals@Support@Acme 1/3/1"));
    EXPECT_THAT(network.List(RESOURCE_GLOBALNET, kDisk, "", 600), ElementsAre("needs 624"));

    const std::string docs = kDocs + " 1/3/5 Proposals, price lists and contracts";
    const std::string laser = "\\\\Dirvale\\Laser@Sales@Acme 2/3/1 Laser printers, second floor";
    EXPECT_THAT(network.List(RESOURCE_GLOBALNET, kDisk, "*@Sales@*"), ElementsAre(docs));
    EXPECT_THAT(network.List(RESOURCE_GLOBALNET, kPrinter, "*@Sales@*"), ElementsAre(laser));
    EXPECT_THAT(network.List(RESOURCE_GLOBALNET, kAnyType, "\\\\*@Sales"), ElementsAre(docs, laser));
    EXPECT_THAT(network.List(RESOURCE_GLOBALNET, kDisk, "*@*@*", 1000), ElementsAre("needs 1680"));
    AddServices("Archive", 14, 2);
    EXPECT_EQ(network.List(RESOURCE_GLOBALNET, kDisk, "Ar*@Sales@Acme", 1680).size(), 14u);

    PlaceFile(kDocsFolder + "\\plans\\2027\\notes.txt", "");
    PlaceFile(kDocsFolder + "\\plans\\index.txt", "");
    EXPECT_THAT(network.List(RESOURCE_GLOBALNET, kDisk, kDocs + "\\plans"), ElementsAre(kDocs + "\\plans\\2027 1/4/3"));
    EXPECT_THAT(network.List(RESOURCE_GLOBALNET, kDisk, kDocs + "\\none"), IsEmpty());
    EXPECT_THAT(network.List(RESOURCE_GLOBALNET, kDisk, kDocs, 4096, RESOURCEUSAGE_CONNECTABLE),
                ElementsAre("error 1207"));
    EXPECT_THAT(network.List(RESOURCE_CONTEXT, kDisk), IsEmpty());
}

TEST_F(Network, ASearchWithoutServersSaysSo)
{
    const auto complaint = [&] {
        const ExpectedMessageBox box;
        EXPECT_THAT(network.List(RESOURCE_GLOBALNET, kDisk, "*@*@*"), ElementsAre("error 1222"));
        return box.Text();
    };
    for (const char* server : {"S1", "S2"})
        lab.SetServerUp(server, false);
    EXPECT_THAT(complaint(), HasSubstr("ERRORCODE: 155")) << "the chosen service's port is unknown";
    VevGetDefaultDvdaService(nullptr);
    EXPECT_THAT(complaint(), HasSubstr("No directory assistance service"));
    EXPECT_EQ(network.Connect("F:", kDocs), 67u);
}

TEST_F(Network, TheSearchDialogHandsTheSelectionBack)
{
    GivenResource<NETRESOURCEW> selected({.usage = RESOURCEUSAGE_CONNECTABLE, .remote = kDocs});
    wchar_t name[MAX_PATH] = L"?";
    DWORD flags = 7;
    const Background search(
        [&] { EXPECT_EQ(network.Call("NPSearchDialog", 0, selected.Get(), name, sizeof name, &flags), 0u); });
    Window::Await("Directory Assistance Search").CloseWith(IDCANCEL);
    search.Join();
    EXPECT_EQ(base::Narrow(name), kDocs);
    EXPECT_EQ(flags, 0u);
}

TEST_F(Network, Capabilities)
{
    const DWORD expected[] = {0, 0x50001, 0x40000, 1024, 1, 0, 7, 0, 2753, 0, 0, 7, 1, 0, 0};
    for (DWORD index = 0; index < std::size(expected); ++index)
        EXPECT_EQ(network.Call("NPGetCaps", index), expected[index]) << index;
}

} // namespace
