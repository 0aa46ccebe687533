#include "client/programs/popmsg/popup.h"
#include "client/programs/popmsg/resources/resource_ids.h"
#include "lab/shared/popup_check.h"
#include "orvex/devices.h"
#include "orvex/login.h"
#include "tests/client/messaging/messaging_test.h"

namespace test {
namespace {

std::optional<Window> FindBox()
{
    const HWND box = FindWindowA(nullptr, "ORVEX Message");
    return IsWindowVisible(box) ? std::optional(Window(box)) : std::nullopt;
}

Window AwaitBox()
{
    std::optional<Window> box;
    Await("a message to pop up", [&] { return (box = FindBox()).has_value(); });
    return *box;
}

std::string DismissBox()
{
    const Window box = AwaitBox();
    const std::string text = box.Text(IDC_MESSAGE);
    box.CloseWith(IDOK);
    return text;
}

LONG HeightOfText(const Window& box)
{
    RECT field{};
    GetClientRect(box.Item(IDC_MESSAGE).Handle(), &field);
    return field.bottom;
}

size_t CountChecks()
{
    return lab::HostCalls("driver redirector pop-up check").size();
}

class Popmsg : public MessagingTest {
protected:
    Popmsg() { VevSetMsgFlags(VEV_MESSAGES_POP_UP); }

    /// Returns with the box of the last probe closed.
    static void AwaitReceiving()
    {
        Await("the program to receive", [] {
            Deliver("probe");
            return CountChecks() > 0;
        });
        Deliver("last probe");
        while (DismissBox() != "last probe") {
        }
    }
};

TEST_F(Popmsg, ShowsMessagesInOrderAndKeepsTheNewestWhileABoxIsOpen)
{
    const auto popmsg = Start(kNt, "POPMSG");
    AwaitReceiving();
    EXPECT_EQ(lab::HostCalls("driver redirector pop-up started").size(), 1u);
    EXPECT_EQ(Start(kNt, "POPMSG", "/DEBUG").ExitCode(), 0u) << "a second one";

    Deliver("silent", popmsg::kWaitSilentlyFlag);
    Deliver("R&D %s", popmsg::kSignalFlag);
    EXPECT_EQ(DismissBox(), "silent");
    const LONG usualHeight = HeightOfText(AwaitBox());
    for (int number = 1; number <= 100; ++number)
        Deliver(std::to_string(number) + std::string(number == 70 ? 78 : 0, 'W'));
    EXPECT_EQ(DismissBox(), "R&D %s");
    EXPECT_EQ(DismissBox(), "69");
    EXPECT_GT(HeightOfText(AwaitBox()), usualHeight);
    AwaitBox().Screenshot("popmsg-long");
    EXPECT_THAT(DismissBox(), testing::StartsWith("70W"));

    // The next box is just opening.
    Deliver("", popmsg::kQuitFlag);
    EXPECT_EQ(popmsg.ExitCode(), 0u);
}

TEST_F(Popmsg, ObeysTheRedirectorAndTheTimeOut)
{
    const auto popmsg = Start(kNt, "POPMSG");
    AwaitReceiving();
    for (const uint32_t answer : {VEV_POPUP_BEEP, 0}) {
        const size_t checks = CountChecks();
        lab::PopupAnswer() = answer;
        Deliver("unseen");
        Await("the check", [&] { return CountChecks() > checks; });
    }
    lab::PopupAnswer().reset();
    Deliver("seen");
    const Window box = AwaitBox();
    EXPECT_EQ(box.Text(IDC_MESSAGE), "seen");

    VevSetMsgTimeout(1);
    const size_t checks = CountChecks();
    Deliver("brief");
    Deliver("next");
    box.CloseWith(IDOK);
    Await("a box to close by itself", [&] { return CountChecks() == checks + 2; });
}

TEST_F(Popmsg, DropsTheFormerUsersMessagesWhenSomebodyElseLogsIn)
{
    const auto popmsg = Start(kNt, "POPMSG");
    AwaitReceiving();
    Deliver("for Admin");
    Deliver("too");
    const Window box = AwaitBox();
    ASSERT_EQ(VevPcLogout(), VEV_OK);
    char user[VEV_NAME_SIZE] = "Ann@Sales@Acme";
    uint16_t passwordState = 0;
    ASSERT_EQ(VevPcLogin(user, lab.Command("directory.password", user).c_str(), &passwordState, nullptr), VEV_OK);
    box.AwaitClosed();
    Deliver("for Ann");
    EXPECT_EQ(DismissBox(), "for Ann");
}

TEST_F(Popmsg, RunsOnTheWindows95Libraries)
{
    const auto popmsg = Start(k95, "POPMSG");
    AwaitReceiving();
    EXPECT_EQ(Start(k95, "POPMSG", "/CANCEL").ExitCode(), 0u);
    EXPECT_EQ(popmsg.ExitCode(), 0u);
}

TEST_F(Popmsg, IsStartedByTheStarterAndCancelledWithoutHarmToMessages)
{
    const auto messages = Start(kNt, "messages");
    const Window list = AwaitMessages();
    lab.LogOut();
    EXPECT_EQ(Start(kNt, "TOL").ExitCode(), 0u);
    Window::Await("Log In to ORVEX").CloseWith(IDCANCEL);
    VevSetMsgFlags(VEV_MESSAGES_POP_UP);
    AwaitReceiving();

    lab.LogIn();
    ASSERT_EQ(VevSendUserMsg("Admin", "lunch"), VEV_OK);
    const Window box = AwaitBox();
    EXPECT_EQ(box.Text(IDC_MESSAGE), "From Admin@Sales@Acme: lunch");
    box.Screenshot("popmsg");
    AwaitLine(list, "From Admin@Sales@Acme: lunch");

    EXPECT_EQ(Start(kNt, "POPMSG", "/CANCEL").ExitCode(), 0u);
    box.AwaitClosed();
    Deliver("afterwards");
    AwaitLine(list, "afterwards");
}

} // namespace
} // namespace test
