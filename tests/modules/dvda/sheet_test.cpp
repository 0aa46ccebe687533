/*
 * Drives the property sheet as a user would and then looks at the service's stored attributes and
 * at the requests the lab has seen. A module host shows the sheet, window helpers find it by its
 * title, and message boxes have to be answered in the order in which they appear, because an open
 * one blocks the sheet. Most tests follow the path from a page through Apply or OK to the stored
 * bytes. Others make a request fail, log in without rights or use an old revision, and check that
 * the sheet says so and leaves stored values alone.
 */
#include "console/plugin/settings.h"
#include "lab/shared/host_calls.h"
#include "modules/framework/sheet_object.h"
#include "tests/modules/dvda/dvda_test.h"
#include "tests/modules/dvda/sheet_actions.h"
#include "tests/modules/module_host.h"
#include "tests/support/window_access.h"

#include <olectl.h>

namespace test {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Optional;
using testing::SizeIs;
using testing::StartsWith;

using Rows = std::vector<Texts>;

constexpr lab::Target kRevision{7, 39};
constexpr lab::Target kTestMembership{15, 9};
// 1033 is how the messages show VEV_DV_ACCESS_DENIED, the status that the tests inject.
constexpr char kNotStored[] = "could not be stored (error 1033)";
constexpr char kNotRead[] = "Error 1033 retrieving attribute.";

class DvdaSheet : public DvdaTest {
protected:
    DvdaSheet()
    {
        base::RegistryKey::Create(HKEY_CURRENT_USER, console::kModulesKey).WriteDword(console::kStatusIntervalValue, 0);
    }

    Window Open(const char* name, const char* tab = nullptr, int code = console::kDefaultPage)
    {
        // The title is built from the name passed in, so this does not find the sheet of a service
        // opened by its nickname. Tests that expect a message box before the sheet cannot use this
        // method either.
        host.Show("ShowProperties", name, code);
        const Window sheet = Window::Await("Dvda Properties of "s + name);
        if (tab)
            sheet.ShowTab(tab);
        return sheet;
    }

    /// Waits, since the page fills its list only after a dialog has gone.
    static void ExpectRows(const Window& sheet, UINT list, const Rows& rows)
    {
        // The result of the wait is ignored, because the comparison after it fails with both lists
        // printed, which says more than a timeout.
        EventuallyPumping([&] { return sheet.Rows(list) == rows; });
        EXPECT_EQ(sheet.Rows(list), rows);
    }

    /// `attributes` answers the question that the Attribute Collection page asks first.
    static void ExpectExport(const Window& sheet, const std::string& content, UINT attributes = 0)
    {
        // An older file has to go first, or the wait below would end at once and the old content
        // would be compared.
        DeleteFileA(kListFile);
        sheet.Click(IDC_WRITE_FILE);
        if (attributes)
            ChooseIn("Write Attributes", {attributes});
        ChooseFile("Save As");
        Await("the file", [] { return base::FileExists(kListFile); });
        EXPECT_EQ(base::ReadWholeFile(kListFile), content);
    }

    static void ChooseIn(const char* title, std::initializer_list<UINT> buttons)
    {
        const Window dialog = Window::Await(title);
        // These are clicks and not settings: a check box that is already on is turned off.
        for (const UINT button : buttons)
            dialog.Click(button);
        dialog.CloseWith(IDOK);
    }

    /// OK is refused once, with a message and without a notice, and then works.
    void CloseAfterFailure(const Window& sheet, lab::Target write, const char* message = kNotStored)
    {
        // Cleared so that the check for notices sees only what this attempt to close has sent.
        lab.ClearRequests();
        lab.FailNext(write, VEV_DV_ACCESS_DENIED);
        sheet.Click(IDOK);
        EXPECT_THAT(AnswerMessageBox(), HasSubstr(message));
        EXPECT_THAT(lab.Requests(kNotice), IsEmpty());
        // The fault applies to one request only, so the second OK succeeds without any further
        // change on the pages.
        sheet.CloseWith(IDOK);
    }

    /// Gives every page something to show, in forms that writing it back would change.
    void StoreOddities(const char* service)
    {
        // N stands before S, X is unknown and the last line has no end. Writing the parsed lists
        // back would alter each of these.
        Store(service, {1, 751}, "N=S2\nX=?\nS=S1");
        Store(service, {1, 710}, "I5.0F=Dr\nP0.1F=1\n");
        Store(service, {1, 740}, "A = 0  0 2\n");
        Store(service, {1, 742}, "JPN");
        // One text serves for settings of different kinds, so for some of them it is a strange
        // value.
        for (const uint32_t attribute : {13, 20, 21, 24, 30, 31, 32})
            Store(service, {5, attribute}, "7\nS1\n");
    }

    ModuleHost host{"ZELDVDA"};
};

TEST_F(DvdaSheet, LookingAtEveryPageChangesNothing)
{
    // At 70999 the satellite gets no Download / Enumerate page, though it has one in the tests
    // that leave the revision of S2 alone.
    lab.SetRevision("S2", 70999);
    const Texts common{"Summary", "Users", "Logs", "Inclusions", "Exclusions", "Rebuild / Schedule"};
    const std::pair<const char*, Texts> services[] = {
        {kMaster, {"Server List", "Attribute Collection", "Display", "Advanced", "Download / Enumerate"}},
        {kSatellite, {"Satellite Downloads", "Attribute Collection", "Display", "Advanced"}},
    };
    // Taken by value, because the common tabs are put in front of the list before it is compared.
    for (auto [service, tabs] : services) {
        StoreOddities(service);
        const StoredValues before = Everything(service);
        const Window sheet = Open(service);
        tabs.insert(tabs.begin(), common.begin(), common.end());
        EXPECT_EQ(sheet.Tabs(), tabs);
        // Showing a page makes it read its settings. Neither this nor the OK that follows may
        // count as a change.
        for (const std::string& tab : tabs)
            sheet.ShowTab(tab);
        EXPECT_FALSE(sheet.IsEnabled(kApplyButton));
        sheet.CloseWith(IDOK);
        EXPECT_EQ(Everything(service), before);
    }
    EXPECT_THAT(lab.Requests(kNotice), IsEmpty());
}

TEST_F(DvdaSheet, OpensForAutomationClientsOnThePageAskedFor)
{
    // The object is created by its registered name, so the module has to register itself first.
    ASSERT_EQ(host.Export<decltype(DllRegisterServer)>("DllRegisterServer")(), S_OK);
    const appfw::CDispatchDriver object(appfw::Connect("ZelDvda.DvdaPropertySheet"));
    for (const auto& page : {std::pair{2311, "Display"}, {2309, "Summary"}}) {
        // The call does not return before the sheet is closed, so another thread has to play the
        // user. Pages are asked for by number, 2311 for Display and 2309 for Summary.
        const Background user([&] {
            const Window sheet = Window::Await(kMaster);
            EXPECT_EQ(sheet.CurrentTab(), page.second);
            sheet.CloseWith(IDOK);
        });
        EXPECT_EQ(object.Call<int16_t>(1, std::string(kMaster), static_cast<int16_t>(page.first)), IDOK);
    }
}

TEST_F(DvdaSheet, StopsTheServiceAndStillStoresItsSettings)
{
    lab.Command("services.users", kMaster, kAnn);
    ASSERT_EQ(VevAddDvNickname("Names@Sales@Acme", kMaster), 0);
    // The service is opened through a nickname, yet the title and everything stored afterwards
    // carry its own name.
    host.Show("ShowProperties", "Names@Sales@Acme", 2303);
    const Window sheet = Window::Await("Dvda Properties of "s + kMaster);
    EXPECT_THAT(sheet.Column(IDC_USER_LIST), ElementsAre(kAnn));
    // The \xFC is a single Latin-1 byte and must come back unchanged in the stored pattern.
    sheet.Type(IDC_USER_PATTERN, "*@Z\xFCrich@Acme");

    sheet.ShowTab("Summary");
    EXPECT_EQ(sheet.Text(IDC_SUMMARY_TYPE), "Dirvale Directory Assistance Service");
    EXPECT_EQ(sheet.Text(IDC_SUMMARY_ROLE), "Dvda Master");
    EXPECT_EQ(sheet.Text(IDC_SUMMARY_START_STOP), "&Stop");
    // From here on nobody is there to receive a notice. The attributes can still be written, so
    // the later message is about the notice alone and the sheet closes all the same.
    sheet.Click(IDC_SUMMARY_START_STOP);
    EXPECT_EQ(sheet.Text(IDC_SUMMARY_START_STOP), "&Start");
    EXPECT_FALSE(sheet.IsVisible(IDC_SUMMARY_STARTED_LABEL));
    sheet.Type(IDC_SUMMARY_DESCRIPTION, "Head office");

    sheet.Click(IDOK);
    EXPECT_EQ(AnswerMessageBox(), "Failed to notify service of new configuration.");
    sheet.AwaitClosed();
    EXPECT_THAT(Stored(kMaster, {1, 750}), Optional(StartsWith("M=@@@@\nP=*@Z\xFCrich@Acme\nT0=0100\n")));
    EXPECT_THAT(Stored(kMaster, {0, 1}), Optional(StartsWith("Head office")));
}

TEST_F(DvdaSheet, StoresScheduleAndExclusionsOnAnOldServer)
{
    lab.SetRevision("S1", kOldRevision);
    // The master line in record 701 puts the configuration where this revision keeps it.
    Store(kMaster, {1, 701}, "M=@@@@\n");
    Store(kMaster, {5, 28}, "5:00-7:00");
    Window sheet = Open(kMaster, "Rebuild / Schedule");
    // With this field emptied no rebuild hour is left for any day, which Apply refuses before it
    // stores anything.
    sheet.Type(IDC_DAILY, "");
    sheet.Click(kApplyButton);
    EXPECT_EQ(AnswerMessageBox(), "You must rebuild at least once a week");
    // The single hour 3 fills all eight fields, T0 to T7, which is also why Saturday shows 3 when
    // the sheet is opened again.
    sheet.Type(IDC_DAILY, "3");
    sheet.Type(IDC_REBUILD_QUIET_START, "8");
    sheet.Type(IDC_REBUILD_QUIET_END, "18");
    // From 0 to 0 means no quiet period, so the 5:28 stored above is deleted and not rewritten as
    // "0:00-0:00".
    sheet.Type(IDC_ENUM_QUIET_START, "0");
    sheet.Type(IDC_ENUM_QUIET_END, "0");
    sheet.Screenshot("dvda_schedule");
    sheet.ShowTab("Exclusions");
    AddExclusion(sheet, "*", "TEMP", "ORG1");
    ExpectRows(sheet, IDC_EXCLUSIONS, {{"USERS", "*@TEMP@ORG1"}});
    CloseAfterFailure(sheet, kReplaceRecord);

    std::string header = "M=@@@@\nP=\nT0=0300\nT1=0300\nT2=0300\nT3=0300\nT4=0300\nT5=0300\nT6=0300\nT7=0300\nF=";
    // The header is filled with blanks to 199 bytes and the line end makes 200, so the exclusions
    // begin at a fixed place.
    header.resize(199, ' ');
    EXPECT_EQ(Stored(kMaster, {1, 701}), header + "\nXU=*@TEMP@ORG1\n\0\0"s);
    EXPECT_EQ(Stored(kMaster, {5, 24}), "8:00-18:00\0"s);
    EXPECT_EQ(Stored(kMaster, {5, 28}), std::nullopt);
    const lab::Bytes notice = lab.Requests(kNotice).at(0).body;
    // The notice contains zeros, so it is searched as a string with a length and not as a C
    // string.
    EXPECT_THAT(std::string(notice.begin(), notice.end()), HasSubstr("Acme\0\0\6"s));

    sheet = Open(kMaster, "Exclusions");
    EXPECT_EQ(sheet.Rows(IDC_EXCLUSIONS), (Rows{{"USERS", "*@TEMP@ORG1"}}));
    sheet.ShowTab("Rebuild / Schedule");
    EXPECT_EQ(sheet.Text(IDC_SATURDAY), "3");
}

TEST_F(DvdaSheet, SendsTheRequestsThatActAtOnce)
{
    // A rebuild request that is already waiting, which brings up an additional question further
    // down.
    Store(kMaster, {5, 10}, "Build");
    const Window sheet = Open(kMaster, "Rebuild / Schedule");
    lab.FailNext(kRebuild, VEV_DV_ACCESS_DENIED);
    sheet.Click(IDC_REBUILD_NOW);
    EXPECT_THAT(AnswerMessageBox(IDYES), EndsWith("DVDA Service Name: \"Assistance@Sales@Acme\""));
    // The first answer agrees to the rebuild, and the second closes the message about its failure.
    AnswerMessageBox();

    // Rebuilding from regenerated files takes another path: it stores an attribute and then has
    // the service stopped. Here the stop is refused, after both questions have been answered with
    // Yes.
    lab.FailNext(kAdminCommand, VEV_DV_ACCESS_DENIED);
    sheet.Click(IDC_FROM_REGENERATED);
    sheet.Click(IDC_REBUILD_NOW);
    EXPECT_THAT(AnswerMessageBox(IDYES), StartsWith("A rebuild attribute is already set."));
    EXPECT_THAT(AnswerMessageBox(IDYES), StartsWith("The service has to be stopped"));
    AnswerMessageBox();
    sheet.Click(IDC_HALT_REBUILD);
    sheet.Click(IDC_RESTART_ENUMERATION);

    StoredValues stored = Everything(kMaster);
    stored.erase("1:750");
    // Although the stop failed, 5:11 has taken the place of 5:10, so no two rebuild requests wait
    // side by side. The other two buttons each leave a single blank, under 5:22 and 5:23.
    EXPECT_EQ(stored, (StoredValues{{"5:11", "Build\0"s}, {"5:22", " \0"s}, {"5:23", " \0"s}}));
    // These requests go out at once and are no pending change of the sheet.
    EXPECT_FALSE(sheet.IsEnabled(kApplyButton));
}

TEST_F(DvdaSheet, ComposesExclusionsAndTheirExceptions)
{
    const Window sheet = Open(kMaster, "Exclusions");
    sheet.Click(IDC_NEW_ENTRY);
    Window dialog = Window::Await("Add New Exclusions");
    // The same pattern applied twice is listed twice, since the dialog does not look for
    // duplicates.
    for (int twice = 0; twice < 2; ++twice) {
        dialog.Click(IDC_EXCLUDE_NO_SPACES);
        dialog.Click(IDC_APPLY_PATTERN);
    }
    dialog.Choose(IDC_CLASS, "Print");
    dialog.Click(IDC_GROUP_LEVEL);
    dialog.Type(IDC_GROUP, "Temp*");
    // At group level the item is not needed, but both group and organization are.
    EXPECT_FALSE(dialog.IsEnabled(IDOK));
    dialog.Type(IDC_ORGANIZATION, "Acme");
    dialog.Click(IDC_APPLY_PATTERN);
    EXPECT_TRUE(dialog.HasFocus(IDC_ITEM));
    // Patterns that were applied are in the list already, so Cancel does not take them back.
    dialog.CloseWith(IDCANCEL);
    ExpectRows(sheet, IDC_EXCLUSIONS, {{"USERS", "NOSPACES"}, {"USERS", "NOSPACES"}, {"PRINT", "Temp*@Acme"}});

    sheet.Click(IDC_TO_EXCEPTIONS);
    sheet.Click(IDC_NEW_ENTRY);
    dialog = Window::Await("Add New Exceptions");
    EXPECT_FALSE(dialog.IsEnabled(IDC_EXCEPT_NO_SPACES));
    dialog.Choose(IDC_EXCEPTION_CLASS, "All");
    dialog.Click(IDC_EXCEPT_NUMBERS);
    dialog.Click(IDC_APPLY_PATTERN);
    // The chosen exclusion limits the classes of an exception to All and its own class.
    dialog.SelectRow(IDC_CHOSEN_EXCLUSION, "PRINT");
    EXPECT_THAT(dialog.Lines(IDC_EXCEPTION_CLASS), ElementsAre("All", "Print"));
    dialog.Choose(IDC_EXCEPTION_CLASS, "Print");
    dialog.Type(IDC_GROUP, "Temp1");
    dialog.Type(IDC_ORGANIZATION, "Acme");
    dialog.CloseWith(IDOK);
    ExpectRows(sheet, IDC_EXCEPTIONS, {{"ALL", "HASNUMBERS"}, {"PRINT", "Temp1@Acme"}});

    sheet.Click(kApplyButton);
    // An existing entry is selected in the other list, so there is no list for a new entry until
    // one is chosen, and the buttons that choose must be reachable with the Tab key.
    sheet.SelectRow(IDC_EXCLUSIONS, "USERS");
    EXPECT_FALSE(sheet.IsEnabled(IDC_NEW_ENTRY));
    EXPECT_TRUE(StyleOf(sheet.Item(IDC_TO_EXCLUSIONS).Handle()) & WS_TABSTOP);
    sheet.Click(IDC_REMOVE_ENTRY);
    // Both NOSPACES rows have gone, although the row was named once and Remove was clicked once.
    // The exceptions are untouched by that.
    ExpectExport(sheet, "EXCLUDE\nPRINT:Temp*@Acme\nEXCEPT\nALL:HASNUMBERS\nPRINT:Temp1@Acme\n");
    sheet.CloseWith(IDOK);
    EXPECT_THAT(Stored(kMaster, {1, 750}),
                Optional(EndsWith("\nF=INDEX1\nXP=Temp*@Acme\nEA=HASNUMBERS\nEP=Temp1@Acme\n\0\0"s)));
}

TEST_F(DvdaSheet, KeepsWithinWhatAnOldServerHolds)
{
    lab.SetRevision("S1", kOldRevision);
    Store(kMaster, {1, 701}, "M=@@@@\n");
    const Window sheet = Open(kMaster, "Exclusions");
    // The exclusions may cost 2871 in all, which is three records of 1024 bytes less the header of
    // 200 and one terminator. The long pattern costs 2862 and leaves 9. "123456" would cost 10 and
    // ends the import, so the shorter "1" after it is not taken either.
    Import(sheet, IDC_READ_FILE, "EXCLUDE\nALL:" + std::string(2871 - 4 - 9, 'x') + "\nALL:123456\nALL:1\n");
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("no room"));
    // "a@b@c" costs 5 and 4 more, exactly the 9 that were left, so the next exclusion has no room.
    AddExclusion(sheet, "a", "b", "c");
    ExpectRows(sheet, IDC_EXCEPTIONS, {});
    sheet.Click(IDC_NEW_ENTRY);
    const Window dialog = Window::Await("Add New Exclusions");
    dialog.Click(IDC_EXCLUDE_NUMBERS);
    dialog.Click(IDOK);
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("no room"));
    dialog.AwaitClosed();

    Import(sheet, IDC_READ_FILE, "<html>\n");
    EXPECT_EQ(AnswerMessageBox(), "The file holds no entries for these lists.");
    // A file without a usable entry leaves the lists as they were instead of emptying them.
    EXPECT_EQ(sheet.Rows(IDC_EXCLUSIONS).size(), 2u);

    sheet.ShowTab("Server List");
    // With "N=" and the line end this pattern takes 1024 bytes, so even a single letter cannot
    // follow. The text is then stored whole, and only the terminator is added.
    const std::string pattern(1024 - 3, 'S');
    Import(sheet, IDC_READ_FILE, "NOSERVERS\n" + pattern + "\nS\n");
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("maximum number of patterns"));
    sheet.CloseWith(IDOK);
    EXPECT_THAT(Stored(kMaster, {1, 703}), Optional(EndsWith("x\nXU=a@b@c\n\0"s)));
    // On this old revision the server lists are in record 725, while newer servers keep them in
    // attribute 751.
    EXPECT_EQ(Stored(kMaster, {1, 725}), "N=" + pattern + "\n\0"s);
}

TEST_F(DvdaSheet, EditsTheServerListsOfAMaster)
{
    const Window sheet = Open(kMaster, "Server List");
    // A double click adds the server to the list that is chosen at the start, the included one, so
    // the button then finds it there already.
    sheet.DoubleClickRow(IDC_KNOWN_SERVERS, "S1");
    sheet.Click(IDC_ADD_SERVER);
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("more than once"));
    // Selecting an entry leaves no list chosen for adding, which is why the next double click only
    // brings a message, until IDC_TO_EXCLUDED picks one.
    sheet.SelectRow(IDC_INCLUDED, "S1");
    sheet.DoubleClickRow(IDC_KNOWN_SERVERS, "S2");
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("select the list"));
    sheet.Click(IDC_TO_EXCLUDED);
    sheet.Click(IDC_ADD_SERVER);
    sheet.Click(kApplyButton);
    EXPECT_EQ(Stored(kMaster, {1, 751}), "S=S1\nN=S2\n\0"s);

    sheet.DoubleClickRow(IDC_EXCLUDED, "S2");
    const Window dialog = Window::Await("Pattern Edit");
    dialog.Type(IDC_PATTERN, "");
    dialog.Click(IDOK);
    // The dialog stays open after the refusal, so the pattern can be corrected in place.
    EXPECT_EQ(AnswerMessageBox(), "You can't add an empty pattern");
    dialog.Type(IDC_PATTERN, "FS*");
    dialog.CloseWith(IDOK);
    ExpectRows(sheet, IDC_EXCLUDED, {{"FS*"}});

    // A folder is in the way of the file.
    base::CreateFolders("C:\\kept.txt." +
                        std::string(base::Format("%lx", GetWindowThreadProcessId(sheet.Handle(), nullptr))) + ".tmp");
    sheet.Click(IDC_WRITE_FILE);
    ChooseFile("Save As", "C:\\kept.txt");
    EXPECT_THAT(AnswerMessageBox(), StartsWith("C:\\kept.txt"));

    CloseAfterFailure(sheet, kWriteAttribute);
    EXPECT_EQ(Stored(kMaster, {1, 751}), "S=S1\nN=FS*\n\0"s);
}

TEST_F(DvdaSheet, ChoosesTheSourcesOfASatellite)
{
    constexpr char kKinds[] = "Modify Download Information";
    Window sheet = Open(kSatellite, "Satellite Downloads");
    sheet.Choose(IDC_SOURCE_SERVERS, "S1");
    sheet.Click(IDC_ADD);
    // Names and inclusions are two kinds of download, and each kind is an entry of its own in what
    // is stored.
    ChooseIn(kKinds, {IDC_DOWNLOAD_NAMES, IDC_DOWNLOAD_INCLUSIONS});
    ExpectRows(sheet, IDC_SOURCES, {{"S1", "On", "On"}});

    sheet.ShowTab("Download / Enumerate");
    sheet.DoubleClickRow(IDC_AVAILABLE_SERVERS, "S1");
    ChooseIn(kKinds, {IDC_DOWNLOAD_NAMES});
    ExpectRows(sheet, IDC_DOWNLOADS, {{"S1", "On", "Off"}});
    sheet.Check(IDC_REBUILD_AFTER_DOWNLOAD);
    CloseAfterFailure(sheet, kWriteAttribute);
    // One source with both kinds makes two entries of 192 bytes.
    EXPECT_THAT(Stored(kSatellite, {1, 753}), Optional(SizeIs(2 * 192)));
    EXPECT_EQ(Stored(kSatellite, {5, 30}), "BUILD\nS1,s\n\0"s);

    sheet = Open(kSatellite, "Satellite Downloads");
    sheet.DoubleClickRow(IDC_SOURCES, "S1");
    ChooseIn(kKinds, {IDC_DOWNLOAD_INCLUSIONS});
    ExpectRows(sheet, IDC_SOURCES, {{"S1", "Off", "On"}});
    sheet.Click(IDC_REMOVE);
    sheet.Choose(IDC_SOURCE_SERVERS, "S2");
    sheet.Click(IDC_ADD);
    ChooseIn(kKinds, {IDC_DOWNLOAD_NAMES, IDC_DOWNLOAD_INCLUSIONS});
    // S2 is the satellite's own server. It cannot download names from there, but the inclusions
    // are still accepted, so the row stays with one kind.
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("from itself"));
    ExpectRows(sheet, IDC_SOURCES, {{"S2", "Off", "On"}});
    sheet.ShowTab("Download / Enumerate");
    EXPECT_TRUE(sheet.IsChecked(IDC_REBUILD_AFTER_DOWNLOAD));
    sheet.Click(IDC_WITHDRAW_ALL);
    sheet.CloseWith(IDOK);
    // Removing S1 does not delete its two entries from the stored list, and S2 with its inclusions
    // adds the third.
    EXPECT_THAT(Stored(kSatellite, {1, 753}), Optional(SizeIs(3 * 192)));
    // Withdrawing the requests deletes the attribute, even though the check box for the rebuild is
    // still set.
    EXPECT_EQ(Stored(kSatellite, {5, 30}), std::nullopt);
}

TEST_F(DvdaSheet, KeepsToTheTenSourcesOfAnOldServerAndOffADamagedList)
{
    lab.SetRevision("S2", kOldRevision);
    OpenService stored(kSatellite);
    // Nine entries leave room for one more out of ten, and S1 with both kinds would need two. Its
    // names are taken and its inclusions are not.
    for (int number = 1; number <= 9; ++number)
        stored.AddInfoEntryDV("Far" + std::to_string(number));
    ASSERT_EQ(stored.ControlArUpdate(), 0);

    Window sheet = Open(kSatellite, "Satellite Downloads");
    sheet.Choose(IDC_SOURCE_SERVERS, "S1");
    sheet.Click(IDC_ADD);
    ChooseIn("Modify Download", {IDC_DOWNLOAD_NAMES, IDC_DOWNLOAD_INCLUSIONS});
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("maximum of 10 sources"));
    sheet.SelectRow(IDC_SOURCES, "Far1");
    EXPECT_EQ(sheet.Rows(IDC_SOURCES).back(), (Texts{"S1", "On", "Off"}));
    // A removed source keeps its entry, so the limit of ten still holds and S2 is refused at once,
    // before it is asked for its kinds.
    sheet.Click(IDC_REMOVE);
    sheet.Choose(IDC_SOURCE_SERVERS, "S2");
    sheet.Click(IDC_ADD);
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("maximum of 10 sources"));
    sheet.CloseWith(IDOK);
    // A record takes five entries of 192 bytes, 960 of its 1024, so the second record of entries
    // is now full.
    EXPECT_THAT(Stored(kSatellite, {1, 732}), Optional(SizeIs(5 * 192)));

    // Record 730 comes before the entries. If it cannot be understood, adding is blocked even with
    // a server chosen, as storing would overwrite a list that was never read.
    Store(kSatellite, {1, 730}, "no header");
    sheet = Open(kSatellite, "Satellite Downloads");
    EXPECT_EQ(AnswerMessageBox(), "The download server list configuration obtained is corrupted");
    sheet.Choose(IDC_SOURCE_SERVERS, "S1");
    EXPECT_FALSE(sheet.IsEnabled(IDC_ADD));
}

TEST_F(DvdaSheet, StoresNothingForTheServiceThatHasGotTheName)
{
    const StoredValues other = Everything(kSatellite);
    const Window sheet = Open(kMaster, "Exclusions");
    // A change and a rebuild choice are made while the name still belongs to the master, so OK has
    // something to store later.
    AddExclusion(sheet, "*", "TEMP", "ORG1");
    sheet.ShowTab("Rebuild / Schedule");
    sheet.Click(IDC_FROM_REGENERATED);
    ASSERT_TRUE(OpenService(kMaster).RemoveDirvaleService(kMaster));
    // The name of the removed master now leads to the satellite. The sheet must notice that this
    // is a different service, both for the immediate requests and for OK.
    ASSERT_EQ(VevAddDvNickname(kMaster, kSatellite), 0);
    for (const UINT request : {IDC_HALT_REBUILD, IDC_RESTART_ENUMERATION, IDC_REBUILD_NOW}) {
        sheet.Click(request);
        // The error comes first, before any question about the rebuild is asked.
        EXPECT_THAT(AnswerMessageBox(), StartsWith("Error 1013 setting attribute."));
    }
    sheet.Click(IDOK);
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("could not be stored (error 1013)"));
    EXPECT_EQ(Everything(kSatellite), other);
    sheet.CloseWith(IDCANCEL);
}

TEST_F(DvdaSheet, AuthorizesAtMostFiftyServers)
{
    std::string servers;
    // With 49 names stored, S1 makes the fiftieth and S2 is left out.
    for (int number = 1; number <= 49; ++number)
        servers += "Far" + std::to_string(number) + '\n';
    Store(kMaster, {5, 32}, servers);
    const Window sheet = Open(kMaster, "Advanced");
    sheet.DoubleClickRow(IDC_UNAUTHORIZED, "S1");
    sheet.DoubleClickRow(IDC_UNAUTHORIZED, "S2");
    sheet.CloseWith(IDOK);
    // The servers are stored in the order of their texts, so Far9 is the last of the Far names,
    // after Far49.
    EXPECT_THAT(Stored(kMaster, {5, 32}), Optional(EndsWith("\nFar9\nS1\n\0"s)));
}

TEST_F(DvdaSheet, AsksAMasterToEnumerateServersAndGroups)
{
    Store(kMaster, {5, 31}, "BUILD\nS1\nS2\n");
    const Window sheet = Open(kMaster, "Download / Enumerate");
    // A double click on a request takes it back, so S1 is missing from the stored list.
    sheet.DoubleClickRow(IDC_ENUMERATIONS, "S1");
    sheet.Click(IDC_BY_GROUPS);
    EXPECT_EQ(sheet.Text(IDC_GROUP_PATTERN), "*@Acme");
    EXPECT_THAT(sheet.Column(IDC_AVAILABLE_GROUPS), Contains("Sales@Acme"));
    sheet.SelectRow(IDC_AVAILABLE_GROUPS, "Support@Acme");
    sheet.Type(IDC_GROUP_PATTERN, "Sup*@Acme");
    // A pattern takes effect when its field loses the focus. Support@Acme was selected before the
    // list was filled again, and Request still adds it.
    sheet.Focus(IDC_AVAILABLE_GROUPS);
    ExpectRows(sheet, IDC_AVAILABLE_GROUPS, {{"Support@Acme"}});
    sheet.Click(IDC_REQUEST);
    CloseAfterFailure(sheet, kWriteAttribute, "Error 1033 setting attribute.");
    EXPECT_EQ(Stored(kMaster, {5, 31}), "BUILD\nS2\nSupport@Acme\n\0"s);
}

TEST_F(DvdaSheet, StoresTheAdvancedSettings)
{
    Store(kMaster, {5, 21}, "1");
    Store(kMaster, {5, 20}, "600");
    const Window sheet = Open(kMaster, "Advanced");
    // With no list stored every server is authorized, shown as "*". The first server added
    // replaces the star and does not join it.
    EXPECT_THAT(sheet.Column(IDC_AUTHORIZED), ElementsAre("*"));
    // Each click reverses a box, so one that a stored value has switched on is switched off here.
    for (const UINT box : {IDC_FAST_TRANSFER, IDC_KANJI, IDC_STARTUP, IDC_TIME_STAMPS})
        sheet.Click(box);
    sheet.DoubleClickRow(IDC_UNAUTHORIZED, "S2");
    // The size is entered in units of 1024 bytes and stored as a 32-bit number of bytes. 4194304
    // times 1024 is 2 to the power of 32, one more than fits, so 4194303 is the limit.
    sheet.Type(IDC_LOG_SIZE, "4194304");
    sheet.Click(IDOK);
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("4194303"));
    sheet.Type(IDC_LOG_SIZE, "128");
    sheet.Click(kApplyButton);
    sheet.Type(IDC_TIMEOUT, "300");
    sheet.Screenshot("dvda_advanced");
    CloseAfterFailure(sheet, kWriteAttribute, "Error 1033 setting attribute.");

    StoredValues stored = Everything(kMaster);
    stored.erase("1:750");
    EXPECT_EQ(stored,
              (StoredValues{
                  {"5:0", "\x41\0\0\0"s}, {"5:13", "Block Mode On\0"s}, {"5:16", "\0\0\2\0"s}, {"5:32", "S2\n\0"s}}));
}

TEST_F(DvdaSheet, PassesNoNameToTheEditorThatCouldAddSwitches)
{
    constexpr char kEditor[] = "C:\\Tool box\\AttrEdit.exe";
    // Stands in for the editor, so that its command line is recorded. The folder has a blank in
    // its name to test the quoting of the path.
    PlaceRecorder(kEditor);
    base::RegistryKey::Create(HKEY_LOCAL_MACHINE, console::kAttributesKey).WriteString(console::record::kPath, kEditor);
    // Only calls after this number belong to the test.
    const size_t earlier = lab::HostCalls("run AttrEdit").size();
    // The first name closes the quotation marks and would add a switch of its own to the command
    // line.
    for (const char* name : {"x\" /d \"@Sales@Acme", kMaster}) {
        host.Show("ShowProperties", name, console::kDefaultPage);
        // This compares pointers, which works because the loop takes the very array kMaster.
        if (name != kMaster) {
            EXPECT_THAT(AnswerMessageBox(), EndsWith("The name does not exist"));
        }
        const Window sheet = Window::Await("Dvda Properties of "s + name);
        sheet.ShowTab("Advanced");
        sheet.Click(IDC_VIEW_STARTUP);
        sheet.CloseWith(IDCANCEL);
    }
    Await("the editor", [&] { return lab::HostCalls("run AttrEdit").size() > earlier; });
    // The first new call must be the one for kMaster. Had the name with the quotation marks
    // started the editor, its call would be found at this place.
    EXPECT_THAT(lab::HostCalls("run AttrEdit")[earlier], EndsWith(" /n\"Assistance@Sales@Acme\" /v:5 /a:2 /t:s"));
}

TEST_F(DvdaSheet, CollectsAttributesAndSetsTheSortingOrder)
{
    const Window sheet = Open(kMaster, "Attribute Collection");
    // The second line lacks its brackets. The message names it, but the entry from the first line
    // is kept, as the stored records show later.
    PlaceFile(kListFile, "USERS:<1:5>\r\nUSERS:1:6\r\n");
    sheet.Click(IDC_READ_FILE);
    ChooseIn("Read Attributes", {IDC_USE_DISPLAY});
    ChooseFile("Open");
    EXPECT_EQ(AnswerMessageBox(), "Cannot recognize attribute in line 2: bad syntax.");

    sheet.ShowTab("Display");
    EXPECT_THAT(sheet.SelectedLines(IDC_LOCATION), ElementsAre("USA"));
    AddSortKey(sheet, "Files", IDC_SECOND_BACK);
    sheet.Click(IDC_TO_IGNORE_FIELDS);
    sheet.Click(IDC_NEW_ENTRY);
    const Window dialog = Window::Await("Add A New Ignore Field");
    dialog.Choose(IDC_CLASS, "Nicks");
    dialog.Type(IDC_IGNORED_TEXT, "Dr");
    dialog.CloseWith(IDOK);
    sheet.Click(kApplyButton);
    StoredValues stored = Everything(kMaster);
    stored.erase("1:750");
    // The entry was read for display, so it is in 720 and 740, while the index record 741 is
    // written as an empty text. The location was not changed, so there is no 742.
    EXPECT_EQ(stored, (StoredValues{{"1:710", "P3.2B=0\nI5.0F=Dr\n\0"s},
                                    {"1:720", "A = 0 1 5\n\0"s},
                                    {"1:740", "A = 0 1 5\n\0"s},
                                    {"1:741", "\0"s}}));
    sheet.Choose(IDC_LOCATION, "DEU");

    sheet.ShowTab("Attribute Collection");
    sheet.Choose(IDC_ATTRIBUTE_CLASS, "Lists");
    sheet.Type(IDC_VENDOR, "-1");
    EXPECT_FALSE(sheet.IsEnabled(IDC_ADD));
    sheet.SelectNode(IDC_COLLECTIONS, {"List"});
    // The view names the attribute, and the double click takes its numbers, 0 and 206, for the
    // class chosen above.
    sheet.DoubleClickRow(IDC_VIEW_ATTRIBUTES, "List contact");
    ChooseIn("Displaying and Indexing", {IDC_DISPLAYING});
    ExpectRows(sheet, IDC_COLLECTED, {{"0", "206", "List contact", "On", "Off"}});
    sheet.Click(IDC_MODIFY);
    // Choosing indexing replaces displaying, so the entry moves from record 740 to 741 and the
    // export for the index contains it.
    ChooseIn("Displaying and Indexing", {IDC_INDEXING});
    ExpectExport(sheet, "LISTS:<0:206>\n", IDC_USE_INDEX);
    // The list shows the entries of the chosen class, so the class must be changed before 1:5 can
    // be selected and removed.
    sheet.Choose(IDC_ATTRIBUTE_CLASS, "Users");
    sheet.SelectRow(IDC_COLLECTED, "1");
    sheet.Click(IDC_REMOVE);
    CloseAfterFailure(sheet, kReplaceRecord);
    // The last displayed entry has gone, but the record stays as an empty text and is not deleted.
    EXPECT_EQ(Stored(kMaster, {1, 740}), "\0"s);
    EXPECT_EQ(Stored(kMaster, {1, 741}), "A = 1 0 206\n\0"s);
    EXPECT_EQ(Stored(kMaster, {1, 742}), "DEU\0"s);
}

TEST_F(DvdaSheet, SaysWhatItCouldNotReadAndLeavesThatAlone)
{
    StoreOddities(kMaster);
    const StoredValues before = Everything(kMaster);
    const Window sheet = Open(kMaster);
    // Each page is paired with a request that it makes while reading and a control that must then
    // be disabled, so that nothing unread can be overwritten.
    const std::tuple<const char*, lab::Target, UINT> pages[] = {
        {"Rebuild / Schedule", kDescribeAttribute, IDC_DAILY},
        {"Server List", kReadAttribute, IDC_READ_FILE},
        {"Attribute Collection", kReadRecord, IDC_READ_FILE},
        {"Display", kReadRecord, IDC_NEW_ENTRY},
        {"Advanced", kDescribeAttribute, IDC_FAST_TRANSFER},
        {"Download / Enumerate", kReadAttribute, IDC_WITHDRAW_ALL},
    };
    for (const auto& [tab, read, control] : pages) {
        lab.FailNext(read, VEV_DV_ACCESS_DENIED);
        sheet.ShowTab(tab);
        EXPECT_EQ(AnswerMessageBox(), kNotRead) << tab;
        // The page appears only after its message has been answered, so the tab is awaited before
        // its control is looked at.
        Await("the page", [&, tab = tab] { return sheet.CurrentTab() == tab; });
        EXPECT_FALSE(sheet.IsEnabled(control)) << tab;
    }
    // The pages that failed count as unread, and OK must not write their empty fields.
    sheet.CloseWith(IDOK);

    const Window again = Open(kMaster, "Users");
    // The first record read by the page succeeds and the second, that of the location, fails. The
    // whole page must then leave its values alone. Another tab is opened first so that Display has
    // not read anything yet.
    lab.FailNext(kReadRecord, VEV_DV_ACCESS_DENIED, {.skip = 1});
    again.ShowTab("Display");
    EXPECT_EQ(AnswerMessageBox(), kNotRead) << "the location";
    Await("the page", [&] { return again.CurrentTab() == "Display"; });
    again.CloseWith(IDOK);
    EXPECT_EQ(Everything(kMaster), before);
}

TEST_F(DvdaSheet, SaysWhyNothingCanBeChanged)
{
    // The group's server answers for its revision, and the service's own does not.
    const std::pair<lab::Target, uint32_t> failures[] = {{kRevision, 1}, {kTestMembership, 0}};
    for (const auto& [request, skip] : failures) {
        lab.FailNext(request, VEV_DV_ACCESS_DENIED, {.skip = skip});
        host.Show("ShowProperties", kMaster, console::kDefaultPage);
        EXPECT_THAT(AnswerMessageBox(), StartsWith("Not everything about this service could be read"));
        const Window sheet = Window::Await("Dvda Properties of "s + kMaster);
        sheet.ShowTab("Exclusions");
        // Without the revision it is not known where the configuration is kept, so this page has a
        // failed read of its own to report. In the other case it can be read but not changed.
        if (request == kRevision) {
            EXPECT_EQ(AnswerMessageBox(), kNotRead);
        }
        Await("the page", [&] { return sheet.CurrentTab() == "Exclusions"; });
        EXPECT_FALSE(sheet.IsEnabled(IDC_NEW_ENTRY));
        sheet.CloseWith(IDCANCEL);
    }

    constexpr lab::Target kListNames{15, 6};
    const Window sheet = Open(kMaster);
    // Here only the list of servers to choose from fails, so the page reports it and still
    // appears.
    lab.FailNext(kListNames, VEV_DV_BUSY);
    sheet.ShowTab("Server List");
    EXPECT_THAT(AnswerMessageBox(), StartsWith("The list of servers could not be read."));
    Await("the page", [&] { return sheet.CurrentTab() == "Server List"; });
}

TEST_F(DvdaSheet, OnlyShowsToThoseWhoAreNotAdministrators)
{
    StoreOddities(kMaster);
    // Stopped before the login changes, since the user who follows is not an administrator.
    ASSERT_TRUE(OpenService(kMaster).Stop());
    lab.LogIn(kAnn);
    const Window sheet = Open(kMaster, "Users");
    EXPECT_FALSE(sheet.IsEnabled(IDC_USER_LIST));
    sheet.ShowTab("Inclusions");
    EXPECT_TRUE(sheet.IsVisible(IDC_ADMINISTRATORS_ONLY));
    EXPECT_FALSE(sheet.IsVisible(IDC_ADD));
    sheet.ShowTab("Server List");
    // The double click must not count as an edit, and Remove stays disabled even with an entry
    // there to select.
    sheet.DoubleClickRow(IDC_INCLUDED, "S1");
    EXPECT_FALSE(sheet.IsEnabled(IDC_REMOVE_SERVER));
    // Writing a list to a file changes nothing on the service, so it remains possible. The
    // headings put S1 first, although the stored text began with the N line.
    ExpectExport(sheet, "SERVERS\nS1\nNOSERVERS\nS2\n");
    sheet.ShowTab("Attribute Collection");
    sheet.DoubleClickRow(IDC_COLLECTED, "0");
    // This looks once and does not wait, because no dialog is supposed to appear.
    EXPECT_FALSE(Window::Find("Displaying and Indexing"));
    sheet.CloseWith(IDOK);
}

} // namespace
} // namespace test
