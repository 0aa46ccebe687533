// What the console decides without a window.
#include "console/frame/menus.h"
#include "console/items/ldap_address.h"
#include "console/plugin/dvda_client.h"
#include "console/resources/resource.h"
#include "console/types/installed_types.h"
#include "orvex/accounts.h"
#include "tests/console/module_records.h"
#include "tests/support/lab_test.h"
#include "tests/support/message_boxes.h"

namespace console {
namespace {

using testing::ElementsAre;

class Types : public testing::Test {
protected:
    Types()
    {
        // A function's static is initialised once, so the console's resources are loaded for the
        // first test and shared by the later ones. The settings are cleared for each test.
        static const bool hasResources = appfw::ThisModule().UseResourceLibrary("C:\\Orvex\\ZELAPP.exe");
        EXPECT_TRUE(hasResources);
        ClearSettings();
    }
};

// Separators become "-", so a whole menu can be compared with one list of texts.
std::vector<std::string> TextsOf(const appfw::CMenu& menu)
{
    std::vector<std::string> texts;
    for (const appfw::MenuItem& item : menu.Items())
        texts.push_back(item.IsSeparator() ? "-" : item.text);
    return texts;
}

TEST(Categories, AreNumbersBetweenCommas)
{
    // A field without a number repeats the one before it, and -1 if it is the first: "7,x,-1"
    // gives 7, 7, -1 and ",5" gives -1, 5. A comma at the end adds nothing.
    const std::pair<const char*, CServiceCategoryArray> cases[] = {
        {"", {-1}}, {"4", {4}}, {"4,", {4}}, {"2, 55", {2, 55}}, {",5", {-1, 5}}, {"7,x,-1", {7, 7, -1}},
    };
    for (const auto& [text, categories] : cases)
        EXPECT_EQ(ParseCategories(text), categories) << text;
}

TEST_F(Types, AnObjectGoesToTheModuleOfItsCategory)
{
    AddModule("1 Any service", kServiceType);
    AddModule("2 Mail", kServiceType, "4,12");
    AddModule("3 Other mail", kServiceType, "12");
    AddModule("4 List", kListType, "0,100");
    AddModule("5 Group", kGroupType, "0");
    CTypeList types = LoadInstalledTypes();

    // A module that names the category wins over one for any category, even if that comes first,
    // as 12 shows. Of two that name it the first is taken. Without a match, as for list category
    // 7, there is no module.
    const std::tuple<TypeId, int, std::string> cases[] = {
        {kServiceType, 12, "2 Mail"}, {kServiceType, 99, "1 Any service"},
        {kListType, 100, "4 List"},   {kListType, kAnyCategory, "4 List"},
        {kListType, 7, "none"},       {kGroupType, 5, "none"},
        {kUserType, 0, "none"},
    };
    for (const auto& [type, category, module] : cases) {
        const CTypeItem* found = types.FindType(type, category);
        EXPECT_EQ(found ? found->description : "none", module) << type << ' ' << category;
    }
}

TEST_F(Types, BadRecordsAreLeftOutAndMissingPicturesReplaced)
{
    // The first two records each lack something required: a path, and a type stored as a number.
    AddModule("1 No path", kUserType).DeleteValue(record::kPath);
    AddModule("2 Type as text", kUserType).WriteString(record::kTypeId, "1");
    const auto odd = AddModule("3 Odd", kUserType);
    // Categories of the wrong registry type do not disqualify the record.
    odd.WriteDword(record::kCategories, 5);
    // No picture has this number, so the type keeps its command for new items but gets no button.
    // The 0 below leaves it without a browse command.
    odd.WriteDword(record::kCreatable, 999);
    odd.WriteDword(record::kBrowseable, 0);

    CTypeList types = LoadInstalledTypes();
    ASSERT_EQ(std::ranges::distance(types), 6);
    const CTypeItem* type = types.FindType(kUserType, kAnyCategory);
    ASSERT_TRUE(type);
    EXPECT_EQ(type->newCommand, 50010u);
    EXPECT_EQ(type->browseCommand, 0u);
    EXPECT_FALSE(type->newButton);
    // The record names no small image, so this is the size of the replacement.
    EXPECT_EQ(type->smallImage.Size().cx, 16);
}

TEST_F(Types, AServiceIsDeletedByTheGenericModuleWhenItsOwnCannot)
{
    // A system library that can be loaded but has none of a module's functions.
    CTypeItem service({.typeId = kServiceType, .path = "version.dll"});
    EXPECT_EQ(service.ShowProperties("Docs"), nullptr);
    // The call returns a function, and the second pair of parentheses runs the deletion. With no
    // generic module to fall back on the result is 0.
    EXPECT_EQ(service.DeleteDirvaleItem("Docs", "")(), 0);
    const test::ExpectedMessageBox question(IDYES);
    // The generic module asks its question, and the answer comes back as the result.
    EXPECT_EQ(service.DeleteDirvaleItem("Docs", kFixtureModule)(), IDYES);
    EXPECT_EQ(question.Text(), "Delete Docs");
    // The generic module steps in only for a library that loads: with a missing one the result is
    // 0 and nothing is asked.
    EXPECT_EQ(CTypeItem({.typeId = kServiceType, .path = "missing.dll"}).DeleteDirvaleItem("Docs", kFixtureModule)(),
              0);
}

TEST_F(Types, MenusFollowTheModulesAndTheItem)
{
    AddModule("Group", kGroupType);
    AddModule("User", kUserType, "0");
    const CTypeList types = LoadInstalledTypes();
    const auto bar = appfw::CMenu::Load(IDR_MAIN_FRAME);
    const appfw::CMenu first = bar.Submenu(0);

    RebuildFirstMenu(first, IDR_USER_MENU, types);
    // The second rebuild must replace the commands of the first instead of adding to them.
    RebuildFirstMenu(first, IDR_ADMIN_LIST_MENU, types);
    EXPECT_THAT(TextsOf(first), ElementsAre("Ne&w", "-", "&Attributes", "&Nicknames", "P&roperties", "-", "E&xit"));
    EXPECT_THAT(TextsOf(first.Submenu(0)), ElementsAre("Group...", "User..."));
    RebuildFirstMenu(first, 0, {});
    EXPECT_THAT(TextsOf(first), ElementsAre("E&xit"));

    AppendBrowseCommands(bar.Submenu(3), types);
    // Group is missing here although its record is marked browseable as well.
    EXPECT_THAT(TextsOf(bar.Submenu(3)), ElementsAre("S&top", "-", "&All", "User"));
}

TEST(LdapTool, TakesHostAndPortFromTheAddress)
{
    // The port is 389 when it is missing or empty. Without the scheme nothing is split off, so
    // "books:636" is a host name as a whole.
    const std::pair<const char*, LdapAddress> cases[] = {
        {"ldap://books:636", {"books", 636}},
        {"ldap://books:", {"books", 389}},
        {"ldap://books", {"books", 389}},
        {"books:636", {"books:636", 389}},
        {"", {"", 389}},
    };
    for (const auto& [text, address] : cases)
        EXPECT_EQ(ParseLdapAddress(text), address) << text;
}

TEST(LdapTool, ItsPathIsNormalisedButMayBeOnTheNetwork)
{
    // Repeated backslashes shrink to one and the stray colon goes. The two that begin a network
    // path are kept.
    EXPECT_EQ(NormaliseProgramPath(R"(C:\\Tools\:\\\quarvo.exe)"), R"(C:\Tools\quarvo.exe)");
    EXPECT_EQ(NormaliseProgramPath(R"(\\host\\tools\quarvo.exe)"), R"(\\host\tools\quarvo.exe)");
}

using DvdaClient = test::AdminTest;

TEST_F(DvdaClient, TriesTheServerNamedAndThenAnyOther)
{
    CDvdaClient client;
    ASSERT_EQ(client.Connect("S2"), VEV_OK);
    EXPECT_EQ(client.ServerName(), "S2");
    // There is no such server, so success means that the client went on to another one.
    ASSERT_EQ(client.Connect("Nowhere"), VEV_OK);

    const auto ignore = [](const CDvdaClient::Match&) { return true; };
    EXPECT_TRUE(client.Search("*@Sales@Acme", kUserType, ignore));
    // A pattern of 65 characters is refused, and so is a search for groups.
    EXPECT_FALSE(client.Search(std::string(65, '*'), kUserType, ignore));
    EXPECT_FALSE(client.Search("*@Sales@Acme", kGroupType, ignore));
    client.Disconnect();
    EXPECT_FALSE(client.Search("*@Sales@Acme", kUserType, ignore));
}

TEST_F(DvdaClient, KeepsToTheProfilesServerWhenToldTo)
{
    // The quotes allow a space in the server's name, and /NOALT forbids the move to another server
    // that the test above relies on.
    ASSERT_EQ(VevSetDvProfile(lab::kAdministrator, "!SETDVDA \"No where\" /NOALT\n", VEV_PROFILE_SIZE), VEV_OK);
    EXPECT_EQ(CDvdaClient::FindProfileServer().server, "No where");
    CDvdaClient client;
    EXPECT_NE(client.Connect(""), VEV_OK);
    EXPECT_FALSE(client.IsConnected());
}

} // namespace
} // namespace console
