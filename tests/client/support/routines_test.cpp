// Start-up, message boxes, placement, dates, and the two dialogs that need no directory assistance.
#include "client/support/resources/resource_ids.h"
#include "lab/shared/host_calls.h"
#include "orvex/client_support.h"
#include "orvex/workstation.h"
#include "platform/base/library.h"
#include "platform/base/process.h"
#include "platform/base/profile_file.h"
#include "tests/support/fenced.h"
#include "tests/support/lab_test.h"
#include "tests/support/staged_files.h"
#include "tests/support/wait.h"
#include "tests/support/window_driver.h"

#include <atomic>

namespace test {
namespace {

using base::RegistryKey;
using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;

using OwnedWindow = base::Handle<HWND, DestroyWindow>;

// Runs the library in a process of its own, where its start-up can be watched and shared settings
// read from outside. The exit code brings back the result.
constexpr char kProbe[] = "C:\\Lab\\support_probe.exe";

// Screen coordinates; the rectangle stays all zero if the window is gone.
RECT FrameOf(HWND window)
{
    RECT frame{};
    GetWindowRect(window, &frame);
    return frame;
}

// Changes registry values that newly started programs read, and puts them back afterwards so that
// later tests find the installation as it was.
class SupportStartUp : public LabTest {
protected:
    ~SupportStartUp() override
    {
        machine.WriteString("Home", m_home);
        user.DeleteValue("Location");
    }

    static base::KernelHandle Start(const std::string& action, const std::string& program = kProbe)
    {
        return base::StartProcess(program + " " + action);
    }

    /// A copy of the English resources in which the first day has another name.
    static void PlaceTranslation(const std::string& path)
    {
        // The copy keeps the other resources usable; one block of strings is then replaced.
        PlaceCopy("C:\\Orvex\\Resource\\USA\\ORXSUPR.dll", path);
        constexpr int kStringsInBlock = 16;
        // Windows stores strings in blocks of sixteen, each string preceded by its length. Sixteen
        // zero words are therefore sixteen empty strings.
        std::wstring block(kStringsInBlock, L'\0');
        // One zero length gives way to the length 7 and seven letters, so the block grows from 16
        // to 23 characters. The other strings in it become empty.
        block.replace(IDS_FIRST_DAY % kStringsInBlock, 1, L"\7Sonntag");
        const HANDLE update = BeginUpdateResourceA(path.c_str(), FALSE);
        // Block numbers start at 1, hence the added one. The language has to match the existing
        // block's for this to replace it.
        UpdateResourceA(update, RT_STRING, MAKEINTRESOURCEA(IDS_FIRST_DAY / kStringsInBlock + 1),
                        MAKELANGID(LANG_ENGLISH, SUBLANG_ENGLISH_US), block.data(), block.size() * sizeof(wchar_t));
        ASSERT_TRUE(EndUpdateResourceA(update, FALSE));
    }

    const RegistryKey machine = RegistryKey::Create(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar");
    const RegistryKey user = RegistryKey::Create(HKEY_CURRENT_USER, "Software\\Tolmar");

private:
    // Declared after machine, because members are initialised in order and this one reads from it.
    const std::string m_home = machine.ReadString("Home").value_or("");
};

TEST_F(SupportStartUp, TextsComeFromTheUsersLocationOrFromWhereTheUserSays)
{
    const std::string installed = "C:\\Orvex\\Resource\\GERMANY\\ORXSUPR.dll";
    PlaceCopy("C:\\Orvex\\Resource\\USA\\ORXCLIR.dll", "C:\\Orvex\\Resource\\GERMANY\\ORXCLIR.dll");
    PlaceTranslation(installed);
    // The location must be written before the probe starts, since the new process picks its
    // resources by it.
    user.WriteString("Location", "GERMANY");
    auto probe = Start("day");
    EXPECT_EQ(AnswerMessageBox(), "Sonntag");
    EXPECT_EQ(base::WaitForExit(probe.Get(), kPatience), 0u);

    base::CreateFolders("C:\\Moved");
    // The move is repeated until it succeeds, because the file may still be held for a moment
    // after the probe ends.
    ASSERT_TRUE(Eventually([&] { return MoveFileA(installed.c_str(), "C:\\Moved\\ORXSUPR.dll"); }));
    probe = Start("day");
    const auto dialog = Window::Await("LIBRARY LOAD FAILED");
    constexpr int kPath = 106, kRetry = 105;
    // The dialog takes the folder, not the file's full path.
    dialog.Type(kPath, "C:\\Moved");
    dialog.CloseWith(kRetry);
    EXPECT_EQ(AnswerMessageBox(), "Sonntag");
    EXPECT_EQ(base::WaitForExit(probe.Get(), kPatience), 0u);
}

TEST_F(SupportStartUp, NoProgramStartsWhileSetupHoldsItsLock)
{
    // A count of zero means the semaphore is already taken, and it stays so until the test ends.
    const base::KernelHandle lock(CreateSemaphoreA(nullptr, 0, 1, "VevLibraryLoadLocked"));
    const auto probe = Start("");
    // An empty action would otherwise exit with 0, so another code shows that start-up was
    // refused. Running out of time gives no code and fails too.
    EXPECT_THAT(base::WaitForExit(probe.Get(), kPatience), testing::Optional(testing::Ne(0u)));
}

TEST_F(SupportStartUp, TheWindows95BuildHasItsOwnResourcesHelpAndVersionText)
{
    const std::string program = "C:\\Orvex95\\support_probe.exe";
    PlaceCopy(kProbe, program);
    // Home has to point at the folder the copied program runs from. The fixture's destructor
    // restores it.
    machine.WriteString("Home", "C:\\Orvex95");
    RegistryKey::Create(machine.Get(), "Vev\\Client").WriteString("DestDir", "C:\\Client");

    const auto search = Start("search", program);
    auto dialog = Window::Await("Directory Assistance Search");
    dialog.Click(IDC_SEARCH_LIST_HELP);
    dialog.CloseWith(IDCANCEL);
    // The help path starts with the DestDir written above, not with Home.
    EXPECT_THAT(lab::HostCalls("help"), ElementsAre("help C:\\Client\\help\\dvda.hlp 1 100"));

    const auto about = Start("about", program);
    dialog = Window::Await("About Support library probe");
    // The whole text must match, so nothing may follow the three numbers.
    EXPECT_THAT(dialog.Text(IDC_ABOUT_VERSION), testing::MatchesRegex("Version \\d+\\.\\d+\\.\\d+"));
    dialog.CloseWith(IDOK);
}

TEST(SupportTexts, MessageBoxesAreFilledFromResources)
{
    const HMODULE module = base::ThisModule();
    const std::string longName(600, 'x');
    // The cases cover text longer than a small buffer, %% becoming a single percent sign, and an
    // argument containing %s that must not be formatted a second time. Of the error code the low
    // 16 bits are shown: 0x10005 gives 5 and 0xFFFF gives 65535.
    const struct {
        std::function<int()> show;
        std::string text;
    } kCases[] = {
        {[&] { return IDMessageBoxf(module, nullptr, 2, 1, MB_OK, longName.c_str(), 3); },
         longName + " has 3 messages."},
        {[&] { return MessageBoxf(nullptr, "%d%%", "Login", MB_OK, 50); }, "50%"},
        {[&] { return IDErrorMessageBox(module, nullptr, 0x10005, 3, 1, MB_OK); },
         "The server said no.\r\n\r\n ERRORCODE: 5"},
        {[&] { return IDErrorMessageBoxf(module, nullptr, 0xFFFF, 2, 1, MB_OK, "100%s", 0); },
         "100%s has 0 messages.\r\n\r\n ERRORCODE: 65535"},
    };
    for (const auto& [show, text] : kCases) {
        // It has to exist before show() runs, because the call blocks until its box is answered.
        const ExpectedMessageBox box;
        EXPECT_EQ(show(), IDOK);
        EXPECT_EQ(box.Text(), text);
        EXPECT_EQ(box.Shown().caption, "Login");
    }
}

TEST(SupportTexts, AFormattedStringStaysWithinItsBuffer)
{
    // Eight bytes hold seven characters and the terminator, so the text is cut after "Ann has" and
    // the result counts the seven.
    const Fenced<char> buffer(8);
    EXPECT_EQ(LoadStringf(base::ThisModule(), 2, buffer.Get(), 8, "Ann", 12), 7);
    EXPECT_STREQ(buffer.Get(), "Ann has");
    EXPECT_EQ(LoadStringf(base::ThisModule(), 99, buffer.Get(), 8), 0);
}

TEST(SupportRoutines, BooleansNamesAndMemory)
{
    // Words the routine does not know, and an empty value, give the caller's default of 7
    // unchanged.
    for (const auto& [text, value] : {std::pair{"Yes", 1}, {"TRUE", 1}, {"no", 0}, {"0", 0}, {"off", 7}, {"", 7}}) {
        WritePrivateProfileStringA("test", "key", text, "support.ini");
        EXPECT_EQ(GetPrivateProfileBool("test", "key", 7, "support.ini"), value) << text;
    }
    // A non-zero value is stored as 1, so the 5 itself is not kept.
    WritePrivateProfileBool("test", "key", 5, "support.ini");
    EXPECT_EQ(base::ProfileFile("support.ini").Text("test", "key"), "1");

    // Two parts are not complete, while two separators with nothing between them are; empty parts
    // are accepted.
    EXPECT_FALSE(IsDvNameComplete("Ann@Sales"));
    EXPECT_TRUE(IsDvNameComplete("@@"));
    EXPECT_TRUE(IsDvNamePattern("An?"));

    auto* memory = static_cast<char*>(GlobalAllocLocked(100));
    // Compares all 100 bytes, since the length is given and zeros do not end the string.
    EXPECT_EQ(std::string(memory, 100), std::string(100, '\0'));
    EXPECT_FALSE(GlobalFreeLocked(memory));
}

TEST(SupportPlacement, DialogsFollowTheirParentAndStayOnTheScreen)
{
    const int screenWidth = GetSystemMetrics(SM_CXSCREEN);
    // The expected offsets are built from system metrics, as the heights of frame and caption
    // differ between desktops.
    const int caption = GetSystemMetrics(SM_CYDLGFRAME) + GetSystemMetrics(SM_CYCAPTION);
    const int step = caption + GetSystemMetrics(SM_CYCAPTION) / 2;
    const OwnedWindow parent(
        CreateWindowA("Static", "", WS_POPUP, 50, 60, 300, 200, nullptr, nullptr, nullptr, nullptr));
    const OwnedWindow dialog(
        CreateWindowA("Static", "", WS_POPUP, 0, 0, 100, 80, parent.Get(), nullptr, nullptr, nullptr));
    const auto corner = [&] { return std::pair<int, int>(FrameOf(dialog.Get()).left, FrameOf(dialog.Get()).top); };

    PositionDialog(dialog.Get());
    EXPECT_EQ(corner(), std::pair(50 + step, 60 + step));
    PositionDialogRight(dialog.Get(), 40);
    // The parent's right edge is at 350, and 40 to the left of it is 310.
    EXPECT_EQ(corner(), std::pair(310, 60 + caption));
    // Without a window to centre on, the dialog's owner is used: 50 + (300 - 100) / 2 is 150 and
    // 60 + (200 - 80) / 2 is 120.
    CenterWindowOnWindow(dialog.Get(), nullptr);
    EXPECT_EQ(corner(), std::pair(150, 120));

    // The parent now reaches past the right edge and above the top. The dialog is held half a step
    // inside the right edge and at 0 vertically.
    MoveWindow(parent.Get(), screenWidth - 60, -200, 300, 200, FALSE);
    PositionDialog(dialog.Get());
    EXPECT_EQ(corner(), std::pair(screenWidth - 100 - step / 2, 0));
}

void SetInternational(const char* key, const char* value)
{
    // A null value deletes a key, so each case starts from the defaults with at most one setting
    // changed. This must come before the write below, which it would otherwise undo.
    for (const char* each : {"iTime", "iTLzero", "sTime", "s1159", "s2359", "sShortDate", "sLongDate"})
        WriteProfileStringA("intl", each, nullptr);
    WriteProfileStringA("intl", key, value);
    // Makes the library take up the settings just written.
    TimeResetInternational();
}

TEST(SupportDates, TimesFollowTheSettings)
{
    // On the 12-hour clock 0 becomes 12 AM and 13 becomes 01 PM. A separator of %s is copied as it
    // stands rather than used as a format, and the evening suffix is cut to four letters.
    const struct {
        const char* key;
        const char* value;
        int hour;
        UINT flags;
        const char* text;
    } kCases[] = {
        {"iTime", nullptr, 13, 0, "01:05:09 PM"},
        {"iTime", nullptr, 13, VEV_TIME_NO_SECONDS, "01:05 PM"},
        {"iTime", nullptr, 13, VEV_TIME_24_HOURS, "13:05:09"},
        {"iTime", nullptr, 0, 0, "12:05:09 AM"},
        {"iTime", "1", 0, 0, "00:05:09"},
        {"iTLzero", "0", 9, 0, "9:05:09 AM"},
        {"sTime", "%s", 12, 0, "12%05%09 PM"},
        {"s2359", "evening", 20, 0, "08:05:09 even"},
    };
    for (const auto& [key, value, hour, flags, text] : kCases) {
        SetInternational(key, value);
        const tm time{.tm_sec = 9, .tm_min = 5, .tm_hour = hour};
        // The temporary buffer lives until the comparison is done, so the returned pointer may
        // point into it.
        EXPECT_STREQ(TimeFormatTime(Fenced<char>(VEV_TIME_TEXT_SIZE).Get(), &time, flags), text);
    }
}

TEST(SupportDates, DatesFollowTheirPictures)
{
    // A missing picture, or one without day, month or year letters, gives the default form. Single
    // letters drop the leading zero, quoted text is copied, and a short picture with the day
    // between year and month comes out as year, month, day with slashes.
    const struct {
        const char* picture;
        UINT flags;
        const char* text;
    } kCases[] = {
        {nullptr, VEV_DATE_SHORT, "01/05/97"},
        {"dd.MM.yyyy", VEV_DATE_SHORT, "05.01.1997"},
        {"yy/M/d", VEV_DATE_SHORT, "97/1/5"},
        {"yy-dd-MM", VEV_DATE_SHORT, "97/01/05"},
        {nullptr, 0, "Sun, January 05, 1997"},
        {nullptr, VEV_DATE_NO_WEEKDAY, "January 05, 1997"},
        {"dddd, d' de 'MMM' de 'yyyy", 0, "Sunday, 5 de Jan de 1997"},
        {"yy.MM.dd", 0, "97.01.05"},
        {"no letter", 0, "Sun, January 05, 1997"},
    };
    // tm counts years from 1900, months from 0 and weekdays from Sunday as 0, so this is Sunday, 5
    // January 1997.
    const tm date{.tm_mday = 5, .tm_mon = 0, .tm_year = 97, .tm_wday = 0};
    char text[VEV_DATE_TEXT_SIZE];
    for (const auto& [picture, flags, expected] : kCases) {
        SetInternational(flags == VEV_DATE_SHORT ? "sShortDate" : "sLongDate", picture);
        EXPECT_STREQ(TimeFormatDate(text, &date, flags), expected);
    }

    // Months count from 0, so 11 is December, whose eight letters are the result. Day 7 is past
    // the last one, 6, and leaves the buffer untouched.
    EXPECT_EQ(LoadMonthString(11, FALSE, text, sizeof text), 8);
    EXPECT_EQ(LoadDayString(7, FALSE, text, sizeof text), 0);
    EXPECT_STREQ(text, "December");
}

class PopupOptions : public LabTest {
protected:
    static void PressArrow(const Window& dialog, int part)
    {
        const Window spin = dialog.Item(IDC_SECONDS_SPIN);
        const RECT frame = FrameOf(spin.Handle());
        // The two arrows meet at half height. For a control 20 pixels high, 9 presses the upper
        // arrow and 10 the lower.
        spin.Send(WM_LBUTTONDOWN, 0, MAKELPARAM(2, (frame.bottom - frame.top) / 2 - (part == VEV_SPIN_UP)));
    }

    static std::optional<DWORD> VariablesInAnotherProcess()
    {
        return base::WaitForExit(base::StartProcess(kProbe + std::string(" variables")).Get(), kPatience);
    }

    const base::ProfileFile clientIni{"ORVEX.INI"};
};

TEST_F(PopupOptions, ChoicesReachOtherProcessesAndTheIniFiles)
{
    VevSetMsgFlags(0x80);
    // The dialog blocks its caller, so it runs in the background while the test operates it. The
    // second call shows what the first one kept.
    const Background run([] {
        SetPopupOptions(nullptr);
        SetPopupOptions(nullptr);
    });
    auto dialog = Window::Await("Pop-up Options");
    EXPECT_TRUE(dialog.IsChecked(IDC_NO_POPUP));
    EXPECT_FALSE(dialog.IsEnabled(IDC_SECONDS));
    dialog.Click(IDC_TIMED_POPUP);
    dialog.Type(IDC_SECONDS, "9");
    PressArrow(dialog, VEV_SPIN_UP);
    dialog.Check(IDC_PLAY_SOUND);
    dialog.Type(IDC_SOUND_FILE, "chimes.wav");
    dialog.Click(IDC_OPTIONS_HELP);
    dialog.Screenshot("support-popup-options");
    dialog.CloseWith(IDOK);
    // From the left: 0x10 for the sound, 0x81 for the earlier 0x80 plus the bit that turns the
    // pop-up on, and 0x0A for 9 stepped up to 10.
    EXPECT_EQ(VariablesInAnotherProcess(), 0x10'81'0Au);
    EXPECT_EQ(clientIni.Text("messages", "mmsound"), "1");
    EXPECT_EQ(base::ProfileFile("win.ini").Text("sounds", "OrvexMessage"), "chimes.wav,Orvex Message");
    EXPECT_THAT(lab::HostCalls("help"), Contains(EndsWith("MESSAGES.HLP>secondar 1 30")));

    dialog = Window::Await("Pop-up Options");
    EXPECT_EQ(dialog.Text(IDC_SECONDS), "10");
    EXPECT_EQ(dialog.Text(IDC_SOUND_FILE), "chimes.wav");
    dialog.Click(IDC_POPUP_UNTIL_CLOSED);
    dialog.Check(IDC_PLAY_SOUND, false);
    dialog.CloseWith(IDOK);
    // Waiting until closed is stored as a time-out of 0, and unchecking the sound clears its bit.
    EXPECT_EQ(VariablesInAnotherProcess(), 0x00'81'00u);
    EXPECT_EQ(clientIni.Text("messages", "mmsound"), "0");
}

TEST_F(PopupOptions, SecondsWrapAroundAndAreCheckedWhateverTheChoice)
{
    VevSetMsgFlags(1);
    VevSetMsgTimeout(20);
    const Background run([] { EXPECT_EQ(SetPopupOptions(nullptr), 0u); });
    const auto dialog = Window::Await("Pop-up Options");
    const struct {
        const char* typed;
        int part;
        const char* stepped;
    } kSteps[] = {
        {"255", VEV_SPIN_UP, "256"}, {"256", VEV_SPIN_UP, "1"},   {"300", VEV_SPIN_UP, "1"},
        {"2", VEV_SPIN_DOWN, "1"},   {"0", VEV_SPIN_DOWN, "256"}, {"soon", VEV_SPIN_UP, "soon"},
    };
    // Steps stay within 1 to 256 and wrap at both ends. A number beyond the range is brought back
    // into it, and text that is no number stays as typed.
    for (const auto& [typed, part, stepped] : kSteps) {
        dialog.Type(IDC_SECONDS, typed);
        PressArrow(dialog, part);
        EXPECT_EQ(dialog.Text(IDC_SECONDS), stepped);
    }

    // The last step left "soon" in the field, and OK checks it even though no pop-up is wanted.
    dialog.Click(IDC_NO_POPUP);
    dialog.Click(IDOK);
    EXPECT_EQ(AnswerMessageBox(), "Enter a number of seconds from 1 to 256.");
    EXPECT_TRUE(EventuallyPumping([&] { return dialog.HasFocus(IDC_SECONDS); }));
    dialog.CloseWith(IDCANCEL);
    // Cancelling keeps the values set at the start: 0x14 is the 20 seconds.
    EXPECT_EQ(VariablesInAnotherProcess(), 0x00'01'14u);
}

TEST_F(PopupOptions, AHeldArrowKeepsStepping)
{
    VevSetMsgFlags(1);
    VevSetMsgTimeout(255);
    const Background run([] { SetPopupOptions(nullptr); });
    const auto dialog = Window::Await("Pop-up Options");
    const RECT spin = FrameOf(dialog.Item(IDC_SECONDS_SPIN).Handle());
    // The dialog's thread answers nobody while the arrow is held, so the steps are counted on that thread.
    static std::atomic<int> steps;
    steps = 0;
    // A hook procedure is a plain function pointer, so the lambda can capture nothing and counts
    // in a static. The hook sees messages sent to windows of the dialog's thread.
    const HOOKPROC countSteps = [](int code, WPARAM wParam, LPARAM lParam) WINAPI {
        const auto& sent = *reinterpret_cast<const CWPSTRUCT*>(lParam);
        steps += sent.message == WM_COMMAND && sent.wParam == MAKEWPARAM(IDC_SECONDS_SPIN, VEV_SPIN_UP);
        return CallNextHookEx(nullptr, code, wParam, lParam);
    };
    const base::Handle<HHOOK, UnhookWindowsHookEx> hook(
        SetWindowsHookExA(WH_CALLWNDPROC, countSteps, nullptr, GetWindowThreadProcessId(dialog.Handle(), nullptr)));
    // Simulated mouse input goes to wherever the cursor is, so it is first placed on the upper
    // arrow.
    SetCursorPos(spin.left + 3, spin.top + 3);
    mouse_event(MOUSEEVENTF_LEFTDOWN, 0, 0, 0, 0);
    // A single press steps once, so a third step proves that holding repeats.
    EXPECT_TRUE(EventuallyPumping([] { return steps >= 3; }));
    // The button must be up before the field is read, or the dialog's thread would not answer.
    mouse_event(MOUSEEVENTF_LEFTUP, 0, 0, 0, 0);
    // Three steps from 255 pass 256 and 1 and reach 2. Further steps may follow before the
    // release, so a range is accepted.
    EXPECT_THAT(std::stoi(dialog.Text(IDC_SECONDS)), testing::AllOf(testing::Ge(2), testing::Lt(255)));
    dialog.CloseWith(IDCANCEL);
}

TEST(SupportAboutBox, ShowsTheProgramsRecordAndThePackagesVersion)
{
    const HMODULE library = GetModuleHandleA(VEV_SUPPORT_LIBRARY);
    const Background run([&] {
        EXPECT_EQ(AboutBox(nullptr, library, GetModuleHandleA("ORXSUPR.DLL"), LoadIconA(nullptr, IDI_INFORMATION)), 1);
    });
    const auto dialog = Window::Await("About Orvex support library");
    EXPECT_EQ(dialog.Text(IDC_ABOUT_DESCRIPTION), "Orvex support library");
    EXPECT_THAT(dialog.Text(IDC_ABOUT_VERSION), EndsWith(")"));
    EXPECT_THAT(dialog.Text(IDC_ABOUT_LANGUAGE), testing::StartsWith("English"));
    EXPECT_THAT(dialog.Text(IDC_ABOUT_COPYRIGHT), testing::StartsWith("Copyright"));
    EXPECT_FALSE(dialog.IsVisible(IDC_ABOUT_DIVIDER));
    // The hidden divider marks where the dialog ends, so both bottom edges must agree.
    EXPECT_EQ(FrameOf(dialog.Handle()).bottom, FrameOf(dialog.Item(IDC_ABOUT_DIVIDER).Handle()).bottom);
    dialog.Screenshot("support-about");
    dialog.Close();
}

} // namespace
} // namespace test
