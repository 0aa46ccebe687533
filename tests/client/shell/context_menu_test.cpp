/*
 * Checks a shell menu extension for network entries at three levels: the COM exports of its
 * library, the menu item with its texts, and the "Search Patterns" dialog that its command opens.
 * The fixture keeps an OLE apartment open throughout a test and hands out a new handler, made for
 * an empty selection, on each call. The dialog test runs the command in the background while it
 * works the window, and then compares the setting in ORVEX.INI with what was typed.
 */
#include "client/shell/class_ids.h"
#include "client/shell/common/selection.h"
#include "client/shell/context_menu/resources/resource_ids.h"
#include "lab/hosts/shell/shell_host.h"
#include "orvex/dvda.h"
#include "platform/base/library.h"
#include "platform/base/profile_file.h"
#include "platform/base/strings.h"
#include "tests/support/lab_test.h"
#include "tests/support/message_boxes.h"
#include "tests/support/window_driver.h"

#include <gmock/gmock.h>
#include <winnetwk.h>

namespace test {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class NetworkMenu : public LabTest {
protected:
    static appfw::ComPtr<IContextMenu> Handler() { return lab::MenuHandlerFor({}); }

    static void RunCommand()
    {
        CMINVOKECOMMANDINFO command{.cbSize = sizeof command};
        EXPECT_EQ(Handler()->InvokeCommand(&command), S_OK);
    }

    const appfw::OleApartment apartment;
};

TEST_F(NetworkMenu, LibraryServesItsOwnClassAndCountsItsObjects)
{
    const base::Library library(LoadLibraryA("ORXCMH.DLL"));
    // Both exports are looked up by ordinal, so a renumbered export table fails here even when the
    // names stay the same.
    const auto getClassObject = base::FindExport<decltype(DllGetClassObject)>(library.Get(), MAKEINTRESOURCEA(2));
    const auto canUnload = base::FindExport<decltype(DllCanUnloadNow)>(library.Get(), MAKEINTRESOURCEA(1));
    appfw::ComPtr<IClassFactory> factory;
    EXPECT_EQ(getClassObject(shell::kPropertySheetClass, IID_IClassFactory, factory.ReceiveUntyped()),
              CLASS_E_CLASSNOTAVAILABLE);
    ASSERT_EQ(getClassObject(shell::kContextMenuClass, IID_IClassFactory, factory.ReceiveUntyped()), S_OK);

    appfw::ComPtr<IContextMenu> menu;
    // The factory merely serves as a handy outer object that is not null; asking for aggregation
    // at all must be refused.
    EXPECT_EQ(factory->CreateInstance(factory.Get(), IID_IUnknown, menu.ReceiveUntyped()), CLASS_E_NOAGGREGATION);
    EXPECT_EQ(factory->CreateInstance(nullptr, IID_IShellPropSheetExt, menu.ReceiveUntyped()), E_NOINTERFACE);
    ASSERT_EQ(factory->CreateInstance(nullptr, IID_IContextMenu, menu.ReceiveUntyped()), S_OK);
    // COM identity: asking for IUnknown through another interface of the object must lead back to
    // the same pointer.
    EXPECT_EQ(menu.As<IShellExtInit>().As<IUnknown>().Get(), menu.Get());
    // The factory goes first, so that the menu alone accounts for the S_FALSE that follows.
    factory.Reset();
    EXPECT_EQ(canUnload(), S_FALSE);
    menu.Reset();
    EXPECT_EQ(canUnload(), S_OK);
}

TEST_F(NetworkMenu, HasItsItemOnlyForASoundTopLevelEntry)
{
    using lab::NetResourceBytes;
    using lab::SelectNetResource;
    const std::string root = NetResourceBytes(RESOURCEDISPLAYTYPE_ROOT, "abc");
    // The number is the count of items expected. Three cases damage the good root entry: cut to 20
    // bytes, its last byte changed, and the provider field filled with 0xF0.
    const std::pair<lab::Selection, int> cases[] = {
        {SelectNetResource(root), 1},
        {SelectNetResource(NetResourceBytes(RESOURCEDISPLAYTYPE_NETWORK, "")), 1},
        {SelectNetResource(NetResourceBytes(RESOURCEDISPLAYTYPE_NETWORK, "", "Another")), 0},
        {SelectNetResource(NetResourceBytes(RESOURCEDISPLAYTYPE_SHARE, "\\\\Dirvale\\Docs")), 0},
        {SelectNetResource(root.substr(0, 20)), 0},
        {SelectNetResource(root.substr(0, root.size() - 1) + 'd'), 0},
        {SelectNetResource(std::string(root).replace(offsetof(shell::NetResourceBlock, provider), 4, 4, '\xF0')), 0},
        {lab::SelectFile("C:\\"), 0},
        {{}, 0},
    };
    for (const auto& each : cases) {
        const base::MenuHandle menu(CreatePopupMenu());
        // The handler may use the ids from 7 to 99 and returns its highest id offset plus one. One
        // item at offset 0 therefore gives 1 and has the id 7.
        EXPECT_EQ(lab::MenuHandlerFor(each.first)->QueryContextMenu(menu.Get(), 0, 7, 99, CMF_NORMAL), each.second)
            << "case " << &each - cases;
        EXPECT_EQ(GetMenuItemID(menu.Get(), 0) == 7, each.second == 1);
    }
}

TEST_F(NetworkMenu, WordsItsCommandAsAskedAndWithinTheBuffer)
{
    char narrow[] = "xxxxxxx";
    EXPECT_EQ(Handler()->GetCommandString(0, GCS_VALIDATEA, nullptr, narrow, 4), S_OK);
    EXPECT_EQ(Handler()->GetCommandString(1, GCS_VERBA, nullptr, narrow, 4), E_INVALIDARG);
    EXPECT_STREQ(narrow, "xxxxxxx");
    // Room for four characters means three letters and the null, which is just "Add".
    EXPECT_EQ(Handler()->GetCommandString(0, GCS_VERBA, nullptr, narrow, 4), S_OK);
    EXPECT_STREQ(narrow, "Add");
    wchar_t wide[32];
    // The interface takes char* for wide texts too, hence the cast; the size counts characters and
    // not bytes.
    EXPECT_EQ(Handler()->GetCommandString(0, GCS_HELPTEXTW, nullptr, reinterpret_cast<char*>(wide), 32), S_OK);
    EXPECT_STREQ(wide, L"Add a Pattern");
}

TEST_F(NetworkMenu, KeepsThePatternsThatTheToolkitReads)
{
    const base::ProfileFile settings("ORVEX.INI");
    const auto stored = [&] { return settings.Text("DVDA", "patterns", "missing"); };
    // The 201 patterns make 3304 characters, so a short fixed buffer anywhere on the way would cut
    // the list and fail the comparison below.
    std::string many = "*@Support@Acme";
    for (int number = 0; number < 200; ++number)
        many += base::Format(",*@Branch%d@Acme", number);
    settings.Write("DVDA", "patterns", many);
    {
        const Background shell(RunCommand);
        const Window dialog = Window::Await("Search Patterns");
        for (const char* refused :
             {"*@Acme", "Ann@Sales@Acme", "*@FifteenLettersX@Acme", "*@@Acme", "*,*@Sales@Acme"}) {
            dialog.Type(IDC_PATTERNS, refused);
            dialog.Click(IDC_ADD);
            EXPECT_THAT(AnswerMessageBox(), HasSubstr("has the form")) << refused;
        }
        // The first differs from a stored pattern only in case, so the list keeps one copy in its
        // old spelling. The second is new and goes to the front.
        for (const char* pattern : {"*@SUPPORT@acme", "*@Sales@Acme"}) {
            dialog.Type(IDC_PATTERNS, pattern);
            dialog.Click(IDC_ADD);
        }
        // Cancel takes nothing back, because each Add has already been saved.
        dialog.CloseWith(IDCANCEL);
    }
    EXPECT_EQ(stored(), "*@Sales@Acme," + many);
    char first[VEV_NAME_SIZE];
    uint32_t size = sizeof first;
    VevGetDvdaContainerList(first, &size);
    EXPECT_STREQ(first, "*@Sales@Acme");

    // A stored text that is no pattern must not show up beside the one added next.
    settings.Write("DVDA", "patterns", "$$$");
    const Background shell(RunCommand);
    const Window dialog = Window::Await("Search Patterns");
    dialog.Type(IDC_PATTERNS, "*@Sales@Acme");
    dialog.Click(IDC_ADD);
    EXPECT_THAT(dialog.Lines(IDC_PATTERNS), ElementsAre("*@Sales@Acme"));
    dialog.Screenshot("search-patterns");
    // A removal must also clear the typed text, or the Add after it would store the same pattern
    // once more.
    dialog.Click(IDC_REMOVE);
    dialog.Click(IDC_ADD);
    EXPECT_EQ(stored(), "") << "Enter adds a removed pattern again";
    dialog.Close();
}

} // namespace
} // namespace test
