#include "benchmarks/support/figures.h"

#include "console/plugin/settings.h"
#include "console/resources/resource.h"
#include "platform/base/process.h"
#include "platform/base/registry.h"

#include <commctrl.h>

#include <algorithm>
#include <stdexcept>

namespace {

constexpr int kFew = 1'000;
constexpr int kMany = 10'000;
constexpr int kStartRounds = 9;
constexpr ULONGLONG kPatience = 200'000;

void Await(const char* what, const std::function<bool()>& condition, DWORD pause = 5)
{
    for (const ULONGLONG start = GetTickCount64(); !condition(); Sleep(pause)) {
        if (GetTickCount64() - start > kPatience)
            throw std::runtime_error(std::string("waited in vain for ") + what);
    }
}

/// A program whose main window is up and answers.
class Program {
public:
    Program(const char* path, const char* windowClass) : m_process(base::StartProcess(path))
    {
        bench::Check(!m_process, path);
        Await(path, [&] {
            for (m_window = nullptr; (m_window = FindWindowExA(nullptr, m_window, windowClass, nullptr));) {
                if (IsWindowVisible(m_window) && GetMenu(m_window))
                    return true;
            }
            return false;
        });
        // A window that is still being set up is sent messages too, but takes no posted ones.
        WaitForInputIdle(m_process.Get(), INFINITE);
        SendMessageA(m_window, WM_NULL, 0, 0);
    }

    ~Program()
    {
        PostMessageA(m_window, WM_CLOSE, 0, 0);
        base::WaitForExit(m_process.Get());
    }

    HWND Pane(int id) const { return GetDlgItem(GetDlgItem(m_window, IDC_SPLITTER), id); }

    /// Only a thread of the program itself can walk its heaps.
    size_t HeapBytes() const
    {
        constexpr char kProbe[] = "C:\\Lab\\heap_probe.dll";
        void* const path = VirtualAllocEx(m_process.Get(), nullptr, sizeof kProbe, MEM_COMMIT, PAGE_READWRITE);
        WriteProcessMemory(m_process.Get(), path, kProbe, sizeof kProbe, nullptr);
        const DWORD there = Run(AddressOf(GetModuleHandleA("kernel32.dll"), "LoadLibraryA"), path);
        const base::Library here(LoadLibraryA(kProbe));
        bench::Check(!there || !here, "loading the probe");
        return Run(there + AddressOf(here.Get(), "CountHeapBytes") - reinterpret_cast<DWORD>(here.Get()), nullptr);
    }

private:
    static DWORD AddressOf(HMODULE library, const char* name)
    {
        return reinterpret_cast<DWORD>(GetProcAddress(library, name));
    }

    DWORD Run(DWORD function, void* argument) const
    {
        const base::KernelHandle thread(CreateRemoteThread(
            m_process.Get(), nullptr, 0, reinterpret_cast<LPTHREAD_START_ROUTINE>(function), argument, 0, nullptr));
        DWORD result = 0;
        WaitForSingleObject(thread.Get(), INFINITE);
        GetExitCodeThread(thread.Get(), &result);
        return result;
    }

    base::KernelHandle m_process;
    HWND m_window = nullptr;
};

class Console : public Program {
public:
    Console() : Program("C:\\Orvex\\ZELAPP.exe", "OrvexWindow") {}

    LPARAM FirstGroup() const
    {
        constexpr int kDepthOfGroups = 3;
        const HWND tree = Pane(IDC_TREE_PANE);
        LPARAM node = SendMessageA(tree, TVM_GETNEXTITEM, TVGN_ROOT, 0);
        for (int depth = 0; depth < kDepthOfGroups; ++depth) {
            const LPARAM parent = node;
            SendMessageA(tree, TVM_EXPAND, TVE_EXPAND, parent);
            Await("a node", [&] { return (node = SendMessageA(tree, TVM_GETNEXTITEM, TVGN_CHILD, parent)) != 0; });
        }
        return node;
    }

    /// Returns the seconds from selecting the first group of the first organization until its list is complete.
    double OpenFirstGroup(int leastRows) const
    {
        const HWND tree = Pane(IDC_TREE_PANE);
        const LPARAM node = FirstGroup();
        return bench::Seconds([&] {
            constexpr DWORD kPause = 20;
            SendMessageA(tree, TVM_SELECTITEM, TVGN_CARET, node);
            Await(
                "the list", [&] { return SendMessageA(Pane(IDC_LIST_PANE), LVM_GETITEMCOUNT, 0, 0) >= leastRows; },
                kPause);
        });
    }
};

template <typename Started>
double SecondsToStart(auto... arguments)
{
    std::optional<Started> program;
    return bench::Seconds([&] { program.emplace(arguments...); });
}

struct Cost {
    double seconds;
    size_t bytes;
};

Cost CostOfGroup(const lab::Lab& lab, int users)
{
    lab.Reset();
    lab.LogIn();
    lab.Command("directory.add-users", "Sales@Acme", users);
    const Console console;
    const double seconds = console.OpenFirstGroup(users);
    return {seconds, console.HeapBytes()};
}

/// The longest time for which the window does not answer, over the duration of a read from a silent server.
double StallShare(const lab::Lab& lab)
{
    constexpr uint32_t kTick = 20;
    lab.Reset();
    lab.LogIn();
    const Console console;
    const HWND tree = console.Pane(IDC_TREE_PANE);
    const LPARAM group = SendMessageA(tree, TVM_GETNEXTITEM, TVGN_NEXT, console.FirstGroup());
    lab.SetSilentTick(kTick);
    lab.SetServerUp("S1", false);

    double longest = 0;
    const auto ask = [&](HWND pane, UINT message, WPARAM wParam = 0, LPARAM lParam = 0) {
        LRESULT answer = 0;
        longest = std::max(longest, bench::Seconds([&] { answer = SendMessageA(pane, message, wParam, lParam); }));
        return answer;
    };
    // The other server answers in the end.
    const double whole = bench::Seconds([&] {
        ask(tree, TVM_SELECTITEM, TVGN_CARET, group);
        Await("the list", [&] { return ask(console.Pane(IDC_LIST_PANE), LVM_GETITEMCOUNT) > 0; });
    });
    lab.SetServerUp("S1", true);
    return longest / whole;
}

} // namespace

void bench::Measure(const lab::Lab& lab)
{
    base::WaitForExit(base::StartProcess("cmd /c C:\\Orvex\\install_console.cmd >nul").Get());

    std::vector<double> ratios(kStartRounds);
    for (double& ratio : ratios)
        ratio = SecondsToStart<Console>() / SecondsToStart<Program>("notepad.exe", "Notepad");
    std::ranges::sort(ratios);
    Report("console_start_vs_notepad", ratios[kStartRounds / 2]);

    // From the directory, which is the slower way.
    base::RegistryKey::Create(HKEY_CURRENT_USER, console::kSettingsKey).WriteDword(console::kUseDvdaValue, FALSE);
    const Cost few = CostOfGroup(lab, kFew);
    const Cost many = CostOfGroup(lab, kMany);
    // Before and after, in case the machine's load has changed meanwhile.
    const double secondsOfFew = (few.seconds + CostOfGroup(lab, kFew).seconds) / 2;
    Report("console_open_10k_vs_1k", (many.seconds / kMany) / (secondsOfFew / kFew));
    Report("console_bytes_per_member", (static_cast<double>(many.bytes) - few.bytes) / (kMany - kFew));
    Report("console_stall_share", StallShare(lab));
}
