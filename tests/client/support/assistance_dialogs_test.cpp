// The dialogs over directory assistance, and the search for its service.
#include "client/support/resources/resource_ids.h"
#include "lab/shared/host_calls.h"
#include "orvex/accounts.h"
#include "platform/base/profile_file.h"
#include "tests/client/support/assistance_test.h"
#include "tests/support/drive_z.h"
#include "tests/support/fenced.h"
#include "tests/support/window_driver.h"

#include <algorithm>
#include <cstring>

namespace test {
namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::StartsWith;

// These flags decide which categories the dialog offers, here users, lists and nicknames.
constexpr WORD kPeople = VEV_BROWSE_USERS | VEV_BROWSE_LISTS | VEV_BROWSE_NICKNAMES;
constexpr VEV_ATTR_ID kAddress{0, 3};
const std::string kFirstUser = "Aaron Blake@Support@Acme";

// Fixture for the dialog that picks one name. Open starts the call in the background and returns
// the window, and Finish closes it and waits for the call to return. The results land in selected
// and name, so they are to be read only after the dialog has closed.
class Browsing : public AssistanceTest {
protected:
    Window Open()
    {
        m_run.emplace(
            [this] { EXPECT_EQ(VevDlgDvdaSelectNew(session, nullptr, kPeople, "Send To", &selected, name), 0); });
        const auto dialog = Window::Await("Send To");
        // Kept for ExpectCaret and Walk, and good only as long as this dialog is open.
        list = dialog.Item(IDC_FOUND).Handle();
        return dialog;
    }

    void Finish(const Window& dialog, UINT button)
    {
        dialog.CloseWith(button);
        m_run->Join();
    }

    // The list moves some time after a key is pressed, so the caret is polled while messages are
    // pumped. A failure prints the name that it stands on by then.
    void ExpectCaret(const std::string& wanted) const
    {
        EXPECT_TRUE(EventuallyPumping([&] { return CaretOf(list) == wanted; })) << CaretOf(list) << ", not " << wanted;
    }

    static void SetAddress(const std::string& user, const std::string& address)
    {
        VEV_DV_SESS* directory = nullptr;
        ASSERT_EQ(VevGetImplicitDvSession(&directory), VEV_OK);
        // The write starts at offset 0 and replaces the old value; the length given below includes
        // the null.
        uint32_t offset = 0;
        uint32_t flags = VEV_ATTR_REPLACE;
        ASSERT_EQ(VevSetSDvAttr(directory, user.c_str(), VEV_CLASS_USER, &kAddress, VEV_ATTR_STRING, &offset,
                                address.size() + 1, address.c_str(), &flags),
                  VEV_OK);
    }

    // Expects the query window to be open, and returns the search window still open for the caller
    // to fill in and close.
    static Window AddCondition(const Window& query, const std::string& attribute)
    {
        query.Choose(IDC_ATTRIBUTES, attribute);
        query.Click(IDC_ADD_CONDITION);
        return Window::Await("Attribute Search");
    }

    const base::ProfileFile clientIni{"ORVEX.INI"};
    int selected = -1;
    char name[VEV_BROWSE_NAME_SIZE] = "";
    HWND list = nullptr;

private:
    // Declared last and so destroyed first, ahead of selected and name, to which the running call
    // has pointers.
    std::optional<Background> m_run;
};

TEST_F(Browsing, ANameIsFoundAmongHundredsByKeyboardAlone)
{
    AddUsers(200);
    ASSERT_EQ(VevAddDvUser("Mary@Sales@Acme", "secret1", "Marketing director", "", 1), VEV_OK);
    // Sorts behind all the others, so End has to reach the true end of the list and not just the
    // end of what is loaded.
    ASSERT_EQ(VevAddDvUser("Zz@Sales@Acme", "secret1", "", "", 1), VEV_OK);
    const auto dialog = Open();
    EXPECT_THAT(dialog.Lines(IDC_CATEGORY), ElementsAre("Users", "Lists", "Nicknames"));
    EXPECT_THAT(dialog.Lines(IDC_ENTRY), ElementsAre("*@*@*"));
    EXPECT_EQ(CaretOf(list), kFirstUser);

    // Two tabs lead from the entry field by way of the category to the list, where the letters
    // typed below must arrive.
    for (const UINT control : {IDC_CATEGORY, IDC_FOUND}) {
        dialog.Press(VK_TAB);
        ASSERT_TRUE(EventuallyPumping([&] { return dialog.HasFocus(control); }));
    }
    dialog.Press(VK_END);
    ExpectCaret("Zz@Sales@Acme");
    // The letters add up to the prefix "MA". From the last name the search has to go back to an
    // earlier one.
    dialog.Press('M');
    dialog.Press('A');
    ASSERT_TRUE(EventuallyPumping([&] { return dialog.Text(IDC_PREFIX) == "MA"; }));
    ExpectCaret("Mary@Sales@Acme");
    EXPECT_EQ(dialog.Text(IDC_DESCRIPTION), "Marketing director");
    dialog.Screenshot("support-browse");
    dialog.Press(VK_RETURN);
    dialog.AwaitClosed();
    EXPECT_EQ(selected, 1);
    EXPECT_STREQ(name, "Mary@Sales@Acme");

    // The count takes two bytes, the high one first: 00 07 reads as 7. Each request for data must
    // ask for that many, however long the list is.
    constexpr size_t kCountOffset = 4;
    for (const lab::Request& request : lab.Requests(kGetData))
        EXPECT_EQ(request.body[kCountOffset] << 8 | request.body[kCountOffset + 1], 7);
}

TEST_F(Browsing, APatternOrACategoryReloadsInsteadOfClosing)
{
    // The empty item between the commas is to be skipped and the blank before the last pattern
    // dropped, for the pattern is chosen without it below.
    clientIni.Write("DVDA", "Patterns", "*@Support@Acme,, *@Sales@Acme");
    const auto dialog = Open();
    EXPECT_THAT(CaretOf(list), EndsWith("@Support@Acme"));
    dialog.Choose(IDC_ENTRY, "*@Sales@Acme");
    EXPECT_EQ(CaretOf(list), "Admin@Sales@Acme");
    dialog.Type(IDC_ENTRY, "E*@Sales@Acme");
    // With a newly typed pattern OK loads the list again; the dialog must stay open for the steps
    // that follow.
    dialog.Click(IDOK);
    EXPECT_EQ(CaretOf(list), "Elliot Brandt@Sales@Acme");
    // The typed pattern holds for the new category as well, so only lists that begin with E
    // appear.
    dialog.Choose(IDC_CATEGORY, "Lists");
    EXPECT_THAT(Walk(list), ElementsAre("Everyone@Sales@Acme", "Export@Sales@Acme"));
    dialog.Click(IDC_BROWSE_HELP);
    Finish(dialog, IDCANCEL);
    EXPECT_EQ(selected, 0);
    // Help is called once for the topic and once more with command 2, which is HELP_QUIT in
    // WinHelp.
    EXPECT_THAT(lab::HostCalls("help"), ElementsAre(EndsWith("DVDA.HLP>secondar 1 7"), EndsWith("DVDA.HLP 2 0")));
}

TEST_F(Browsing, AnOldServiceGivesNamesAndDescriptionsButNoAttributes)
{
    // The refusal lasts for the whole test, so the dialog has to fill its list by other means and
    // turn off both attribute buttons.
    lab.FailNext(kGetData, VEV_NO_SUCH_PROCEDURE, kAlways);
    const auto dialog = Open();
    EXPECT_EQ(dialog.Text(IDC_DESCRIPTION), "Repairs and returns");
    EXPECT_FALSE(dialog.IsEnabled(IDC_ATTRIBUTE_INFO));
    EXPECT_FALSE(dialog.IsEnabled(IDC_ATTRIBUTE_QUERY));
    Finish(dialog, IDCANCEL);
}

TEST_F(Browsing, WithoutTheServiceItSaysSoAndTakesATypedName)
{
    // Both servers go down before the dialog opens, so it must come up without any list at all.
    lab.SetServerUp("S1", false);
    lab.SetServerUp("S2", false);
    const auto dialog = Open();
    dialog.Focus(IDC_FOUND);
    EXPECT_THAT(dialog.Text(IDC_DESCRIPTION), StartsWith("Directory assistance is not available"));
    dialog.Screenshot("support-browse-unreachable");
    dialog.Type(IDC_ENTRY, "Ann");
    Finish(dialog, IDOK);
    // The name comes back as typed, without being completed or looked up.
    EXPECT_STREQ(name, "Ann");
}

TEST_F(Browsing, WhatCouldNotBeLookedUpIsTakenAsTyped)
{
    const auto dialog = Open();
    dialog.Focus(IDC_FOUND);
    dialog.Press('E');
    ExpectCaret("Elliot Brandt@Sales@Acme");
    // From here on requests for data get no answer, so the list cannot follow the second letter.
    // What was typed has to move into the entry field instead.
    lab.IgnoreNext(kGetData, kAlways);
    dialog.Press('X');
    EXPECT_TRUE(EventuallyPumping([&] { return dialog.Text(IDC_ENTRY) == "EX"; }));
    // Leaving the list and coming back must not lose the typed text.
    dialog.Focus(IDC_CATEGORY);
    dialog.Focus(IDC_FOUND);
    // With the focus in the list OK would otherwise give the name at the caret. Here the text that
    // was not looked up must win.
    Finish(dialog, IDOK);
    EXPECT_STREQ(name, "EX");
}

TEST_F(Browsing, TheSubsetActsOnWholePatternsAndKeepsALongList)
{
    std::string others;
    for (int i = 0; i < 30; ++i)
        others += base::Format(",*@Group%d@Acme", i);
    // The second pattern is the beginning of the first, so a comparison by prefix would delete or
    // block the wrong one. The thirty others make the stored line long enough to show whether it
    // gets cut.
    clientIni.Write("DVDA", "Patterns", "*@Sales@Acme,*@Sales@A" + others);
    const auto dialog = Open();
    dialog.Click(IDC_SUBSET);
    const auto subset = Window::Await("Search Subset");
    EXPECT_EQ(subset.Text(IDC_DESCRIPTION_PATTERN), "*");
    subset.Type(IDC_NAME_PATTERN, "*@sales@a");
    // The pattern is in the list already, apart from its case, so it can be deleted but not added.
    EXPECT_FALSE(subset.IsEnabled(IDC_ADD_PATTERN));
    subset.Click(IDC_DELETE_PATTERN);
    subset.Type(IDC_NAME_PATTERN, "*@*@Acme");
    EXPECT_FALSE(subset.IsEnabled(IDC_DELETE_PATTERN));
    subset.Click(IDC_ADD_PATTERN);
    subset.Click(IDC_PATTERN_TO_TOP);
    // Names are also filtered by description, which leaves just two people in the list below.
    subset.Type(IDC_DESCRIPTION_PATTERN, "Order*");
    subset.Screenshot("support-subset");
    subset.CloseWith(IDOK);

    EXPECT_THAT(Walk(list), ElementsAre("Olivia Hart@Sales@Acme", "Peter Novak@Sales@Acme"));
    // "*@Sales@A" was deleted, and "*@*@Acme" was added and moved to the top, while the rest kept
    // its order.
    EXPECT_EQ(clientIni.Text("DVDA", "Patterns"), "*@*@Acme,*@Sales@Acme" + others);
    EXPECT_TRUE(EventuallyPumping([&] { return dialog.Lines(IDC_ENTRY).front() == "*@*@Acme"; }));
    Finish(dialog, IDCANCEL);
}

TEST_F(Browsing, AMultipleSelectionGivesTheNamesThatFit)
{
    const std::string given = "Gone@Sales@Acme\r\nAnn@Sales@Acme";
    // The full answer takes 40 characters and a null, yet a buffer of 70 is expected to get one
    // name only. The dialog must therefore set aside more room for a name than these names use,
    // and it leaves out whole names instead of cutting one.
    for (const auto& [size, wanted] :
         {std::pair<size_t, std::string>{100, "Ann@Sales@Acme\r\n" + kFirstUser}, {70, "Ann@Sales@Acme"}, {40, ""}}) {
        const Fenced<char> names(size);
        base::CopyText({names.Get(), size}, given);
        // The dialog gets a pointer to this record, which is why it is declared before the
        // background run and outlives it.
        const VEV_BROWSE_RECORD record{TRUE, kPeople, "Members", "&Members:", &selected, names.Get(), size, session};
        const Background run([&] {
            DialogBoxParamA(GetModuleHandleA("ORXSUPR.DLL"), "MultiSelDlg", nullptr, BrowseDlgProc,
                            reinterpret_cast<LPARAM>(&record));
        });
        const auto dialog = Window::Await("Members");
        dialog.Focus(IDC_FOUND);
        dialog.Notify(IDC_FOUND, DLN_DBLCLK);
        // The name was already taken by the double click, so choosing again must not enter it
        // twice.
        dialog.Click(IDC_CHOOSE);
        dialog.Choose(IDC_CHOSEN, "Gone@Sales@Acme");
        // A double click on a chosen name removes it, and the selection passes to the name that is
        // left.
        dialog.Notify(IDC_CHOSEN, LBN_DBLCLK);
        EXPECT_THAT(dialog.SelectedLines(IDC_CHOSEN), ElementsAre("Ann@Sales@Acme"));
        dialog.Screenshot("support-browse-multiple");
        dialog.CloseWith(IDOK);
        EXPECT_EQ(names.Get(), wanted);
    }
}

TEST_F(Browsing, AConditionNarrowsTheListUntilTheQueryIsCancelled)
{
    MapDriveZ();
    const Texts bostonians{"Dana Kowalski@Sales@Acme", "Maya Rosen@Sales@Acme", "Noah Fischer@Sales@Acme"};
    for (const std::string& user : bostonians)
        SetAddress(user, "Boston");
    // Begins with the value searched for, so it would slip in if the exact match compared only the
    // beginning.
    SetAddress("Olivia Hart@Sales@Acme", "Boston Harbor");
    const auto dialog = Open();
    // Sets up the condition and returns the query window still open, so that the same steps can
    // end in Cancel or in OK.
    const auto narrow = [&] {
        dialog.Click(IDC_ATTRIBUTE_QUERY);
        const auto query = Window::Await("Attribute Query");
        const auto search = AddCondition(query, "Address");
        search.Choose(IDC_OPERATION, "Exact Match");
        search.Type(IDC_ENTRY, "Bo");
        search.Screenshot("support-attribute-search");
        // Looks up the values in use from the typed text on, which turns "Bo" into "Boston".
        search.Click(IDC_EXPAND);
        EXPECT_EQ(search.Text(IDC_ENTRY), "Boston") << "the first value in use from there on";
        search.Screenshot("support-attribute-search-values");
        search.CloseWith(IDOK);
        // The list narrows as soon as the condition is accepted, while the query window is still
        // open.
        ExpectCaret(bostonians.front());
        EXPECT_EQ(Walk(list), bostonians);
        query.Screenshot("support-attribute-query");
        return query;
    };
    // Cancel must drop the condition and bring back the full list, starting at the first user.
    narrow().CloseWith(IDCANCEL);
    EXPECT_THAT(Walk(list, VK_DOWN, 2), ElementsAre(kFirstUser, "Admin@Sales@Acme"));

    narrow().CloseWith(IDOK);
    dialog.Click(IDC_ATTRIBUTE_INFO);
    const auto info = Window::Await("Attributes:Dana Kowalski@Sales@Acme");
    info.Choose(IDC_ATTRIBUTES, "Address");
    info.Screenshot("support-attribute-info");
    info.Click(IDC_SHOW_VALUE);
    EXPECT_EQ(AnswerMessageBox(), "Boston");
    info.CloseWith(IDOK);

    dialog.Click(IDC_ATTRIBUTE_QUERY);
    const auto query = Window::Await("Attribute Query");
    // The condition outlived its window after OK. Changing it here must replace the old value and
    // load the list again.
    query.Click(IDC_SHOW_CONDITION);
    const auto search = Window::Await("Attribute Search");
    EXPECT_EQ(search.Text(IDC_ENTRY), "Boston");
    search.Type(IDC_ENTRY, "Boston Harbor");
    search.CloseWith(IDOK);
    ExpectCaret("Olivia Hart@Sales@Acme");
    query.Click(IDC_REMOVE_CONDITION);
    EXPECT_EQ(AnswerMessageBox(IDOK), "Removing Query on : Address");
    ExpectCaret(kFirstUser);
    EXPECT_FALSE(query.IsEnabled(IDC_SHOW_CONDITION));
    query.CloseWith(IDOK);
    Finish(dialog, IDCANCEL);
}

TEST_F(Browsing, AQueryTakesFiveConditionsOnDifferentAttributes)
{
    MapDriveZ();
    const auto dialog = Open();
    dialog.Click(IDC_ATTRIBUTE_QUERY);
    const auto query = Window::Await("Attribute Query");
    query.Click(IDC_ADD_CONDITION);
    EXPECT_EQ(AnswerMessageBox(), "Must select entry from \n\n Attributes:");
    AddCondition(query, "Address").CloseWith(IDOK);
    // The attribute just used is still selected, and a second condition on it is refused.
    query.Click(IDC_ADD_CONDITION);
    EXPECT_EQ(AnswerMessageBox(), "Query already exists on : Address(Same attribute)");

    query.Choose(IDC_COLLECTION, "General");
    for (const std::string& attribute : query.Lines(IDC_ATTRIBUTES)) {
        const auto search = AddCondition(query, attribute);
        // Expanding needs an index over the values, so the button depends on the attribute.
        EXPECT_EQ(search.IsEnabled(IDC_EXPAND), attribute == "Description") << "which alone has an index";
        search.CloseWith(IDOK);
    }
    // "Address" and the attributes of "General" make up the five. The selected attribute has a
    // condition already, but the limit is reported, so the limit must be tested first.
    query.Click(IDC_ADD_CONDITION);
    EXPECT_EQ(AnswerMessageBox(), "Not able to add query \n\nMaximum of 5 Queries");
    query.CloseWith(IDCANCEL);
    Finish(dialog, IDCANCEL);
}

TEST_F(Browsing, LookingAtAttributesDoesNotDisturbThePaging)
{
    MapDriveZ();
    AddUsers(50);
    clientIni.Write("DVDA", "Patterns", "User*@*@*");
    const auto dialog = Open();
    // Set once the dialog is open, so that the failures are meant for the attribute window and not
    // for the first load of names.
    lab.FailNext(kGetData, VEV_DVDA_NO_MATCH, {.times = 2});
    dialog.Click(IDC_ATTRIBUTE_INFO);
    const auto info = Window::Await("Attributes:");
    EXPECT_THAT(info.Lines(IDC_COLLECTION), ElementsAre("Contact", "General", "Login")) << "those of the category";
    info.Choose(IDC_ATTRIBUTES, "Telephone");
    for (const char* text : {"Net Error", "value not defined"}) {
        info.Click(IDC_SHOW_VALUE);
        EXPECT_EQ(AnswerMessageBox(), text);
    }
    info.CloseWith(IDCANCEL);

    // Looking up a value uses the same kind of request as loading names. If it moved the place
    // where the list reads on, the walk would skip or repeat some of the 50 users.
    const Texts names = Walk(list);
    EXPECT_EQ(names.size(), 50u);
    EXPECT_TRUE(std::ranges::is_sorted(names));
    Finish(dialog, IDCANCEL);
}

TEST_F(Browsing, AMissingViewFileIsExplained)
{
    MapDriveZ();
    // The views are read from this file, so renaming it is enough to make the query fail. It gets
    // its name back below, before the test ends.
    ASSERT_TRUE(MoveFileA("Z:\\messages\\orvex.avd", "Z:\\messages\\away.avd"));
    const auto dialog = Open();
    dialog.Click(IDC_ATTRIBUTE_QUERY);
    EXPECT_EQ(AnswerMessageBox(), "The attribute view file on drive Z: cannot be opened.");
    MoveFileA("Z:\\messages\\away.avd", "Z:\\messages\\orvex.avd");
    Finish(dialog, IDCANCEL);
}

TEST_F(Browsing, TheSearchListReportsOnlyItsOwnChanges)
{
    // The first run changes nothing but the default service and must return 0. The second changes
    // the search list and must return 1.
    const Background run([] {
        EXPECT_EQ(ConfigureDVDASearch(nullptr, "Dirvale Directory Assistance Subsets"), 0);
        EXPECT_EQ(ConfigureDVDASearch(nullptr, "Dirvale Directory Assistance Subsets"), 1);
    });
    auto dialog = Window::Await("Directory Assistance Search");
    dialog.Type(IDC_DEFAULT_SERVICE, "Assistance@Support@Acme");
    dialog.CloseWith(IDOK);

    dialog = Window::Await("Directory Assistance Search");
    EXPECT_EQ(dialog.Text(IDC_DEFAULT_SERVICE), "Assistance@Support@Acme");
    // Added patterns join the one that was there. Moving one to the head and deleting the old one
    // leaves the order checked below. The field keeps the pattern after each step except the
    // deletion.
    for (const auto& [pattern, button] : {std::pair{"*@Sales@Acme", IDC_ADD_PATTERN},
                                          {"*@Support@Acme", IDC_ADD_PATTERN},
                                          {"*@Support@Acme", IDC_PATTERN_TO_HEAD},
                                          {"*@*@*", IDC_DELETE_PATTERN}}) {
        dialog.Type(IDC_SEARCH_LIST, pattern);
        dialog.Click(button);
        EXPECT_EQ(dialog.Text(IDC_SEARCH_LIST) == pattern, button != IDC_DELETE_PATTERN) << pattern;
    }
    EXPECT_THAT(dialog.Lines(IDC_SEARCH_LIST), ElementsAre("*@Support@Acme", "*@Sales@Acme"));
    dialog.Screenshot("support-search-list");
    dialog.CloseWith(IDOK);
}

TEST_F(Browsing, AChangeOfTheSearchListThatCannotBeSavedIsExplained)
{
    const Background run([] { EXPECT_EQ(ConfigureDVDASearch(nullptr, "Subsets"), 0); });
    auto dialog = Window::Await("Directory Assistance Search");
    // Patterns are stored in one line with commas between them, so this one would come back as
    // two.
    dialog.Type(IDC_SEARCH_LIST, "A*,B*");
    dialog.Click(IDC_ADD_PATTERN);
    EXPECT_THAT(AnswerMessageBox(), EndsWith("cannot contain a comma."));

    // The handle shares the file for reading only, so nobody can open it for writing until the
    // reader is reset.
    base::FileHandle reader(
        CreateFileA("C:\\windows\\ORVEX.INI", GENERIC_READ, FILE_SHARE_READ, nullptr, OPEN_EXISTING, 0, nullptr));
    const std::string service = dialog.Text(IDC_DEFAULT_SERVICE);
    dialog.Type(IDC_SEARCH_LIST, "C*");
    dialog.Type(IDC_DEFAULT_SERVICE, "Other@Sales@Acme");
    // All three buttons have to report the failure, and OK must keep the dialog open.
    for (const int button : {IDC_ADD_PATTERN, IDC_DELETE_PATTERN, IDOK}) {
        dialog.Click(button);
        EXPECT_THAT(AnswerMessageBox(), StartsWith("The change could not be saved"));
    }
    reader.Reset();
    // A pattern that was not saved must not stay in the list as though it had been.
    EXPECT_THAT(dialog.Lines(IDC_SEARCH_LIST), testing::Not(testing::Contains("C*")));
    // With the old service back in place OK has nothing new to store, and the call returns 0.
    dialog.Type(IDC_DEFAULT_SERVICE, service);
    dialog.CloseWith(IDOK);
}

using FindingTheService = AdminTest;

TEST_F(FindingTheService, FollowsTheUsersProfile)
{
    // The line in the user's profile names a server. With S9, which gives no service, the search
    // goes on elsewhere unless /noalt forbids it, and a profile without the line finds the default
    // service. Switches work in either case and the server may be quoted, but a quote left open
    // ends in failure. /OFF right after the server switches assistance off, whereas the /off that
    // follows /NoAlt and a quoted server is expected to have no effect.
    const struct {
        const char* profile;
        int result;
        const char* service;
    } kCases[] = {
        {"!SetDVDA S2", 0, "Assistance@Support@Acme"},    {"!SetDVDA /NoAlt \"S2\" /off", 0, "Assistance@Support@Acme"},
        {"!SetDVDA S9 /ALT", 0, "Assistance@Sales@Acme"}, {"SETMAIL Mail@Sales@Acme", 0, "Assistance@Sales@Acme"},
        {"!SetDVDA S9 /noalt", VEV_DVDA_UNREACHABLE, ""}, {"!SetDVDA /noalt \"S2", VEV_DVDA_UNREACHABLE, ""},
        {"!SetDVDA S2 /OFF", VEV_DVDA_SWITCHED_OFF, ""},
    };
    for (const auto& [profile, result, service] : kCases) {
        SCOPED_TRACE(profile);
        ASSERT_EQ(VevSetDvProfile(lab::kAdministrator, profile, std::strlen(profile) + 1), VEV_OK);
        VEV_DVDA_SESSION session = nullptr;
        // The 42 is a mark: a failed search must leave the port as it was, and a successful one
        // must overwrite it.
        VEV_PORT port{{42}};
        char user[VEV_NAME_SIZE] = "";
        char found[VEV_NAME_SIZE] = "";
        EXPECT_EQ(VevGetDVDAService(&session, &port, user, found), result);
        // The user's name is filled in even when no service is found.
        EXPECT_STREQ(user, lab::kAdministrator);
        EXPECT_STREQ(found, service);
        EXPECT_EQ(session != nullptr, result == 0);
        EXPECT_EQ(port.bytes[0] == 42, result != 0);
        VevEndDvdaSession(session);
    }
}

} // namespace
} // namespace test
