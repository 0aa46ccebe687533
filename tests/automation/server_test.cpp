// The library as a whole, and the objects that only read.
#include "automation/client/dvda_query_driver.h"
#include "automation/client/name_space_driver.h"
#include "automation/client/server_driver.h"
#include "automation/client/server_enumeration_driver.h"
#include "automation/client/service_driver.h"
#include "orvex/rpc.h"
#include "platform/base/files.h"
#include "platform/base/library.h"
#include "platform/base/process.h"
#include "platform/base/registry.h"
#include "platform/base/scope_exit.h"
#include "platform/base/wide_strings.h"
#include "tests/automation/object_test.h"
#include "tests/support/apartments.h"
#include "tests/support/message_boxes.h"
#include "tests/support/staged_files.h"

namespace test {
namespace {

using testing::HasSubstr;

class AutomationServer : public ObjectTest {
protected:
    void AddServers(int count)
    {
        for (int number = 10; number < 10 + count; ++number) {
            auto server = Container("T" + std::to_string(number) + "@Servers");
            server.SetServerName("S1");
            ASSERT_TRUE(server.New() && server.CommitChanges()) << server.ErrorString();
        }
    }

    /// What the script printed, followed by its exit code.
    static std::string RunScript(const std::string& arguments)
    {
        const auto process = base::StartProcess("cmd /c cscript //nologo " + arguments + " >C:\\output.txt", SW_HIDE);
        const DWORD code = base::WaitForExit(process.Get()).value();
        return base::ReadWholeFile("C:\\output.txt").value_or("") + "exit " + std::to_string(code);
    }

    static std::string RunStatements(const std::string& statements)
    {
        base::WriteWholeFile("C:\\test.vbs", statements);
        return RunScript("C:\\test.vbs");
    }
};

/// Handle values are given out lowest first, so a leak shows in the highest of many new ones.
uintptr_t HandleWaterMark()
{
    std::vector<base::KernelHandle> events(500);
    std::ranges::generate(events, [] { return base::MakeManualEvent(); });
    return reinterpret_cast<uintptr_t>(events.back().Get());
}

TEST_F(AutomationServer, EveryClassServesItsMembersAtTheirPublishedIds)
{
    const std::tuple<const appfw::AutomationClass&, size_t, std::string_view, DISPID> classes[] = {
        {kLoggedInClass, 7, "UserName", 4},
        {kDvdaQueryClass, 18, "SubmitQuery", 11},
        {kContainerClass, 74, "ReadNextMember", 45},
        {kUserClass, 86, "LoginTimes", 81},
        {kListClass, 65, "GetAnyMoreUser", 61},
        {kNickNameClass, 53, "RealName", 30},
        {kServerClass, 42, "Renew", 30},
        {kServiceClass, 46, "WriteAttributeData", 33},
        {kNameSpaceClass, 13, "ObjectType", 10},
        {kAttributeViewClass, 5, "GetFilter", 3},
        {kServerEnumerationClass, 2, "_NewEnum", DISPID_NEWENUM}};
    for (const auto& [served, count, member, id] : classes) {
        SCOPED_TRACE(served.progId);
        const auto object = appfw::Connect(served.progId);
        ASSERT_TRUE(object);
        appfw::ComPtr<IUnknown> own;
        EXPECT_EQ(object->QueryInterface(served.dispatch.id, own.ReceiveUntyped()), S_OK);
        EXPECT_EQ(served.dispatch.members.size(), count);

        std::wstring name = base::Widen(member);
        wchar_t* names[] = {name.data()};
        DISPID found = 0;
        object->GetIDsOfNames(IID_NULL, names, 1, 0, &found);
        EXPECT_EQ(found, id);
    }
    EXPECT_FALSE(CDvdaQueryDriver().IsConnected());
}

TEST_F(AutomationServer, NoArgumentsCrashAnyMember)
{
    const auto invokeWithEverything = [](const appfw::CDispatchDriver& object, size_t members) {
        for (DISPID id = 0; id <= static_cast<DISPID>(members); ++id) {
            for (const WORD flags : {DISPATCH_METHOD, DISPATCH_PROPERTYPUT}) {
                for (UINT count = 0; count <= 7; ++count) {
                    // An unset variable of a script passes for a number, a text, and a buffer without room.
                    appfw::Variant variables[7];
                    VARIANT arguments[7];
                    for (size_t at = 0; at < std::size(arguments); ++at) {
                        arguments[at].vt = VT_BYREF | VT_VARIANT;
                        arguments[at].pvarVal = &variables[at];
                    }
                    DISPPARAMS call{arguments, nullptr, count, 0};
                    appfw::Variant result;
                    EXPECT_THAT(object.Dispatch()->Invoke(id, IID_NULL, 0, flags, &call, &result, nullptr, nullptr),
                                testing::Not(testing::AnyOf(E_UNEXPECTED, E_OUTOFMEMORY)))
                        << id;
                }
            }
        }
    };
    for (const auto* served :
         {&kDvdaQueryClass, &kContainerClass, &kUserClass, &kListClass, &kNickNameClass, &kServerClass, &kServiceClass,
          &kNameSpaceClass, &kAttributeViewClass, &kServerEnumerationClass})
        invokeWithEverything(appfw::CDispatchDriver(appfw::Connect(served->progId)), served->dispatch.members.size());

    const appfw::CDispatchDriver sales = Container("Sales@Acme");
    appfw::CBstrBuffer tooShort(4);
    int32_t type = 0, subtype = 0;
    EXPECT_FALSE(sales.Call<bool>(IDirvaleContainer.IdOf("ReadNextMember"), tooShort, &type, &subtype));
    EXPECT_EQ(sales.Get<int32_t>(IDirvaleContainer.IdOf("ObjectErrorCode")), VEV_DV_NAME_CUT);
}

TEST_F(AutomationServer, ReleasedObjectsLeaveNoSessionsOrHandles)
{
    const auto canUnloadNow = [] {
        return base::FindExport<decltype(DllCanUnloadNow)>(GetModuleHandleA("ORXOLE.dll"), "DllCanUnloadNow")();
    };
    User(kAnn);
    const std::string sessions = lab.Command("directory.sessions");
    const uintptr_t handles = HandleWaterMark();
    for (int round = 0; round < 100; ++round) {
        const auto acme = Container(round % 20 ? "Acme" : "Sales@Acme");
        ASSERT_TRUE(acme.ActiveObject());
        ASSERT_EQ(canUnloadNow(), S_FALSE);
    }
    CDvServerEnumerationDriver().Names();
    EXPECT_EQ(lab.Command("directory.sessions"), sessions);
    EXPECT_LE(HandleWaterMark(), handles);
    EXPECT_EQ(canUnloadNow(), S_OK);
}

TEST_F(AutomationServer, StatusIsWordedByTheServerItsAgentOrAtLeastByNumber)
{
    constexpr lab::Target kTranslatedText{7, 200}, kPlainText{9001, 255},
        kAgentErrorText{VEV_RPC_STATUS_INTERFACE, 200};
    CDirvaleNameSpaceDriver names;
    const auto wordingOf = [&](int32_t status) {
        names.SetObjectErrorCode(status);
        return names.ErrorString();
    };
    EXPECT_EQ(wordingOf(VEV_DV_NO_SUCH_GROUP), "The group does not exist");
    EXPECT_EQ(wordingOf(VEV_OK), "");

    for (const lab::Target target : {kTranslatedText, kPlainText})
        lab.LoseNext(target, VEV_NO_SUCH_PORT, kAlways);
    EXPECT_EQ(wordingOf(VEV_DV_NO_SUCH_GROUP), "The group does not exist");
    EXPECT_EQ(lab.Requests(kAgentErrorText).at(0).body, FromHex("03F4 0003 55534100"));
    lab.ReplaceNext(kAgentErrorText, "0001 0000 0004 476F6E65");
    EXPECT_EQ(wordingOf(VEV_DV_NO_SUCH_GROUP), "Unable to convert error 1012 to text.");
}

TEST_F(AutomationServer, TextsComeFromTheLanguageLibraryThatTheRegistryNames)
{
    const auto key = base::RegistryKey::Create(HKEY_LOCAL_MACHINE,
                                               "Software\\Tolmar Applications\\Dirvale OLE Automation\\Language");
    const base::ScopeExit restore([&] { key.DeleteValue("LanguageID"); });
    PlaceCopy("C:\\Lab\\VevDEU.dll", "C:\\Orvex\\VevDEU.dll");
    PlaceCopy("C:\\Lab\\VevDEU.dll", "C:\\Lab\\VevFRA.dll");
    key.WriteDword("LanguageID", LANG_GERMAN);
    EXPECT_EQ(RunStatements("Set user = CreateObject(\"Dirvale.User\")\nWScript.Echo user.LastLogin"),
              "Noch nie angemeldet\r\nexit 0");

    key.WriteDword("LanguageID", LANG_FRENCH);
    const ExpectedMessageBox complaint;
    // Asked through COM, Wine would go on to start a surrogate process, which then serves a later test.
    EXPECT_NE(base::WaitForExit(base::StartProcess("regsvr32 /s C:\\Orvex\\ORXOLE.dll").Get()), 0u);
    EXPECT_EQ(complaint.Text(), "Failed to load the resource library - VevFRA.dll");
}

TEST_F(AutomationServer, APasswordIsRefusedRatherThanStoredAsQuestionMarks)
{
    CDirvaleUserDriver user;
    user.SetUserName("Ann@Sales@Acme");
    const appfw::Bstr cyrillic(SysAllocString(L"\u043F\u0430\u0440\u043E\u043B\u044C"));
    BSTR password = cyrillic.Get();
    EXPECT_FALSE(user.CDispatchDriver::Call<bool>(kUserClass.dispatch.IdOf("ChangePassword"), "", &password));
    EXPECT_EQ(user.ObjectErrorCode(), VEV_DV_BAD_NEW_PASSWORD);
}

TEST_F(AutomationServer, SessionIsTriedFiveTimesAndKeepsTheCharacterSet)
{
    CDirvaleUserDriver user;
    EXPECT_FALSE(user.ActiveObject());
    lab.FailNext(kOpenSession, VEV_DV_ACCESS_DENIED, {.times = 4});
    user.SetUserName("Pepe@Sales@Acme");
    EXPECT_EQ(user.UserName(), "Jos\xE9 \xC1lvarez@Sales@Acme");

    user.SetInternationalCharacters(false);
    EXPECT_FALSE(user.ActiveObject());
    user.SetUserName("Pepe@Sales@Acme");
    EXPECT_EQ(user.UserName(), "Jose Alvarez@Sales@Acme");
}

TEST_F(AutomationServer, NameSpaceClassifiesConvertsAndSplits)
{
    CDirvaleNameSpaceDriver names;
    const std::tuple<const char*, int32_t, int32_t, const char*> cases[] = {
        {"acme", kOrganization, VEV_OK, "Acme"},
        {"sales@acme", kGroup, VEV_OK, "Sales@Acme"},
        {"ann@sales@acme", kUser, VEV_OK, kAnn},
        {"Director@Sales@Acme", kNickname, VEV_OK, "Director@Sales@Acme"},
        {"Docs@Sales@Acme", kService, VEV_OK, "Docs@Sales@Acme"},
        {"*", kOrganizationPattern, VEV_OK, "*"},
        {"S*@acme", kGroupPattern, VEV_OK, "S*@Acme"},
        {"*@sales@acme", kItemPattern, VEV_OK, "*@Sales@Acme"},
        {"Nowhere", kOrganization, VEV_DV_NO_SUCH_ORG, "Nowhere"},
        {"Dev@Acme", kGroup, VEV_DV_NO_SUCH_GROUP, "Dev@Acme"},
        {kBob, kObjectName, VEV_DV_NOT_FOUND, kBob},
    };
    for (const auto& [name, type, status, formatted] : cases) {
        names.SetASCIIName(name);
        EXPECT_EQ(std::tuple(names.ObjectType(), names.ObjectErrorCode(), names.FormattedName()),
                  std::tuple(type, status, formatted))
            << name;
    }

    names.SetLatin1Name("Jos\xE9@G@O");
    EXPECT_EQ(std::tuple(names.ASCIIName(), names.UpperASCIIName(), names.PCMultiName()),
              std::tuple("Jose@G@O", "JOSE@G@O", "Jos\x82@G@O"));

    names.SetBreakName("Sales@Acme");
    names.SetItemName("Ann");
    names.SetGroupName(std::string(16, 'g'));
    EXPECT_EQ(std::tuple(names.ObjectErrorCode(), names.BreakName()), std::tuple(VEV_DV_GROUP_TOO_LONG, kAnn));
    names.SetOrganizationName("");
    EXPECT_EQ(names.BreakName(), "Ann@Sales@*");
}

TEST_F(AutomationServer, ServerAndServiceTellTheirRevision)
{
    CDirvaleServiceDriver service;
    service.SetServiceName("Manuals@Support@Acme");
    EXPECT_EQ(
        std::tuple(service.ObjectErrorCode(), service.ServerName(), service.Description(), service.ServerRevision()),
        std::tuple(0, "S2", "Service manuals and drivers", 85650));
    // The group's server answers first, and must not stand in for the service's own.
    lab.FailNext({7, 39}, VEV_DV_BUSY, {.skip = 1});
    service.SetServiceName("Manuals@Support@Acme");
    EXPECT_EQ(std::tuple(service.ObjectErrorCode(), service.ServerRevision()), std::tuple(VEV_DV_BUSY, 0));
    service.SetServiceName(kAnn);
    EXPECT_EQ(service.ObjectErrorCode(), VEV_DV_BAD_NAME);

    CDirvaleServerDriver server;
    for (const auto& [revision, text] :
         {std::pair{70049, "7.00 (Beta-49)"}, {99999, "9.99 (49)"}, {70050, "7.00 (0)"}}) {
        lab.SetRevision("S1", revision);
        server.SetServerName("S1@Servers");
        EXPECT_EQ(server.ServerRevisionString(), text);
    }
    EXPECT_EQ(std::tuple(server.ServerType(), server.ServerSerialNumber()), std::tuple(1, 2100001));
    server.SetServerName("Acme");
    EXPECT_EQ(std::tuple(server.ObjectErrorCode(), server.ServerType()), std::tuple(VEV_DV_NO_SUCH_GROUP, 0));
}

TEST_F(AutomationServer, ResourcesComeOnceEach)
{
    CDirvaleServerDriver server;
    server.SetServerName("S1@Servers");
    int32_t index = 0;
    EXPECT_FALSE(server.ReadNextDiskResource(index));
    EXPECT_EQ(server.ObjectErrorCode(), kNotPositioned);

    ASSERT_TRUE(server.PositionResourcesAtStart() && server.PositionResourcesAtStart());
    Names disks;
    do
        disks.push_back(server.ReadNextDiskResource(index).value().name);
    while (index != 0);
    EXPECT_THAT(disks, ElementsAre("disk1", "disk2"));
    EXPECT_EQ(server.ReadNextPrinterResource(index).value().name, "lp1");
    for (int32_t outside : {-1, 2}) {
        EXPECT_FALSE(server.ReadNextDiskResource(outside));
        EXPECT_EQ(server.ObjectErrorCode(), kNoSuchIndex);
    }
}

TEST_F(AutomationServer, ServersAreEnumeratedByWorkersAndScripts)
{
    AddServers(18);
    InOtherApartment([] {
        const Names names = CDvServerEnumerationDriver().Names();
        ASSERT_EQ(names.size(), 20u);
        EXPECT_EQ(std::tuple(names.front(), names.back()), std::tuple("S1", "T27"));
    });
    const std::string printed =
        RunStatements("For Each name In CreateObject(\"Dirvale.ServerEnumeration\")\nWScript.Echo name\nNext");
    EXPECT_EQ(std::ranges::count(printed, '\n'), 20) << printed;

    const auto servers = CDvServerEnumerationDriver().NewEnum();
    appfw::ComPtr<IEnumVARIANT> clone;
    ASSERT_EQ(servers->Skip(17), S_OK);
    ASSERT_EQ(servers->Clone(clone.Receive()), S_OK);
    EXPECT_EQ(appfw::ItemsOf(*clone).size(), 3u);

    servers->Reset();
    lab.FailNext(kListNames, VEV_DV_UNAVAILABLE);
    EXPECT_EQ(servers->Skip(1), E_UNEXPECTED);
    lab.LogOut();
    const HRESULT refused = CDvServerEnumerationDriver().NewEnum()->Skip(1);
    EXPECT_TRUE(FAILED(refused));
    EXPECT_EQ(LOWORD(refused), VEV_NOT_LOGGED_IN);
}

TEST_F(AutomationServer, ExampleScriptListsCreatesChangesAndErases)
{
    const std::string printed = RunScript("C:\\Lab\\users.vbs");
    EXPECT_THAT(printed, HasSubstr("Users of Sales@Acme, on server S1:\r\n  Admin@Sales@Acme\r\n  Ann@Sales@Acme\r\n"));
    EXPECT_THAT(printed, testing::EndsWith("Created Robin Example@Sales@Acme: Summer intern\r\n"
                                           "Changed Robin Example@Sales@Acme: Intern, Mondays only, 08:00-17:00\r\n"
                                           "Erased Robin Example@Sales@Acme\r\nexit 0"));
    EXPECT_FALSE(User("Robin Example@Sales@Acme").ObjectExists());
    EXPECT_EQ(RunScript("C:\\Lab\\users.vbs Dev@Acme"),
              "Could not open Dev@Acme: 1012 The group does not exist\r\nexit 1");
}

} // namespace
} // namespace test
