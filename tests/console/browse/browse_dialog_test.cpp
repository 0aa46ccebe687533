/*
 * Runs the browse dialog through the library's exported calls and its automation object, and
 * checks both what the controls show and what the caller gets back. The modal calls block until
 * their dialog closes, so they run on a thread of their own while the test's thread finds the
 * window by its title and works it with messages. Faults set in the lab hit the service requests
 * that follow, so each is set just before the step that is to fail.
 */
#include "console/browse/auto_browse.h"
#include "lab/shared/host_calls.h"
#include "orvex/accounts.h"
#include "platform/appfw/automation/dispatch_driver.h"
#include "platform/appfw/threads.h"
#include "platform/appfw/window.h"
#include "platform/base/library.h"
#include "platform/base/registry.h"
#include "platform/base/scope_exit.h"
#include "tests/console/browse/browse_test.h"

#include <olectl.h>

namespace {

using namespace test;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;

using Browse = BrowseTest;

constexpr char kFirstUser[] = "Aaron Blake@Support@Acme";
constexpr char kEighthUser[] = "Elliot Brandt@Sales@Acme";
constexpr char kLastUser[] = "Zo\xEB Lambert@Support@Acme";

void AwaitCurrent(const Window& dialog, const std::string& name)
{
    Await(name, [&] { return dialog.SelectedLines(IDC_RESULTS) == Texts{name}; });
}

std::string ClipboardText()
{
    Await("the clipboard", [] { return OpenClipboard(nullptr); });
    // Scope exits run in reverse, after the returned string has been built: the block is unlocked
    // first, then the clipboard is closed.
    const base::ScopeExit close(CloseClipboard);
    const HANDLE block = GetClipboardData(CF_TEXT);
    const base::ScopeExit unlock([=] { GlobalUnlock(block); });
    return block ? static_cast<const char*>(GlobalLock(block)) : "";
}

Texts Refine(const Window& dialog, const char* names, const char* descriptions)
{
    dialog.Click(IDC_REFINE_SEARCH);
    const auto refine = Window::Await("Refine search");
    refine.Type(IDC_NAME_PATTERN, names);
    refine.Type(IDC_DESCRIPTION_PATTERN, descriptions);
    refine.Screenshot("browse_refine");
    refine.CloseWith(IDOK);
    // WM_NULL does nothing, but sending it returns only when the dialog's thread has got round to
    // it, which lets the list be refilled before it is read.
    dialog.Send(WM_NULL);
    return dialog.Lines(IDC_RESULTS);
}

TEST_F(Browse, ReturnsTheNameThatTypingReached)
{
    ASSERT_EQ(VevAddSDvUser(&session, "Mary@Sales@Acme", "secret1", "Trade fairs & events", ""), VEV_OK);
    SingleSelect call;
    const auto dialog = call.Dialog();
    EXPECT_THAT(dialog.Lines(IDC_LOOK_IN),
                ElementsAre("Users", "Lists", "Print services", "File services", "All services", "Nicknames"));
    EXPECT_THAT(dialog.Lines(IDC_RESULTS), SizeIs(7));
    EXPECT_TRUE(dialog.HasFocus(IDC_SEARCH_FOR));

    dialog.Type(IDC_SEARCH_FOR, "x");
    dialog.Press(VK_HOME);
    AwaitCurrent(dialog, kFirstUser);
    EXPECT_EQ(dialog.Text(IDC_SEARCH_FOR), "");
    lab.ClearRequests();
    for (const char* typed : {"m", "ma"})
        dialog.Type(IDC_SEARCH_FOR, typed);
    AwaitCurrent(dialog, "Mary@Sales@Acme");
    // Two texts were typed in quick succession but only one request went out, so the first was
    // overtaken by the second.
    EXPECT_THAT(lab.Requests(kGetDvdaData), SizeIs(1));
    EXPECT_EQ(dialog.Text(IDC_DESCRIPTION), "Trade fairs & events");
    dialog.Screenshot("browse");

    dialog.CloseWith(IDOK);
    // The call's thread writes the results, so they may be read only once it has ended.
    call.run.Join();
    EXPECT_EQ(call.status, VEV_OK);
    EXPECT_EQ(call.result, IDOK);
    EXPECT_STREQ(call.name, "Mary@Sales@Acme");
    // Counts the characters without the terminator: 4 + 1 + 5 + 1 + 4.
    EXPECT_EQ(call.length, 15u);
}

TEST_F(Browse, EnterTakesTheTypedNameOrNone)
{
    SingleSelect call;
    const auto dialog = call.Dialog();
    for (const char* category : {"Lists", "Users"}) {
        lab.FailNext(kGetDvdaData, VEV_DVDA_BAD_MODE);
        dialog.Choose(IDC_LOOK_IN, category);
        EXPECT_EQ(dialog.Lines(IDC_RESULTS), Texts()) << "they would be the former category's";
    }
    // The fault has to last, as typing and OK may each ask the service. The dialog stays open
    // after the message, and the next OK turns the typed beginning into the full name.
    lab.FailNext(kGetDvdaData, VEV_DVDA_BAD_MODE, kAlways);
    dialog.Type(IDC_SEARCH_FOR, "elliot b");
    dialog.Click(IDOK);
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("while attempting to communicate with the DVDA service"));
    lab.ClearFaults();
    dialog.CloseWith(IDOK);
    call.run.Join();
    EXPECT_STREQ(call.name, kEighthUser);
}

TEST_F(Browse, ACategoryIsSoughtInTheOpenListAndChosenWithEnter)
{
    SingleSelect call;
    const auto dialog = call.Dialog();
    // An open list selects what is under the mouse.
    SetCursorPos(0, 0);
    dialog.Focus(IDC_LOOK_IN);
    dialog.Item(IDC_LOOK_IN).Send(CB_SHOWDROPDOWN, TRUE);
    // Two steps down from Users pass Lists and reach Print services. Enter then belongs to the
    // open list: it takes the line and leaves the dialog open.
    for (const UINT key : {VK_DOWN, VK_DOWN, VK_RETURN})
        dialog.Press(key);
    Await("the print services", [&] { return dialog.Lines(IDC_RESULTS).front() == "Labels@Support@Acme"; });
    EXPECT_TRUE(dialog.HasFocus(IDC_SEARCH_FOR));
    dialog.CloseWith(IDCANCEL);
}

TEST_F(Browse, KeysAndScrollBarMoveThroughAllNames)
{
    SingleSelect call;
    const auto dialog = call.Dialog();
    // A page is seven lines, so Page Down goes from the first name to the eighth, and Up to the
    // seventh. The steps end on the first name again, as Page Up stops at the top, so the second
    // control can repeat them.
    const std::pair<UINT, const char*> steps[] = {
        {VK_NEXT, kEighthUser}, {VK_UP, "Dana Kowalski@Sales@Acme"}, {VK_DOWN, kEighthUser}, {VK_END, kLastUser},
        {VK_HOME, kFirstUser},  {VK_DOWN, "Admin@Sales@Acme"},       {VK_PRIOR, kFirstUser},
    };
    for (const UINT control : {IDC_SEARCH_FOR, IDC_RESULTS}) {
        dialog.Focus(control);
        for (const auto& [key, name] : steps) {
            dialog.Press(key);
            AwaitCurrent(dialog, name);
        }
    }

    const auto list = dialog.Item(IDC_RESULTS);
    list.Send(WM_VSCROLL, MAKEWPARAM(SB_THUMBPOSITION, 50));
    EXPECT_EQ(dialog.Lines(IDC_RESULTS).front(), "Keiko Tanaka@Sales@Acme");
    list.Send(WM_VSCROLL, MAKEWPARAM(SB_THUMBPOSITION, 95));
    const Texts lastPage = dialog.Lines(IDC_RESULTS);
    // A position so near the end must still give a full page, not just the few names left after
    // it.
    EXPECT_THAT(lastPage, SizeIs(7));
    EXPECT_EQ(lastPage.back(), kLastUser);

    lab.FailNext(kGetDvdaData, VEV_DVDA_BAD_MODE);
    list.Send(WM_VSCROLL, SB_PAGEUP);
    EXPECT_EQ(dialog.Lines(IDC_RESULTS), lastPage);

    dialog.CloseWith(IDCANCEL);
    call.run.Join();
    EXPECT_EQ(call.result, IDCANCEL);
    EXPECT_STREQ(call.name, "");
    EXPECT_EQ(call.length, 0u);
}

TEST_F(Browse, CallerChoosesCategoriesAndButtons)
{
    char name[VEV_NAME_SIZE];
    uint32_t length = sizeof name - 1;
    // Both calls run on the test's own thread, so they have to refuse before any dialog opens. The
    // length is one short in both, which shows that a missing buffer is reported first.
    EXPECT_EQ(VevDlgBrowseDvdaSingleSelect(nullptr, "", nullptr, nullptr, &length, nullptr), browse::kNoNameBuffer);
    EXPECT_EQ(VevDlgBrowseDvdaSingleSelect(nullptr, "", nullptr, name, &length, nullptr), VEV_DV_NAME_CUT);

    SingleSelect call(browse::CategoryWord(VEV_DVDA_NICKNAMES, {VEV_DVDA_LISTS, VEV_DVDA_NICKNAMES}),
                      browse::kNoViewAttributes);
    const auto dialog = call.Dialog();
    EXPECT_THAT(dialog.Lines(IDC_LOOK_IN), ElementsAre("Lists", "Nicknames"));
    EXPECT_EQ(dialog.Lines(IDC_RESULTS).front(), "Director@Sales@Acme");
    EXPECT_FALSE(dialog.IsEnabled(IDC_VIEW_ATTRIBUTES));
    EXPECT_TRUE(dialog.IsEnabled(IDC_FIND_BY_ATTRIBUTE));

    dialog.Type(IDC_SEARCH_FOR, "*@Sales@*o");
    Await("the names", [&] { return dialog.Lines(IDC_RESULTS) == Texts{"Orders@Sales@Acme", "Pepe@Sales@Acme"}; });
    dialog.Choose(IDC_LOOK_IN, "Lists");
    EXPECT_EQ(dialog.Text(IDC_SEARCH_FOR), "");
    // Where a key is released that has chosen the line.
    dialog.Item(IDC_SEARCH_FOR).Send(WM_KEYUP, VK_DOWN);
    EXPECT_EQ(dialog.SelectedLines(IDC_RESULTS).front(), dialog.Lines(IDC_RESULTS).front());
    dialog.Choose(IDC_RESULTS, "AdminList@Support@Acme");
    EXPECT_THAT(dialog.SelectedLines(IDC_RESULTS), ElementsAre("AdminList@Support@Acme"));
    dialog.Notify(IDC_RESULTS, LBN_DBLCLK);
    call.run.Join();
    EXPECT_STREQ(call.name, "AdminList@Support@Acme");
}

TEST_F(Browse, RefiningReplacesTheEarlierPatterns)
{
    SingleSelect call;
    const auto dialog = call.Dialog();
    EXPECT_THAT(Refine(dialog, "*@Support@Acme", "Help desk*"), SizeIs(3));
    // Had the first patterns stayed in force, neither this search nor the next could find a name.
    EXPECT_THAT(Refine(dialog, "*@*@*", "Spare parts"), ElementsAre("Colin Shaw@Support@Acme"));
    EXPECT_THAT(Refine(dialog, "A*@Sales@Acme", ""), ElementsAre("Admin@Sales@Acme", "Ann@Sales@Acme"));

    dialog.Click(IDC_REFINE_SEARCH);
    Window::Await("Refine search").Type(IDC_DESCRIPTION_PATTERN, "Nobody");
    Window::Await("Refine search").CloseWith(IDOK);
    // OK in this box leads back to the patterns, which are kept for changing; Cancel drops them
    // and brings the whole list back.
    EXPECT_EQ(AnswerCaptionedMessageBox(IDOK).caption, "No names match criteria");
    const auto again = Window::Await("Refine search");
    EXPECT_EQ(again.Text(IDC_DESCRIPTION_PATTERN), "Nobody");
    again.CloseWith(IDOK);
    AnswerMessageBox(IDCANCEL);
    AwaitCurrent(dialog, kFirstUser);
    EXPECT_THAT(Refine(dialog, "*@*@*", ""), SizeIs(7));
}

TEST_F(Browse, SelectionSpansPagesAndCanBeCopied)
{
    // The list passed in already holds an entry, which the result must replace rather than extend.
    appfw::CStringList names{"left over"};
    int result = 0;
    const Background run([&] { VevDlgBrowseDvdaMultiSelect1(0, 0, nullptr, &result, &names, nullptr); });
    const auto dialog = Window::Await("Dirvale browser");
    const auto list = dialog.Item(IDC_RESULTS);
    // The letter moves to the first name that begins with it, and Space marks that name.
    list.Send(WM_CHAR, 'b');
    list.Send(WM_KEYDOWN, VK_SPACE);
    dialog.Choose(IDC_RESULTS, kFirstUser);
    list.Send(WM_VSCROLL, SB_PAGEDOWN);
    dialog.Choose(IDC_RESULTS, kEighthUser);
    list.Send(WM_VSCROLL, SB_TOP);
    EXPECT_THAT(dialog.SelectedLines(IDC_RESULTS), ElementsAre(kFirstUser, "Bianca Ferri@Support@Acme"));
    dialog.Screenshot("browse_multiple");
    // Choosing a marked line again unmarks it, but it stays the current one. So the copy key below
    // still takes this name, while copying all takes the two marked ones, one of them on another
    // page.
    dialog.Choose(IDC_RESULTS, kFirstUser);

    // Ctrl+C arrives as a control character: 67 - 64 = 3.
    list.Send(WM_CHAR, 'C' - '@');
    EXPECT_EQ(ClipboardText(), kFirstUser);
    list.Command(ID_COPY_ALL_NAMES);
    EXPECT_EQ(ClipboardText(), "Bianca Ferri@Support@Acme\nElliot Brandt@Sales@Acme\n");

    dialog.CloseWith(IDOK);
    run.Join();
    EXPECT_EQ(result, IDOK);
    EXPECT_THAT(names, ElementsAre("Bianca Ferri@Support@Acme", kEighthUser));
}

class TextTarget : public appfw::ComObject<IDropTarget> {
public:
    STDMETHODIMP DragEnter(IDataObject*, DWORD, POINTL, DWORD* effect) override { return DragOver(0, {}, effect); }
    STDMETHODIMP DragLeave() override { return S_OK; }

    // Keeps only copying among the offered effects; where copying is not offered, nothing is left
    // and the drop is refused.
    STDMETHODIMP DragOver(DWORD, POINTL, DWORD* effect) override
    {
        *effect &= DROPEFFECT_COPY;
        return S_OK;
    }

    STDMETHODIMP Drop(IDataObject* data, DWORD, POINTL, DWORD*) override
    {
        FORMATETC format{CF_TEXT, nullptr, DVASPECT_CONTENT, -1, TYMED_HGLOBAL};
        // Zeroed, the medium holds nothing, so releasing it does nothing where GetData has failed.
        STGMEDIUM medium{};
        if (data->GetData(&format, &medium) == S_OK)
            dropped = static_cast<const char*>(GlobalLock(medium.hGlobal));
        ReleaseStgMedium(&medium);
        return S_OK;
    }

    std::string dropped;
};

TEST_F(Browse, NameLeavesByTheContextMenuAndByDragging)
{
    SingleSelect call;
    const auto dialog = call.Dialog();
    const HWND list = dialog.Item(IDC_RESULTS).Handle();
    dialog.Choose(IDC_RESULTS, "Ann@Sales@Acme");
    // Posted, not sent: the menu runs its own message loop, and a sent message would not return
    // until the menu closes. The position -1 means that the keyboard asked for the menu.
    PostMessageA(list, WM_CONTEXTMENU, reinterpret_cast<WPARAM>(list), -1);
    const auto menu = [] { return FindWindowA("#32768", nullptr); };
    Await("the menu", [&] { return IsWindowVisible(menu()); });
    Window(menu()).Screenshot("browse_menu");
    // Looking into the clipboard too early would keep the dialog from opening it.
    const DWORD before = GetClipboardSequenceNumber();
    PostMessageA(list, WM_CHAR, 'c', 0);
    Await("the copy", [&] { return GetClipboardSequenceNumber() != before; });
    EXPECT_EQ(ClipboardText(), "Ann@Sales@Acme");

    // RegisterDragDrop needs OLE initialized on this thread. The locals are undone in reverse, so
    // the target is revoked while the window and OLE still exist.
    const appfw::OleApartment apartment;
    appfw::CWnd window;
    window.Create({.style = WS_POPUP | WS_VISIBLE, .extendedStyle = WS_EX_TOPMOST, .bounds = {0, 0, 40, 40}});
    const auto target = appfw::MakeObject<TextTarget>();
    ASSERT_EQ(RegisterDragDrop(window, target.Get()), S_OK);
    const base::ScopeExit revoke([&] { RevokeDragDrop(window); });

    // No button is really held, so the drag ends at once, where the mouse is.
    SetCursorPos(20, 20);
    const POINT icon = appfw::Centre(appfw::CWnd(dialog.Item(IDC_DRAG_ICON).Handle()).Bounds());
    dialog.Send(WM_MOUSEMOVE, 0, MAKELPARAM(icon.x, icon.y));
    dialog.Screenshot("browse_drag");
    dialog.Send(WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(icon.x, icon.y));
    Await("the drop", [&] { return !target->dropped.empty(); });
    EXPECT_EQ(target->dropped, "Ann@Sales@Acme");
}

/// A modeless dialog on a thread with a message loop.
struct Modeless {
    // The caller's value that comes back is the object's address, so the cast holds only where
    // pointers have 32 bits.
    static void __cdecl Ended(uint32_t self, int code) { reinterpret_cast<Modeless*>(self)->codes.push_back(code); }

    /// Ends the loop when the dialog has gone.
    void Finish() { run.reset(); }

    appfw::CStringList names;
    std::vector<int> codes;
    // Declared last, because its thread uses the members above as soon as it starts. The call
    // returns while the dialog is open, so the thread has to go on pumping messages for it.
    std::optional<Background> run{[this] {
        VevDlgBrowseDvdaMultiSelectModeless(0, 0, kBrowserTitle, &names, nullptr, reinterpret_cast<uint32_t>(this),
                                            Ended);
        while (appfw::PumpMessage()) {
        }
    }};
};

TEST_F(Browse, ModelessDialogCallsBackOnce)
{
    for (const int button : {IDOK, IDCANCEL}) {
        Modeless call;
        const auto dialog = Window::Await(kBrowserTitle);
        dialog.Choose(IDC_RESULTS, kFirstUser);
        dialog.CloseWith(button);
        Await("its end", [&] { return !IsWindow(dialog.Handle()); });
        call.Finish();
        EXPECT_THAT(call.codes, ElementsAre(button));
        EXPECT_THAT(call.names, SizeIs(button == IDOK ? 1 : 0));
    }

    lab.FailNext(kGetDvdaData, VEV_DVDA_BAD_MODE);
    Modeless call;
    // When the first request fails and the question is declined, the callback still comes, once,
    // with IDCANCEL.
    EXPECT_THAT(AnswerMessageBox(IDNO), HasSubstr("because of the following error: 1909.  Do you wish"));
    call.Finish();
    EXPECT_THAT(call.codes, ElementsAre(IDCANCEL));
}

TEST_F(Browse, ProfileChoosesTheService)
{
    // Reads from the About box which server the profile led to. The name is the last word; without
    // a blank rfind gives npos, and npos + 1 is 0, so the whole text is returned then.
    const auto serverWith = [&](const char* profile) {
        EXPECT_EQ(VevSetSDvProfile(&session, lab::kAdministrator, profile), VEV_OK);
        SingleSelect call;
        call.Dialog().Send(WM_SYSCOMMAND, IDM_ABOUT);
        const auto about = Window::Await("About the browser");
        about.Screenshot("browse_about");
        const std::string text = about.Text(IDC_SERVER);
        return text.substr(text.rfind(' ') + 1);
    };
    EXPECT_EQ(serverWith("!SETDVDA Assistance@Support@Acme /NOALT"), "S2");
    EXPECT_EQ(serverWith("!SETDVDA /NOALT S2"), "S2");
    // With S2 down, another server is taken as long as /NOALT does not forbid it; below, with
    // /NOALT, the search fails instead.
    lab.SetServerUp("S2", false);
    EXPECT_EQ(serverWith("!SETDVDA Assistance@Support@Acme"), "S1");

    ASSERT_EQ(VevSetSDvProfile(&session, lab::kAdministrator, "!SETDVDA \"S2\" /NOALT"), VEV_OK);
    SingleSelect call;
    EXPECT_THAT(AnswerMessageBox(IDYES), HasSubstr("because an DVDA service could not be located."));
    EXPECT_EQ(AnswerCaptionedMessageBox(IDNO).caption, "Unable to connect to DVDA service");
    call.run.Join();
    EXPECT_EQ(call.status, VEV_OK);
    EXPECT_EQ(call.result, VEV_TIMED_OUT);
}

struct BrowserDriver : appfw::CConnector<browse::kAutoBrowseClass> {
    using CConnector::Call;
    using CConnector::GetBool;
    using CConnector::GetText;
    using CConnector::Put;
};

TEST_F(Browse, ScriptsConfigureAndRunIt)
{
    // The automation class is registered from the module already loaded in this process, before
    // the script creates its object.
    ASSERT_EQ(base::FindExport<decltype(DllRegisterServer)>(GetModuleHandleA("DVBROWSE"), "DllRegisterServer")(), S_OK);
    // RunBrowser and Configure block until their windows close, so the script has its own thread
    // and the test answers the windows in the order the script opens them. The first run is
    // cancelled and so returns an empty string.
    const Background script([] {
        const BrowserDriver browser;
        EXPECT_EQ(browser.Call<std::string>("RunBrowser"), "");
        browser.Put("AVDFilePath", std::string(kManyViews));
        browser.Call<void>("Configure");
        EXPECT_TRUE(browser.GetBool("MultipleSelections"));
        EXPECT_EQ(browser.GetText("DialogTitle"), kBrowserTitle);
        EXPECT_EQ(browser.Call<std::string>("RunBrowser"), kFirstUser);
    });
    Window::Await("TDvBrowse: Browse Dirvale").CloseWith(IDCANCEL);
    const auto configure = Window::Await("Configure Browser");
    EXPECT_EQ(configure.Text(IDC_AVD_PATH), kManyViews);
    configure.Click(IDC_MULTIPLE);
    configure.Type(IDC_WINDOW_TITLE, kBrowserTitle);
    configure.Screenshot("browse_configure");
    configure.CloseWith(IDOK);
    Window::Await(kBrowserTitle).CloseWith(IDOK);
    script.Join();
}

TEST_F(Browse, LanguageComesFromTheRegistry)
{
    constexpr LANGID kGerman = 0x407;
    constexpr LANGID kJapanese = 0x411;
    constexpr LANGID kFrench = 0x40C;
    const auto chooseMissing = [](LANGID language) {
        // Set up before the call, which shows its box on this thread and would otherwise wait for
        // an answer.
        const ExpectedMessageBox complaint;
        EXPECT_EQ(VevDlgBrowseDvdaSetLang(language), VEV_OK);
        EXPECT_EQ(complaint.Text(), "Current language is not supported!\n\nUsing English(United States)");
    };
    // The language is the process's, and only one that is missing leads back to English.
    const base::ScopeExit restore([&] { chooseMissing(kFrench); });

    // Only an entry for Austrian German, c07, is made, yet asking for 407 finds it: both have the
    // primary language 7 in their lower ten bits.
    const auto austrian =
        base::RegistryKey::Create(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar Applications\\Dirvale Browser\\Language\\c07");
    austrian.WriteString("Resource", "C:\\Lab\\browse_german.dll");
    austrian.WriteString("Help", "C:\\Hilfe.hlp");
    VevDlgBrowseDvdaSetLang(kGerman);
    {
        SingleSelect call;
        EXPECT_EQ(call.Dialog().Lines(IDC_LOOK_IN).front(), "Benutzer");
        call.Dialog().Click(ID_HELP);
        EXPECT_THAT(lab::HostCalls("help C:\\Hilfe.hlp"), SizeIs(1));
    }

    // Japanese shows another form of the names, cut to the size asked for, but still returns the names.
    chooseMissing(kJapanese);
    // The 200 characters are cut to 128 in the list. The second user, for whom nothing is written
    // here, is shown by name.
    SetText(kFirstUser, {5, 380}, std::string(200, 'j'));
    SingleSelect call;
    const auto dialog = call.Dialog();
    EXPECT_EQ(dialog.Lines(IDC_LOOK_IN).front(), "Users");
    EXPECT_EQ(dialog.Lines(IDC_RESULTS)[0], std::string(128, 'j'));
    EXPECT_EQ(dialog.Lines(IDC_RESULTS)[1], "Admin@Sales@Acme");
    dialog.CloseWith(IDOK);
    call.run.Join();
    EXPECT_STREQ(call.name, kFirstUser);
}

} // namespace
