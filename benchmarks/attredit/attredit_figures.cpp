#include "benchmarks/support/figures.h"

#include "attredit/resources/resource.h"
#include "orvex/attributes.h"
#include "orvex/directory.h"
#include "platform/base/process.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace {

constexpr char kUser[] = "Ann@Sales@Acme";
constexpr uint32_t kVendor = 9;
constexpr uint32_t kSmall = 20'000;
constexpr uint32_t kLarge = 200'000;
constexpr int kRounds = 5;

/// Its attribute number is its size.
void StoreValue(uint32_t size)
{
    std::string bytes(size, '\0');
    std::ranges::generate(bytes, [next = 0]() mutable { return next++; });
    VEV_DV_SESS session{};
    bench::Check(VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, nullptr, &session), "starting a session");
    const VEV_ATTR_ID id{kVendor, size};
    uint32_t offset = 0, flags = 0;
    bench::Check(
        VevSetSDvAttr(&session, kUser, VEV_CLASS_USER, &id, VEV_ATTR_BINARY, &offset, size, bytes.data(), &flags),
        "storing the value");
    VevEndDvSession(&session);
}

HWND AwaitWindow(const char* title)
{
    constexpr ULONGLONG kPatience = 60'000;
    for (const ULONGLONG start = GetTickCount64();; Sleep(5)) {
        if (const HWND window = FindWindowA(nullptr, title); IsWindowVisible(window))
            return window;
        bench::Check(GetTickCount64() - start > kPatience, title);
    }
}

/// From the Open button until the value is painted. The program's start would hide what is to be measured.
double SecondsToOpen(uint32_t size)
{
    const auto editor = base::StartProcess(base::Format("C:\\Orvex\\ATTREDIT.exe /n%s", kUser));
    const HWND dialog = AwaitWindow("Open attribute");
    const HWND frame = GetWindow(dialog, GW_OWNER);
    SendDlgItemMessageA(dialog, IDC_VENDOR_NUMBER, WM_SETTEXT, 0,
                        reinterpret_cast<LPARAM>(std::to_string(kVendor).c_str()));
    SendDlgItemMessageA(dialog, IDC_ATTRIBUTE_NUMBER, WM_SETTEXT, 0,
                        reinterpret_cast<LPARAM>(std::to_string(size).c_str()));

    const double seconds = bench::Seconds([&] {
        SendMessageA(dialog, WM_COMMAND, IDC_OPEN, 0);
        // Only the editor's own loop takes a posted message, and that runs once the document is open.
        PostMessageA(frame, WM_COMMAND, ID_STATUS_BAR, 0);
        while (IsWindowVisible(GetDlgItem(frame, ID_STATUS_BAR)))
            Sleep(1);
        RedrawWindow(frame, nullptr, nullptr, RDW_UPDATENOW | RDW_ALLCHILDREN);
    });
    PostMessageA(frame, WM_CLOSE, 0, 0);
    base::WaitForExit(editor.Get());
    return seconds;
}

} // namespace

void bench::Measure(const lab::Lab&)
{
    StoreValue(kSmall);
    StoreValue(kLarge);
    std::vector<double> ratios(kRounds);
    std::ranges::generate(ratios, [] { return (SecondsToOpen(kLarge) / kLarge) / (SecondsToOpen(kSmall) / kSmall); });
    std::ranges::sort(ratios);
    Report("attribute_open_200k_vs_20k", ratios[kRounds / 2]);
}
