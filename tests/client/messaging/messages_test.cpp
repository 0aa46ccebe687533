/*
 * Runs the messages program as a user would see it: texts are delivered through the local message
 * service, and the window, clipboard, settings and message boxes are checked. Tests on `Messages`
 * run for both clients, those on `MessagesNt` for NT only. Delivery is asynchronous, so a test
 * waits for its last text to appear before it looks at the list. One plain test covers the parsing
 * of switches without a window.
 */
#include "client/programs/common/switches.h"
#include "platform/base/profile_file.h"
#include "platform/base/scope_exit.h"
#include "tests/client/messaging/messaging_test.h"
#include "tests/support/workstation_service.h"

namespace test {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

std::string ClipboardText()
{
    // Opening fails while another window has the clipboard open, hence the wait. The text is
    // copied before closing, as the memory belongs to the clipboard.
    Await("the clipboard", [] { return OpenClipboard(nullptr); });
    const std::string text(base::OrEmpty(static_cast<const char*>(GlobalLock(GetClipboardData(CF_TEXT)))));
    CloseClipboard();
    return text;
}

TEST(MessageSwitches, AreFoundWithOrWithoutTheProgramsName)
{
    using programs::SwitchesIn;
    // The quoted program name is skipped although it contains " -on", and "x" is no switch. A lone
    // slash gives an empty one.
    EXPECT_THAT(SwitchesIn("\"C:\\Add -on\\messages.exe\" -off x /Wait:5\r\n/"), ElementsAre("OFF", "WAIT:5", ""));
    // A dash inside a word starts no switch.
    EXPECT_THAT(SwitchesIn("C:\\add-on /beep"), ElementsAre("BEEP"));
    EXPECT_THAT(SwitchesIn("/CANCEL"), ElementsAre("CANCEL"));
    EXPECT_THAT(SwitchesIn(""), IsEmpty());
}

using Messages = MessagingTest;
INSTANTIATE_TEST_SUITE_P(, Messages, testing::Values(kNt, k95), ClientName);

TEST_P(Messages, KeepsTheNewestFiftyOfABurstWhateverTheirTexts)
{
    const auto messages = Start(GetParam(), "messages");
    const Window window = AwaitMessages();
    EXPECT_EQ(window.Text(IDC_COUNT), "No messages");

    Texts kept;
    for (int number = 1; number <= 97; ++number) {
        Deliver(std::to_string(number));
        // Of 100 texts the list keeps 50: the numbers 51 to 97 and the three below.
        if (number > 50)
            kept.push_back(std::to_string(number));
    }
    Deliver(std::string(300, 'W'));
    Deliver("    ");
    Deliver("%s%n\t\xE9&   ");
    // Texts are cut to 81 characters and lose trailing spaces, so the blank one becomes an empty
    // line. Percent signs must arrive as they are, not be used as a format.
    kept.insert(kept.end(), {std::string(81, 'W'), "", "%s%n\t\xE9&"});
    AwaitLine(window, kept.back());
    EXPECT_EQ(window.Lines(IDC_MESSAGES), kept);
    EXPECT_EQ(window.Text(IDC_COUNT), "50 messages");

    const auto extent = [&] { return SendMessageA(window.Item(IDC_MESSAGES).Handle(), LB_GETHORIZONTALEXTENT, 0, 0); };
    const LRESULT widest = extent();
    window.Choose(IDC_MESSAGES, std::string(81, 'W'));
    window.Command(ID_DELETE);
    // The scroll width has to shrink when the widest line goes, not only when the list is emptied.
    EXPECT_LT(extent(), widest / 4);
    EXPECT_GT(extent(), 0);

    VevPcLogout();
    Await("the list to be emptied", [&] { return window.Text(IDC_COUNT) == "No messages"; });
    EXPECT_EQ(extent(), 0);
}

TEST_P(Messages, CutsOnlyWhatReachedTheClipboard)
{
    const auto messages = Start(GetParam(), "messages");
    const Window window = AwaitMessages();
    for (const char* text : {"one", "two", "three"})
        Deliver(text);
    AwaitLine(window, "three");
    window.Choose(IDC_MESSAGES, "one");
    window.Choose(IDC_MESSAGES, "three");

    // While the test holds the clipboard the program cannot open it, so the cut must report this
    // and keep all three lines.
    Await("the clipboard", [] { return OpenClipboard(nullptr); });
    window.Command(ID_CUT);
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("clipboard"));
    CloseClipboard();
    EXPECT_EQ(window.Lines(IDC_MESSAGES).size(), 3u);

    window.Command(ID_CUT);
    EXPECT_THAT(window.Lines(IDC_MESSAGES), ElementsAre("two"));
    EXPECT_EQ(window.Text(IDC_COUNT), "1 message");
    EXPECT_EQ(ClipboardText(), "one\r\nthree\r\n");
}

TEST_P(Messages, RunsOnceAndRemembersItsPlace)
{
    const base::ProfileFile settings("ORVEX.INI");
    // Written before the start, as the size 500 by 300 has to be taken from here.
    settings.Write("messages", "position", "40,50,500,300");
    const auto messages = Start(GetParam(), "messages");
    const Window window = AwaitMessages();
    SetWindowPos(window.Handle(), nullptr, 60, 70, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
    window.Send(WM_SYSCOMMAND, SC_MINIMIZE);

    // The second start exits and its switches take effect, while the first window is restored and
    // goes on receiving.
    EXPECT_EQ(Start(GetParam(), "messages", "/ON -wait:7 /Beep").ExitCode(), 0u);
    EXPECT_FALSE(IsIconic(window.Handle()));
    uint8_t flags = 0;
    uint32_t seconds = 0;
    VevGetMsgFlags(&flags);
    VevGetMsgTimeout(&seconds);
    EXPECT_EQ(flags, VEV_MESSAGES_POP_UP);
    EXPECT_EQ(seconds, 7u);
    EXPECT_EQ(settings.Text("messages", "localbeep"), "1");
    Deliver("still there");
    AwaitLine(window, "still there");

    window.Command(ID_HELP_COMMANDS);
    EXPECT_THAT(lab::HostCalls("help"),
                Contains(EndsWith(IsNt() ? "USA\\MESSAGES.HLP 1 28" : "help\\MESSAGES.HLP 1 28")));
    // Stopped while minimized, the program must still save its normal position and not that of the
    // icon.
    window.Send(WM_SYSCOMMAND, SC_MINIMIZE);
    PostMessageA(window.Handle(), RegisterWindowMessageA(OXM_STOP), 0, 0);
    EXPECT_EQ(messages.ExitCode(), 0u);
    EXPECT_EQ(settings.Text("messages", "position"), "60,70,500,300");
}

// Set in the handler and polled by the waiting test, hence atomic.
std::atomic<bool> g_gaveSender;

/// Makes a message come from the lab's own workstation, for the receivers that registered before this one.
uint32_t WINAPI GiveSender(VEV_NETMSG_BODY* message)
{
    constexpr uint16_t kAnyPort = 77;
    VevCreateLocalWkp(kAnyPort, &message->sender);
    g_gaveSender = true;
    return 0;
}

using MessagesNt = MessagingTest;

TEST_F(MessagesNt, DetailsNameASenderAtAWorkstationAndOutliveTheList)
{
    const auto messages = Start(kNt, "messages");
    const Window window = AwaitMessages();
    Deliver("without a sender");
    ASSERT_EQ(VevRegisterPopMsgHandler("SENDER", GiveSender), 0u);
    // Delivers again until the handler has run, so the next text is sure to get a sender.
    Await("a message with a sender", [] {
        Deliver("on the way");
        return g_gaveSender.load();
    });
    Deliver("from a colleague");
    // The end of another receiver is no business of this one.
    VevUnregisterPopMsgHandler("SENDER");
    Deliver("last");
    AwaitLine(window, "last");

    window.Choose(IDC_MESSAGES, "without a sender");
    window.Choose(IDC_MESSAGES, "from a colleague");
    window.Command(ID_DETAILS);
    // Empties the list before either box is answered. Both must still appear, so the details
    // cannot depend on the list's lines.
    SendMessageA(window.Handle(), RegisterWindowMessageA(VEV_LOGIN_LOGOUT_MESSAGE), 0, 0);
    EXPECT_THAT(AnswerMessageBox(), Not(HasSubstr("sent by")));
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("sent by Admin@Sales@Acme"));
    EXPECT_THAT(window.Lines(IDC_MESSAGES), IsEmpty());
}

TEST_F(MessagesNt, SaysWhenTheServiceDoesNotRun)
{
    StopWorkstationService();
    // Restarts the service even if a check fails. It is declared before `messages` and so runs
    // after that object is destroyed.
    const base::ScopeExit restart(StartWorkstationService);
    const auto messages = Start(kNt, "messages");
    EXPECT_EQ(AnswerCaptionedMessageBox().caption, "Messages");
    EXPECT_EQ(Start(kNt, "SENDMSG").ExitCode(), 0u);
    EXPECT_EQ(Start(kNt, "POPMSG").ExitCode(), 0u);
}

} // namespace
} // namespace test
