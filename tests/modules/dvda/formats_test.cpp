/*
 * Checks the functions that turn stored records and list files into values and back, with no
 * server or window involved. Most cases parse a text and compare either the fields or the text
 * formatted again, which shows both what was understood and what was dropped. Odd input is the
 * main subject: unknown keys, missing ends, embedded zeros and numbers out of range each have a
 * fixed outcome. The last test feeds short pieces of a mixed text to the parsers to show that they
 * cope with a cut at any place.
 */
#include "modules/dvda/formats/attribute_collection.h"
#include "modules/dvda/formats/configuration.h"
#include "modules/dvda/formats/inclusion_names.h"
#include "modules/dvda/formats/list_files.h"
#include "modules/dvda/formats/stored_texts.h"

#include <gmock/gmock.h>

namespace dvda {
namespace {

using namespace std::string_literals;
using enum NameClass;
using testing::Each;
using testing::ElementsAre;
using testing::FieldsAre;
using testing::IsEmpty;

// A complete master text in the order in which it is written, so that it can be compared byte for
// byte after a round trip.
constexpr char kMasterText[] = "M=@@@@\nP=*@SALES@ORG1\nT0=0100\nT1=9900\nT2=9900\nT3=9900\nT4=9900\nT5=9900\nT6=9900\n"
                               "T7=2300\nF=IDX1.DAT\nXP=*@TEMP@ORG1\nXF=NOSPACES\nEN=BOSS@TEMP@ORG1\n";

TEST(ConfigurationText, IsWrittenAsItWasRead)
{
    const Configuration read = ParseConfiguration(kMasterText);
    // The hours lose their minutes: 0100 becomes 1 and 9900 becomes 99. XP and XF go to the
    // exclusions, EN to the exceptions.
    EXPECT_EQ(read, (Configuration{false,
                                   "*@SALES@ORG1",
                                   {1, 99, 99, 99, 99, 99, 99, 23},
                                   "IDX1.DAT",
                                   {{{{Print, "*@TEMP@ORG1"}, {Files, "NOSPACES"}}, {{Nicks, "BOSS@TEMP@ORG1"}}}}}));
    EXPECT_EQ(FormatConfiguration(read, Storage::Attribute), kMasterText + "\0\0"s);

    // For records the header is padded with blanks to 200 bytes, and two terminators make 202. A
    // user pattern of 64 letters is cut to 63.
    const std::string padded = FormatConfiguration({.userPattern = std::string(64, 'p')}, Storage::Records);
    EXPECT_EQ(padded.size(), 202u);
    EXPECT_THAT(padded, testing::EndsWith(" \n\0\0"s));
    EXPECT_EQ(ParseConfiguration(padded), Configuration{.userPattern = std::string(63, 'p')});
}

TEST(ConfigurationText, GivesWhatItCanOfAnOddOne)
{
    EXPECT_TRUE(ParseConfiguration("").satellite);
    // Hours that the text does not give become 4 when a blank follows the signs, as they do
    // without an M line, and 1 when blanks only stand in front.
    EXPECT_THAT(ParseConfiguration("M=@@@@ ").rebuildHours, Each(4));
    EXPECT_THAT(ParseConfiguration("  M=@@@@").rebuildHours, Each(1));
    // T8 is beyond the eight hours and is ignored, "x" leaves the 4 in place, and the order of the
    // lines does not matter.
    EXPECT_THAT(ParseConfiguration("T1=0700\nT8=0800\nT0=0900\nT2=x\n").rebuildHours,
                ElementsAre(7, 9, 4, 4, 4, 4, 4, 4));
    // A line without an equals sign ends the reading, so the pattern after it is not taken.
    EXPECT_THAT(ParseConfiguration("M=@@@@\nbroken\nXU=a\n").patterns, Each(IsEmpty()));

    // The unknown class Z is passed over and an empty pattern is kept. M counts only on the first
    // line, so this is a satellite, and the zero ends the text before XU. XF is a pattern and must
    // not be mistaken for the index file F.
    const Configuration odd = ParseConfiguration("XZ=a\nXF=index\r\nM=@@@@\nXA=\nE\0XU=b"s);
    EXPECT_THAT(odd.patterns, ElementsAre(ElementsAre(FieldsAre(Files, "index"), FieldsAre(All, "")), IsEmpty()));
    EXPECT_EQ(odd.indexFile, "");
    EXPECT_TRUE(odd.satellite);
}

TEST(StoredTexts, PassOverWhatTheyDoNotKnow)
{
    // The unknown key X is dropped, an empty pattern is kept, and S lines are written before N
    // lines whatever their order was.
    EXPECT_EQ(FormatServerLists(ParseServerLists("N=FS3\nX=FS2\nS=\nS=FS1")), "S=\nS=FS1\nN=FS3\n");
    // Class 7 does not exist and "P0" is incomplete, so both go. A direction other than F reads as
    // B, which turns "P3.2x" into "P3.2B".
    EXPECT_EQ(FormatDisplayRecord(ParseDisplayRecord("I5.0F=Dr\nP7.1F=0\nP3.2x=0\nP0\nP0.1F=0\n")),
              "P3.2B=0\nP0.1F=0\nI5.0F=Dr\n");

    EXPECT_THAT(ParseQuietPeriod("22:00-6:00"), FieldsAre(22, 6));
    EXPECT_THAT(ParseQuietPeriod("5"), FieldsAre(5, 0));
    // Without a first hour there is no period, so the 7 is not kept either.
    EXPECT_THAT(ParseQuietPeriod("-7:00"), FieldsAre(0, 0));

    // The last line has no line end and is dropped. S3 names no kind and gets s, capitals are
    // folded, and the second entry of S1 moves up beside its first.
    const RequestList downloads = ParseRequestList("\n build \nS1,s\nS2,I\n\n S1,i \nS3\nS4", Gathering::Download);
    EXPECT_EQ(FormatRequestList(downloads, Gathering::Download), "BUILD\nS1,s\nS1,i\nS2,i\nS3,s\n");
    // The first line is taken as the build word even when it is none, which costs S1 its place.
    // For enumerations ",i" is simply part of the name.
    EXPECT_EQ(FormatRequestList(ParseRequestList("S1\nS2,i\n", Gathering::Enumeration), Gathering::Enumeration),
              "NOBUILD\nS2,i\n");
}

TEST(CollectedAttributes, AreMergedFromTheirRecordsAndFiles)
{
    AttributeCollection collection;
    // The sign of -3 is dropped, while the unknown class 9 ends the record, so the valid line
    // behind it is not merged.
    collection.MergeRecord("A = 0 1 5\nA = 2 -3 4\nA = 9 1 2\nA = 1 1 1\n", {});
    collection.MergeRecord("A = 0 1 5\n", {.display = true});
    // Flags are added to an entry that is already there, so 0:1:5 ends up with both. The entry
    // 5:5:12 is new and joins the collection through the index record alone.
    collection.MergeRecord("A = 5 5 12\nA = 0 1 5\n", {.index = true});
    EXPECT_EQ(collection.FormatRecord({}), "A = 0 1 5\nA = 2 3 4\nA = 5 5 12\n");
    EXPECT_EQ(collection.FormatFile({.display = true}), "USERS:<1:5>\n");
    EXPECT_EQ(collection.FormatFile({.index = true}), "USERS:<1:5>\nNICKS:<5:12>\n");

    EXPECT_EQ(ParseAttributeLine("PRINT: <5: 12>"), (CollectedAttribute{Print, 5, 12}));
    // An unknown class name means all classes here, but a missing one makes the line invalid.
    EXPECT_EQ(ParseAttributeLine("Groups:<5:12>"), (CollectedAttribute{All, 5, 12}));
    // The last case is one more than the largest signed 32-bit number. Unlike in a record, a
    // negative number is refused in a file.
    for (const char* bad : {"", ":<1:5>", "USERS:1:5", "<1:5>", "USERS:<:5>", "USERS:<-1:5>", "USERS:<1:2147483648>"})
        EXPECT_EQ(ParseAttributeLine(bad), std::nullopt) << bad;
}

TEST(ListFiles, KeepOnlyLinesThatCanBeStored)
{
    // Lines before the first heading belong to no list. The NOSERVERS list holds nothing but the
    // end-of-file character, so its heading is not written.
    EXPECT_EQ(FormatServerFile(ParseServerFile("lost\r\nSERVERS\r\nFS*\r\n\r\nNOSERVERS\r\n\x1A")), "SERVERS\nFS*\n");
    EXPECT_EQ(
        FormatExclusionFile(ParseExclusionFile("ALL:lost\nEXCEPT\n users : a:b \nEXCLUDE\nGROUPS:c\nALL\nALL:d\0e"s)),
        "EXCLUDE\nALL:d\nEXCEPT\nUSERS:a:b\n");
    // "4F" is no valid sort position but is plain text under IGNORE, so only the heading decides
    // whether it is kept.
    EXPECT_EQ(FormatDisplayFile(ParseDisplayFile("IGNORE\nNICKS:4F\nSORT\nFILES:2B\nFILES:4F\nFILES:2\n")),
              "SORT\nFILES:2B\nIGNORE\nNICKS:4F\n");
}

TEST(InclusionNames, JoinContinuedValuesUpToAnEmptyLineOrTheEnd)
{
    // Continued lines are joined with nothing between them: "one", " two" and "three" give "one
    // twothree". The numbers are those of the lines where an entry begins, so the DESC after the
    // empty line has 6.
    const auto names = ParseInclusionNames(" label : x\r\nAddr: one\r\n two\r\nthree\r\n\r\nDESC:d\n\n"
                                           "LABEL: y\nATTR : < 5 : 7 > v\nw\x1A");
    EXPECT_EQ(names.badLine, 0u);
    EXPECT_THAT(names.entries,
                ElementsAre(FieldsAre("x", 1, ElementsAre(FieldsAre(0, 3, "one twothree", 2), FieldsAre(0, 1, "d", 6))),
                            FieldsAre("y", 8, ElementsAre(FieldsAre(5, 7, "vw", 9)))));
}

TEST(InclusionNames, NameTheFirstBadLine)
{
    // The first case has each length at its limit, 31, 63 and 511, and 0 means that no line is
    // bad. Later cases exceed these by one; where a continued value becomes too long, the
    // continuation is named, so the answer there is 3 and not 2.
    const std::pair<std::string, size_t> cases[] = {
        {"LABEL: " + std::string(31, 'x') + "\nDESC: " + std::string(63, 'x') + "\nADDR: " + std::string(511, 'x'), 0},
        {"\nDESC: before any label\nLABEL: x", 2},
        {"LABEL: " + std::string(32, 'x'), 1},
        {"LABEL:", 1},
        {"LABEL x", 1},
        {"LABEL: x\nPHONE: 1", 2},
        {"LABEL: x\nDESC: " + std::string(64, 'x'), 2},
        {"LABEL: x\nATTR: <5:x> y", 2},
        {"LABEL: x\nATTR: <5:4294967296> y", 2},
        {"LABEL: x\nADDR: " + std::string(511, 'x') + "\ny", 3},
        {"LABEL: x\n\0LABEL: y"s, 2},
    };
    for (const auto& [content, line] : cases)
        EXPECT_EQ(ParseInclusionNames(content).badLine, line) << content;
}

TEST(DamagedTexts, AreReadWithinTheirBounds)
{
    const std::string whole = kMasterText + "S=a\nP3.2B=0\nI5.0F=Dr\nA = 0 1 5\nS1,s\nSORT\nUSERS:<1:5>\n"s +
                              "LABEL: x\nATTR: <1:2> y\n\nADDR: z\n";
    // Each start is combined with lengths from 0 to 23, which cuts keys, numbers and brackets at
    // every point.
    for (size_t start = 0; start < whole.size(); ++start) {
        for (size_t length = 0; length < 24; ++length) {
            const std::string piece = whole.substr(start, length);
            const Configuration read = ParseConfiguration(piece);
            // Whatever was read from a damaged piece must survive being written and read again.
            // The other calls only have to return.
            EXPECT_EQ(ParseConfiguration(FormatConfiguration(read, Storage::Attribute)), read) << piece;
            ParseServerLists(piece);
            ParseDisplayRecord(piece);
            ParseQuietPeriod(piece);
            ParseRequestList(piece, Gathering::Download);
            AttributeCollection().MergeRecord(piece, {});
            ParseAttributeLine(piece);
            ParseDisplayFile(piece);
            ParseInclusionNames(piece);
        }
    }
}

} // namespace
} // namespace dvda
