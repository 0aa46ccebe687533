// The real console, started and worked as an administrator would.
#pragma once

#include "console/resources/resource.h"
#include "platform/base/process.h"
#include "tests/console/module_records.h"
#include "tests/support/drive_z.h"
#include "tests/support/lab_test.h"
#include "tests/support/window_driver.h"

#include <commctrl.h>

namespace console {

using test::Texts;

constexpr char kProgram[] = "C:\\Orvex\\ZELAPP.exe";
constexpr char kPatterns[] = "Dirvale Patterns";
constexpr char kServers[] = "Dirvale Servers";
// Paths run from the root of the tree with one text for each level, as SelectNode and ChildNodes
// take them.
inline const Texts kAcme{kPatterns, "*", "Acme"};
inline const Texts kSales{kPatterns, "*", "Acme", "Sales@Acme"};
inline const Texts kSupport{kPatterns, "*", "Acme", "Support@Acme"};
constexpr size_t kMembersOfSales = 30;
constexpr size_t kMembersOfSupport = 18;

/// Waits until a value matches, and fails with the last one seen.
#define AWAIT_THAT(value, matcher)                                                 \
    do {                                                                           \
        test::EventuallyPumping([&] { return testing::Matches(matcher)(value); }); \
        ASSERT_THAT(value, matcher);                                               \
    } while (false)

/// No module is installed, and groups are read from the directory. Every test ends with a console that exits cleanly.
class RunningConsole : public test::AdminTest {
protected:
    RunningConsole()
    {
        test::MapDriveZ();
        // Comes before the value below is written, because it deletes the whole key that holds it.
        ClearSettings();
        Settings().WriteDword(kUseDvdaValue, FALSE);
    }

    // Does nothing if the console was never started or has already been seen to end. After a
    // failure no orderly exit is tried, since the console may be stuck; it is terminated so that
    // it does not live on into the next test.
    void TearDown() override
    {
        if (!process)
            return;
        if (!HasFailure())
            Exit();
        TerminateProcess(process.Get(), EXIT_FAILURE);
        base::WaitForExit(process.Get());
    }

    static base::RegistryKey Settings(const std::string& section = "Settings")
    {
        return base::RegistryKey::Create(HKEY_CURRENT_USER, kConsoleKey + section);
    }

    void Start()
    {
        process = base::StartProcess(kProgram);
        frame = test::Window::Await("Browsing - ");
        // The window appears before the tree is filled, so its title alone does not show that the
        // console is ready.
        test::Await("the organizations", [this] { return !frame.ChildNodes(IDC_TREE_PANE, {kPatterns, "*"}).empty(); });
    }

    void AwaitExit()
    {
        test::Await("the console to end", [this] { return base::WaitForExit(process.Get(), 0).has_value(); });
        // Empties the member, so TearDown sees that the console is gone. The old handle stays open
        // until the end of this statement, long enough to read the exit code.
        EXPECT_EQ(base::WaitForExit(std::exchange(process, {}).Get()), 0u);
    }

    void Exit()
    {
        // Posted, not sent, so the test does not wait inside a console that is closing.
        PostMessageA(frame.Handle(), WM_COMMAND, ID_EXIT, 0);
        AwaitExit();
    }

    /// Selects a container and waits for so many rows.
    void Open(const Texts& path, size_t rows)
    {
        frame.SelectNode(IDC_TREE_PANE, path);
        AwaitRows(rows);
    }

    // A count that never matches ends only this method, so the calling test goes on after the
    // failure.
    void AwaitRows(size_t rows) const
    {
        const HWND list = frame.Item(IDC_LIST_PANE).Handle();
        AWAIT_THAT(static_cast<size_t>(SendMessageA(list, LVM_GETITEMCOUNT, 0, 0)), rows);
    }

    Texts Names() const { return frame.Column(IDC_LIST_PANE); }
    Texts Selected() const { return frame.SelectedNode(IDC_TREE_PANE); }
    Texts Children(const Texts& path) const { return frame.ChildNodes(IDC_TREE_PANE, path); }
    // The Stop button is enabled only while there is something to stop.
    bool IsBusy() const { return frame.IsToolbarButtonEnabled(ID_SEARCH_TOOLBAR, ID_STOP); }

    // Holds a handle from Start until AwaitExit takes it.
    base::KernelHandle process;
    test::Window frame{nullptr};
};

} // namespace console
