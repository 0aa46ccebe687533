#include "setup/library/dialogs/busy_dialog.h"

#include "platform/base/plain_dialog.h"
#include "platform/base/sync.h"
#include "platform/base/window_placement.h"
#include "setup/library/dialogs/texts.h"

namespace setup {
namespace {

class BusyDialog : public base::PlainDialog {
public:
    explicit BusyDialog(int templateId) : PlainDialog(Resources(), templateId) {}

private:
    static constexpr UINT kFrameTime = 1000;

    void OnInit() override
    {
        base::CenterOnScreen(Window());
        SetTimer(Window(), 1, kFrameTime, nullptr);
    }

    void OnCommand(int, int) override {}

    std::optional<LRESULT> OnMessage(UINT message, WPARAM, LPARAM) override
    {
        if (message != WM_TIMER)
            return std::nullopt;
        m_frame = m_frame == IDI_LAST_BUSY ? IDI_FIRST_BUSY : m_frame + 1;
        Send(IDC_BUSY_PICTURE, STM_SETICON,
             reinterpret_cast<WPARAM>(LoadIconA(Resources(), MAKEINTRESOURCEA(m_frame))));
        return 0;
    }

    int m_frame = IDI_FIRST_BUSY;
};

} // namespace

bool WorkBehindNotice(int templateId, HWND owner, const std::function<bool()>& work)
{
    BusyDialog notice(templateId);
    notice.Show(owner);

    bool succeeded = false;
    const base::KernelHandle worker = base::StartThread([&] { succeeded = work(); });
    if (!worker)
        return work();
    const HANDLE ended = worker.Get();
    while (MsgWaitForMultipleObjects(1, &ended, FALSE, INFINITE, QS_ALLINPUT) == WAIT_OBJECT_0 + 1)
        base::PumpMessages(notice.Window());
    WaitForSingleObject(ended, INFINITE);
    return succeeded;
}

} // namespace setup
