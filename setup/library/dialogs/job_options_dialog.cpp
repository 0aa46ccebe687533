#include "orvex/setup.h"
#include "platform/base/guarded.h"
#include "platform/base/profile_file.h"
#include "setup/library/dialogs/setup_dialog.h"

namespace setup {
namespace {

// The print provider reads these sections, which have a key for each queue.
constexpr char kOptionsFile[] = "ORVEX.INI";
constexpr char kCopiesSection[] = "JobCopies";
constexpr char kFormatSection[] = "JobFormat";
constexpr char kBannerSection[] = "JobBanner";

struct JobOptions {
    std::string copies;
    std::string format;
    std::string banner; ///< empty for none

    bool operator==(const JobOptions&) const = default;
};

class JobOptionsDialog : public SetupDialog {
public:
    JobOptionsDialog() : SetupDialog(IDD_JOB_OPTIONS, false, {16, "VEV32.HLP", "secondar"}) {}

private:
    static constexpr UINT_PTR kLoadTimer = 1;
    static constexpr UINT kLoadDelay = 200;

    void Load() override
    {
        for (const int id : {IDC_JOB_FORMAT, IDC_JOB_BANNER})
            LimitText(id, VEV_NAME_SIZE - 1);
        AddToList(IDC_QUEUES, m_file.Keys(kCopiesSection));
        Send(IDC_QUEUES, LB_SETCURSEL, 0);
        ShowSelectedQueue();
        Enable({IDC_JOB_COPIES, IDC_JOB_FORMAT, IDC_PRINT_BANNER}, !m_queue.empty());
    }

    bool Store() override
    {
        if (m_queue.empty())
            return true;
        if (DWORD copies = 0; !TakeNumber(IDC_JOB_COPIES, copies))
            return false;
        const JobOptions options = Shown();
        m_file.Write(kCopiesSection, m_queue, options.copies);
        m_file.Write(kFormatSection, m_queue, options.format);
        m_file.Write(kBannerSection, m_queue, options.banner);
        return true;
    }

    void OnControl(int id, int notification) override
    {
        if (id == IDC_PRINT_BANNER)
            EnableBanner();
        else if (id == IDC_QUEUES && notification == LBN_SELCHANGE)
            LeaveQueue();
    }

    std::optional<LRESULT> OnMessage(UINT message, WPARAM, LPARAM) override
    {
        if (message != WM_TIMER)
            return std::nullopt;
        KillTimer(Window(), kLoadTimer);
        ShowSelectedQueue();
        return 0;
    }

    void LeaveQueue()
    {
        const bool wantsSaving = !m_queue.empty() && Shown() != Stored() &&
                                 ShowMessage(Window(), "Save option changes to current print queue ?", "Save",
                                             MB_YESNO | MB_ICONQUESTION) == IDYES;
        if (wantsSaving && !Store()) {
            Send(IDC_QUEUES, LB_SETCURSEL, FindInList(IDC_QUEUES, m_queue));
            return;
        }
        m_queue.clear();
        SetTimer(Window(), kLoadTimer, kLoadDelay, nullptr);
    }

    void ShowSelectedQueue()
    {
        m_queue = ListSelection(IDC_QUEUES);
        const JobOptions options = Stored();
        SetText(IDC_JOB_COPIES, options.copies);
        SetText(IDC_JOB_FORMAT, options.format);
        SetText(IDC_JOB_BANNER, options.banner);
        SetChecked(IDC_PRINT_BANNER, !options.banner.empty());
        EnableBanner();
    }

    void EnableBanner() const { Enable({IDC_JOB_BANNER, IDC_JOB_BANNER_LABEL}, Checked(IDC_PRINT_BANNER)); }

    JobOptions Stored() const
    {
        return {m_file.Text(kCopiesSection, m_queue, "1"), m_file.Text(kFormatSection, m_queue, "Standard"),
                m_file.Text(kBannerSection, m_queue)};
    }

    JobOptions Shown() const
    {
        return {Text(IDC_JOB_COPIES), Text(IDC_JOB_FORMAT), Checked(IDC_PRINT_BANNER) ? Text(IDC_JOB_BANNER) : ""};
    }

    const base::ProfileFile m_file{kOptionsFile};
    /// The queue whose options the controls hold; none between two queues.
    std::string m_queue;
};

} // namespace
} // namespace setup

int WINAPI VevSetupConfigurePrinters(HWND owner)
{
    return base::Guarded(IDCANCEL, [&] { return setup::JobOptionsDialog().Run(owner); });
}
