/*
 * Gives the installer tests their files: diskettes packed on the spot, old files with a chosen
 * time, and helpers that read back what a run has left. AddonTest clears the location, the
 * diskettes and the log before each test, so a failed test leaves nothing there for the next one.
 */
#pragma once

#include "installer/archive/native_file.h"
#include "lab/addon/packer/packer.h"
#include "platform/base/profile_file.h"
#include "platform/base/strings.h"
#include "tests/support/staged_files.h"

#include <gmock/gmock.h>

#include <filesystem>

namespace test {

constexpr char kLog[] = "C:\\windows\\myapp.log";
constexpr char kCurrentVersion[] = "Software\\Microsoft\\Windows\\CurrentVersion\\";

inline std::string Content(const std::string& path)
{
    // A missing file becomes a text of its own, which a failed comparison then shows.
    return base::ReadWholeFile(path).value_or("(missing)");
}

/// The files and folders in a folder.
inline std::vector<std::string> Names(const std::string& folder)
{
    std::vector<std::string> names;
    // With an error code, a missing folder or a plain file yields an empty list instead of an
    // exception. DeleteTree relies on this.
    std::error_code missing;
    for (const auto& entry : std::filesystem::directory_iterator(folder, missing))
        names.push_back(entry.path().filename().string());
    std::ranges::sort(names);
    return names;
}

inline void DeleteTree(const std::string& path)
{
    for (const std::string& name : Names(path))
        DeleteTree(path + '\\' + name);
    // The contents are gone by now, as RemoveDirectory needs an empty folder. A read-only file
    // could not be deleted without this.
    SetFileAttributesA(path.c_str(), FILE_ATTRIBUTE_NORMAL);
    if (!DeleteFileA(path.c_str()))
        RemoveDirectoryA(path.c_str());
}

/// Compresses to about a half.
inline std::string Noise(size_t size)
{
    std::string text(size, '\0');
    uint32_t state = size;
    for (char& c : text)
        c = 'a' + ((state = state * 1664525 + 1013904223) >> 28);
    return text;
}

/// Diskettes in C:\Disks for an add-on that goes to C:\Trevvo, on a machine that has neither.
class AddonTest : public testing::Test {
protected:
    AddonTest() { Clear(); }
    // The variable belongs to the process and would reach the next test.
    ~AddonTest() override { SetEnvironmentVariableA("LAB_MOVE_ERROR", nullptr); }

    static void Clear()
    {
        for (const char* path : {"C:\\Trevvo", "C:\\Disks", kLog})
            DeleteTree(path);
    }

    static void Pack(const std::vector<lab::PackedFile>& plainFiles, const std::vector<lab::PackedFile>& members)
    {
        DeleteTree("C:\\Disks");
        // Destinations name their parents: 2 is Deep in 1, Docs, in 0, the location itself, so its
        // files go to Docs\Deep.
        lab::WriteDiskettes("C:\\Disks",
                            "[destinations]\r\n0=Trevvo|-1|\r\n1=Docs|0|\r\n2=Deep|1|\r\n"
                            "[groups]\r\nProgram=a|b|0|1|0\r\n"
                            "[targets]\r\nTRVCLNT.EXE=2|-1|1|Console (main)|/x|\r\nabsent.exe=0|-1|0|Absent||\r\n"
                            "[diskettes]\r\n2=Second|\r\n",
                            plainFiles, members);
    }

    static void PlaceOldFile(const std::string& path, uint32_t modifyTime = 900'000'000, uint8_t attributes = 0)
    {
        PlaceFile(path, "old");
        // Follows the writing, which would set a new time.
        installer::WriteFileStatus(path, {.modifyTime = modifyTime, .attributes = attributes});
    }

    static std::string Logged(const char* key, const char* section = "Program")
    {
        return base::ProfileFile(kLog).Text(section, key);
    }
};

} // namespace test
