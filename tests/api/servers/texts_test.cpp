/*
 * Checks how a status becomes a text for the user and how help texts are fetched. Some statuses
 * are worded locally. Others are asked of the server service, which translates, then of the plain
 * text procedure at the given port, and at last get a general text with the number in it. `Word`
 * returns the call's own status together with the text, so one comparison covers both.
 */
#include "tests/api/servers/server_test.h"

namespace {

using Worded = std::pair<VEV_STATUS, std::string>;

constexpr lab::Target kTranslatedText = test::ServerProcedure(200);
constexpr lab::Target kPlainText{9001, 255};

Worded Word(VEV_STATUS status, const VEV_PORT* port = nullptr)
{
    // The initial text shows whether the call wrote to the buffer at all.
    char text[VEV_ERROR_TEXT_SIZE] = "untouched";
    const VEV_STATUS result = VevGetErrorText(port, status, text);
    return {result, text};
}

using Texts = test::ServerTest;

TEST_F(Texts, LocalStatusesNeedNoNetwork)
{
    // A number without wording of its own, such as 100 or 499, is put into the general text.
    const std::pair<VEV_STATUS, const char*> cases[] = {
        {0, "No error"},
        {100, "System error 100, see your Administrator"},
        {102, "Software version unavailable"},
        {155, "Service is not responding"},
        {157, "Service is not available"},
        {163, "Service is not responding"},
        {499, "System error 499, see your Administrator"},
    };
    for (const auto& [status, text] : cases)
        EXPECT_EQ(Word(status), Worded(VEV_OK, text));
    EXPECT_THAT(lab.Requests(), testing::IsEmpty());
}

TEST_F(Texts, AreAskedOfTheServerServiceAndThenOfTheGivenPort)
{
    const VEV_PORT mail = lab.PortOf("S2", VEV_SERVICE_MAIL);
    // Without this refusal the first answer would do, and the mail port would not be asked.
    lab.FailNext(kTranslatedText, VEV_TEXT_NOT_TRANSLATED);
    EXPECT_EQ(Word(VEV_DV_NOT_FOUND, &mail), Worded(VEV_OK, "The name does not exist"));

    const auto requests = lab.Requests();
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_EQ(requests[0].port, VEV_SERVICE_SERVER);
    // 03f5 is the status 1013. The language follows as its length 3, the letters USA and a zero
    // byte that makes the length even.
    EXPECT_EQ(requests[0].body, test::FromHex("03f5 0003 555341 00"));
    EXPECT_EQ(requests[1].target, kPlainText);
    EXPECT_EQ(requests[1].port, VEV_SERVICE_MAIL);
}

TEST_F(Texts, FallBackWhenTheServersHaveNone)
{
    EXPECT_EQ(Word(99), Worded(VEV_OK, "99: BAD ERROR CODE"));
    lab.FailNext(kPlainText, VEV_TEXT_NOT_TRANSLATED);
    EXPECT_EQ(Word(500), Worded(VEV_OK, "500: Translation Not Available"));

    lab.SetServerUp("S1", false);
    lab.SetServerUp("S2", false);
    // This status has a local text, so it succeeds with both servers down.
    EXPECT_EQ(Word(VEV_TEXT_SERVER_DOWN, &s1), Worded(VEV_OK, "Server down"));
    EXPECT_EQ(Word(1017, &s1), Worded(VEV_TIMED_OUT, "System error 1017, see your Administrator"));
    // Without a port, the same failure leaves the buffer alone, while with one the general text is
    // filled in.
    EXPECT_EQ(Word(1017), Worded(VEV_TIMED_OUT, "untouched"));
}

TEST_F(Texts, CanBeReplacedUpToARefusal)
{
    // Static, because a lambda with captures could not become the plain function pointer that the
    // call takes.
    static const char* replacement;
    const VEV_FETCH_TEXT fetch = [](uint16_t code, const char** text) WINAPI -> VEV_STATUS {
        if (code == VEV_TEXT_SYSTEM_ERROR)
            *text = replacement;
        return code == VEV_TEXT_SERVER_DOWN ? 7 : 0;
    };
    uint16_t refused = 0;
    replacement = "Fehler %d %s%n";
    // The callback's 7 stops the replacing, and `refused` tells at which text.
    EXPECT_EQ(VevSetErrorText(fetch, &refused), 7);
    EXPECT_EQ(refused, VEV_TEXT_SERVER_DOWN);
    // The text taken before the refusal stays in use. Only %d is filled in; %s and %n come out as
    // they are.
    EXPECT_EQ(Word(200).second, "Fehler 200 %s%n");
    EXPECT_EQ(Word(0).second, "No error");

    // The texts outlast the test, and other tests expect the original wording.
    replacement = "System error %d, see your Administrator";
    VevSetErrorText(fetch, &refused);
}

TEST_F(Texts, HelpComesInPiecesCutToFitAndInTheCallersCharacterSet)
{
    VEV_PORT port = wire::kNullPort;
    char text[100];
    uint16_t size = sizeof text, cursor = 0;
    session.option = VEV_CHARSET_ASCII;
    ASSERT_EQ(VevGetHelpFile(&session, &port, "login", "USA", text, &size, &cursor), VEV_OK);
    EXPECT_STREQ(text, "Type your name, such as Jose Alvarez, and your password.");
    EXPECT_EQ(cursor, 1);
    // The null port has been filled in with the server that answered, and the next call goes on
    // with it.
    EXPECT_EQ(port, s1);

    size = 8;
    ASSERT_EQ(VevGetHelpString(&session, &port, "login", 1, text, &size), VEV_OK);
    EXPECT_STREQ(text, "Log out");
    // Eight bytes hold "Log out" and its terminator, while the size reports the 42 that the whole
    // piece needs.
    EXPECT_EQ(size, 42);

    // Fifteen characters are accepted as a name and merely not found; sixteen are refused for
    // their length.
    EXPECT_EQ(VevGetHelpString(&session, &port, "fifteen letters", 0, text, &size), VEV_TEXT_UNKNOWN_CODE);
    EXPECT_STREQ(text, "");
    EXPECT_EQ(VevGetHelpString(&session, &port, "sixteen  letters", 0, text, &size), VEV_HELP_NAME_TOO_LONG);
    EXPECT_EQ(VevGetHelpFile(&session, &port, "login", "USAX", text, &size, &cursor), VEV_LANGUAGE_TOO_LONG);

    VEV_INTL_PREFIXES prefixes;
    ASSERT_EQ(VevGetIntlPrefixes(&session, nullptr, "phone", &prefixes), VEV_OK);
    ASSERT_EQ(prefixes.count, 3);
    EXPECT_STREQ(prefixes.prefixes[2], "351");
}

} // namespace
