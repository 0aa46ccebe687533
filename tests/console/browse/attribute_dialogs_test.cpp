/*
 * Works the windows for finding names by attribute and for viewing a name's attributes, through
 * their real controls. A test starts the browse dialog on a thread of its own with SingleSelect,
 * opens one of the two windows from it, and walks that window's tree with the helpers below.
 * Attributes are written through the fixture's session, apart from the dialog. A page of the name
 * list holds seven lines, which is why a full list counts as 7.
 */
#include "orvex/attribute_views.h"
#include "platform/appfw/tree_control.h"
#include "tests/console/browse/browse_test.h"

#include <numeric>
#include <set>

namespace {

using namespace test;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

using BrowseAttributes = BrowseTest;

constexpr char kAnn[] = "Ann@Sales@Acme";
constexpr VEV_ATTR_ID kPhone{0, 2};

Window OpenFind(const Window& browser)
{
    browser.Click(IDC_FIND_BY_ATTRIBUTE);
    return Window::Await("Find By Attribute");
}

Window OpenView(const Window& browser, const char* prefix)
{
    browser.Type(IDC_SEARCH_FOR, prefix);
    browser.Click(IDC_VIEW_ATTRIBUTES);
    return Window::Await("View Attributes");
}

/// Returns the pattern that was offered.
std::string EnterPattern(const Window& find, const char* collection, const char* attribute, const char* pattern,
                         UINT key = VK_RETURN)
{
    const appfw::CTreeCtrl tree(find.Item(IDC_PATTERN_TREE).Handle());
    find.ExpandNode(IDC_PATTERN_TREE, {"Users", collection});
    // Expanding the attribute itself starts a label edit for its pattern. The editor is a window
    // that lasts only as long as the edit, hence the waits on both sides.
    find.ExpandNode(IDC_PATTERN_TREE, {"Users", collection, attribute});
    Await("the pattern's edit", [&] { return tree.LabelEditor(); });
    const appfw::CWnd editor(tree.LabelEditor());
    const std::string offered = editor.GetText();
    editor.SetText(pattern);
    // Enter keeps the pattern and Escape drops it.
    find.Press(key);
    Await("the end of the edit", [&] { return !tree.LabelEditor(); });
    return offered;
}

// The numeric keypad's minus collapses the selected node. The node must then have no children
// left, so that the next expansion fills it anew.
void Collapse(const Window& dialog, UINT tree, const Texts& path)
{
    dialog.SelectNode(tree, path);
    dialog.Item(tree).Send(WM_KEYDOWN, VK_SUBTRACT);
    EXPECT_THAT(dialog.ChildNodes(tree, path), IsEmpty());
}

std::string ValueOf(const Window& view, const char* name, const char* collection, const char* attribute)
{
    view.ExpandNode(IDC_VALUE_TREE, {name, collection});
    view.ExpandNode(IDC_VALUE_TREE, {name, collection, attribute});
    // The value is the attribute's first child; at() throws where there is none, which fails the
    // test.
    return view.ChildNodes(IDC_VALUE_TREE, {name, collection, attribute}).at(0);
}

TEST_F(BrowseAttributes, PatternNarrowsTheList)
{
    SetText("Maya Rosen@Sales@Acme", kPhone, "555 0101");
    SetText("Walter Kim@Support@Acme", kPhone, "555 0177");
    SingleSelect call;
    const auto browser = call.Dialog();
    const auto find = OpenFind(browser);
    EXPECT_THAT(find.ChildNodes(IDC_PATTERN_TREE, {"Users"}),
                ElementsAre("Contact", "General", "Typed", "X1", "X2", "X3", "X4", "X5", "X6", "X7", "X8", "X9"));

    EnterPattern(find, "Contact", "Address", "Building*", VK_ESCAPE);
    EnterPattern(find, "Contact", "Phone", "777*");
    EXPECT_THAT(find.ChildNodes(IDC_PATTERN_TREE, {"Users", "Contact", "Address"}), IsEmpty());
    Collapse(find, IDC_PATTERN_TREE, {"Users", "Contact"});
    // Phone's earlier pattern is offered although its branch was collapsed in between, so patterns
    // outlive the nodes that show them. The new one replaces it: 777* fitted neither number, while
    // 555* fits 555 0101 and 555 0177 but not the +1 555 0142 that Ann has.
    EXPECT_EQ(EnterPattern(find, "Contact", "Phone", "555*"), "777*");
    find.Screenshot("browse_find");
    find.CloseWith(IDOK);
    Await("two names", [&] { return browser.Lines(IDC_RESULTS).size() == 2; });
    EXPECT_THAT(browser.Lines(IDC_RESULTS), ElementsAre("Maya Rosen@Sales@Acme", "Walter Kim@Support@Acme"));

    OpenFind(browser).CloseWith(IDCANCEL);
    Await("all names", [&] { return browser.Lines(IDC_RESULTS).size() == 7; });
}

TEST_F(BrowseAttributes, FivePatternsAreTheLimit)
{
    SingleSelect call;
    const auto browser = call.Dialog();
    const auto find = OpenFind(browser);
    for (const char* attribute : {"Binary", "Numbers", "Flag", "Encoded", "Text"})
        EnterPattern(find, "Typed", attribute, "nothing");
    // Merely expanding a sixth attribute meets the limit. EnterPattern would wait here for an
    // edit, so the node is expanded directly.
    find.ExpandNode(IDC_PATTERN_TREE, {"Users", "Typed", "Spare"});
    EXPECT_EQ(AnswerMessageBox(), "No more than 5 attribute search criteria can be specified.");

    find.CloseWith(IDOK);
    EXPECT_EQ(AnswerCaptionedMessageBox(IDCANCEL).caption, "No names match criteria");
    Await("all names", [&] { return browser.Lines(IDC_RESULTS).size() == 7; });
}

TEST_F(BrowseAttributes, ValuesAreWordedForTheirType)
{
    uint32_t numbers[150];
    std::iota(std::begin(numbers), std::end(numbers), 5);
    SetAttribute(kAnn, {9, 1}, VEV_ATTR_BINARY, "abc\x80", 4);
    SetAttribute(kAnn, {9, 2}, VEV_ATTR_INTEGER, numbers, std::size(numbers));
    SetAttribute(kAnn, {9, 3}, VEV_ATTR_BOOLEAN, "\1", 1);
    SetAttribute(kAnn, {9, 4}, VEV_ATTR_ASN1, "0", 1);
    // The scan must get past a page that ends among the attributes of vendor 0.
    for (uint32_t number = 300; number < 330; ++number)
        SetText(kAnn, {0, number}, "filler");

    SingleSelect call;
    const auto browser = call.Dialog();
    const auto view = OpenView(browser, "ann");
    EXPECT_EQ(ValueOf(view, kAnn, "Contact", "Phone"), "+1 555 0142");
    view.Screenshot("browse_view");
    EXPECT_EQ(ValueOf(view, kAnn, "Typed", "Text"), "( Value not defined or available )");
    // The row has room for 16 bytes at three characters each. Four bytes fill 12 of the 48
    // characters, leaving 36 blanks; on the right, 0x80 and the 12 absent bytes become 13 dots
    // after abc.
    EXPECT_EQ(ValueOf(view, kAnn, "Typed", "Binary"),
              "61 62 63 80 " + std::string(36, ' ') + "> abc............. <  |  ");
    EXPECT_EQ(ValueOf(view, kAnn, "Typed", "Flag"), "TRUE");
    EXPECT_THAT(ValueOf(view, kAnn, "Typed", "Encoded"), testing::StartsWith("ASN1: 30 "));
    EXPECT_THAT(ValueOf(view, kAnn, "Typed", "Numbers"), testing::AllOf(testing::StartsWith("5, 6, 7, "), SizeIs(99)));

    SetText(kAnn, kPhone, "+1 555 0199");
    // A value is read when its node is expanded, so the change is looked for only after
    // collapsing.
    Collapse(view, IDC_VALUE_TREE, {kAnn, "Contact", "Phone"});
    EXPECT_EQ(ValueOf(view, kAnn, "Contact", "Phone"), "+1 555 0199");

    view.Send(WM_SYSCOMMAND, IDM_HISTORY);
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("by Ann@Sales@Acme at 05:00:00 on Wednesday, January 01, 1997"));

    EXPECT_FALSE(view.IsEnabled(IDC_SCAN));
    // The button is disabled, yet its command works when sent directly.
    view.Command(IDC_SCAN);
    const auto data = Window::Await("Attribute records containing data");
    data.Screenshot("browse_attribute_data");
    EXPECT_THAT(data.Rows(IDC_ATTRIBUTE_DATA), Contains(ElementsAre("Phone", "+1 555 0199", "0", "2")));
    // Of the numbers 5 to 154 the list shows the first 100, so it ends in 104. The last two
    // columns are the attribute's vendor and number.
    EXPECT_THAT(data.Rows(IDC_ATTRIBUTE_DATA), Contains(ElementsAre("Numbers", testing::EndsWith(", 104"), "9", "2")));
}

TEST_F(BrowseAttributes, ListsAreReadAsLists)
{
    SingleSelect call(browse::CategoryWord(VEV_DVDA_LISTS));
    const auto view = OpenView(call.Dialog(), "export");
    EXPECT_EQ(ValueOf(view, "Export@Sales@Acme", "General", "Description"), "Export sales team");
}

TEST_F(BrowseAttributes, TheNextUserReadsOnASessionOfTheirOwn)
{
    constexpr lab::Target kDescribe{9004, 45};
    constexpr size_t kSessionIdSize = 4;
    std::set<lab::Bytes> sessions;
    for (const char* user : {lab::kAdministrator, "Maya Rosen@Sales@Acme"}) {
        lab.LogIn(user);
        SingleSelect call;
        const auto browser = call.Dialog();
        EXPECT_EQ(ValueOf(OpenView(browser, "ann"), kAnn, "Contact", "Phone"), "+1 555 0142");
        // The last describe request comes from the view just opened, and its body begins with the
        // session's identifier. Equal ones would collapse in the set, so two entries mean two
        // sessions.
        const lab::Bytes request = lab.Requests(kDescribe).back().body;
        sessions.emplace(request.begin(), request.begin() + kSessionIdSize);
    }
    EXPECT_THAT(sessions, SizeIs(2));
}

TEST_F(BrowseAttributes, ViewFileOfAnotherOwnerStaysOpen)
{
    // The test opens a view file first, so the dialog cannot open its own and reports 1205.
    // Closing the file must still succeed after the dialog has been cancelled, which shows that
    // the dialog did not close a file it had not opened.
    ASSERT_EQ(VevOpenAvdFile(&session, kManyViews, nullptr, 0), VEV_OK);
    SingleSelect call;
    const auto browser = call.Dialog();
    browser.Click(IDC_VIEW_ATTRIBUTES);
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("(C:\\Lab\\many_views.avd), due to the following error: 1205"));
    browser.CloseWith(IDCANCEL);
    EXPECT_EQ(VevCloseAvdFile(), VEV_OK);
}

} // namespace
