// The attribute editor's formats and rules, without windows.
#include "attredit/values/command_line.h"
#include "attredit/values/hex_text.h"
#include "attredit/values/integer_text.h"
#include "attredit/values/record_order.h"
#include "attredit/values/rights.h"
#include "platform/appfw/printer.h"

#include <gmock/gmock.h>

#include <algorithm>

namespace attredit {
namespace {

using namespace std::string_literals;
using testing::ElementsAre;

TEST(CommandLine, TakesSwitchesWithOrWithoutAColon)
{
    CAttrCommandLineInfo switches;
    for (const char* argument : {"/NAnn Lee@Sales@Acme", "nobody", "-v:5", "/a18", "/Automation", "/f:file", "/"})
        switches.ParseParam(argument);
    EXPECT_EQ(switches.objectName, "Ann Lee@Sales@Acme");
    EXPECT_EQ(std::pair(switches.vendor, switches.attribute), std::pair(5, 18));
    EXPECT_EQ(switches.type, kNoType);

    const std::pair<const char*, ValueType> types[] = {{"/t:b", kBoolean}, {"/t", kString}, {"/tinteger", kInteger},
                                                       {"/t:x", kString},  {"/T:R", kRaw},  {"/ta", kAsn1}};
    for (const auto& [argument, type] : types) {
        switches.ParseParam(argument);
        EXPECT_EQ(switches.type, type) << argument;
    }
}

TEST(Rights, AddUpWithinTheRangeOfTheNumber)
{
    const struct {
        uint32_t attribute;
        bool owner, administrator;
        uint32_t rights;
    } cases[] = {{199999, false, false, 7}, {209999, false, false, 7}, {210000, false, false, 3},
                 {250000, false, false, 0}, {400000, true, false, 3},  {400000, true, true, 7},
                 {700000, true, true, 0},   {700001, false, false, 7}};
    for (const auto& row : cases)
        EXPECT_EQ(RightsOn(row.attribute, row.owner, row.administrator), row.rights) << row.attribute;
}

TEST(HexText, HasItsFourForms)
{
    const std::string bytes = "\0\xFF\t\x80"s + "ABCDEFGHIJKLM";
    EXPECT_EQ(ToHex(bytes.substr(0, 3)), "00FF09");
    EXPECT_EQ(HexDump(bytes), "00000000  : 00 ff 09 80 41 42 43 44 45 46 47 48 49 4a 4b 4c \r\n00000010  : 4d \r\n");
    EXPECT_EQ(CharacterDump(bytes), "00000000  : ....ABCDEFGHIJKL\r\n00000010  : M\r\n");
    EXPECT_EQ(FormatHexLines("A\x7F"), "41 7f " + std::string(42, ' ') + "> A............... <  |  ");
}

TEST(HexText, AnEditedLineStoresItsBytesAtItsOwnOffset)
{
    const std::pair<const char*, std::optional<std::string>> cases[] = {
        {"", "abc"},
        {"00000001  : 4A4b 4\r\n", "aJK"},
        {"5: 58\n0: 59", "Ybc\0\0X"s},
        {"ffffffffffffffffffff 41\nffffffff:\n", "abc"},
        {"0: 58\nffffffff: 41", std::nullopt},
        {"7fffffff: 41", std::nullopt},
        {"10000000000000000: 41", std::nullopt},
    };
    for (const auto& [dump, expected] : cases) {
        std::string bytes = "abc";
        EXPECT_EQ(ApplyHexDump(dump, bytes), expected.has_value()) << dump;
        EXPECT_EQ(bytes, expected.value_or("abc")) << dump;
    }
}

TEST(IntegerText, AnEntryIsOneNumberThatFits)
{
    EXPECT_EQ(ParseIntegerEntry(""), 0);
    EXPECT_EQ(ParseIntegerEntry("-2147483648"), INT32_MIN);
    for (const char* text : {"--5", "-", "5-", "1.5", "+1", " 1", "2147483648"})
        EXPECT_EQ(ParseIntegerEntry(text), std::nullopt) << text;
}

TEST(IntegerText, NumbersAreFoundInAnyText)
{
    const std::pair<const char*, std::optional<Integers>> cases[] = {{"12, -7;+3 ", Integers{12, -7, 3}},
                                                                     {"12 34", Integers{12, 34}},
                                                                     {"5-3", Integers{5, -3}},
                                                                     {"1 x - 3", Integers{1, 3}},
                                                                     {"", Integers{}},
                                                                     {"1 4294967296", std::nullopt}};
    for (const auto& [text, values] : cases)
        EXPECT_EQ(FindIntegers(text), values) << text;
    EXPECT_EQ(FormatIntegers(Integers{1, -2}, SeparatorForFile("values.CSV")), "1,-2,");
    EXPECT_EQ(FormatIntegers(Integers{1, -2}, SeparatorForFile("csv.txt")), "1\r\n-2\r\n");
}

TEST(RecordOrder, NamesComeBeforeNumbersAndLettersFirst)
{
    std::vector<std::string> names{"<10:1>", "a1", "<9:100>", "B", "ab", "<9:20>", "A"};
    std::ranges::sort(names, [](auto& left, auto& right) { return std::is_lt(CompareRecordNames(left, right)); });
    EXPECT_THAT(names, ElementsAre("A", "ab", "a1", "B", "<9:20>", "<9:100>", "<10:1>"));
}

TEST(PrintedText, LosesNothingAtTheEdgeOfThePage)
{
    EXPECT_THAT(appfw::WrapLines("0123456789\r\n\r\na\tbcdef\r\n", 10),
                ElementsAre("0123456789", "", "a       bc", "def"));
}

} // namespace
} // namespace attredit
