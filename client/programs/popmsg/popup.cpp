/*
 * Decides what becomes of one arrived message and, if it is to be seen, runs its dialog. PopUp
 * first looks at the user's flags, then asks the redirector, and only then opens a box or plays
 * tones. It blocks while the box is open, so the caller shows one message after the other. The
 * dialog compares the user stored with the arrival to the present one, both when it opens and at
 * each login notice.
 */
#include "client/programs/popmsg/popup.h"

#include "client/programs/common/program.h"
#include "client/programs/common/receiving.h"
#include "client/programs/popmsg/resources/resource_ids.h"
#include "client/shared/login_state.h"
#include "orvex/client_support.h"
#include "orvex/devices.h"
#include "orvex/login.h"
#include "orvex/workstation.h"
#include "platform/base/plain_dialog.h"
#include "platform/base/strings.h"
#include "platform/base/virtual_device.h"

#include <algorithm>

namespace popmsg {
namespace {

constexpr UINT_PTR kClosingTimer = 1;
constexpr uint32_t kSecond = 1000;

/// Returns the value of the answer; 0 without one. Two threads ask, so each request has its own handle.
uint32_t AskRedirector(uint16_t service, uint16_t command)
{
    VEV_RDR_REQUEST request{VEV_RDR_COMMAND, service, command};
    const base::VirtualDevice device = base::OpenVirtualDevice(VEV_REDIRECTOR_95);
    // A result other than zero is a failure. On success the answer stands in the same structure
    // that carried the request.
    if (!device || base::ControlVirtualDevice(device.Get(), VEV_CONTROL_REQUEST_95, &request, sizeof request))
        return 0;
    return request.value;
}

/// By how many pixels a static control is too low for a text.
int MissingHeight(HWND field, const std::string& text)
{
    RECT room{};
    GetClientRect(field, &room);
    RECT needed = room;
    const HDC context = GetDC(field);
    const HGDIOBJ formerFont = SelectObject(context, reinterpret_cast<HFONT>(SendMessageA(field, WM_GETFONT, 0, 0)));
    // DT_CALCRECT draws nothing and only extends the rectangle; the control's width stays the
    // limit at which words wrap.
    DrawTextA(context, text.c_str(), -1, &needed,
              DT_CALCRECT | DT_WORDBREAK | DT_EDITCONTROL | DT_EXPANDTABS | DT_NOPREFIX);
    SelectObject(context, formerFont);
    ReleaseDC(field, context);
    // A control 60 pixels high whose text needs 96 gives 36; zero or less means that the text
    // fits.
    return needed.bottom - room.bottom;
}

void Shift(HWND window, int down, int taller)
{
    RECT bounds{};
    GetWindowRect(window, &bounds);
    // GetWindowRect gives screen coordinates, but MoveWindow wants a child's place relative to its
    // parent.
    MapWindowPoints(HWND_DESKTOP, GetParent(window), reinterpret_cast<POINT*>(&bounds), 2);
    MoveWindow(window, bounds.left, bounds.top + down, bounds.right - bounds.left, bounds.bottom - bounds.top + taller,
               FALSE);
}

class MessageDialog : public base::PlainDialog {
public:
    explicit MessageDialog(const Arrival& arrival) : PlainDialog(programs::Resources(), IDD_MESSAGE), m_arrival(arrival)
    {
    }

private:
    void OnInit() override
    {
        // The message may have waited behind other boxes while another user logged in.
        if (IsForFormerUser())
            return End(IDCANCEL);
        programs::SetProgramIcon(Window());
        SetText(IDC_MESSAGE, std::string(base::TextIn(m_arrival.message.text)));
        GrowToFitText();
        CenterWindowOnScreen(Window());
        // A timeout of 0 leaves the box open until it is closed. The limit is applied before
        // multiplying, at 2147483 seconds, so the milliseconds neither overflow nor exceed what a
        // timer accepts.
        if (uint32_t seconds = 0; VevGetMsgTimeout(&seconds) == VEV_OK && seconds)
            SetTimer(Window(), kClosingTimer, std::min(seconds, USER_TIMER_MAXIMUM / kSecond) * kSecond, nullptr);
        // Must be read before the box takes the foreground, or there would be no other window to
        // return to.
        m_formerForeground = GetForegroundWindow();
        SetForegroundWindow(Window());
        if (m_arrival.message.flags & kSignalFlag)
            programs::SignalMessage();
    }

    /// After a mere logout the user may still be there to read what became of a document.
    bool IsForFormerUser() const
    {
        const std::string user = client::LoggedInUser();
        return !user.empty() && user != m_arrival.user;
    }

    void GrowToFitText() const
    {
        // Growth stops at half the screen's height, so a very long text cannot push the button far
        // out of reach.
        const int missing =
            std::min(MissingHeight(Item(IDC_MESSAGE), Text(IDC_MESSAGE)), GetSystemMetrics(SM_CYSCREEN) / 2);
        if (missing <= 0)
            return;
        Shift(Window(), 0, missing);
        Shift(Item(IDC_MESSAGE), 0, missing);
        // The button keeps its size and moves down by what the text field has gained.
        Shift(Item(IDOK), missing, 0);
    }

    std::optional<LRESULT> OnMessage(UINT message, WPARAM wParam, LPARAM) override
    {
        static const UINT loginOrLogout = RegisterWindowMessageA(VEV_LOGIN_LOGOUT_MESSAGE);
        if (message == WM_TIMER && wParam == kClosingTimer) {
            End(IDOK);
        } else if (message == loginOrLogout && IsForFormerUser()) {
            End(IDCANCEL);
        } else if (message == WM_DESTROY) {
            KillTimer(Window(), kClosingTimer);
            SetForegroundWindow(m_formerForeground);
        }
        return std::nullopt;
    }

    // Only a reference: the arrival must outlive the dialog, which it does because PopUp waits for
    // Run.
    const Arrival& m_arrival;
    HWND m_formerForeground = nullptr;
};

} // namespace

void GreetRedirector()
{
    AskRedirector(VEV_RDR_POPUP_SERVICE, VEV_RDR_POPUP_STARTED);
}

void PopUp(const Arrival& arrival)
{
    if (!programs::MessageFlags())
        return;
    const uint32_t answer = AskRedirector(VEV_RDR_FILE_SERVICE, VEV_RDR_POPUP_CHECK);
    if (answer == VEV_POPUP_SHOW)
        MessageDialog(arrival).Run(nullptr);
    else if (answer == VEV_POPUP_BEEP)
        programs::PlayTones();
}

} // namespace popmsg
