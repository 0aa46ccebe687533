// Makes the test's process a DOS box, with one DOS program in it.
#pragma once

#include "lab/hosts/dos_box/dos_program.h"
#include "lab/shared/host_calls.h"
#include "tests/support/lab_test.h"
#include "tests/support/message_boxes.h"
#include "tests/support/staged_files.h"

namespace test {

/// The library imports from a module of this name.
struct LoadedEmulator {
    LoadedEmulator()
    {
        constexpr char kPath[] = "C:\\emulator\\ntvdm.exe";
        if (GetModuleHandleA(kPath))
            return;
        PlaceCopy("C:\\Lab\\labemulator.dll", kPath);
        LoadLibraryA(kPath);
    }
};

class DosTest : public AdminTest, LoadedEmulator {
protected:
    /// The last segment, so that whatever passes its end meets a page that cannot be touched.
    static constexpr uint16_t kSegment = 0x9000;

    DosTest()
    {
        if (static bool loaded; !std::exchange(loaded, true))
            Await("the first box to start the translator", [] { return !lab::HostCalls("run ORXMAP.DLL").empty(); });
    }

    /// The offset of a buffer at that end, filled with `content` and then with '#'.
    uint16_t AtEnd(size_t size, std::string_view content = "")
    {
        const uint16_t offset = 0x10000 - size;
        content.copy(static_cast<char*>(std::memset(&program.Near<char>(offset), '#', size)), size);
        return offset;
    }
    std::string BytesAt(uint16_t offset, size_t size) const { return {program.TextAt(offset), size}; }

    lab::DosProgram program{kSegment};
};

} // namespace test
