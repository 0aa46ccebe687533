#include "lab/shared/host_calls.h"
#include "platform/appfw/automation/com_object.h"
#include "platform/appfw/property_sheet.h"
#include "platform/appfw/threads.h"
#include "platform/base/strings.h"
#include "tests/appfw/windows/resource.h"
#include "tests/support/wait.h"
#include "tests/support/window_access.h"
#include "tests/support/window_driver.h"

#include <gmock/gmock.h>

namespace appfw {
namespace {

using testing::ElementsAre;

class Page : public CPropertyPage {
public:
    Page(UINT id, std::string name, test::Texts& log) : CPropertyPage(id), m_name(std::move(name)), m_log(log)
    {
        ModifiedBy({IDC_LIMIT});
        OnClick(IDC_ACTION, [this] { action(); });
    }

    int limit = 1;
    bool accepts = true;
    std::function<void()> action;
    std::function<void()> start = [] {};

private:
    bool Log(const char* event, bool answer)
    {
        m_log.push_back(event + (" " + m_name));
        return answer;
    }

    void DoDataExchange(DataExchange& data) override { data.Number(IDC_LIMIT, limit, 1, 9); }
    void OnInitDialog() override { start(); }
    bool OnSetActive() override { return Log("activate", true); }
    bool OnApply() override { return Log("apply", accepts); }
    WizardStep OnWizardNext() override { return accepts ? kAdjacentPage : kStayOnPage; }
    bool OnWizardFinish() override { return Log("finish", accepts); }

    std::string m_name;
    test::Texts& m_log;
};

class SampleSheet : public CPropertySheet {
public:
    SampleSheet() : CPropertySheet("Sample Sheet")
    {
        for (Page* page : {&first, &second, &third})
            AddPage(*page);
    }

    const DWORD* GetHelpIds() const override
    {
        static constexpr DWORD kIds[] = {IDC_LIMIT, kHelpContextBase + IDC_LIMIT, 0, 0};
        return kIds;
    }

    test::Texts log;
    Page first{IDD_FIRST_PAGE, "first", log};
    Page second{IDD_SECOND_PAGE, "second", log};
    Page third{IDD_THIRD_PAGE, "third", log};
};

/// Shows a sheet the way that a module does.
class SheetThread : public MessageThread {
public:
    SampleSheet sheet;
    std::atomic<int> result = 0;

private:
    bool InitInstance() override
    {
        const OleApartment apartment;
        result = sheet.DoModal();
        return true;
    }
};

class Sheet : public testing::Test {
protected:
    ~Sheet() override { EXPECT_TRUE(thread->Stop(test::kPatience)); }

    test::Window Open()
    {
        EXPECT_TRUE(thread->Start());
        test::Await("the sheet", [this] { return IsWindowVisible(thread->MainWindow()); });
        return test::Window(thread->MainWindow());
    }

    int Result()
    {
        test::Await("the sheet's result", [this] { return thread->result != 0; });
        return thread->result;
    }

    const std::shared_ptr<SheetThread> thread = std::make_shared<SheetThread>();
    SampleSheet& sheet = thread->sheet;
};

TEST_F(Sheet, ApplyReachesCreatedPagesInTabOrderAndActivatesTheCurrentOneAgain)
{
    sheet.SetActivePage(sheet.third);
    const auto window = Open();
    EXPECT_EQ(window.Text(), "Sample Sheet");
    EXPECT_THAT(window.Tabs(), ElementsAre("First", "Second", "Third"));
    window.ShowTab("First");
    EXPECT_FALSE(window.IsEnabled(test::kApplyButton));
    window.Type(IDC_LIMIT, "5");
    window.Screenshot("appfw-sheet");
    window.Click(test::kApplyButton);

    EXPECT_THAT(sheet.log,
                ElementsAre("activate third", "activate first", "apply first", "apply third", "activate first"));
    EXPECT_EQ(sheet.first.limit, 5);
    EXPECT_FALSE(window.IsEnabled(test::kApplyButton));

    window.Press(VK_ESCAPE);
    EXPECT_EQ(Result(), IDCANCEL);
    EXPECT_TRUE(thread->IsRunning());
    EXPECT_FALSE(thread->MainWindow());
}

TEST_F(Sheet, StaysOpenWhileAPageRefusesToBeLeftOrApplied)
{
    const auto window = Open();
    window.Type(IDC_LIMIT, "12");
    window.ShowTab("Second");
    test::AnswerMessageBox();
    window.Click(IDOK);
    test::AnswerMessageBox();
    EXPECT_EQ(window.CurrentTab(), "First");

    window.Type(IDC_LIMIT, "2");
    window.ShowTab("Second");
    sheet.first.accepts = false;
    window.Click(IDOK);
    EXPECT_EQ(window.CurrentTab(), "First");

    sheet.first.accepts = true;
    window.CloseWith(IDOK);
    EXPECT_EQ(Result(), IDOK);
}

TEST_F(Sheet, TypingGoesOnAfterApply)
{
    const auto window = Open();
    const HWND limit = window.Item(IDC_LIMIT).Handle();
    window.Send(WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(limit), TRUE);
    window.Press('2');
    test::Await("the change", [&] { return window.IsEnabled(test::kApplyButton); });
    const auto apply = [&] {
        for (const UINT message : {WM_LBUTTONDOWN, WM_LBUTTONUP})
            PostMessageA(window.Item(test::kApplyButton).Handle(), message, 0, MAKELPARAM(5, 5));
        test::Await("the end of Apply",
                    [&] { return !window.IsEnabled(test::kApplyButton) && window.HasFocus(IDC_LIMIT); });
    };
    apply();
    window.Press('3');
    test::Await("the next change", [&] { return window.IsEnabled(test::kApplyButton); });
    EXPECT_EQ(window.Text(IDC_LIMIT), "23");

    window.Type(IDC_LIMIT, "4");
    sheet.first.action = [] { ADD_FAILURE() << "Enter is meant for OK"; };
    window.Send(WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(window.Item(IDC_ACTION).Handle()), TRUE);
    apply();
    window.Press(VK_RETURN);
    EXPECT_EQ(Result(), IDOK);
}

TEST_F(Sheet, TheSecondSpaceOnApplyChangesNothing)
{
    const auto window = Open();
    const UINT tabs = GetDlgCtrlID(PropSheet_GetTabControl(window.Handle()));
    const auto focusOn = [&](UINT id) {
        window.Send(WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(window.Item(id).Handle()), TRUE);
    };
    const auto applyWithSpace = [&] {
        focusOn(test::kApplyButton);
        window.Press(VK_SPACE);
        test::Await("the tabs to take the focus", [&] { return window.HasFocus(tabs); });
    };
    focusOn(IDC_LIMIT);
    window.Press('2');
    test::Await("the change", [&] { return window.IsEnabled(test::kApplyButton); });
    applyWithSpace();

    window.Type(IDC_LIMIT, "3");
    focusOn(IDC_ENABLED);
    window.Press(VK_SPACE);
    test::Await("the check mark", [&] { return window.IsChecked(IDC_ENABLED); });
    applyWithSpace();
}

TEST_F(Sheet, EnterInAFieldPressesItsOwnButtonWhileThatIsEnabled)
{
    sheet.first.EnterPresses(IDC_LIMIT, IDC_ACTION);
    sheet.first.action = [this] { sheet.first.EnableItem(IDC_ACTION, false); };
    const auto window = Open();
    window.Type(IDC_LIMIT, "2");
    window.Press(VK_RETURN);
    test::Await("the action", [&] { return !window.IsEnabled(IDC_ACTION); });
    window.Press(VK_RETURN);
    EXPECT_EQ(Result(), IDOK);
}

TEST_F(Sheet, NeverAppliesAPageThatFailedToLoad)
{
    sheet.second.start = [] { throw std::runtime_error("No answer."); };
    const auto window = Open();
    window.ShowTab("Second");
    EXPECT_EQ(test::AnswerMessageBox(), "No answer.");
    EXPECT_FALSE(window.IsEnabled(IDC_LIMIT));
    // The focus has nowhere to go on the page, and Space is to press no button.
    window.Press(VK_SHIFT);
    const UINT tabs = GetDlgCtrlID(PropSheet_GetTabControl(window.Handle()));
    test::Await("the tabs to take the focus", [&] { return window.HasFocus(tabs); });
    window.Press(VK_RETURN);
    EXPECT_EQ(Result(), IDOK);
    EXPECT_THAT(sheet.log, ElementsAre("activate first", "apply first"));
}

TEST_F(Sheet, WizardGoesOnOnlyAsItsPagesAllow)
{
    sheet.SetWizardMode();
    sheet.RemovePage(sheet.second);
    sheet.first.accepts = sheet.third.accepts = false;
    const auto window = Open();
    EXPECT_FALSE(window.IsEnabled(test::kBackButton));
    sheet.SetWizardButtons(0);
    EXPECT_EQ(LOWORD(sheet.Send(DM_GETDEFID)), test::kNextButton) << "Enter would cancel";
    sheet.SetWizardButtons(PSWIZB_NEXT);
    sheet.first.action = [this] {
        BYTE keys[256]{};
        keys[VK_CONTROL] = 0x80;
        SetKeyboardState(keys);
        MSG message{.hwnd = GetFocus(), .message = WM_KEYDOWN, .wParam = VK_TAB};
        sheet.PreTranslateMessage(message);
        keys[VK_CONTROL] = 0;
        SetKeyboardState(keys);
        EXPECT_EQ(sheet.ActivePage(), &sheet.first) << "Ctrl+Tab would leave the page unchecked";
    };
    window.Click(IDC_ACTION);
    window.Click(test::kNextButton);
    sheet.first.accepts = true;
    window.Click(test::kNextButton);
    window.Type(IDC_LIMIT, "8");
    window.Screenshot("appfw-wizard");
    window.Click(test::kFinishButton);
    sheet.third.accepts = true;
    window.CloseWith(test::kFinishButton);

    EXPECT_EQ(Result(), kWizardFinished);
    EXPECT_THAT(sheet.log, ElementsAre("activate first", "activate third", "finish third", "finish third"));
    EXPECT_EQ(sheet.third.limit, 8);
}

TEST_F(Sheet, HelpIsForThePageOrForTheControl)
{
    const auto window = Open();
    window.Click(IDHELP);
    window.Item(IDC_ACTION).Send(WM_CONTEXTMENU, reinterpret_cast<WPARAM>(window.Item(IDC_ACTION).Handle()));

    const auto call = [](UINT command, ULONG_PTR data) {
        return testing::EndsWith(base::Format("appfw_test.hlp %u %lu", command, data));
    };
    EXPECT_THAT(lab::HostCalls("help"),
                ElementsAre(call(HELP_CONTEXT, kHelpContextBase + IDD_FIRST_PAGE),
                            call(HELP_CONTEXTMENU, reinterpret_cast<ULONG_PTR>(sheet.GetHelpIds()))));
}

class CallCounter : public ComObject<IPersist> {
public:
    STDMETHODIMP GetClassID(CLSID*) override
    {
        ++calls;
        return S_OK;
    }

    int calls = 0;
};

TEST_F(Sheet, ClosesOnQuitWhileItCallsTheThreadThatWaitsForIt)
{
    const OleApartment apartment;
    const auto counter = MakeObject<CallCounter>();
    IStream* marshalled = nullptr;
    ASSERT_EQ(CoMarshalInterThreadInterfaceInStream(IID_IPersist, counter.Get(), &marshalled), S_OK);
    sheet.first.action = [&] {
        EXPECT_FALSE(Confirm("Go on?"));
        EXPECT_EQ(ShowMessage("Really?", MB_OKCANCEL), IDCANCEL);
        ComPtr<IPersist> proxy;
        CoGetInterfaceAndReleaseStream(marshalled, IID_IPersist, proxy.ReceiveUntyped());
        CLSID ignored;
        proxy->GetClassID(&ignored);
    };
    Open().Click(IDC_ACTION);

    CWnd own;
    bool typed = false;
    own.OnMessage(WM_CHAR, [&] { typed = true; });
    own.Create({.style = WS_POPUP});
    own.Post(WM_CHAR, 'x');

    ASSERT_TRUE(thread->Stop(test::kPatience));
    EXPECT_EQ(thread->result, IDCANCEL);
    EXPECT_EQ(counter->calls, 1);
    EXPECT_FALSE(typed);
}

/// Counted by trying every value, since the calls that report these numbers answer 0 under Wine.
std::tuple<int, int, int> HandlesWindowsAndGdiObjects()
{
    constexpr uintptr_t kHandleLimit = 0x1000;
    constexpr uintptr_t kObjectLimit = 0x10000;
    int handles = 0;
    int windows = 0;
    int objects = 0;
    for (uintptr_t value = 4; value < kHandleLimit; value += 4) {
        DWORD flags = 0;
        handles += GetHandleInformation(reinterpret_cast<HANDLE>(value), &flags);
    }
    for (const HWND window : test::ChildrenOf(GetDesktopWindow())) {
        DWORD process = 0;
        GetWindowThreadProcessId(window, &process);
        windows += process == GetCurrentProcessId();
    }
    for (uintptr_t value = 1; value < kObjectLimit; ++value)
        objects += GetObjectType(reinterpret_cast<HGDIOBJ>(value)) != 0;
    return {handles, windows, objects};
}

TEST(SheetResources, AreAllGivenBack)
{
    const auto openAndClose = [](int times) {
        for (int i = 0; i < times; ++i) {
            SampleSheet sheet;
            sheet.first.start = [&] { sheet.Post(PSM_SETCURSEL, 1); };
            sheet.second.start = [&] { sheet.PressButton(PSBTN_OK); };
            ASSERT_EQ(sheet.DoModal(), IDOK);
        }
    };
    openAndClose(2);
    const auto [handles, windows, objects] = HandlesWindowsAndGdiObjects();
    ASSERT_GT(objects, 0);
    openAndClose(200);
    const auto [handlesLeft, windowsLeft, objectsLeft] = HandlesWindowsAndGdiObjects();
    // The threads with which earlier tests acted on windows may end meanwhile.
    EXPECT_LE(handlesLeft, handles);
    EXPECT_EQ(windowsLeft, windows);
    EXPECT_EQ(objectsLeft, objects);
}

} // namespace
} // namespace appfw
