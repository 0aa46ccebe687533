/*
 * Runs installations and removals against real folders and checks what is left on disk, in the log
 * and in the registry. Install reads the profile of the first diskette, resolves its destinations,
 * copies and writes the log; Remove works from that log alone. The fixture is also the observer of
 * the copying: it cancels a run after a chosen number of steps and collects failures, after which
 * the run goes on. Many tests turn on one distinction: files that an installation placed may be
 * replaced and removed, others must stay.
 */
#include "installer/engine/file_engine.h"
#include "installer/engine/removal.h"
#include "installer/engine/restart.h"
#include "lab/hosts/restart/restart.h"
#include "tests/installer/addon_test.h"

namespace test {
namespace {

using namespace installer;
using testing::ElementsAre;
using testing::IsEmpty;

// Later than the time of a packed file, so an old file with it is kept. The default time of
// PlaceOldFile is earlier and lets the file be replaced.
constexpr uint32_t kLater = 1'100'000'000;

class Files : public AddonTest, private CopyObserver {
protected:
    bool Install(const char* location = "C:\\Trevvo\\")
    {
        const CInstallPath file("C:\\Disks\\DISK01\\install.ini");
        InstallProfile profile = Read(file);
        profile.ReadEntries(file);
        profile.ResolveDestinations(CInstallPath(location));
        profile.SelectTypicalGroups();
        // The fixture passes itself as the observer, whose answers decide whether CopyRun goes on.
        const bool done = FileEngine(profile, CInstallPath("C:\\Disks\\DISK01\\"), CInstallPath(kLog), *this).CopyRun();
        // Not reached after a cancel. Tests still expect the files of such a run to be removed, so
        // removal cannot depend on this step.
        if (done)
            profile.WriteLog(CInstallPath(kLog));
        return done;
    }

    bool Remove()
    {
        const CInstallPath log(kLog);
        // With 1, the first step proceeds and the second is refused, which leaves -1. A negative
        // count never meets 0, so the following run goes to its end without a reset.
        const auto proceed = [this](const CInstallPath&) { return stepsUntilCancel-- != 0; };
        return RemovalRun(Read(log), UninstallLog(log), proceed, [] {});
    }

    static base::FileHandle HoldOpen(const char* path)
    {
        // Shares reading only: while the handle lives, the file can be neither written, renamed
        // nor deleted.
        return base::FileHandle(CreateFileA(path, GENERIC_READ, FILE_SHARE_READ, nullptr, OPEN_EXISTING, 0, nullptr));
    }

    static DWORD Uses(const char* path)
    {
        // Windows counts the users of a shared file here under its full path; a missing value
        // reads as 0.
        return base::RegistryKey::Open(HKEY_LOCAL_MACHINE, kCurrentVersion + std::string("SharedDLLs"))
            .ReadDword(path)
            .value_or(0);
    }

    int stepsUntilCancel = -1;
    std::vector<std::string> failures;

private:
    // Serves the diskette's profile and the log alike, as both have the destinations and groups.
    static InstallProfile Read(const CInstallPath& file)
    {
        InstallProfile profile;
        profile.ReadDestinations(file);
        profile.ReadGroups(file);
        return profile;
    }

    void OnEntry(const std::string&) override {}
    bool OnProgress(uint32_t, const CInstallPath&) override { return stepsUntilCancel-- != 0; }
    bool AskForDiskette(int, const CInstallPath&) override { return false; }
    bool AskToContinue(const std::string& name, const CXException& failure) override
    {
        failures.push_back(base::Format("%s %s %d", name.c_str(), failure.what(), failure.Code()));
        // Goes on after each failure, so one run can collect several.
        return true;
    }
};

TEST_F(Files, ACancelAtAnyStepLeavesEachFileOldOrWhole)
{
    const std::string content = Noise(9000);
    // Destination -1 keeps the first member from being installed, but the reader has to get past
    // its data to reach b.
    Pack({{"a", content}},
         {{"skipped", content, -1, kMethodStored, 2}, {"b", content, 0, kMethodDeflated, 2}, {"c", content}});
    // Cancels at step 0, 1, 2 and so on until a run gets through, and so tries each point at which
    // a cancel is possible.
    for (int step = 0;; ++step) {
        SCOPED_TRACE(step);
        for (const char* path : {"C:\\Trevvo\\a", "C:\\Trevvo\\b", "C:\\Trevvo\\c"})
            PlaceOldFile(path);
        stepsUntilCancel = step;
        const bool done = Install();
        // A cancel leaves the count at -1, while a finished run has used up at most what it was
        // given.
        ASSERT_EQ(done, stepsUntilCancel >= 0);
        // No temporary file may remain beside the three.
        ASSERT_THAT(Names("C:\\Trevvo"), ElementsAre("a", "b", "c"));
        for (const char* path : {"C:\\Trevvo\\a", "C:\\Trevvo\\b"})
            ASSERT_TRUE(Content(path) == content || (!done && Content(path) == "old")) << path;
        // The last file is new only after a full run: no cancel can come once it is in place.
        ASSERT_TRUE(Content("C:\\Trevvo\\c") == (done ? content : "old"));
        if (done)
            break;
    }
    EXPECT_THAT(failures, IsEmpty());
}

TEST_F(Files, AFailedEntryLeavesNothingAndTheNextGoesOn)
{
    // Each entry fails in its own way: a folder has its name, destination 9 does not exist, the
    // old file cannot be replaced, or the data is damaged. Only good can succeed; unwanted is left
    // out by its destination.
    Pack({{"folder", "new"}, {"nowhere", "new", 9}, {"unwanted", "new", -1}, {"locked", "new"}, {"good", "new", 1}},
         {{.name = "damaged", .content = "new", .attributes = FILE_ATTRIBUTE_READONLY}});
    // The file header has 8 bytes and the entry header 346, so 354 is the first byte of the data,
    // and its checksum no longer fits.
    PlaceFile("C:\\Disks\\DISK01\\trevvo.001", Content("C:\\Disks\\DISK01\\trevvo.001").replace(354, 1, "N"));
    base::CreateFolders("C:\\Trevvo\\folder");
    PlaceOldFile("C:\\Trevvo\\locked", 1, FILE_ATTRIBUTE_READONLY);
    SetEnvironmentVariableA("LAB_MOVE_ERROR", "5");

    EXPECT_TRUE(Install());
    // No line for unwanted: leaving out an entry is not a failure.
    EXPECT_THAT(failures, ElementsAre("folder CXFileException 5", "nowhere CInstallProfileException 1",
                                      "locked CXFileException 5", "trevvo.001 CMultiFileException 5"));
    EXPECT_THAT(Names("C:\\Trevvo"), ElementsAre("Docs", "folder", "locked"));
    EXPECT_EQ(Content("C:\\Trevvo\\locked"), "old");
    // An attempt that fails has to leave the old file's attribute as it was.
    EXPECT_TRUE(GetFileAttributesA("C:\\Trevvo\\locked") & FILE_ATTRIBUTE_READONLY);
    EXPECT_THAT(base::ProfileFile(kLog).Keys("Program"), ElementsAre("good"));
}

TEST_F(Files, VersionsDecideBeforeTimes)
{
    const std::string program = Content("C:\\Lab\\labdevices.dll");
    const auto withVersion = [&](uint16_t third, uint16_t fourth) {
        // The version begins 8 bytes after this signature, in two DWORDs with the low word first.
        // The words 0, 1, fourth, third therefore read as 1.0.third.fourth.
        const uint16_t words[] = {0, 1, fourth, third};
        return std::string(program).replace(program.rfind("\xBD\x04\xEF\xFE") + 8, sizeof words,
                                            reinterpret_cast<const char*>(words), sizeof words);
    };
    const std::tuple<std::string, uint32_t, std::string, bool> cases[] = {
        {withVersion(1, 0), 1, withVersion(0, 5), false},
        {withVersion(0, 4), kLater, withVersion(0, 5), true},
        {withVersion(0, 5), 1, withVersion(0, 5) + ' ', false},
        {program, 1, "new", false},
        {"old", kLater, program, true},
        {"old", kLater, "new", false},
        {"old", 1, "new", true},
    };
    for (const auto& [old, oldTime, packed, replaces] : cases) {
        Clear();
        Pack({}, {{.name = "a.dll", .content = packed, .attributes = FILE_ATTRIBUTE_READONLY}});
        PlaceFile("C:\\Trevvo\\a.dll", old);
        // Read-only, so that replacing has to overcome the attribute as well.
        WriteFileStatus("C:\\Trevvo\\a.dll", {.modifyTime = oldTime, .attributes = FILE_ATTRIBUTE_READONLY});
        Install();
        EXPECT_TRUE(Content("C:\\Trevvo\\a.dll") == (replaces ? packed : old));
        // The first field is the destination; the other two tell a placed file from one that was
        // kept.
        EXPECT_EQ(Logged("a.dll"), replaces ? "0|1|1" : "0|0|0");
        EXPECT_THAT(Names("C:\\Trevvo"), ElementsAre("a.dll"));
    }
}

TEST_F(Files, AFileInUseIsReplacedAtTheRestart)
{
    Pack({{"busy", "new"}}, {});
    PlaceOldFile("C:\\Trevvo\\busy");
    // Blocks the replacement, which must then wait for the restart without making the run fail.
    auto user = HoldOpen("C:\\Trevvo\\busy");
    EXPECT_TRUE(Install());
    EXPECT_EQ(Content("C:\\Trevvo\\busy"), "old");
    EXPECT_EQ(Logged("busy"), "0|0|1");

    // The restart can replace the file only when nobody holds it.
    user.Reset();
    lab::SimulateRestart();
    EXPECT_EQ(Content("C:\\Trevvo\\busy"), "new");
    EXPECT_THAT(Names("C:\\Trevvo"), ElementsAre("busy"));

    // Unless it has been removed before that.
    PlaceOldFile("C:\\Trevvo\\busy");
    user = HoldOpen("C:\\Trevvo\\busy");
    Install();
    user.Reset();
    // Has to take the waiting copy as well as the file, or the restart would bring busy back.
    Remove();
    lab::SimulateRestart();
    EXPECT_THAT(Names("C:\\Trevvo"), IsEmpty());
}

TEST_F(Files, Windows95ReplacesByRenamesAndThroughItsRenameList)
{
    // 120 is ERROR_CALL_NOT_IMPLEMENTED, which Windows 95 returns for MoveFileEx.
    SetEnvironmentVariableA("LAB_MOVE_ERROR", "120");
    Pack({{"busy", "new"}, {"idle", "new"}}, {});
    PlaceOldFile("C:\\Trevvo\\busy");
    PlaceOldFile("C:\\Trevvo\\idle");
    const auto user = HoldOpen("C:\\Trevvo\\busy");
    EXPECT_TRUE(Install());
    EXPECT_EQ(Content("C:\\Trevvo\\idle"), "new");
    EXPECT_EQ(Content("C:\\Trevvo\\busy"), "old");
    // A line of this list has the target as its key and the source as its value, so the value
    // leads to the waiting copy, the third file in the folder.
    EXPECT_EQ(Content(base::ProfileFile("wininit.ini").Text("rename", "C:\\Trevvo\\busy")), "new");
    EXPECT_EQ(Names("C:\\Trevvo").size(), 3u);

    const std::string longLine = std::string(600, 'x') + "=y\r\n";
    // The list before and after adding T=S. A missing section is appended, an existing one is
    // found in any case and extended at its end, with long lines kept whole, and an equal entry is
    // not doubled, whatever its case and blanks.
    const std::pair<std::string, std::string> cases[] = {
        {"[other]\r\nT=S", "[other]\r\nT=S\r\n[rename]\r\nT=S\r\n"},
        {"[Rename]\r\n" + longLine + "[other]\r\n", "[Rename]\r\n" + longLine + "T=S\r\n[other]\r\n"},
        {"[rename]\r\n t = s \r\n", "[rename]\r\n t = s \r\n"},
    };
    for (const auto& [before, after] : cases) {
        PlaceFile("C:\\Disks\\list.ini", before);
        CRenameListWriter(CInstallPath("C:\\Disks\\list.ini")).Add("T", "S");
        EXPECT_EQ(Content("C:\\Disks\\list.ini"), after);
    }
}

TEST_F(Files, AFileOfTheSystemDirectoryStaysThereAndIsCounted)
{
    constexpr char kShared[] = "C:\\windows\\system32\\shared.dat";
    PlaceOldFile(kShared);
    Pack({{"shared.dat", "new", kWindowsDestination}, {"own", "new"}}, {});
    Install();
    Install();
    // The entry is meant for the Windows directory, but the file was found in the system directory
    // and is replaced there.
    EXPECT_FALSE(base::FileExists("C:\\windows\\shared.dat"));
    EXPECT_EQ(Logged("shared.dat"), "-3|1|1");
    EXPECT_EQ(Uses(kShared), 2u);

    // The first removal is cancelled after one step and the others run through. Together they may
    // take back only one of the two uses, so the count ends at 1 and the file stays.
    stepsUntilCancel = 1;
    EXPECT_FALSE(Remove());
    for (int repetition = 0; repetition < 3; ++repetition)
        EXPECT_TRUE(Remove());
    EXPECT_EQ(Uses(kShared), 1u);
    EXPECT_EQ(Content(kShared), "new");
}

TEST_F(Files, ALibraryForTheSystemDirectoryStaysWhereverItWas)
{
    const std::string inWindows = "C:\\windows\\shared.dat", inSystem = "C:\\windows\\system32\\shared.dat";
    Pack({{"shared.dat", "new", kSystemDestination}}, {});
    // The system directory outlasts a test, as Clear does not touch it, and may still hold a file
    // of this name.
    DeleteFileA(inSystem.c_str());
    PlaceOldFile(inWindows);
    auto user = HoldOpen(inWindows.c_str());
    Install();
    EXPECT_FALSE(base::FileExists(inSystem));
    user.Reset();
    Remove();
    lab::SimulateRestart();
    // Removal leaves the file, so its waiting replacement must survive too and take effect at the
    // restart.
    EXPECT_EQ(Content(inWindows), "new");

    PlaceOldFile(inWindows);
    PlaceOldFile(inSystem);
    Install();
    Remove();
    // With a copy in each directory only that of the system directory is replaced, and removal
    // keeps both.
    EXPECT_EQ(Content(inWindows) + Content(inSystem), "oldnew");
    DeleteFileA(inWindows.c_str());
}

TEST_F(Files, RemovalTakesOnlyWhatAnInstallationPlaced)
{
    Pack({{"ours", "new"}, {"theirs", "new"}},
         {{.name = "deep", .destination = 2, .attributes = FILE_ATTRIBUTE_READONLY}});
    // Later than the packed file, so it is never replaced and never becomes ours.
    PlaceOldFile("C:\\Trevvo\\theirs", kLater);
    // A run that was cancelled, and two that find its files in place.
    stepsUntilCancel = 1;
    EXPECT_FALSE(Install());
    Install();
    Install();
    PlaceOldFile("C:\\stray");
    // Names a destination, 7, that the profile does not have; the file in the root must not be
    // taken for it.
    base::ProfileFile(kLog).Write("Program", "stray", "7|1|0");

    stepsUntilCancel = 1;
    EXPECT_FALSE(Remove());
    // One step removes ours and the cancel stops the rest. The second removal picks up from there
    // and clears Docs.
    EXPECT_THAT(Names("C:\\Trevvo"), ElementsAre("Docs", "theirs"));
    EXPECT_TRUE(Remove());
    EXPECT_THAT(Names("C:\\Trevvo"), ElementsAre("theirs"));
    EXPECT_EQ(Content("C:\\stray"), "old");

    // The log remembers the name, but neither of these files is ours.
    PlaceOldFile("C:\\Trevvo\\ours", kLater);
    Install();
    PlaceOldFile("C:\\Trevvo\\Other\\Docs\\Deep\\deep", kLater);
    // The same name below another location: the earlier run placed deep, but not in this folder.
    Install("C:\\Trevvo\\Other\\");
    Remove();
    EXPECT_EQ(Content("C:\\Trevvo\\ours"), "old");
    EXPECT_EQ(Content("C:\\Trevvo\\Other\\Docs\\Deep\\deep"), "old");
}

TEST_F(Files, RemovalFindsFilesOfOneNameInSeveralFolders)
{
    Pack({{"a", "new"}}, {{.name = "a", .content = "new", .destination = 1}, {.name = "a", .destination = 2}});
    // Newer than the packed a, so this one of the three is kept and is not ours.
    PlaceOldFile("C:\\Trevvo\\Docs\\Deep\\a", kLater);
    Install();
    Install();
    ASSERT_EQ(Content("C:\\Trevvo\\a") + Content("C:\\Trevvo\\Docs\\a"), "newnew");
    Remove();
    EXPECT_THAT(Names("C:\\Trevvo"), ElementsAre("Docs"));
    // Docs remains only because Deep still holds a file.
    EXPECT_THAT(Names("C:\\Trevvo\\Docs"), ElementsAre("Deep"));
    EXPECT_EQ(Content("C:\\Trevvo\\Docs\\Deep\\a"), "old");
}

TEST_F(Files, RemovalKnowsWhichFilesAreOursInEachDirectory)
{
    constexpr int kNeverCancelled = -1, kCancelledAfterOneFile = 1;
    // The four pairs of finished and cancelled runs. Ownership has to be recorded as files are
    // placed, not only at the end of a run.
    for (const int first : {kNeverCancelled, kCancelledAfterOneFile}) {
        for (const int second : {kNeverCancelled, kCancelledAfterOneFile}) {
            SCOPED_TRACE(base::Format("%d %d", first, second));
            Clear();
            Pack({{"a", "new"}, {"b", "new"}}, {});
            PlaceOldFile("C:\\Trevvo\\A\\b", kLater);
            stepsUntilCancel = first;
            EXPECT_EQ(Install("C:\\Trevvo\\A\\"), first == kNeverCancelled);
            ASSERT_EQ(Content("C:\\Trevvo\\A\\a"), "new");

            // A later edition lacks a file of the first.
            Pack({{"b", "new"}, {"c", "new"}}, {});
            // The log knows a from the first location, but here it belongs to somebody else.
            PlaceOldFile("C:\\Trevvo\\B\\a");
            stepsUntilCancel = second;
            EXPECT_EQ(Install("C:\\Trevvo\\B\\"), second == kNeverCancelled);
            ASSERT_EQ(Content("C:\\Trevvo\\B\\b"), "new");

            // A finished run has counted below -1; the removal is to run through in each case.
            stepsUntilCancel = kNeverCancelled;
            EXPECT_TRUE(Remove());
            EXPECT_THAT(Names("C:\\Trevvo\\A"), ElementsAre("b"));
            EXPECT_THAT(Names("C:\\Trevvo\\B"), ElementsAre("a"));
        }
    }
}

TEST_F(Files, TheLongestLocationIsRemovedAgain)
{
    // Its line in the log is longer than 255 characters.
    const std::string location = "C:\\Trevvo\\" + std::string(237, 'x') + '\\';
    Pack({{"a", "new"}}, {});
    Install(location.c_str());
    ASSERT_EQ(Content(location + 'a'), "new");
    Remove();
    EXPECT_THAT(Names("C:\\Trevvo"), IsEmpty());
}

TEST_F(Files, ALogThatCannotBeWrittenIsAFailure)
{
    Pack({{"a", "new"}}, {});
    // A folder in the log's place keeps the log from being opened. Clear removes it before the
    // next test, as DeleteTree takes folders too.
    base::CreateFolders(kLog);
    EXPECT_THROW(Install(), CXFileException);
    // Without a log no removal could find the file, so none may be left behind.
    EXPECT_THAT(Names("C:\\Trevvo"), IsEmpty());
}

} // namespace
} // namespace test
