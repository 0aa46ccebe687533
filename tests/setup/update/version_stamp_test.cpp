/*
 * Checks version stamping on copies of a sample DLL: a stamp swaps the former version for a new
 * one and touches no other byte, a new file is stamped only once its backup exists, and malformed
 * files are refused unchanged. The last test damages an image in memory and calls the resource
 * search directly.
 */
#include "setup/update/thunks/new_files.h"
#include "setup/update/thunks/version_stamp.h"
#include "tests/setup/support/machine_state.h"
#include "tests/support/lab_test.h"
#include "tests/support/staged_files.h"

#include <cstring>

namespace test {
namespace {

using namespace update;

constexpr char kSample[] = "C:\\Orvex95\\Resource\\USA\\REVUPRES.dll";
constexpr char kPath[] = "C:\\stamped.dll";

TEST(VersionStamp, ChangesTheVersionAndNothingElse)
{
    const FileVersion wanted = RevisionToFileVersion(70650);
    EXPECT_EQ(wanted, (FileVersion{7 << 16 | 6, 5 << 16}));
    PlaceCopy(kSample, kPath);
    FileVersion original, stamped;
    ASSERT_EQ(SetFileVersionStamp(kPath, original, wanted), StampStatus::Ok);
    // Each call hands back the version it replaces, so this one both reveals what the first wrote
    // and restores the original for the comparison.
    ASSERT_EQ(SetFileVersionStamp(kPath, stamped, original), StampStatus::Ok);
    EXPECT_EQ(stamped, wanted);
    EXPECT_TRUE(Content(kPath) == Content(kSample));
}

TEST(VersionStamp, IsPutOnlyOnFilesThatHaveABackup)
{
    // A folder that already has the backup's name keeps the file from being copied there.
    base::CreateFolders("C:\\new\\backup\\blocked.dll");
    for (const char* path : {"C:\\new\\blocked.dll", "C:\\new\\saved.dll", "C:\\new\\MSVCRT.DLL"})
        PlaceFile(path, Content(kSample));
    FileVersion former;
    ASSERT_EQ(SetFileVersionStamp("C:\\new\\MSVCRT.DLL", former, {1, 0}), StampStatus::Ok);
    PrepareNewFiles("C:\\new");

    EXPECT_TRUE(Content("C:\\new\\blocked.dll") == Content(kSample));
    EXPECT_FALSE(Content("C:\\new\\saved.dll") == Content(kSample));
    EXPECT_TRUE(Content("C:\\new\\backup\\saved.dll") == Content(kSample));
    EXPECT_TRUE(Content("C:\\new\\backup\\MSVCRT.DLL") == Content(base::SystemFolder() + "\\msvcrt.dll"))
        << "the newer runtime library stays";
}

TEST(VersionStamp, LeavesOtherFilesAlone)
{
    const std::string program = Content(kSample);
    // A section header begins with its name, so adding offsetof to this position reaches its other
    // fields.
    const size_t section = program.find(".rsrc");
    const auto with = [&](size_t offset, std::string_view bytes) {
        return std::string(program).replace(offset, bytes.size(), bytes);
    };
    // F0 FF FF FF is 0xFFFFFFF0 in little-endian order, which wraps round to 0 when 16 is added in
    // 32 bits. The last row ends one byte short of a whole VS_FIXEDFILEINFO.
    const std::pair<std::string, StampStatus> kCases[] = {
        {"", StampStatus::NotMapped},
        {"\x4C\x01" + std::string(18, '\0'), StampStatus::ObjectFile},
        {"text", StampStatus::NotExecutable},
        {"MZ", StampStatus::NoHeader},
        {with(60, "\xF0\xFF\xFF\xFF"), StampStatus::NoHeader},
        {with(section, ".data"), StampStatus::NoResources},
        {with(section + offsetof(IMAGE_SECTION_HEADER, PointerToRawData), "\xF0\xFF\xFF\xFF"),
         StampStatus::NoResources},
        {with(section + offsetof(IMAGE_SECTION_HEADER, VirtualAddress), "\xF0\xFF\xFF\xFF"), StampStatus::NoVersion},
        {program.substr(0, program.find("\xBD\x04\xEF\xFE") + sizeof(VS_FIXEDFILEINFO) - 1), StampStatus::NoVersion},
    };
    for (const auto& [content, status] : kCases) {
        PlaceFile(kPath, content);
        FileVersion former;
        EXPECT_EQ(SetFileVersionStamp(kPath, former, {1, 1}), status);
        EXPECT_TRUE(Content(kPath) == content);
    }
}

TEST(VersionStamp, NoDamagedNumberLeadsOutOfTheFile)
{
    const std::string program = Content(kSample);
    std::vector<uint8_t> file(program.begin(), program.end());
    for (size_t place = 0; place + sizeof(DWORD) <= file.size(); place += 2) {
        for (const DWORD number : {0xFFFFFFF0ul, 0x7FFFFFFFul, static_cast<DWORD>(file.size() - 1)}) {
            std::memcpy(&file[place], &number, sizeof number);
            // Ok is acceptable for a damaged number, as long as the whole structure still fits at
            // the offset found.
            if (size_t offset; FindVersionResource(file, offset) == StampStatus::Ok) {
                ASSERT_LE(offset, file.size() - sizeof(VS_FIXEDFILEINFO)) << place;
            }
        }
        // Undone before the next place, so that one number at a time is damaged.
        std::memcpy(&file[place], &program[place], sizeof(DWORD));
    }
}

} // namespace
} // namespace test
