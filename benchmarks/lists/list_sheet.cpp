#include "benchmarks/support/figures.h"

#include "console/plugin/module_interface.h"
#include "modules/list/resource.h"
#include "platform/base/library.h"

#include <commctrl.h>

namespace {

constexpr int kFew = 1'000;
constexpr int kMany = 10'000;
constexpr DWORD kPatience = 600'000;

/// Opens the sheet as the console does, and closes it once it shows every member.
void ShowSheet(decltype(ShowProperties)* show, const std::string& list, int members)
{
    const auto thread = show(list.c_str(), console::kDefaultPage)->shared_from_this();
    const std::string title = "List Properties of " + list;
    HWND sheet = nullptr;
    for (const ULONGLONG start = GetTickCount64(); !IsWindowVisible(sheet); Sleep(5)) {
        bench::Check(GetTickCount64() - start > kPatience, "waiting for the sheet");
        sheet = FindWindowA(nullptr, title.c_str());
    }
    const HWND rows = GetDlgItem(PropSheet_GetCurrentPageHwnd(sheet), IDC_MEMBERS);
    bench::Check(ListView_GetItemCount(rows) != members, "listing the members");
    bench::Check(!thread->Stop(kPatience), "closing the sheet");
}

} // namespace

void bench::Measure(const lab::Lab& lab)
{
    const base::Library module(LoadLibraryA("C:\\Orvex\\ZelList.dll"));
    const auto show = base::FindExport<decltype(ShowProperties)>(module.Get(), "ShowProperties");
    Check(!show, "loading the module");

    lab.Command("directory.add-users", "Sales@Acme", kFew);
    lab.Command("directory.add-list", "Few@Sales@Acme", "User*@Sales@Acme");
    lab.Command("directory.add-users", "Support@Acme", kMany);
    lab.Command("directory.add-list", "Many@Sales@Acme", "User*@Support@Acme");
    const double ratio = Ratio([show] { ShowSheet(show, "Many@Sales@Acme", kMany); },
                               [show] { ShowSheet(show, "Few@Sales@Acme", kFew); }, 3);
    Report("list_sheet_10k_vs_1k", ratio * kFew / kMany);
}
