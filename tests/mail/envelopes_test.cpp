// Envelopes in both forms, with their recipients, parts and fields.
#include "tests/mail/mail_test.h"

namespace test {
namespace {

using MailEnvelope = MailTest;

template <typename T>
std::string BytesOf(const T& record)
{
    return {reinterpret_cast<const char*>(&record), sizeof record};
}

std::string Pattern(size_t size)
{
    std::string bytes(size, '\0');
    std::ranges::generate(bytes, [next = 0]() mutable { return static_cast<char>(next++ % 257); });
    return bytes;
}

const VEV_MAIL_BODY_PART kParts[] = {{1, 0, 7},
                                     {1, 1, 0x0102, 0x0300, "Caf\xE9.txt", {0, 0, 0, 9, 255, 255, 0, 0, 0, 0}}};

class MailAtRevision : public MailTest, public testing::WithParamInterface<uint32_t> {};
INSTANTIATE_TEST_SUITE_P(, MailAtRevision, testing::Values(12, 7, 6), testing::PrintToStringParamName());

TEST_P(MailAtRevision, ArrivesAsItWasStored)
{
    BecomeAtRevision(kAnn, GetParam());
    VEV_MAIL_ENVELOPE stored = Compose(kCarlos, "R\xE9sum\xE9 f\xFCr Sie");
    stored.certify = 'Y';
    stored.priority = '4';
    stored.firstStamp = {900000000, -300, "EST"};
    stored.secondStamp = {900000060, VEV_MAIL_UNKNOWN_ZONE, ""};
    ASSERT_EQ(VevGetTime(&stored.sent.time, &stored.sent.zoneOffset, stored.sent.zoneName), VEV_OK);
    ASSERT_EQ(VevStoreMailRecipient(session, id, VEV_MAIL_CC, kDana), VEV_OK);
    ASSERT_EQ(VevStoreMailRecipient(session, id, VEV_MAIL_CC, "Jos\xE9 \xC1lvarez@Sales@Acme"), VEV_OK);
    ASSERT_EQ(VevStoreMailBodyPartList(session, id, kParts, 2), VEV_OK);
    ASSERT_EQ(VevStoreMailEnvelope(session, kAnn, kGeneral, id, &stored), VEV_OK);
    StorePart(VEV_MAIL_TEXT_PART, Pattern(2500));
    StorePart(1, Pattern(1500));
    ASSERT_EQ(VevSendMailMsg(session, kAnn, kGeneral, id), VEV_OK);

    Become("Jos\xE9 \xC1lvarez@Sales@Acme");
    EXPECT_THAT(Ids(), SizeIs(1));
    Become(kCarlos);
    uint16_t newMail = 0;
    ASSERT_EQ(VevCountNewMailMsgs(session, kCarlos, &newMail), VEV_OK);
    EXPECT_EQ(newMail, 1);
    const std::string message = Ids().at(0);
    VEV_MAIL_ENVELOPE read;
    for (int twice = 0; twice < 2; ++twice)
        ASSERT_EQ(VevGetMailEnvelope(session, kCarlos, kGeneral, message.c_str(), &read), VEV_OK);

    // Newer services get the time from a server while the envelope is stored.
    EXPECT_GE(read.sent.time, stored.sent.time);
    stored.received = stored.sent;
    stored.received.time = 0;
    stored.sent.time = read.sent.time;
    base::CopyText(stored.id, message);
    EXPECT_EQ(BytesOf(read), BytesOf(stored));
    EXPECT_THAT(Recipients(message, VEV_MAIL_TO), ElementsAre(kCarlos));
    EXPECT_THAT(Recipients(message, VEV_MAIL_CC), ElementsAre(kDana, "Jos\xE9 \xC1lvarez@Sales@Acme"));
    const Fenced<VEV_MAIL_BODY_PART[2]> parts;
    ASSERT_EQ(VevGetMailBodyPartList(session, message.c_str(), *parts, &count), VEV_OK);
    EXPECT_EQ(BytesOf(*parts), BytesOf(kParts));
    EXPECT_EQ(ReadPart(message, VEV_MAIL_TEXT_PART), Pattern(2500));
    EXPECT_EQ(ReadPart(message, 1), Pattern(1500));
    uint32_t size = 0;
    EXPECT_EQ(VevGetMailBodyPartSize(session, kCarlos, kGeneral, message.c_str(), 0, &size), VEV_OK);
    EXPECT_EQ(size, 2500u);
    char date[VEV_MAIL_DATE_SIZE];
    ASSERT_EQ(VevGetMailMsgTimeStr(session, kCarlos, message.c_str(), date), VEV_OK);
    EXPECT_THAT(date, HasSubstr(" at "));
}

TEST_P(MailAtRevision, FollowsTheIdThatTheServiceReturns)
{
    BecomeAtRevision(kAnn, GetParam());
    const VEV_MAIL_ENVELOPE record = Compose(kCarlos);
    lab.ReplaceNext(GetParam() > 6 ? kStoreFields : lab::Target{36, 13}, "0002 0000 0002 4E31 0001");
    lab.ReplaceNext({36, 14}, "0002 0000 0000");
    ASSERT_EQ(VevStoreMailEnvelope(session, kAnn, kGeneral, id, &record), VEV_OK);
    EXPECT_STREQ(id, "N1");
    EXPECT_EQ(VevReleaseMailEnvelope(session, id), VEV_OK);
    EXPECT_EQ(VevReleaseMailEnvelope(session, id), VEV_MAIL_NO_MESSAGE);
}

TEST_F(MailEnvelope, TheLegacyTextsHaveTheirFormat)
{
    BecomeAtRevision(kAnn, 6);
    VEV_MAIL_ENVELOPE record = Compose("A", "\xE9");
    VevStoreMailRecipient(session, id, VEV_MAIL_TO, "B");
    VevStoreMailRecipient(session, id, VEV_MAIL_BCC, "C");
    VevStoreMailBodyPartList(session, id, kParts, 2);
    base::CopyText(record.shortNote, "s");
    base::CopyText(record.longNote, "l");
    record.marker = record.mode = 'S';
    record.priority = 'x';
    record.sent = {1234, 1441, "Z"};
    record.firstStamp = {5, -60, "ABC"};
    record.secondStamp = {6, 90, "DE"};
    lab.ReplaceNext({7, 13}, "0002 0000 0004 64617465");
    ASSERT_EQ(VevStoreMailEnvelope(session, kAnn, "General  ", id, &record), VEV_OK);

    const std::string texts[] = {"A,B",
                                 "",
                                 "C",
                                 kAnn,
                                 kAnn,
                                 "\x82",
                                 "",
                                 "\2"
                                 "0400090 DE0000000006"
                                 "05-0060ABC0000000005",
                                 "date",
                                 "1",
                                 "s",
                                 "Caf\x82.txt",
                                 "2",
                                 "N",
                                 "l",
                                 "",
                                 "3",
                                 "1234",
                                 "",
                                 "-4096Z" + Hex("FFFF 0D 01 0201 FF03 FF03 09 FFFE FF04"),
                                 "\7",
                                 "S",
                                 "",
                                 id};
    const std::string piece = base::Join(texts, "\0"s) + '\0';
    const std::string place = "\0\7General\0\0\14"s + id;
    EXPECT_EQ(LastRequest({36, 13}), place + '\0' + static_cast<char>(piece.size()) + piece + Hex("0000"));
    EXPECT_EQ(LastRequest({36, 14}), place + Hex("0000 FFFF"));
}

TEST_F(MailEnvelope, ALegacyEnvelopeTravelsInPiecesAndStopsAtAFailure)
{
    BecomeAtRevision(kAnn, 6);
    VEV_MAIL_ENVELOPE record = Compose(kCarlos);
    const std::string name(60, 'n');
    while (VevStoreMailRecipient(session, id, VEV_MAIL_CC, name.c_str()) == VEV_OK) {
    }
    lab.FailNext({36, 13}, VEV_MAIL_NO_MEMORY, {.skip = 1});
    EXPECT_EQ(VevStoreMailEnvelope(session, kAnn, kGeneral, id, &record), VEV_MAIL_NO_MEMORY);
    EXPECT_THAT(lab.Requests({36, 14}), IsEmpty());

    // The second try must name the same piece, whatever the damaged reply held.
    lab.ShortenNext({36, 13}, 1, {.skip = 1});
    ASSERT_EQ(VevStoreMailEnvelope(session, kAnn, kGeneral, id, &record), VEV_OK);
    ASSERT_EQ(VevGetMailEnvelope(session, kAnn, kGeneral, id, &record), VEV_OK);
    EXPECT_EQ(Recipients(id, VEV_MAIL_CC), std::vector(16, name));

    lab.ReplaceNext({4, 7}, "0002 0000 0000 0000");
    EXPECT_EQ(VevGetMailEnvelope(session, kAnn, kGeneral, id, &record), VEV_MAIL_NO_MESSAGE);
    EXPECT_EQ(VevReleaseMailEnvelope(session, id), VEV_MAIL_NO_MESSAGE);
}

TEST_F(MailEnvelope, RefusesWhatItCannotStoreBeforeAnyRequest)
{
    BecomeAtRevision(kAnn, 6);
    VEV_MAIL_ENVELOPE record = Compose(kCarlos);
    lab.ClearRequests();
    const auto store = [&](const char* mailbox, const char* folder) {
        return VevStoreMailEnvelope(session, mailbox, folder, id, &record);
    };
    EXPECT_EQ(store(kDana, kGeneral), VEV_MAIL_BAD_ARGUMENT);
    EXPECT_EQ(store("", kGeneral), VEV_MAIL_BAD_ARGUMENT);
    EXPECT_EQ(VevDeleteMailRecipient(session, id, VEV_MAIL_TO, kDana), VEV_MAIL_NO_RECIPIENT);
    EXPECT_EQ(VevDeleteMailRecipient(session, id, 4, kCarlos), VEV_MAIL_BAD_RECIPIENT_KIND);
    EXPECT_EQ(VevDeleteMailRecipient(session, id, VEV_MAIL_TO, kCarlos), VEV_OK);
    EXPECT_EQ(store(kAnn, kGeneral), VEV_MAIL_NO_RECIPIENT);
    base::CopyText(record.originator, kDana);
    EXPECT_EQ(store(kAnn, kGeneral), VEV_MAIL_BAD_ARGUMENT);
    EXPECT_EQ(VevStoreMailRecipient2(session, id, VEV_MAIL_TO, kDana, 1), VEV_MAIL_OLD_SERVICE);

    const VEV_MAIL_BODY_PART gap[] = {kParts[0], {1, 2, 0, 0, "x"}};
    EXPECT_EQ(VevStoreMailBodyPartList(session, id, kParts, 2), VEV_OK);
    EXPECT_EQ(VevStoreMailBodyPartList(session, id, gap, 2), VEV_MAIL_BAD_BODY_PART);
    EXPECT_EQ(VevGetMailBodyPartCount(session, id, &count), VEV_OK);
    EXPECT_EQ(count, 0);
    uint32_t size = 0;
    EXPECT_EQ(VevGetMailBodyPartSize(session, kAnn, kGeneral, id, 1, &size), VEV_MAIL_BAD_BODY_PART);
    EXPECT_THAT(lab.Requests(), IsEmpty());
}

TEST_F(MailEnvelope, ADraftKeepsItsListsAndTakesTheLastTrysFlags)
{
    constexpr size_t kRecipients = 61;
    Become(kAnn);
    VEV_MAIL_ENVELOPE record = Compose(kAnn);
    for (size_t i = 1; i < kRecipients; ++i) {
        const std::string name = base::Format("\"Recipient, %03zu\"@Departments@Acme", i);
        ASSERT_EQ(VevStoreMailRecipient2(session, id, VEV_MAIL_TO, name.c_str(), 1), VEV_OK);
    }
    VEV_MAIL_BODY_PART parts[10] = {};
    for (uint8_t number = 1; number < std::size(parts); ++number) {
        parts[number].number = number;
        base::CopyText(parts[number].name, std::string(66, 'n'));
    }
    ASSERT_EQ(VevStoreMailBodyPartList(session, id, parts, std::size(parts)), VEV_OK);
    record.certify = 'Y';
    lab.FailNext(kStoreFields, VEV_MAIL_NO_MEMORY);
    ASSERT_EQ(VevStoreMailEnvelope(session, user, kGeneral, id, &record), VEV_MAIL_NO_MEMORY);
    for (const auto& [certify, mode] : {std::pair{'N', 'M'}, {'Y', 'S'}, {'N', 'M'}}) {
        record.certify = certify;
        record.mode = mode;
        record.marker = 'S';
        ASSERT_EQ(VevStoreMailEnvelope(session, user, kGeneral, id, &record), VEV_OK);
        ASSERT_EQ(VevGetMailEnvelope(session, user, kGeneral, id, &record), VEV_OK);
        EXPECT_EQ(Recipients(id, VEV_MAIL_TO).size(), kRecipients);
        VEV_MAIL_BODY_PART read[VEV_MAIL_MAX_PARTS] = {};
        EXPECT_EQ(VevGetMailBodyPartList(session, id, read, &count), VEV_OK);
        EXPECT_STREQ(read[9].name, parts[9].name);
        EXPECT_EQ(record.certify, certify);
        EXPECT_EQ(record.marker, mode == 'S' ? 'S' : '2');
    }

    base::CopyText(parts[1].name, "Q1, Q2.xls");
    EXPECT_EQ(VevStoreMailBodyPartList(session, id, parts, 2), VEV_MAIL_BAD_BODY_PART);
}

TEST(MailRecipient, IsParsed)
{
    const struct {
        std::string text;
        VEV_STATUS status;
        std::string recipient;
        const char* rest;
    } cases[] = {
        {" , Jo Doe , Al", VEV_OK, "Jo Doe", " Al"},
        {"\"Doe, Jo\"\nAl", VEV_OK, "\"Doe, Jo\"", "Al"},
        {"\"Doe, Jo [Sales]\",Al", VEV_OK, "\"Doe, Jo [Sales]\"", "Al"},
        {"Gate [a,[b]] ,Al", VEV_OK, "Gate [a,[b]]", "Al"},
        {std::string(63, 'n'), VEV_OK, std::string(63, 'n'), ""},
        {" ,\r\n", VEV_MAIL_NO_RECIPIENT},
        {"[a]", VEV_MAIL_BAD_OPEN_BRACKET},
        {"a[b", VEV_MAIL_BAD_OPEN_BRACKET},
        {"a[b][c]", VEV_MAIL_BAD_OPEN_BRACKET},
        {"a]", VEV_MAIL_BAD_CLOSE_BRACKET},
        {"\"a,b", VEV_MAIL_BAD_RECIPIENT},
        {std::string(64, 'n'), VEV_MAIL_BAD_RECIPIENT},
        {"a[" + std::string(509, 'n') + "]", VEV_MAIL_BAD_RECIPIENT},
    };
    for (const auto& expected : cases) {
        char recipient[VEV_MAIL_RECIPIENT_SIZE] = "";
        const char* rest = "unset";
        EXPECT_EQ(VevParseMailRecipient(expected.text.c_str(), recipient, &rest), expected.status) << expected.text;
        EXPECT_EQ(recipient, expected.recipient);
        EXPECT_STREQ(rest, expected.rest);
    }
}

TEST_F(MailEnvelope, PartsAreNamedByASuffixThatMustFit)
{
    Become(kAnn);
    const auto store = [&](const char* message, uint16_t part, int16_t position = 0) {
        return VevStoreMailBodyPart(session, kAnn, kGeneral, message, part, "abc", 3, position);
    };
    for (const auto& [part, suffix] : {std::pair{1, '0'}, {10, '9'}, {417, 'd'}, {13, 'c'}}) {
        ASSERT_EQ(store("M", part), VEV_OK);
        EXPECT_EQ(LastRequest({36, 15}), "\0\7General\0\0\2M"s + suffix + Hex("0003 616263 0000"));
    }
    const Fenced<char> piece(VEV_MAIL_LARGE_PIECE_SIZE);
    int16_t length = 0;
    ASSERT_EQ(VevGetMailMsgStatus(session, kAnn, kGeneral, "M", piece, 0, &length), VEV_OK);
    EXPECT_EQ(std::string(piece, length), "abc");
    EXPECT_EQ(store("M", 11), VEV_MAIL_BAD_BODY_PART);
    EXPECT_EQ(store("M", VEV_MAIL_STATUS_PART, 1), VEV_MAIL_BAD_BODY_PART);
    EXPECT_EQ(store("Thirteen12345", 1), VEV_MAIL_BAD_BODY_PART);

    const std::string large = Pattern(VEV_MAIL_LARGE_PIECE_SIZE);
    EXPECT_EQ(VevStoreMailBodyPart(session, kAnn, kGeneral, "M", 2, large.data(), 1025, 0), VEV_MAIL_DATA_TOO_LONG);
    ASSERT_EQ(VevStoreMailBodyPart2(session, kAnn, kGeneral, "M", 2, large.data(), large.size(), 0, 2, 2), VEV_OK);
    EXPECT_TRUE(LastRequest({36, 52}).ends_with(Hex("0000 0004 0000 0001")));
    ASSERT_EQ(VevGetMailBodyPart2(session, kAnn, kGeneral, "M", 2, piece, 0, &length), VEV_OK);
    EXPECT_EQ(std::string(piece, length), large);

    lab.ReplaceNext({4, 8}, "0002 0000 0401" + std::string(2 * 1027, '0'), kAlways);
    EXPECT_EQ(VevGetMailBodyPart(session, kAnn, kGeneral, "M", 0, Fenced<char>(1024), 0, &length), VEV_BAD_MESSAGE);
}

class MailFields : public MailTest {
protected:
    MailFields() { Become(kAnn); }

    VEV_STATUS Set(std::vector<VEV_MAIL_FIELD> fields, const char* folder = kGeneral)
    {
        return VevSetMailEnvelopeFields(session, user, folder, id, fields.data(), fields.size(), &detail);
    }

    VEV_STATUS Get(VEV_MAIL_FIELD& field, const char* folder = kGeneral)
    {
        return VevGetMailEnvelopeFields(session, user, folder, id, &field, 1, &detail);
    }

    std::string TextOf(const char* code)
    {
        char text[100] = "";
        VEV_MAIL_FIELD field{code, 0, ValueAt(text), 1};
        EXPECT_EQ(Get(field), VEV_OK);
        return text;
    }

    VEV_STATUS Store(const char* folder = kGeneral)
    {
        return VevStoreNewMailEnvelope(session, user, folder, id, &detail);
    }

    void UseStoredMessage() { base::CopyText(id, Ids().at(0)); }
};

TEST_F(MailFields, TheStreamHasItsFormat)
{
    ASSERT_EQ(VevInitImportMailEnvelope(session, id, VEV_MAIL_IMPORT_VERBATIM), VEV_OK);
    VEV_MAIL_TIME_STAMP stamp{0x12345678, -60, "CE"};
    lab.ReplaceNext({7, 13}, "0002 0000 0001 6400");
    ASSERT_EQ(Set({{"+BS0204", 'B', ValueAt(stamp), 1}, {"$8S0103", '8', TextValue("no"), 1}}), VEV_OK);
    VevStoreMailRecipient2(session, id, VEV_MAIL_CC, "Al", 0xAB);
    VevStoreMailBodyPartList(session, id, kParts, 1);
    ASSERT_EQ(Store(), VEV_OK);

    std::string stream = "020009" + std::string(94, '\0');
    stream += "0000002900-6S020C\0"
              "0000000100000036Ann@Sales@Acme\0"s;
    stream += "0000001C00$8S0103\0"
              "0000000100000038d\0"s;
    stream += "0000002A00+BS0204\0"
              "000000010000004212345678FFC4CE\0\0"s;
    stream += "0000001A00$=M0011\0"
              "000000000004003D"s;
    stream += "0000001A00$=M0012\0"
              "000000000004003D"s;
    stream += "0000002D00$=M0012\0"
              "000000010000003D000000AB00000000Al\0"s;
    stream += "0000001A00$=M0013\0"
              "000000000004003D"s;
    stream += "0000001A00$!M0010\0"
              "0000000000040021"s;
    stream += "0000003100$!M0010\0"
              "0000000100000021000000070000"s +
              std::string(11, '\0');
    EXPECT_EQ(LastRequest(kStoreFields), "\0\7General\0\0\14"s + id + Hex("01E1") + stream + Hex("0000 12345678 0000"));
}

TEST_F(MailFields, EveryTypeHasItsEncodingAndReadsBack)
{
    constexpr int kList = VEV_MAIL_TYPE_LIST;
    const auto stamps = BytesOf(VEV_MAIL_TIME_STAMP{1, 2, "A"}) + BytesOf(VEV_MAIL_TIME_STAMP{3, -1, "BCD"});
    const struct {
        int type;
        std::string memory;
        std::string encoded;
        uint32_t elements = 0;
    } cases[] = {
        {'0', "x", "x"},
        {'2', BytesOf(int16_t{-5}), "-FFFB"},
        {'2', BytesOf(int16_t{5}), "0005\0"s},
        {'3', BytesOf(uint16_t{0xFFFB}), "FFFB"},
        {'4', BytesOf(-2), "-FFFFFFFE"},
        {'5', BytesOf(0xABCDu), "0000ABCD"},
        {'H', BytesOf(1.0f), "3F800000\0"s},
        {'F', BytesOf(-2.0), "-C000000000000000"},
        {'C', BytesOf(0x0102030405060708ull), "0102030405060708"},
        {'8', "\xE9t\xE9\0"s, "\x82t\x82\0"s},
        {'7', "\xE9\0b"s, "\xE9\0b"s},
        {'=', BytesOf(VEV_MAIL_RECIPIENT{1, 2, "Al"}), "0000000100000002Al\0"s},
        {'!', BytesOf(kParts[1]), "000101020300" + Hex("000000 09 FFFF 00000000") + "Caf\x82.txt\0"s},
        {'2' + kList, Hex("0100 FFFF"), "000000020001-FFFF", 2},
        {'B' + kList, stamps, "00000002000000010002A\0\0"s + "00000003FFFFBCD", 2},
    };
    UseStoredMessage();
    for (const auto& [type, memory, encoded, elements] : cases) {
        SCOPED_TRACE(encoded);
        const bool isInline = std::string_view("02345H").find(type) != std::string_view::npos;
        const auto fieldOver = [&](std::string& bytes) {
            VEV_MAIL_FIELD field{"Custom", type, {elements ? elements : bytes.size(), {bytes.data()}}, 1};
            if (isInline)
                bytes.copy(&field.value.as.character, bytes.size());
            return field;
        };
        std::string bytes = memory;
        ASSERT_EQ(Set({fieldOver(bytes)}), VEV_OK);
        EXPECT_THAT(LastRequest(kStoreFields),
                    testing::EndsWith(base::Format("%04X", type) + encoded + Hex("0000 00000000 0002")));

        std::ranges::fill(bytes, '?');
        VEV_MAIL_FIELD field = fieldOver(bytes);
        ASSERT_EQ(Get(field), VEV_OK);
        EXPECT_EQ(isInline ? BytesOf(field.value.as).substr(0, field.value.length) : bytes, memory);
        EXPECT_EQ(detail, 0);
        VevReleaseMailEnvelope(session, id);
    }
    for (const int type : {int{'Z'}, '0' + kList, '!' + kList, 'G' + kList})
        EXPECT_EQ(Set({{"Bad", type, TextValue("")}, {"Good", '8', TextValue("")}}), VEV_MAIL_BAD_VALUE_TYPE);
}

TEST_F(MailFields, ValuesAreCutToTheCallersRoom)
{
    UseStoredMessage();
    VEV_MAIL_VALUE texts[] = {TextValue("first"), TextValue("second"), TextValue("third")};
    ASSERT_EQ(Set({{"+8M0400", '8' + VEV_MAIL_TYPE_LIST, {3, {texts}}, 1}, {"+9S0401", '9', {77, {texts}}, 1}}),
              VEV_OK);
    EXPECT_THAT(LastRequest(kStoreFields), HasSubstr("0000000300000006first\0"s + "00000007second\0"s));
    EXPECT_THAT(LastRequest(kStoreFields), HasSubstr("00390000004Dfirst\0"s));

    const Fenced<char[6]> subject, first, second, tagged;
    VEV_MAIL_VALUE rooms[] = {ValueAt(*first), ValueAt(*second), ValueAt(*tagged)};
    VEV_MAIL_FIELD fields[] = {{"+8S0001", 0, ValueAt(*subject), 1},
                               {"+8S0999", 0, ValueAt(*subject), 1},
                               {"+8M0400", '8' + VEV_MAIL_TYPE_LIST, {2, {rooms}}, 1},
                               {"+9S0401", 0, {0, {&rooms[2]}}, 1}};
    ASSERT_EQ(VevGetMailEnvelopeFields(session, kAnn, kGeneral, id, fields, 4, &detail), VEV_OK);
    EXPECT_EQ(detail, VEV_MAIL_VALUE_CUT);
    EXPECT_THAT((std::vector<std::string>{*subject, *first, *second, *tagged}),
                ElementsAre("Expor", "first", "secon", "first"));
    EXPECT_THAT((std::vector{fields[0].cut, fields[1].cut, fields[2].cut, fields[3].cut}), ElementsAre(1, 0, 1, 0));
    EXPECT_EQ(fields[1].value.length, 0u);
    EXPECT_EQ(fields[3].value.length, 77u);
}

TEST_F(MailFields, AListIsCutToTheCallersRoomAndAnyNameReadsBack)
{
    UseStoredMessage();
    int16_t numbers[] = {1, 2, 3};
    ASSERT_EQ(Set({{"+2M0400", '2' + VEV_MAIL_TYPE_LIST, {3, {numbers}}, 1}, {"1B copy", '8', TextValue("text"), 1}}),
              VEV_OK);
    const Fenced<int16_t> room(2);
    VEV_MAIL_FIELD list{"+2M0400", '2' + VEV_MAIL_TYPE_LIST, {2, {room.Get()}}, 1};
    Get(list);
    EXPECT_THAT((std::vector<int>{room.Get()[0], room.Get()[1], list.cut}), ElementsAre(1, 2, 1));
    EXPECT_EQ(TextOf("1B copy"), "text");
}

TEST_F(MailFields, ASenderCannotChooseWhatTheReadersRecordTakes)
{
    constexpr int kTextList = '8' + VEV_MAIL_TYPE_LIST;
    UseStoredMessage();
    VEV_MAIL_VALUE texts[] = {TextValue("first"), TextValue("second")};
    const VEV_MAIL_VALUE list{2, {texts}}, number{4, {.uint32 = 0x41414141}};
    const struct {
        const char* code;
        int storedType;
        VEV_MAIL_VALUE stored;
        int preparedType;
    } cases[] = {
        {"+8S0001", kTextList, list, VEV_MAIL_TYPE_TEXT},
        {"+8S0001", '9', list, 0},
        {"+8S0001", '5', number, 0},
        {"+8M0400", kTextList, list, 0},
        {"X-Mailer", '9', list, 0},
        {"X-Mailer", '5', number, 0},
    };
    for (const auto& [code, storedType, stored, preparedType] : cases) {
        SCOPED_TRACE(code + base::Format(" as %d", storedType));
        ASSERT_EQ(Set({{code, storedType, stored, 1}}), VEV_OK);
        char text[] = "left over from the last message";
        VEV_MAIL_FIELD field{code, preparedType, ValueAt(text), 1};
        const std::string before = BytesOf(field);
        EXPECT_EQ(Get(field), VEV_MAIL_BAD_VALUE_TYPE);
        EXPECT_EQ(BytesOf(field), before);
        EXPECT_STREQ(text, "left over from the last message");
        VevReleaseMailEnvelope(session, id);
    }
}

TEST_F(MailFields, TheKindOfEnvelopeDecidesWhatMayBeSet)
{
    const auto storeAsDana = [&] {
        EXPECT_EQ(Set({{"-6S0203", '6', TextValue(kDana), 1},
                       {"-6S0000", '6', TextValue(kDana), 1},
                       {"-6S020C", '6', TextValue(kDana), 1}}),
                  VEV_OK);
        EXPECT_EQ(Store(), VEV_OK);
        return std::vector{TextOf("-6S0203"), TextOf("-6S0000"), TextOf("-6S020C")};
    };
    VevInitNewMailEnvelope(session, id);
    EXPECT_THAT(storeAsDana(), ElementsAre(kAnn, "", ""));
    VevInitImportMailEnvelope(session, id, 0);
    EXPECT_THAT(storeAsDana(), ElementsAre(kDana, "", ""));
    VevInitImportMailEnvelope(session, id, VEV_MAIL_IMPORT_VERBATIM);
    EXPECT_THAT(storeAsDana(), ElementsAre(kDana, kDana, kAnn));

    for (const auto& [code, expected] :
         {std::pair{"$8S000B", 11}, {"=#M0258", 600}, {"ABCDEFG", -1}, {"+8Sxyzw", -1}}) {
        int32_t fieldId = 0;
        EXPECT_EQ(VevGetMailFieldId(code, &fieldId), expected < 0 ? VEV_MAIL_UNKNOWN_FIELD : VEV_OK);
        EXPECT_EQ(fieldId, expected);
    }
}

TEST_F(MailFields, ALongEnvelopeTakesSeveralRequestsAndLosesNothing)
{
    ASSERT_EQ(VevCreateMailFolder(session, kAnn, "Projects"), VEV_OK);
    ASSERT_EQ(VevInitNewMailEnvelope(session, id), VEV_OK);
    VEV_MAIL_TIME_STAMP stamp{900000000, -300, "EST"};
    ASSERT_EQ(Set({{"+2S0400", '2', {2, {.int16 = -5}}, 1},
                   {"+BS0401", 'B', ValueAt(stamp), 1},
                   {"+8S0402", '8', TextValue("text"), 1}}),
              VEV_OK);
    std::vector<std::string> names;
    for (int i = 0; i < 150; ++i) {
        names.push_back(base::Format("Recipient %03d@Departments@Acme", i));
        ASSERT_EQ(VevStoreMailRecipient2(session, id, VEV_MAIL_TO, names.back().c_str(), i), VEV_OK);
    }

    // A store that fails part of the way says so, and the next one still has every field.
    lab.FailNext(kStoreFields, VEV_MAIL_NO_MEMORY);
    EXPECT_EQ(Store("Projects"), VEV_MAIL_NO_MEMORY);
    ASSERT_EQ(Store("Projects"), VEV_OK);
    EXPECT_GT(lab.Requests(kStoreFields).size(), 3u);
    for (const lab::Request& request : lab.Requests(kStoreFields))
        EXPECT_EQ(BodyOf(request).substr(20, 10), "\0\10Projects"s);

    Become(kAnn);
    VEV_MAIL_TIME_STAMP readStamp{};
    char text[10];
    VEV_MAIL_FIELD fields[] = {
        {"+2S0400", 0, {}, 1}, {"+BS0401", 0, ValueAt(readStamp), 1}, {"+8S0402", 0, ValueAt(text), 1}};
    ASSERT_EQ(VevGetMailEnvelopeFields(session, kAnn, "Projects", id, fields, 3, &detail), VEV_OK);
    EXPECT_EQ(fields[0].value.as.int16, -5);
    EXPECT_EQ(BytesOf(readStamp), BytesOf(stamp));
    EXPECT_STREQ(text, "text");
    EXPECT_EQ(Recipients(id, VEV_MAIL_TO), names);
    char name[VEV_MAIL_RECIPIENT_SIZE];
    uint32_t value = 0;
    ASSERT_EQ(VevGetMailRecipient2(session, id, VEV_MAIL_TO, 149, name, &value), VEV_OK);
    EXPECT_EQ(value, 149u);

    const Fenced<VEV_MAIL_FIELD_INFO> entries(2);
    ASSERT_EQ(VevListMailEnvelopeFields(session, kAnn, "Projects", id, entries, 1, 2, &count, &total), VEV_OK);
    EXPECT_EQ(count, 2);
    EXPECT_EQ(total, 8);
    EXPECT_EQ(Set({{"Huge", '8', TextValue(std::string(4000, 'x').c_str())}}), VEV_MAIL_DATA_TOO_LONG);
}

} // namespace
} // namespace test
