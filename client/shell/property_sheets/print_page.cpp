#include "client/shell/property_sheets/print_page.h"

#include "client/shell/property_sheets/resources/resource_ids.h"
#include "orvex/print.h"
#include "orvex/print_queues.h"
#include "platform/base/registry.h"
#include "platform/base/scope_exit.h"
#include "platform/base/strings.h"
#include "platform/base/wait_cursor.h"

#include <commctrl.h>

#include <algorithm>

namespace shell {
namespace {

struct TextSetting {
    const char* name;
    int control;
    /// What fits the provider's buffer.
    size_t longest;
    /// The string with the default, or 0 for an empty one.
    UINT usual;
};

constexpr TextSetting kTexts[] = {
    {"BannerTitle", IDC_BANNER_TITLE, 63, IDS_USUAL_BANNER_TITLE},
    {"AltRecipient", IDC_OTHER_RECIPIENT, 63, 0},
    {"PrintTime", IDC_PRINT_TIME, 5, IDS_USUAL_PRINT_TIME},
};

/// Each is on by default.
constexpr std::pair<const char*, int> kSwitches[] = {
    {"PrintBanner", IDC_PRINT_BANNER},
    {"PrintImmediate", IDC_PRINT_AT_ONCE},
    {"StatusMsg", IDC_STATUS_MESSAGES},
};

constexpr char kPaperFormat[] = "PaperFormat";
constexpr size_t kLongestPaperFormat = 31;

constexpr char kDeleteTime[] = "DelQTime";
constexpr DWORD kUsualDeleteTime = 3;
constexpr DWORD kShortestDeleteTime = 1;
constexpr DWORD kLongestDeleteTime = 999;
constexpr size_t kDeleteTimeDigits = 3;

/// "HH:MM", where the first digit may be a blank.
bool IsTimeOfDay(std::string_view text)
{
    constexpr uint32_t kHours = 24;
    constexpr uint32_t kMinutes = 60;
    if (text.size() != 5 || text[2] != ':')
        return false;
    const std::string_view hours = text[0] == ' ' ? text.substr(1, 1) : text.substr(0, 2);
    return base::ParseUnsigned(hours).value_or(kHours) < kHours &&
           base::ParseUnsigned(text.substr(3)).value_or(kMinutes) < kMinutes;
}

/// Nothing without a session, or when the list breaks off.
std::optional<std::vector<std::string>> ListPaperFormats(const std::string& queue)
{
    const base::WaitCursor waiting;
    VEV_PRINT_SESS session;
    if (VevStartPrintSession(queue.c_str(), &session) != VEV_OK)
        return std::nullopt;
    const base::ScopeExit end([&] { VevEndPrintSession(&session); });

    std::vector<std::string> formats;
    uint32_t position = 0;
    do {
        char names[VEV_PAPER_FORMAT_PAGE][VEV_NAME_SIZE];
        uint32_t count = 0;
        if (VevGetPaperFormats(&session, &position, names, &count) != VEV_OK)
            return std::nullopt;
        for (const auto& name : std::span(names, count))
            formats.emplace_back(base::TextIn(name).substr(0, kLongestPaperFormat));
    } while (position);
    return formats;
}

class PrintPage : public Page {
public:
    explicit PrintPage(const NetworkObject& printer)
        : Page("print.hlp"), m_queue(printer.service), m_key(PrinterKey(printer.path) + "\\Tolmar")
    {
    }

private:
    void OnInit() override
    {
        const auto key = base::RegistryKey::Open(HKEY_LOCAL_MACHINE, m_key);
        for (const auto& [name, control, longest, usual] : kTexts) {
            LimitText(control, longest);
            SetText(control, key.ReadString(name).value_or(usual ? shell::Text(usual) : "").substr(0, longest));
        }
        for (const auto& [name, control] : kSwitches)
            SetChecked(control, key.ReadDword(name).value_or(TRUE));
        LimitText(IDC_DELETE_TIME, kDeleteTimeDigits);
        Send(IDC_DELETE_TIME_ARROWS, UDM_SETRANGE, 0, MAKELPARAM(kLongestDeleteTime, kShortestDeleteTime));
        ShowDeleteTime(key.ReadDword(kDeleteTime).value_or(kUsualDeleteTime));
        ShowPaperFormats(key.ReadString(kPaperFormat).value_or(shell::Text(IDS_USUAL_PAPER_FORMAT)));
        EnableFields();
    }

    void ShowDeleteTime(DWORD time) const
    {
        SetNumber(IDC_DELETE_TIME, std::clamp(time, kShortestDeleteTime, kLongestDeleteTime));
    }

    void ShowPaperFormats(const std::string& stored) const
    {
        const auto listed = ListPaperFormats(m_queue);
        std::vector<std::string> formats = listed.value_or(std::vector<std::string>());
        Enable({IDC_PAPER_FORMAT}, listed && (!formats.empty() || !stored.empty()));
        if (formats.empty())
            formats.push_back(listed && stored.empty() ? shell::Text(IDS_USUAL_PAPER_FORMAT) : stored);
        for (const std::string& format : formats)
            Send(IDC_PAPER_FORMAT, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(format.c_str()));
        const LRESULT index = Send(IDC_PAPER_FORMAT, CB_FINDSTRINGEXACT, -1, reinterpret_cast<LPARAM>(stored.c_str()));
        Send(IDC_PAPER_FORMAT, CB_SETCURSEL, std::max<LRESULT>(index, 0));
    }

    void EnableFields() const
    {
        Enable({IDC_BANNER_TITLE, IDC_OTHER_RECIPIENT}, Checked(IDC_PRINT_BANNER));
        // A time that is wrong must stay within reach.
        Enable({IDC_PRINT_TIME}, !Checked(IDC_PRINT_AT_ONCE) || !IsTimeOfDay(Text(IDC_PRINT_TIME)));
    }

    void OnEdited() override
    {
        m_isChanged = true;
        if (GetFocus() != Item(IDC_PRINT_TIME))
            EnableFields();
    }

    bool OnLeave() override
    {
        ShowDeleteTime(Number(IDC_DELETE_TIME).value_or(kUsualDeleteTime));
        if (IsTimeOfDay(Text(IDC_PRINT_TIME)))
            return true;
        Warn(shell::Text(IDS_BAD_PRINT_TIME), shell::Text(IDS_PRINT_CAPTION));
        Focus(IDC_PRINT_TIME);
        return false;
    }

    bool OnApply() override
    {
        if (const LSTATUS error = m_isChanged ? Save() : ERROR_SUCCESS) {
            Warn(base::Format(shell::Text(IDS_PRINT_SETTINGS_NOT_SAVED).c_str(), error),
                 shell::Text(IDS_PRINT_CAPTION));
            return false;
        }
        m_isChanged = false;
        return true;
    }

    LSTATUS Save() const
    {
        const auto key = base::RegistryKey::Create(HKEY_LOCAL_MACHINE, m_key);
        for (const TextSetting& setting : kTexts) {
            if (const LSTATUS error = key.WriteString(setting.name, Text(setting.control)))
                return error;
        }
        for (const auto& [name, control] : kSwitches) {
            if (const LSTATUS error = key.WriteDword(name, Checked(control)))
                return error;
        }
        if (const LSTATUS error = key.WriteDword(kDeleteTime, Number(IDC_DELETE_TIME).value_or(kUsualDeleteTime)))
            return error;
        return key.WriteString(kPaperFormat, Text(IDC_PAPER_FORMAT));
    }

    const std::string m_queue;
    const std::string m_key;
    bool m_isChanged = false;
};

} // namespace

void AddPrintPage(const Sheet& sheet, const NetworkObject& printer)
{
    sheet.Add<PrintPage>("BannerPage", IDS_PRINT_PAGE, printer);
}

} // namespace shell
