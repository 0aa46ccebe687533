#include "client/programs/sendmsg/resources/resource_ids.h"
#include "orvex/directory.h"
#include "tests/client/messaging/messaging_test.h"

namespace test {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

constexpr char kTitle[] = "Send a Message";
constexpr char kSentToAdmin[] = "The message was sent to Admin@Sales@Acme.";
constexpr lab::Target kListNames{15, 6};
constexpr lab::Target kOpenSession{15, 28};
constexpr lab::Target kForwardMessage = LoginProcedure(8);
constexpr lab::Target kUserPorts = LoginProcedure(39);

void SendTo(const Window& dialog, const std::string& recipient, const std::string& text = "lunch")
{
    dialog.Type(IDC_RECIPIENT, recipient);
    dialog.Type(IDC_TEXT, text);
    dialog.Click(IDOK);
}

using Sendmsg = MessagingTest;
INSTANTIATE_TEST_SUITE_P(, Sendmsg, testing::Values(kNt, k95), ClientName);

TEST_P(Sendmsg, ReachesAUserAListAndAPatternOnceEach)
{
    const auto messages = Start(GetParam(), "messages");
    const Window list = AwaitMessages();
    list.Command(ID_SEND);
    const Window dialog = Window::Await(kTitle);
    EXPECT_EQ(GetWindow(dialog.Handle(), GW_OWNER), list.Handle());
    dialog.Type(IDC_RECIPIENT, "Admin");
    EXPECT_FALSE(dialog.IsEnabled(IDOK));
    EXPECT_NE(dialog.Text(IDC_PROGRESS), "Ready.");

    SendTo(dialog, "Ann");
    EXPECT_EQ(dialog.Text(IDC_PROGRESS), "Ann@Sales@Acme is not logged on.");
    SendTo(dialog, "Everyone");
    EXPECT_EQ(dialog.Text(IDC_PROGRESS), "*@Sales@Acme is not logged on.");

    lab.Command("directory.end-with-cursor");
    lab.FailNext(kListNames, VEV_DV_BUSY, {.times = 4});
    SendTo(dialog, "A*@Sales@Acme", "Lunch is at noon today.");
    SendTo(dialog, " AdminList ", "Server S2 goes down at 18:00.");
    EXPECT_EQ(dialog.Text(IDC_PROGRESS), kSentToAdmin);
    SendTo(dialog, "admin", "Please close your files by then.");
    EXPECT_EQ(dialog.Text(IDC_PROGRESS), kSentToAdmin);
    AwaitLine(list, "From Admin@Sales@Acme: Please close your files by then.");
    EXPECT_THAT(list.Lines(IDC_MESSAGES), ElementsAre(HasSubstr("Lunch"), HasSubstr("S2"), HasSubstr("Please")));
    dialog.Screenshot("sendmsg");
    dialog.CloseWith(IDCANCEL);
    list.Screenshot("messages");
}

using SendmsgNt = MessagingTest;

TEST_F(SendmsgNt, SaysWhyNothingWasSent)
{
    ASSERT_EQ(VevAddDvList("Empty@Sales@Acme", ""), VEV_OK);
    const auto sendmsg = Start(kNt, "SENDMSG");
    const Window dialog = Window::Await(kTitle);
    const struct {
        std::string recipient;
        const char* complaint;
        lab::Target failing;
        uint16_t status;
    } kCases[] = {
        {"Nobody@Sales@Acme", "does not know this name"},
        {std::string(64, 'x'), "Try the full name"},
        {"Zzz*@Sales@Acme", "No user matches"},
        {"Empty", "no members"},
        {"*@Sales@Acme", "1018", kListNames, VEV_DV_BUSY},
        {"Admin", "1037", kOpenSession, VEV_DV_UNAVAILABLE},
        {"Admin", "could not be sent to Admin", kUserPorts, VEV_DV_UNAVAILABLE},
    };
    for (const auto& [recipient, complaint, failing, status] : kCases) {
        if (status)
            lab.FailNext(failing, status, kAlways);
        SendTo(dialog, recipient);
        EXPECT_THAT(AnswerMessageBox(), HasSubstr(complaint));
        EXPECT_THAT(dialog.Text(IDC_PROGRESS), Not(HasSubstr("was sent")));
        lab.ClearFaults();
    }
    EXPECT_THAT(lab.Requests(kForwardMessage), IsEmpty());

    // One recipient's failure need not cost the others their message.
    for (const char* member : {"Ann@Sales@Acme[reception]", "Admin@Sales@Acme"})
        ASSERT_EQ(VevAddDvMember(member, "Empty@Sales@Acme"), VEV_OK);
    lab.FailNext(kUserPorts, VEV_DV_UNAVAILABLE);
    SendTo(dialog, "Empty");
    EXPECT_THAT(AnswerMessageBox(IDYES), HasSubstr("Go on"));
    Await("the other recipient", [&] { return dialog.Text(IDC_PROGRESS) == "Ann@Sales@Acme is not logged on."; });

    dialog.CloseWith(IDCANCEL);
    EXPECT_EQ(sendmsg.ExitCode(), 0u);
}

TEST_F(SendmsgNt, BrowsesForTheRecipient)
{
    const auto sendmsg = Start(kNt, "SENDMSG");
    const Window dialog = Window::Await(kTitle);
    dialog.Click(IDC_BROWSE);
    const Window browse = Window::Await("Choose a Recipient:");
    constexpr UINT kNameField = 1001;
    browse.Type(kNameField, "Ann@Sales@Acme");
    browse.CloseWith(IDOK);
    Await("the name", [&] { return dialog.Text(IDC_RECIPIENT) == "Ann@Sales@Acme"; });

    for (const char* server : {"S1", "S2"})
        lab.SetServerUp(server, false);
    dialog.Click(IDC_BROWSE);
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("cannot be reached"));
}

} // namespace
} // namespace test
