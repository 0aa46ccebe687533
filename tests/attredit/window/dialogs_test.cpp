// Starting, choosing an attribute, and propagating its value.
#include "console/plugin/settings.h"
#include "orvex/services.h"
#include "platform/appfw/automation/com_ptr.h"
#include "platform/base/registry.h"
#include "tests/attredit/window/running_editor.h"

#include <ole2.h>

namespace attredit {
namespace {

constexpr char kOpenTitle[] = "Open attribute";

TEST_F(Editor, ANicknameIsScannedAndARecordOpened)
{
    Store(Integers({1, 2, 300}));
    Store({kBoolean, ""}, {9, 20});
    Launch("/nDirector@Sales@Acme");
    const Window open = Window::Await(kOpenTitle);
    EXPECT_THAT(open.ChildNodes(IDC_ATTRIBUTE_TREE, {kAnn}), ElementsAre("Contact", "General", "Login"));
    open.SelectNode(IDC_ATTRIBUTE_TREE, {kAnn, "Contact", "Telephone"});
    EXPECT_EQ(open.Text(IDC_ATTRIBUTE_NUMBER), "2");
    EXPECT_THAT(open.SelectedLines(IDC_OPEN_AS), ElementsAre("String attribute"));
    open.Type(IDC_ATTRIBUTE_NUMBER, "3");
    EXPECT_EQ(open.SelectedNode(IDC_ATTRIBUTE_TREE).back(), "Address");
    open.Screenshot("attribute_editor_open");

    open.Click(IDC_SCAN);
    const Window records = Window::Await("Attribute records containing data");
    const auto rows = records.Rows(IDC_RECORDS);
    EXPECT_THAT(rows.front(), ElementsAre("Address", "Building A, room 214", "0", "3"));
    EXPECT_THAT(rows.end()[-2], ElementsAre("<9:20>", "<TRUE>", "9", "20"));
    EXPECT_THAT(rows.back(), ElementsAre("<9:100>", "1, 2, 300", "9", "100"));
    records.SelectRow(IDC_RECORDS, "<9:100>");
    records.Screenshot("attribute_editor_records");
    records.CloseWith(IDOK);
    EXPECT_EQ(open.Text(IDC_VENDOR_NUMBER) + ':' + open.Text(IDC_ATTRIBUTE_NUMBER), "9:100");
    EXPECT_EQ(open.Text(IDC_STORED_SIZE), "3 integer(s)");
    open.CloseWith(IDC_OPEN);
    AwaitDocument();
    EXPECT_THAT(frame.Column(IDC_INTEGERS), ElementsAre("1", "2", "300"));
}

TEST_F(Editor, TheTypeOnTheCommandLineHoldsUntilTheObjectChanges)
{
    Launch("/n"s + kAnn + " /t:r");
    const Window open = Window::Await(kOpenTitle);
    open.Type(IDC_ATTRIBUTE_NUMBER, "1");
    EXPECT_EQ(open.Text(IDC_STORED_TYPE), "String attribute");
    EXPECT_THAT(open.SelectedLines(IDC_OPEN_AS), ElementsAre("Raw data attribute"));

    open.Type(IDC_OBJECT_NAME, "Nobody@Sales@Acme");
    open.Press(VK_RETURN);
    EXPECT_THAT(test::AnswerMessageBox(), testing::EndsWith("  Please try again."));
    // Not the former object.
    open.Click(IDC_OPEN);
    EXPECT_THAT(test::AnswerMessageBox(), testing::EndsWith("  Please try again."));
    open.Type(IDC_OBJECT_NAME, "Jos\xE9 \xC1lvarez@Sales@Acme");
    open.Press(VK_RETURN);
    test::Await("the new object", [&] { return open.HasFocus(IDC_ATTRIBUTE_TREE); });
    open.CloseWith(IDC_OPEN);
    AwaitDocument();
    EXPECT_THAT(frame.Text(), HasSubstr("Jos\xE9 \xC1lvarez@Sales@Acme - <0:1> : Description - String attribute"));

    const appfw::OleApartment apartment;
    CLSID id{};
    appfw::ComPtr<IDispatch> document;
    ASSERT_EQ(CLSIDFromProgID(L"AttrEdit.Document", &id), S_OK);
    EXPECT_EQ(CoCreateInstance(id, nullptr, CLSCTX_LOCAL_SERVER, IID_IDispatch, document.ReceiveUntyped()), S_OK);
}

TEST_F(Editor, AnAttributeThatCannotBeDescribedIsNotTakenForAMissingOne)
{
    Store({kString, "kept\0"s});
    Launch("/n"s + kAnn + " /t:b");
    const Window open = Window::Await(kOpenTitle);
    open.Type(IDC_VENDOR_NUMBER, "9");
    open.Type(IDC_ATTRIBUTE_NUMBER, "100");
    const auto failDescriptions = [this](VEV_STATUS status) {
        for (const lab::Target describe : {lab::Target{9004, 45}, lab::Target{9004, 60}})
            lab.FailNext(describe, status, {.times = 2});
    };
    failDescriptions(VEV_DV_BUSY);
    open.Click(IDC_SCAN);
    EXPECT_THAT(test::AnswerMessageBox(), HasSubstr("The list may be incomplete."));
    Window::Await("Attribute records containing data").CloseWith(IDCANCEL);
    lab.ClearFaults();

    failDescriptions(VEV_DV_NO_MEMORY);
    open.Click(IDC_OPEN);
    EXPECT_THAT(test::AnswerMessageBox(), Not(HasSubstr("You are opening")));

    Window::Await(kOpenTitle).Click(IDC_OPEN);
    EXPECT_THAT(test::AnswerMessageBox(IDNO), HasSubstr("opening a String attribute as a Boolean attribute."));
    const Window again = Window::Await(kOpenTitle);
    EXPECT_TRUE(again.HasFocus(IDC_OPEN_AS));
    again.CloseWith(IDC_OPEN);
    AwaitDocument();
    EXPECT_EQ(Shown(), "kept");
}

TEST_F(Editor, ABusyDirectoryDoesNotTakeTheAdministratorsRights)
{
    constexpr lab::Target kTestMembership{15, 9};
    Store({kString, "kept\0"s});
    for (const bool answers : {true, false}) {
        if (answers)
            lab.FailNext(kTestMembership, VEV_DV_BUSY);
        else
            lab.IgnoreNext(kTestMembership, {.times = 2});
        LaunchOn("");
        Window::Await(kOpenTitle).CloseWith(IDC_OPEN);
        AwaitDocument();
        EXPECT_EQ(frame.StatusPanes()[3], "Write");
        Exit();
    }
}

TEST_F(Editor, ALostAnswerIsNotCalledALackOfRights)
{
    constexpr lab::Target kAskRevision{7, 39};
    lab.IgnoreNext(kAskRevision, {.times = 4});
    Launch("/n\""s + kAnn + "\" /v:9 /a:250000 /t:s");
    EXPECT_THAT(test::AnswerMessageBox(), HasSubstr("not responding"));
    frame = Window::Await("Dirvale Attribute Editor");
    Exit();
}

TEST_F(Editor, AServiceCanBeEditedWhileItsServerIsDown)
{
    constexpr char kManuals[] = "Manuals@Support@Acme", kArchive[] = "Archive@Sales@Acme";
    {
        Session session;
        ASSERT_EQ(VevAddSvc(&session, kArchive, "", "S2", VEV_SVC_TYPE_PRINT, nullptr, false), VEV_OK);
    }
    lab.SetServerUp("S2", false);
    Start("/n"s + kManuals + " /t:s");
    Type("new");
    frame.Command(ID_FILE_SAVE);
    EXPECT_EQ(Stored(kSample, kManuals), Value(kString, "new\0"s));
    Exit();

    // Of one in a group on another server, the directory can say that she does not administer it.
    lab.LogIn(kAnn);
    Launch("/n"s + kArchive + " /v:9 /a:250000 /t:s");
    EXPECT_THAT(test::AnswerMessageBox(), HasSubstr("read access"));
    frame = Window::Await("Dirvale Attribute Editor");
    Exit();
}

TEST_F(Editor, AMissingLanguageLibraryStopsIt)
{
    const auto language = base::RegistryKey::Create(HKEY_LOCAL_MACHINE, console::kLanguageKey);
    language.WriteDword("LanguageID", LANG_KOREAN);
    Launch("");
    EXPECT_EQ(test::AnswerMessageBox(), "Failed to load the resource library - AttrKOR.dll\nGetLastError() = 126");
    language.DeleteValue("LanguageID");
    EXPECT_NE(program->ExitCode(), 0u);
    program.reset();
}

class Propagation : public Editor {
protected:
    void Open()
    {
        frame.Command(ID_PROPAGATE);
        dialog = Window::Await("Propagate attribute ");
    }

    void Add(const std::string& pattern) const
    {
        dialog.Type(IDC_TARGET_PATTERN, pattern);
        dialog.Click(IDC_ADD_TARGET);
    }

    Texts Targets() const { return dialog.Column(IDC_TARGETS); }

    Window dialog{nullptr};
};

TEST_F(Propagation, ASecondRunWritesOnlyTheTargetThatFailed)
{
    const Texts team{"Vera Petrova@Support@Acme", "Walter Kim@Support@Acme", "Ximena Ruiz@Support@Acme"};
    const Value value{kString, "new\0"s};
    Store(value);
    Store(Integers({7}), kSample, team[0].c_str());
    Start("");
    Open();
    Add("Hotline@Support@Acme");
    ASSERT_EQ(Targets(), team);

    lab.FailNext(kWriteAttribute, VEV_DV_ACCESS_DENIED, {.skip = 2});
    dialog.Click(IDC_PROPAGATE);
    test::Await("the run to end", [&] {
        return !dialog.Column(IDC_TARGETS, 1)[2].empty() && dialog.Text(IDC_PROPAGATE) == "&Propagate";
    });
    EXPECT_THAT(dialog.Column(IDC_TARGETS, 1), ElementsAre("Completed.", "Completed.", Not(HasSubstr("Completed"))));
    EXPECT_TRUE(dialog.HasFocus(IDC_TARGETS)) << "a second Space must not cancel the run";
    dialog.Screenshot("attribute_editor_propagate");
    EXPECT_EQ(Stored(kSample, team[2].c_str()), kAbsent);

    lab.ClearRequests();
    dialog.Type(IDC_TARGET_PATTERN, "Sam");
    dialog.Click(IDC_PROPAGATE);
    test::Await("the name that was not added", [&] { return dialog.HasFocus(IDC_TARGET_PATTERN); });
    dialog.CloseWith(IDC_DONE);
    EXPECT_EQ(lab.Requests(kWriteAttribute).size(), 1u);
    for (const std::string& user : team)
        EXPECT_EQ(Stored(kSample, user.c_str()), value) << user;
}

TEST_F(Propagation, ATargetThatGotAPartIsNotCalledUnchanged)
{
    Store({kRaw, std::string(10'000, 'x')});
    Start("");
    Open();
    Add("Vera Petrova@Support@Acme");
    lab.FailNext(kWriteAttribute, VEV_DV_ACCESS_DENIED, {.skip = 1});
    lab.FailNext(kDeleteAttribute, VEV_DV_ACCESS_DENIED);
    dialog.Click(IDC_PROPAGATE);
    test::Await("the run to end", [&] { return dialog.Text(IDC_PROPAGATE) == "&Propagate"; });
    EXPECT_THAT(dialog.Column(IDC_TARGETS, 1), ElementsAre(HasSubstr("A part of the value may have been")));
    dialog.CloseWith(IDC_DONE);
}

TEST_F(Propagation, NamesStandForTheObjectsOfTheDocumentsKind)
{
    // The two lists then hold each other.
    Session session;
    ASSERT_EQ(VevAddSDvMember(&session, "Managers@Sales@Acme", "Export@Sales@Acme"), 0);
    ASSERT_EQ(VevAddSDvMember(&session, "Maya Rosen@Sales@Acme[boss]", "Export@Sales@Acme"), 0);
    Start("/t:r");
    Open();
    Add("Docs@Sales@Acme");
    EXPECT_EQ(dialog.Text(IDC_TARGET_PATTERN), "");
    EXPECT_TRUE(dialog.HasFocus(IDC_TARGET_PATTERN));
    Add("Managers@Sales@Acme");
    Add("Vera*@Support@Acme");
    Add("Director@Sales@Acme");
    EXPECT_THAT(Targets(), testing::UnorderedElementsAre(kAnn, "Henrik Lund@Sales@Acme", HasSubstr("lvarez"),
                                                         "Keiko Tanaka@Sales@Acme", "Maya Rosen@Sales@Acme",
                                                         "Sam Delgado@Support@Acme", "Vera Petrova@Support@Acme"));
    dialog.Click(IDC_REMOVE_TARGET);
    EXPECT_EQ(Targets().size(), 6u);
    EXPECT_TRUE(dialog.HasFocus(IDC_TARGETS)) << "the next Space must not press Propagate";
    Add("Support@Acme");
    EXPECT_THAT(Targets(), testing::Contains("Walter Kim@Support@Acme"));
    dialog.CloseWith(IDC_DONE);
    Exit();

    Start("/nSales@Acme /t:r");
    Type("0: 41");
    frame.Command(ID_FILE_SAVE);
    Open();
    Add("Support@Acme");
    EXPECT_THAT(Targets(), ElementsAre("Support@Acme"));
    Add("Acme");
    EXPECT_THAT(Targets(), testing::Contains("Sales@Acme"));
    dialog.CloseWith(IDC_PROPAGATE);
    EXPECT_EQ(Stored(kSample, "Support@Acme", VEV_CLASS_GROUP), Value(kRaw, "A"));
}

TEST_F(Propagation, APatternStandsForTheNamesThatMatchIt)
{
    Start("/t:r");
    Open();
    const std::pair<const char*, size_t> cases[] = {
        {"Ann@*@Acme", 1}, {"Sam*@S*@*", 2}, {"*@Support@*", 12}, {"Sales@*", 28}, {"*@*@*", 28}};
    for (const auto& [pattern, targets] : cases) {
        Add(pattern);
        EXPECT_EQ(Targets().size(), targets) << pattern;
    }
    dialog.CloseWith(IDC_DONE);
}

} // namespace
} // namespace attredit
