#include "installer/engine/command_line.h"
#include "installer/engine/program_manager.h"
#include "installer/errors/exceptions.h"
#include "lab/hosts/program_manager/program_manager.h"
#include "tests/installer/addon_test.h"

namespace test {
namespace {

using namespace installer;
using testing::ElementsAre;
using testing::Pair;

InstallProfile Read(const std::string& text)
{
    DeleteTree("C:\\Disks");
    const CInstallPath file("C:\\Disks\\install.ini");
    PlaceFile(file.Text(), text);
    InstallProfile profile;
    profile.ReadDestinations(file);
    profile.ReadGroups(file);
    profile.ReadEntries(file);
    profile.ResolveDestinations(CInstallPath("C:\\Main\\"));
    profile.SelectTypicalGroups();
    return profile;
}

TEST(Profile, DestinationsResolveInAnyOrderOrNotAtAll)
{
    const InstallProfile profile = Read("[destinations]\n1=c|2\n2=b|3\n3=a|0\n0=Main\n4=own|0|D:\\Own\n5=Fonts|-2\n");
    EXPECT_EQ(profile.PathOf(1).Text(), "C:\\Main\\a\\b\\c\\");
    EXPECT_EQ(profile.PathOf(4).Text(), "D:\\Own\\");
    EXPECT_EQ(profile.PathOf(5).Text(), "C:\\windows\\Fonts\\");

    for (const char* text : {"[groups]\n", "[destinations]\n1=a|2\n2=b|1\n", "[destinations]\n1=a|9\n"})
        EXPECT_THROW(Read(text), CInstallProfileException) << text;
}

TEST(Profile, EntriesComeByDisketteWithTheLateOnesLast)
{
    const InstallProfile profile = Read("[destinations]\n0=Main\n[groups]\nA=||0|1|0\nB=||1|0|1\n"
                                        "[A]\nthird=1|0|1|3\nlate=10|0|1|-2\nsecond=100|0|1|2\n"
                                        "[B]\nalso=1000|0|1|2\nfirst=1000|0|1|1\n");
    std::vector<std::string> names;
    for (const CInstallEntry& entry : profile.entries)
        names.push_back(entry.name);
    EXPECT_THAT(names, ElementsAre("first", "second", "also", "late", "third"));
    EXPECT_EQ(profile.TotalSize(), 111u);
}

TEST(Paths, RootsAndServersKeepTheirMeaning)
{
    const std::tuple<const char*, bool, const char*, const char*> cases[] = {
        {"C:\\a\\b\\", true, "C:\\a\\b", "C:\\a\\"},
        {"C:\\a.exe", true, "C:\\", "C:\\a.exe"},
        {"\\\\host\\share\\a\\b.c", true, "\\\\host\\share\\a", "\\\\host\\share\\b.c"},
        {"C:a\\", false, "C:a", "C:"},
        {"\\a\\", false, "\\a", "\\"},
        {"", false, "", ""},
    };
    for (const auto& [text, full, directory, above] : cases) {
        CInstallPath path(text);
        EXPECT_EQ(path.IsFull(), full) << text;
        EXPECT_EQ(path.GetDriveAndDirectory(), directory);
        path.GoUp();
        EXPECT_EQ(path.Text(), above);
    }
}

TEST(Paths, AUniqueNameIsNeverTheFormerOne)
{
    CInstallPath path("C:\\Disks\\a.txt");
    std::srand(1);
    path.MakeUniqueName();
    const std::string former = path.Text();
    std::srand(1);
    path.MakeUniqueName();
    EXPECT_NE(path.Text(), former);
}

TEST(Paths, EachPartIsReplacedAlone)
{
    CInstallPath path("C:\\a\\b.c");
    path.SetDrive('D');
    path.SetDirectory("x\\y");
    EXPECT_EQ(path.Text(), "D:\\x\\y\\b.c");
    path.SetFileName("plain");
    EXPECT_EQ(path.Text(), "D:\\x\\y\\plain");
    path.ToDriveRoot();
    EXPECT_EQ(path.Text(), "D:\\");
}

TEST(CommandLine, AColonEndsTheNameOfASwitch)
{
    EXPECT_THAT(
        ParseCommandLine("word  /u / /T5 /D:C:\\SETUP /DC:\\OTHER"),
        ElementsAre(Pair("#0", "word"), Pair("D", "C:\\SETUP"), Pair("DC", "\\OTHER"), Pair("T", "5"), Pair("u", "")));
}

TEST(Items, PunctuationCannotChangeACommand)
{
    lab::ProgramManager manager;
    InstallProfile profile;
    profile.destinations[kMainDestination].path = CInstallPath("C:\\A(1)\\");
    profile.targets = {{"a", {.title = "Plain", .programPath = "C:\\My Files\\a.exe"}},
                       {"b", {3, 65, true, "B, too", "/x", "b.ico", "C:\\A(1)\\b.exe"}},
                       {"c", {.title = "Too long", .arguments = std::string(500, 'x'), .programPath = "C:\\c.exe"}},
                       {"d", {.title = "Not installed"}}};
    CreateItems(profile, "Tre\"vvo", [] {});
    EXPECT_THAT(manager.Commands(),
                ElementsAre(R"x([CreateGroup ("Trevvo")])x", "[ReplaceItem (Plain)]",
                            R"x([AddItem ("C:\My Files\a.exe" ,"Plain",,0,-1,-1,,,0)])x",
                            R"x([ReplaceItem ("B, too")])x",
                            R"x([AddItem ("C:\A(1)\b.exe" /x,"B, too","C:\A(1)\b.ico",3,-1,-1,,65,1)])x"));
}

} // namespace
} // namespace test
