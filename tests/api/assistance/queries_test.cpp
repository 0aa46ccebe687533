/*
 * Checks how names and attributes are looked up through the assistance service, and how that
 * service is found in the first place. A Search keeps the query, the selection and the result
 * buffers together, so that repeated Fetch() or Page() calls on one object move from page to page.
 * The Queries tests compare results with the lab's directory, recorded request bytes and replies
 * made by hand. The Finding tests start sessions while servers are down, probes get lost or the
 * workstation service is stopped. The last test covers the stored list of search patterns.
 */
#include "lib/wire/port.h"
#include "platform/base/registry.h"
#include "platform/base/scope_exit.h"
#include "platform/base/strings.h"
#include "tests/api/assistance/assistance_session.h"
#include "tests/support/sweep.h"
#include "tests/support/workstation_service.h"

namespace {

using test::AssistanceSession;
using test::Fenced;
using test::FromHex;
using testing::ElementsAre;
using testing::SizeIs;
using Names = std::vector<std::string>;

constexpr lab::Target kGetNames{35, 3};
constexpr lab::Target kVerifyName{35, 5};
constexpr lab::Target kGetData{35, 7};
constexpr lab::Target kGetIndex{35, 8};
constexpr lab::Target kGreet{35, 11};

/// A search for names with their descriptions, as the browsers make it.
struct Search {
    // Gives record i its own slots in `names` and `descriptions`, since the library writes through
    // these pointers. With the default size the second description starts at byte 64.
    explicit Search(const char* pattern, uint16_t valueSize = 64) : descriptions(VEV_DVDA_PAGE_SIZE * valueSize)
    {
        base::CopyText(selection.namePattern, pattern);
        wanted.maxValueSize = valueSize;
        for (size_t i = 0; i < VEV_DVDA_PAGE_SIZE; ++i) {
            records[i].name = names + i * VEV_NAME_SIZE;
            records[i].values[0].value.data = descriptions + i * valueSize;
        }
    }

    VEV_STATUS Fetch(VEV_DVDA_SESSION session, uint16_t op, uint16_t position = VEV_DVDA_CONTINUE)
    {
        // Only these fields are set anew. The rest of `query` stays as the previous call left it,
        // and the next page depends on that.
        query.op = op;
        query.maxRecords = VEV_DVDA_PAGE_SIZE;
        query.startPosition = query.endPosition = position;
        return VevGetDvdaData(session, &query, &selection, &wanted, &results);
    }

    /// The first parts of the names found.
    Names Page(VEV_DVDA_SESSION session, uint16_t op, uint16_t position = VEV_DVDA_CONTINUE)
    {
        EXPECT_EQ(Fetch(session, op, position), VEV_OK);
        Names page;
        for (const VEV_DVDA_RESULT& record : std::span(records.Get(), results.count))
            page.emplace_back(base::Split(record.name, '@').front());
        return page;
    }

    VEV_DVDA_QUERY query{};
    VEV_DVDA_ATTR_SEL selection{VEV_DVDA_MATCH_PATTERN, VEV_DVDA_ANY_SELECTOR};
    VEV_DVDA_ATTR_LIST wanted{5000, 0, 1, {{0, 1}}};
    Fenced<char> names{VEV_DVDA_PAGE_SIZE * VEV_NAME_SIZE};
    Fenced<char> descriptions;
    Fenced<VEV_DVDA_RESULT> records{VEV_DVDA_PAGE_SIZE};
    // Has to be declared after `records`, whose address it takes when it is initialised.
    VEV_DVDA_RECORD_LIST results{0, records};
};

VEV_STATUS GetNames(VEV_DVDA_SESSION session, uint8_t op, uint16_t mode, VEV_DVDA_NAMES_CONTEXT& context,
                    VEV_DVDA_NAME_LIST* list)
{
    // Asks for at most two names. Count and mode are passed by address but are local here, so
    // callers read the count from `list`.
    uint8_t count = 2;
    return VevGetDvdaNames(session, op, VEV_DVDA_USERS, &count, &mode, "*@Support@Acme", "Help desk*", "", &context,
                           list);
}

VEV_STATUS GetPhoneNumbers(VEV_DVDA_SESSION session, uint32_t attribute, std::string* first = nullptr)
{
    VEV_DVDA_QUERY query{VEV_DVDA_FIRST_PAGE, VEV_DVDA_USERS, 1};
    // The limit of 16 bytes equals the size of the buffer that receives the value.
    const VEV_DVDA_ATTR_LIST wanted{5000, 16, 1, {{0, attribute}}};
    const Fenced<char> buffer(16);
    const Fenced<VEV_ATTR_VALUE> value;
    value->data = buffer;
    VEV_DVDA_INDEX index{.values = value};
    const VEV_STATUS status = VevGetDvdaAttrIndex(session, &query, &wanted, &index);
    // Left alone unless exactly one value came back, so a caller's string stays empty otherwise.
    if (first && index.count == 1)
        *first = buffer;
    return status;
}

/// Greets by a remote call, as a process does that prefers IP. Such a process has variables of its own.
VEV_STATUS GreetByCall()
{
    // Read before the switch to IP and set again after it, as the user name is, because the values
    // known to the native protocol do not carry over.
    VEV_NONCE nonce{};
    VevGetNonce(&nonce);
    VevSetProtocolPref(VEV_PROTOCOL_IP);
    // Runs once the call in the return statement is done, so later tests use the native protocol
    // again.
    const base::ScopeExit restore([] { VevSetProtocolPref(VEV_PROTOCOL_NATIVE); });
    VevSetNonce(&nonce);
    VevSetUserName(lab::kAdministrator);

    VEV_PORT port = lab::Lab().PortOf("S2", VEV_SERVICE_DVDA);
    const Fenced<char> label(VEV_DVDA_LABEL_SIZE);
    label[0] = '\0';
    return VevOpenDvdaSocket(&port, false, label, Fenced<char>(VEV_NAME_SIZE), 10, 0, Fenced<uint32_t>(), nullptr);
}

class Queries : public test::AssistanceTest {};

TEST_F(Queries, PageThroughTwentyUsersInBothDirections)
{
    // Three more users bring Sales to twenty, which gives pages of 7, 7 and 6.
    for (const char* name : {"Xavier@Sales@Acme", "Yvonne@Sales@Acme", "Zack@Sales@Acme"})
        ASSERT_EQ(VevAddDvUser(name, "secret1", "New", "", 1), VEV_OK);
    Search search("*@Sales@Acme");

    const Names first = search.Page(session, VEV_DVDA_FIRST_PAGE);
    ASSERT_THAT(first, SizeIs(7));
    EXPECT_EQ(first[1], "Ann");
    EXPECT_STREQ(search.descriptions + 64, "Ann Whitaker, sales director");
    const Names second = search.Page(session, VEV_DVDA_NEXT_PAGE);
    EXPECT_THAT(second, SizeIs(7));
    EXPECT_THAT(search.Page(session, VEV_DVDA_NEXT_PAGE), testing::AllOf(SizeIs(6), testing::Contains("Zack")));
    // The last page leaves the position at 100. One more step forward succeeds with no names, and
    // a step back from there gives the second page.
    EXPECT_EQ(search.query.endPosition, 100);
    EXPECT_THAT(search.Page(session, VEV_DVDA_NEXT_PAGE), SizeIs(0));
    EXPECT_EQ(search.Page(session, VEV_DVDA_PREVIOUS_PAGE), second);
    // A given position replaces the remembered place, and 100 is the last name.
    EXPECT_THAT(search.Page(session, VEV_DVDA_NEXT_PAGE, 100), ElementsAre("Zack"));

    // The prefix ignores case and only sets where the page starts. Names after it follow whether
    // they match or not, so Zack comes after Yvonne.
    base::CopyText(search.query.pattern, "y");
    EXPECT_THAT(search.Page(session, VEV_DVDA_PAGE_AT_PREFIX), ElementsAre("Yvonne", "Zack"));
}

TEST_F(Queries, CriteriaTravelWithTheSelectionAndValuesAreCut)
{
    Search search("H*", 6);
    char text[] = "Export*";
    // The 8 counts the terminator of the text, and all eight bytes travel. The name pattern goes
    // out as its length, 2, and two characters.
    search.selection.criteria[search.selection.criterionCount++] = {VEV_DVDA_MATCH_PATTERN, 0, 1, {3, 8, text}};
    EXPECT_THAT(search.Page(session, VEV_DVDA_FIRST_PAGE), ElementsAre("Henrik Lund"));
    const VEV_DVDA_ATTR value = search.records->values[0];
    // The description is longer than the six bytes allowed. Status 2 marks the cut, and the text
    // has no terminator, so its length must come from the count.
    EXPECT_EQ(value.status, 2u);
    EXPECT_EQ(std::string_view(search.descriptions, value.value.count), "Export");

    // Numbers travel high byte first: 0007 is the number of records asked for, 1388 is 5000 and
    // 0006 is the value size given to Search.
    EXPECT_EQ(lab.Requests(kGetData).at(0).body,
              FromHex("0001 0000 0007 0065 0065" + std::string(2 * (32 + 14), '0') + "0003 55534100 05" +
                      "0002 ffff 0002 482a 0001 0002 00000000 00000001 0003 0008 4578706f72742a00" +
                      "1388 0006 0001 00000000 00000001"));
}

TEST_F(Queries, RepliesNeverOutgrowTheCallersBuffers)
{
    const std::string head = "0002 0000" + std::string(2 * sizeof(VEV_DVDA_QUERY), '0');
    Search search("*", 6);
    // The value holds two integers, 7 and 8, but there is room for six bytes. Only whole items are
    // kept, 6 / 4 = 1, so the 8 is dropped.
    lab.ReplaceNext(kGetData, head + "0001 0001 6100 0001 00000000 00000000 00000001 0004 0002 00000007 00000008");
    EXPECT_THAT(search.Page(session, VEV_DVDA_FIRST_PAGE), ElementsAre("a"));
    EXPECT_EQ(search.records->values[0].value.count, 1);
    EXPECT_EQ(search.descriptions[0], 7);

    // Eight records answer a request for seven. Such a reply is refused as a whole and not cut as
    // a long value is.
    lab.ReplaceNext(kGetData, head + "0008" + std::string(8 * 8, '0'));
    EXPECT_EQ(search.Fetch(session, VEV_DVDA_FIRST_PAGE), VEV_BAD_MESSAGE);
}

TEST_F(Queries, NamesComeWithDescriptionsAndAContext)
{
    VEV_DVDA_NAMES_CONTEXT context{};
    const Fenced<VEV_DVDA_NAME_LIST> list;
    // The mode is checked before anything is sent, which the empty list of requests confirms.
    EXPECT_EQ(GetNames(session, VEV_DVDA_FIRST_PAGE, 2, context, list), VEV_DVDA_BAD_MODE);
    EXPECT_THAT(lab.Requests(kGetNames), SizeIs(0));

    // Three names match, so the first page of two leaves one. `context` carries the place over to
    // the second call, and the mode may differ from page to page.
    ASSERT_EQ(GetNames(session, VEV_DVDA_FIRST_PAGE, VEV_DVDA_NAMES_ONLY, context, list), VEV_OK);
    EXPECT_EQ(list->count, 2);
    ASSERT_EQ(GetNames(session, VEV_DVDA_NEXT_PAGE, VEV_DVDA_WITH_DESCRIPTIONS, context, list), VEV_OK);
    ASSERT_EQ(list->count, 1);
    EXPECT_STREQ(list->entries[0].name, "Ximena Ruiz@Support@Acme");
    EXPECT_STREQ(list->entries[0].description, "Help desk, weekends");
    EXPECT_EQ(list->entries[0].descriptionSize, sizeof "Help desk, weekends");
}

TEST_F(Queries, SingleAttributesAndTheirIndex)
{
    // The success has to come last, because the checks after the loop read what the final call
    // left in `name` and `text`.
    const std::tuple<const char*, uint32_t, VEV_STATUS> cases[] = {
        {"Nobody@Sales@Acme", 2, VEV_DVDA_NO_MATCH},
        {"Ann@Sales@Acme", 99, VEV_DVDA_NO_ATTRIBUTE},
        {"ann@sales@acme", 2, VEV_OK},
    };
    char name[VEV_NAME_SIZE];
    char text[32] = {};
    for (const auto& [given, number, status] : cases) {
        base::CopyText(name, given);
        VEV_DVDA_ATTR attribute{.attribute = number, .value = {0, sizeof text, text}};
        EXPECT_EQ(VevGetDvdaAttr(session, name, VEV_DVDA_USERS, VEV_DVDA_ANY_SELECTOR, &attribute), status) << given;
    }
    // The name was given in lower case and comes back as the directory spells it.
    EXPECT_STREQ(name, "Ann@Sales@Acme");
    EXPECT_STREQ(text, "+1 555 0142");

    std::string first;
    EXPECT_EQ(GetPhoneNumbers(session, 2, &first), VEV_OK);
    EXPECT_EQ(first, text);
    EXPECT_EQ(GetPhoneNumbers(session, 99), VEV_DVDA_NOT_INDEXED);
}

TEST_F(Queries, ASessionEndsWithItsLogin)
{
    lab.LogOut();
    EXPECT_EQ(Search("*").Fetch(session, VEV_DVDA_FIRST_PAGE), VEV_DVDA_OTHER_LOGIN);
    VEV_DVDA_SESSION another = nullptr;
    EXPECT_EQ(VevStartDvdaSession(nullptr, &another), 1832);
    // A new login does not bring the session back, as it is tied to the one it was started under.
    lab.LogIn("Ann@Sales@Acme");
    EXPECT_EQ(Search("*").Fetch(session, VEV_DVDA_FIRST_PAGE), VEV_DVDA_OTHER_LOGIN);
    EXPECT_EQ(Search("*").Fetch(nullptr, VEV_DVDA_FIRST_PAGE), VEV_NO_MEMORY);
}

TEST(QuerySweep, SurvivesDamagedReplies)
{
    // The temporary sessions and buffers live until the end of the whole return expression, so
    // they outlast the call that uses them.
    test::Sweep({
        {"VevGetDvdaData", kGetData, [] { return Search("*").Fetch(AssistanceSession(), VEV_DVDA_FIRST_PAGE); }},
        {"VevOpenDvdaSocket", kGreet, GreetByCall},
        {"VevGetDvdaAttrIndex", kGetIndex, [] { return GetPhoneNumbers(AssistanceSession(), 2); }},
        {"VevGetDvdaNames", kGetNames,
         [] {
             VEV_DVDA_NAMES_CONTEXT context{};
             return GetNames(AssistanceSession(), VEV_DVDA_FIRST_PAGE, 1, context, Fenced<VEV_DVDA_NAME_LIST>());
         }},
        {"VevVerifyDvdaName", kVerifyName,
         [] {
             return VevVerifyDvdaName(AssistanceSession(), "Ann@Sales@Acme", 0, Fenced<uint16_t>(),
                                      Fenced<char>(VEV_DVDA_VERIFY_TEXT_SIZE));
         }},
    });
}

class Finding : public test::AdminTest {
protected:
    static VEV_STATUS Start(const VEV_PORT* port)
    {
        VEV_DVDA_SESSION session = nullptr;
        const VEV_STATUS status = VevStartDvdaSession(port, &session);
        VevEndDvdaSession(session);
        return status;
    }

    // Gives a failure as its number in text, so that a table can hold names and statuses in one
    // column.
    static std::string DefaultService()
    {
        char service[VEV_DVDA_SERVICE_SIZE] = {};
        const VEV_STATUS status = VevGetDefaultDvdaService(service);
        return status == VEV_OK ? service : std::to_string(status);
    }
};

TEST_F(Finding, ASearchIsTriedTwiceButAGivenServiceIsNeverReplaced)
{
    lab.SetServerUp("S2", false);
    const VEV_PORT satellite = lab.PortOf("S2", VEV_SERVICE_DVDA);
    // The search below succeeds while S2 is still down, so another service is there to be found;
    // it must not stand in for the one asked for.
    EXPECT_EQ(Start(&satellite), VEV_TIMED_OUT);

    // A null port asks for a search just as a null pointer does. With one lost probe the second
    // try succeeds; with two there is no third.
    lab.Command("assistance.miss-probes", 1);
    EXPECT_EQ(Start(&wire::kNullPort), VEV_OK);
    lab.Command("assistance.miss-probes", 2);
    EXPECT_EQ(Start(nullptr), VEV_TIMED_OUT);
}

TEST_F(Finding, ASocketIsOpenedToTheServiceOfALabel)
{
    VEV_PORT port{};
    char label[VEV_DVDA_LABEL_SIZE] = "S2";
    char name[VEV_NAME_SIZE] = {};
    uint32_t socket = 0;
    ASSERT_EQ(VevOpenDvdaSocket(&port, true, label, name, 55, 2, &socket, nullptr), VEV_OK);
    EXPECT_STREQ(name, "Assistance@Support@Acme");
    EXPECT_EQ(port, lab.PortOf("S2", 22));
    EXPECT_EQ(VevCloseSocket(socket), VEV_OK);

    // `port` still holds the address from the first call. A failed one must overwrite it, so that
    // the old address cannot be used by mistake.
    base::CopyText(label, "S9");
    EXPECT_EQ(VevOpenDvdaSocket(&port, true, label, name, 55, 2, &socket, nullptr), VEV_TIMED_OUT);
    EXPECT_THAT(port.bytes, testing::ElementsAreArray(FromHex("ffffffff ffffffff ffffffff ffff a300")));
}

TEST_F(Finding, WithoutTheWorkstationServiceOnlyAGivenPortIsAccepted)
{
    test::StopWorkstationService();
    // Set up right after the stop, so that the service comes back even if an ASSERT below ends the
    // test early.
    const base::ScopeExit restart([] {
        test::StartWorkstationService();
        EXPECT_TRUE(VevIsClientRunning(1));
    });
    ASSERT_FALSE(VevIsClientRunning(1));
    lab.LogIn();
    const VEV_PORT master = lab.PortOf("S1", VEV_SERVICE_DVDA);
    EXPECT_EQ(Start(&master), VEV_OK);
    EXPECT_EQ(Start(nullptr), VEV_CLIENT_NOT_RUNNING);
}

TEST_F(Finding, TheDefaultServiceComesFromTheProfileAndIsRemembered)
{
    // Switches may be in either case and on either side of the name, and the last one wins: /NOALT
    // followed by /alt gives 1. A name without its last part is completed with Acme. S9 is not
    // found, so a status stands in the name's place.
    const std::tuple<const char*, const char*, DWORD> cases[] = {
        {"!SETDVDA /NOALT S2 /alt", "Assistance@Support@Acme", 1},
        {"!SETDVDA \"Assistance@Sales\" /ALT /NOALT", "Assistance@Sales@Acme", 0},
        {"!SETDVDA S9", "163", 0},
    };
    for (const auto& [profile, service, alternates] : cases) {
        ASSERT_EQ(VevSetDvProfile(lab::kAdministrator, profile, std::strlen(profile) + 1), VEV_OK);
        // Without a buffer the call looks the service up again. Otherwise DefaultService() would
        // return what was remembered from the case before.
        VevGetDefaultDvdaService(nullptr);
        EXPECT_EQ(DefaultService(), service) << profile;
        EXPECT_EQ(base::RegistryKey::Open(HKEY_CURRENT_USER, "SOFTWARE\\Tolmar\\DVDA").ReadDword("AltEnabled"),
                  alternates);
    }

    VevSetDefaultDvdaService("Chosen@Sales@Acme");
    // A failure is remembered too, and choosing a service does not start a new lookup. After the
    // refresh the choice wins over the profile, which still names S9.
    EXPECT_EQ(DefaultService(), "163");
    EXPECT_EQ(VevGetDefaultDvdaService(nullptr), VEV_OK);
    EXPECT_EQ(DefaultService(), "Chosen@Sales@Acme");
    VevSetDefaultDvdaService(nullptr);
}

TEST(SearchList, KeepsEachPatternOnceAndInOrder)
{
    using namespace std::string_literals;
    // `size` is the room on the way in and the length on the way out. Two zero bytes end the list,
    // and without the s suffix the text searched for would be empty.
    const auto list = [](uint32_t size = 64) {
        const Fenced<char> buffer(size);
        EXPECT_TRUE(VevGetDvdaContainerList(buffer, &size));
        const std::string content(buffer, size);
        return content.substr(0, content.find("\0\0"s));
    };
    EXPECT_EQ(list(), "*@*@*");
    // The flag puts a pattern at the front. The third differs from the first only in case, so it
    // is neither added nor moved.
    VevAddDvdaContainer("*@Sales@Acme", false);
    VevAddDvdaContainer("A*", true);
    VevAddDvdaContainer("*@SALES@acme", true);
    EXPECT_EQ(list(), "A*\0*@*@*\0*@Sales@Acme"s);
    // The patterns take 2 + 1 + 5 bytes and the end two more, which makes ten. With nine the
    // second pattern is left out whole.
    EXPECT_EQ(list(10), "A*\0*@*@*"s);
    EXPECT_EQ(list(9), "A*") << "no part of a pattern";

    // Case does not matter, and deleting an absent pattern succeeds as well. Once the last one is
    // gone the list is empty and does not return to its default.
    for (const char* pattern : {"a*", "absent", "*@*@*", "*@Sales@Acme"})
        EXPECT_TRUE(VevDeleteDvdaContainer(pattern));
    EXPECT_EQ(list(), "");

    // Sharing for reading only keeps others from writing the file, so each change below has to
    // report failure. The handle must stay open until the last check.
    const base::FileHandle reader(
        CreateFileA("C:\\windows\\ORVEX.INI", GENERIC_READ, FILE_SHARE_READ, nullptr, OPEN_EXISTING, 0, nullptr));
    EXPECT_FALSE(VevAddDvdaContainer("B*", false));
    EXPECT_FALSE(VevDeleteDvdaContainer("A*"));
    EXPECT_FALSE(VevSetDefaultDvdaService("Assistance@Sales@Acme"));
}

} // namespace
