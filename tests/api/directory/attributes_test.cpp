#include "platform/base/sync.h"
#include "tests/api/directory/directory_test.h"
#include "tests/support/change_sweep.h"
#include "tests/support/fenced.h"

#include <windows.h>

#include <numeric>

namespace test {
namespace {

using namespace std::string_literals;

constexpr VEV_ATTR_ID kId{2, 1};
constexpr lab::Target kDescribeAttribute{9004, 45};

class Attributes : public DirectoryTest {
protected:
    VEV_STATUS Write(VEV_ATTR_ID id, const std::string& value, uint32_t type = VEV_ATTR_STRING, uint32_t flags = 0,
                     uint32_t offset = 0)
    {
        const uint32_t count = value.size() / (type == VEV_ATTR_INTEGER ? 4 : 1);
        return VevSetSDvAttr(session, owner, VEV_CLASS_USER, &id, type, &offset, count, value.data(), &flags);
    }

    /// The bytes, or the status in digits.
    std::string Read(VEV_ATTR_ID id, uint32_t count = 2000, uint32_t type = VEV_ATTR_STRING, uint32_t offset = 0)
    {
        const Fenced<char> buffer(count * (type == VEV_ATTR_INTEGER ? 4 : 1));
        lastFlags = 0;
        if (const auto status = VevGetSDvAttr(session, owner, 1, &id, &type, &offset, &count, buffer, &lastFlags))
            return std::to_string(status);
        return {buffer.Get(), count * (type == VEV_ATTR_INTEGER ? 4 : 1)};
    }

    /// The attribute numbers of vendor 2, the way a caller gets them: until the cursor is zero.
    std::vector<uint32_t> Scan(uint16_t capacity)
    {
        const VEV_ATTR_ID lowest{2, 0};
        const VEV_ATTR_ID highest{2, UINT32_MAX};
        VEV_ATTR_ID cursor{};
        std::vector<uint32_t> numbers;
        do {
            const Fenced<VEV_ATTR_ID> ids(capacity);
            uint16_t count = capacity;
            if (VevScanSDvAttr(session, owner, VEV_CLASS_USER, &lowest, &highest, &cursor, &count, ids))
                return {};
            for (const VEV_ATTR_ID& id : std::span(ids.Get(), count))
                numbers.push_back(id.attribute);
        } while (cursor.vendor || cursor.attribute);
        return numbers;
    }

    const char* owner = kAnn;
    uint32_t lastFlags = 0;
};

TEST_F(Attributes, LongValuesTravelInThreeChunks)
{
    std::string value(10000, 0);
    for (size_t i = 0; i < value.size(); ++i)
        value[i] = static_cast<char>(i % 251);
    for (const auto& [type, count] : {std::pair(VEV_ATTR_BINARY, 10000u), {VEV_ATTR_INTEGER, 2500u}}) {
        ASSERT_EQ(Write(kId, value, type, VEV_ATTR_REPLACE), VEV_OK);
        EXPECT_EQ(Read(kId, count + 1, type), value);
        EXPECT_THAT(TakeProcedures(), testing::IsSupersetOf({42, 42, 42, 41, 41, 41}));
    }

    VEV_ATTR_INFO info;
    char text[VEV_NAME_SIZE];
    uint32_t textSize = sizeof text;
    ASSERT_EQ(VevGetSDvAttrInfo2(session, kAnn, VEV_CLASS_USER, &kId, &info, &textSize, text), VEV_OK);
    EXPECT_THAT((std::vector{info.type, info.size, info.count}), ElementsAre(VEV_ATTR_INTEGER, 10000, 2500));

    lab.DropSessionOnNext(kReadAttribute, {.skip = 1});
    EXPECT_EQ(Read(kId, 2500, VEV_ATTR_INTEGER), "1039");
}

TEST_F(Attributes, AFailedReplacementPutsTheFormerValueBack)
{
    const std::string former = "caf\xE9\0"s;
    for (const uint32_t piecesThatArrive : {0, 1}) {
        session->option = VEV_CHARSET_LATIN1;
        ASSERT_EQ(Write(kId, former, VEV_ATTR_STRING, VEV_ATTR_REPLACE), VEV_OK);
        // This character set has no way to say the former value.
        session->option = VEV_CHARSET_ASCII;
        lab.FailNext(kWriteAttribute, VEV_DV_NO_MEMORY, {.skip = piecesThatArrive});
        EXPECT_EQ(Write(kId, std::string(5000, 'x'), VEV_ATTR_BINARY, VEV_ATTR_REPLACE), VEV_DV_NO_MEMORY);
        session->option = VEV_CHARSET_LATIN1;
        EXPECT_EQ(Read(kId), former);
    }

    lab.FailNext(kReadAttribute, VEV_DV_NO_MEMORY);
    EXPECT_EQ(Write(kId, "new", VEV_ATTR_BINARY, VEV_ATTR_REPLACE), VEV_DV_NO_MEMORY);
    EXPECT_EQ(Read(kId), former);

    lab.DelayNext(kDeleteAttribute);
    EXPECT_EQ(Write(kId, "new", VEV_ATTR_BINARY, VEV_ATTR_REPLACE), VEV_OK) << "deleted, but the answer came too late";
    EXPECT_EQ(Read(kId), "new");

    // A copy of the directory that lags behind still has what is gone.
    for (const char* next : {"newer", "new"}) {
        lab.ClearRequests();
        lab.FailNext(kDeleteAttribute, VEV_ATTR_NOT_FOUND);
        lab.FailNext(kWriteAttribute, VEV_DV_NO_MEMORY);
        EXPECT_EQ(Write(kId, next, VEV_ATTR_BINARY, VEV_ATTR_REPLACE), VEV_DV_NO_MEMORY);
        EXPECT_EQ(lab.Requests(kWriteAttribute).size(), 2u) << "the last one stores the former value";
    }
    lab.ClearRequests();
    lab.FailNext(kDeleteAttribute, VEV_ATTR_NOT_FOUND);
    lab.IgnoreNext(kWriteAttribute, {.times = 2});
    EXPECT_EQ(Write(kId, "new" + std::string(5000, 'x'), VEV_ATTR_BINARY, VEV_ATTR_REPLACE), VEV_TIMED_OUT);
    EXPECT_EQ(lab.Requests(kWriteAttribute).size(), 3u) << "a long value that begins with the former one";

    // What was not deleted is not stored again, since that could break off in the middle.
    const std::string text(5000, 'x');
    ASSERT_EQ(Write(kId, text, VEV_ATTR_BINARY, VEV_ATTR_REPLACE), VEV_OK);
    lab.IgnoreNext(kDeleteAttribute, {.times = 2});
    lab.FailNext(kWriteAttribute, VEV_DV_NO_MEMORY);
    lab.FailNext(kWriteAttribute, VEV_DV_NO_MEMORY, {.skip = 1});
    EXPECT_EQ(Write(kId, "new", VEV_ATTR_BINARY, VEV_ATTR_REPLACE), VEV_DV_NO_MEMORY);
    EXPECT_EQ(Read(kId, 5000), text);
    lab.ClearFaults();

    lab.FailNext(kWriteAttribute, VEV_DV_NO_MEMORY, {.times = 2});
    EXPECT_EQ(Write(kId, "new", VEV_ATTR_BINARY, VEV_ATTR_REPLACE), VEV_ATTR_GONE);
}

TEST_F(Attributes, NoPartOfAFailedReplacementStays)
{
    const std::string former = "former value", next(5000, 'x');
    ASSERT_EQ(Write(kId, former, VEV_ATTR_BINARY, VEV_ATTR_REPLACE), VEV_OK);
    lab.FailNext(kWriteAttribute, VEV_DV_NO_MEMORY, {.skip = 1});
    lab.FailNext(kDeleteAttribute, VEV_DV_NO_MEMORY, {.skip = 1});
    EXPECT_EQ(Write(kId, next, VEV_ATTR_BINARY, VEV_ATTR_REPLACE), VEV_DV_NO_MEMORY);
    lab.ClearFaults();
    const auto contents = [&] {
        const std::string value = Read(kId, 6000);
        return value.substr(0, former.size()) + " " + std::to_string(value.size());
    };
    EXPECT_EQ(contents(), "former value 12");

    const auto replace = [&] { return Write(kId, next, VEV_ATTR_BINARY, VEV_ATTR_REPLACE); };
    const auto start = [&] { VevInitDvSession(VEV_CHARSET_LATIN1, nullptr, session); };
    const auto startWithValue = [&] {
        start();
        Write(kId, former, VEV_ATTR_BINARY);
    };
    SweepChanges(contents, {{"replace", replace, startWithValue}, {"create", replace, start}});
}

TEST_F(Attributes, WhatSomebodyElseStoresMeanwhileIsNeitherMixedNorRemoved)
{
    const std::string theirs = "stored by a colleague";
    // Each request answers in turn that there is no value, as if theirs had been stored right after it.
    for (const lab::Target request : {kDescribeAttribute, kDeleteAttribute}) {
        const auto replace = [&](size_t size, VEV_STATUS status) {
            EXPECT_EQ(Write(kId, theirs, VEV_ATTR_BINARY, VEV_ATTR_TRUNCATE), VEV_OK);
            lab.FailNext(request, VEV_ATTR_NOT_FOUND);
            if (status)
                lab.FailNext(kWriteAttribute, status);
            EXPECT_EQ(Write(kId, std::string(size, 'x'), VEV_ATTR_BINARY, VEV_ATTR_REPLACE), status);
            return Read(kId);
        };
        EXPECT_EQ(replace(3, VEV_OK), "xxx");
        EXPECT_EQ(replace(3, VEV_DV_BUSY), theirs);
        EXPECT_EQ(replace(5000, VEV_DV_BUSY), theirs);
    }
}

TEST_F(Attributes, TheLaterOfTwoLongValuesStandsWhole)
{
    const auto store = [this](char content) {
        return base::StartThread([this, content] {
            VEV_DV_SESS own;
            VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, nullptr, &own);
            uint32_t offset = 0, flags = VEV_ATTR_REPLACE;
            VevSetSDvAttr(&own, owner, VEV_CLASS_USER, &kId, VEV_ATTR_BINARY, &offset, 10'000,
                          std::string(10'000, content).data(), &flags);
            VevEndDvSession(&own);
        });
    };
    for (int round = 0; round < 40; ++round) {
        for (const base::KernelHandle& thread : {store('a'), store('b')})
            WaitForSingleObject(thread.Get(), INFINITE);
        const std::string value = Read(kId, 20'000);
        ASSERT_TRUE(value == std::string(10'000, value[0])) << value.size() << ' ' << value[0] << value.back();
    }
}

TEST_F(Attributes, AValueThatSomebodyElseCutsOffIsStoredAgain)
{
    const std::string value(10'000, 'x');
    const std::tuple<lab::Target, VEV_STATUS, size_t> cuts[] = {
        {kWriteAttribute, VEV_ATTR_WRONG_TYPE, 5},
        {kWriteAttribute, VEV_ATTR_BAD_OFFSET, 5},
        {kReadAttribute, VEV_ATTR_BAD_OFFSET, 3},
        {kDescribeAttribute, VEV_ATTR_NOT_FOUND, 6},
    };
    for (const auto& [request, answer, pieces] : cuts) {
        ASSERT_EQ(Write(kId, value, VEV_ATTR_BINARY, VEV_ATTR_REPLACE), VEV_OK);
        lab.ClearRequests();
        lab.FailNext(request, answer, {.skip = 1});
        EXPECT_EQ(Write(kId, value, VEV_ATTR_BINARY, VEV_ATTR_REPLACE), VEV_OK) << answer;
        EXPECT_EQ(lab.Requests(kWriteAttribute).size(), pieces) << answer;
        EXPECT_TRUE(Read(kId, 20'000) == value) << answer;
    }
}

TEST_F(Attributes, WordsAreBigEndianOnTheWire)
{
    owner = "Ann";
    ASSERT_EQ(Write(kId, "\x01\x02\x03\x04", VEV_ATTR_INTEGER, VEV_ATTR_TRUNCATE), VEV_OK);
    EXPECT_EQ(LastFields(kWriteAttribute), FromHex("0003 416E6E00 0001 00000002 00000001 00000004 00000001"
                                                   "0004 0001 04030201 00000000 00000002 0000 0000"));
}

TEST_F(Attributes, EveryCharacterOfAStringIsConverted)
{
    const std::string pc = "\x82\0"s + std::string(5000, '\x82');
    session->option = VEV_CHARSET_PC;
    ASSERT_EQ(Write(kId, pc), VEV_OK);
    EXPECT_EQ(Read(kId, 6000), pc);
    session->option = VEV_CHARSET_LATIN1;
    EXPECT_EQ(Read(kId, 6000), "\xE9\0"s + std::string(5000, '\xE9'));
}

TEST_F(Attributes, AReadStaysInsideItsBuffer)
{
    ASSERT_EQ(Write(kId, "abcdefghijklmnop", VEV_ATTR_INTEGER), VEV_OK);
    EXPECT_EQ(Read(kId, 2, VEV_ATTR_INTEGER, 1), "efghijkl");
    EXPECT_EQ(lastFlags, uint32_t{VEV_ATTR_MORE});
    EXPECT_EQ(Read(kId, 4, VEV_ATTR_BINARY), "1065");

    lab.ClearRequests();
    EXPECT_EQ(Read(kId, 4, 6), "1068");
    EXPECT_EQ(Write(kId, "a", VEV_ATTR_BINARY, VEV_ATTR_REPLACE, 5), VEV_ATTR_BAD_OFFSET);
    EXPECT_THAT(TakeProcedures(), ElementsAre());
}

TEST_F(Attributes, AScanPagesUpToItsCapacity)
{
    std::vector<uint32_t> numbers(35);
    std::iota(numbers.begin(), numbers.end(), 1);
    for (const uint32_t number : numbers)
        ASSERT_EQ(Write({2, number}, "x"), VEV_OK);
    lab.ClearRequests();
    EXPECT_EQ(Scan(100), numbers);
    EXPECT_THAT(TakeProcedures(), ElementsAre(46, 46));
    EXPECT_EQ(Scan(10), numbers);
}

TEST_F(Attributes, AnOldServerPassesThemToTheGroupsOwn)
{
    lab.SetRevision("S1", 50000);
    owner = "Walter Kim@Support@Acme";
    ASSERT_EQ(Write(kId, "\x01\x02", VEV_ATTR_BINARY), VEV_OK);
    EXPECT_EQ(Read(kId, 9, VEV_ATTR_BINARY), "\x01\x02");
    EXPECT_EQ(lab.Requests(kReadAttribute).back().server, "S2");

    for (const lab::Target target : {kWriteAttribute, kDeleteAttribute}) {
        lab.DelayNext(target);
        EXPECT_EQ(Write(kId, "\x03", VEV_ATTR_BINARY, VEV_ATTR_REPLACE), VEV_OK);
        EXPECT_EQ(Read(kId, 9, VEV_ATTR_BINARY), "\x03");
    }
}

class EmulatedAttributes : public Attributes {
protected:
    EmulatedAttributes() { lab.SetRevision("S1", 50000); }
};

TEST_F(EmulatedAttributes, StringsAreKeptInARecord)
{
    ASSERT_EQ(Write({2, 7}, "seven\0"s), VEV_OK);
    ASSERT_EQ(Write(kId, "first\0"s), VEV_OK);
    ASSERT_EQ(Write(kId, "caf\xE9\0"s), VEV_OK);

    lab::Bytes stored(1005);
    ASSERT_EQ(VevGetDvAssocRecord(VEV_RECORD_ATTRIBUTES, kAnn, 1, nullptr, nullptr, stored.data(), 1005), VEV_OK);
    lab::Bytes expected = FromHex("6174747200 00000002 00000002 00000001 6361668200 00000002 00000007 736576656E00");
    expected.resize(1005);
    EXPECT_EQ(stored, expected);

    EXPECT_EQ(Read(kId), "caf\xE9\0"s);
    EXPECT_EQ(Read(kId, 2, VEV_ATTR_STRING, 1), "af");
    EXPECT_EQ(lastFlags, uint32_t{VEV_ATTR_MORE});
    EXPECT_EQ(Read(kId, 2, VEV_ATTR_STRING, 5), "1069");
    EXPECT_THAT(Scan(1), ElementsAre(1, 7));
    EXPECT_EQ(VevDeleteSDvAttr(session, kAnn, VEV_CLASS_USER, &kId), VEV_OK);
    EXPECT_EQ(Read(kId), "1055");
    owner = kBob;
    EXPECT_EQ(Read(kId), "1013");
}

TEST_F(EmulatedAttributes, WhatTheRecordCannotKeepIsRefused)
{
    EXPECT_EQ(Write({0, 50}, "a\0"s), VEV_ATTR_RESERVED);
    EXPECT_EQ(Write({1, 999}, "a\0"s), VEV_ATTR_RESERVED);
    EXPECT_EQ(Write(kId, "a\0"s, VEV_ATTR_BINARY), VEV_ATTR_CANNOT_KEEP);
    for (const std::string& value : {"a"s, "a\0b\0"s, std::string(988, 'a') + '\0'})
        EXPECT_EQ(Write(kId, value), VEV_ATTR_CANNOT_KEEP) << value.size();
    EXPECT_EQ(Write(kId, std::string(987, 'a') + '\0'), VEV_OK);

    const std::pair<std::string, const char*> damaged[] = {
        {"gone\0"s, "1032"}, {"junk\0"s, "1064"}, {"attr\0\0\0\0\1"s + std::string(996, 'x'), "1064"}};
    for (auto [record, status] : damaged) {
        record.resize(1005);
        ASSERT_EQ(VevSetSDvAssocRecord(session, VEV_RECORD_ATTRIBUTES, kAnn, 1, record.data(), 1005), VEV_OK);
        EXPECT_EQ(Read(kId), status);
    }
}

} // namespace
} // namespace test
