/*
 * Turns window messages into changes of the message list and brings the count line, icon and menus
 * into line with it. The receiving thread uses Deliver and ReportEnd, which leave a record or an
 * error code behind and post a private window message; the window's own thread picks it up in
 * OnMessage and OnArrival. Register must come before Create, and Create runs OnCreate before it
 * returns, so the child controls exist once it has succeeded. The last normal position is tracked
 * in m_position through moves and resizes and stored when the window is destroyed.
 */
#include "client/programs/messages/main_window.h"

#include "client/programs/common/help.h"
#include "client/programs/common/program.h"
#include "client/programs/common/receiving.h"
#include "client/programs/messages/details.h"
#include "client/programs/messages/edition.h"
#include "client/programs/messages/resources/resource_ids.h"
#include "client/programs/messages/settings.h"
#include "orvex/client_support.h"
#include "orvex/login.h"
#include "orvex/workstation.h"
#include "platform/base/guarded.h"
#include "platform/base/library.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace messages {
namespace {

using programs::Resources;

constexpr UINT kMessagesArrived = WM_APP;
constexpr UINT kReceiverEnded = WM_APP + 1;
constexpr DWORD kKeyboardTopic = 27;

constexpr char kUsualIcon[] = "MsgIcon";
constexpr char kUnreadIcon[] = "MsgIconA";
constexpr char kReadIcon[] = "MsgIconB";

HICON Icon(const char* name)
{
    return LoadIconA(base::ThisModule(), name);
}

// Gives the unit in which the window is laid out. The font has to be selected first, because the
// metrics are those of the context's current font, and the former one goes back before the context
// is released.
SIZE MeasureFont(HWND window, HFONT font)
{
    const HDC context = GetDC(window);
    const HGDIOBJ former = SelectObject(context, font);
    TEXTMETRICA metrics{};
    GetTextMetricsA(context, &metrics);
    SelectObject(context, former);
    ReleaseDC(window, context);
    return {metrics.tmAveCharWidth, metrics.tmHeight + metrics.tmExternalLeading};
}

} // namespace

bool MainWindow::Register()
{
    const WNDCLASSA windowClass{.style = CS_HREDRAW | CS_VREDRAW,
                                .lpfnWndProc = Procedure,
                                .hInstance = base::ThisModule(),
                                .hIcon = Icon(kUsualIcon),
                                .hCursor = LoadCursorA(nullptr, IDC_ARROW),
                                .hbrBackground = reinterpret_cast<HBRUSH>(COLOR_WINDOW + 1),
                                .lpszClassName = kClass};
    return RegisterClassA(&windowClass);
}

bool MainWindow::Create()
{
    // The last argument reaches Procedure in WM_NCCREATE and ties the window to this object. The
    // result is null, and so false, when OnCreate fails, because WM_CREATE then answers -1.
    return CreateWindowA(kClass, programs::Text(IDS_TITLE).c_str(), WS_OVERLAPPEDWINDOW, CW_USEDEFAULT, CW_USEDEFAULT,
                         CW_USEDEFAULT, CW_USEDEFAULT, nullptr, LoadMenuA(Resources(), "MessagesMenu"),
                         base::ThisModule(), this);
}

void MainWindow::Deliver(const VEV_NETMSG_BODY& message)
{
    // The record must be in the queue before the notice is posted, or the window could look for it
    // too early.
    m_arrivals.Put(message);
    PostMessageA(m_window, kMessagesArrived, 0, 0);
}

void MainWindow::ReportEnd(uint32_t error)
{
    // Stored before the notice is posted, since the handler reads it from here and not from the
    // message.
    m_receiverError = error;
    PostMessageA(m_window, kReceiverEnded, 0, 0);
}

LRESULT CALLBACK MainWindow::Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    // The handle is stored this early because OnCreate already needs m_window, while CreateWindowA
    // has not yet returned. Messages that come before WM_NCCREATE find no object and get the
    // default handling.
    if (message == WM_NCCREATE) {
        auto* created = static_cast<MainWindow*>(reinterpret_cast<CREATESTRUCTA*>(lParam)->lpCreateParams);
        created->m_window = window;
        SetWindowLongPtrA(window, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(created));
    }
    auto* self = reinterpret_cast<MainWindow*>(GetWindowLongPtrA(window, GWLP_USERDATA));
    std::optional<LRESULT> answer;
    if (self)
        base::Guarded([&] { answer = self->OnMessage(message, wParam, lParam); });
    // An empty answer means that the default procedure still has to see the message, even if
    // OnMessage has acted on it.
    return answer ? *answer : DefWindowProcA(window, message, wParam, lParam);
}

std::optional<LRESULT> MainWindow::OnMessage(UINT message, WPARAM wParam, LPARAM lParam)
{
    // Registered messages get their numbers at run time, so they cannot be case labels and are
    // compared under default.
    static const UINT loginChanged = RegisterWindowMessageA(VEV_LOGIN_LOGOUT_MESSAGE);
    static const UINT serviceStopped = RegisterWindowMessageA(OXM_STOP);

    switch (message) {
    case WM_CREATE:
        return OnCreate() ? 0 : -1;
    case WM_MOVE:
        RememberPosition();
        break;
    case WM_SIZE:
        OnSize(wParam, LOWORD(lParam), HIWORD(lParam));
        break;
    case WM_SETFOCUS:
        SetFocus(m_list.Window());
        break;
    case WM_CTLCOLORSTATIC:
        // The count line stands on the window's own background.
        return DefWindowProcA(m_window, WM_CTLCOLOREDIT, wParam, lParam);
    case WM_INITMENUPOPUP:
        // The high word is set for the system menu, which has none of these commands.
        if (!HIWORD(lParam))
            OnMenuOpening(reinterpret_cast<HMENU>(wParam));
        break;
    case WM_ENTERMENULOOP:
        m_dropMenuCommand = false;
        break;
    case WM_ENTERIDLE:
        if (wParam == MSGF_MENU)
            OnMenuIdle();
        break;
    case WM_COMMAND:
        // Menu commands have both the high word and lParam zero; accelerators and controls do not.
        // Only a menu command uses up the drop flag, so the choice forced by F1 is swallowed once
        // and other commands pass.
        if (const bool fromMenu = !HIWORD(wParam) && !lParam; !fromMenu || !std::exchange(m_dropMenuCommand, false))
            OnCommand(LOWORD(wParam), HIWORD(wParam));
        return 0;
    case kMessagesArrived:
        OnArrival();
        return 0;
    case kReceiverEnded:
        // Taking the error resets it to 0, so two notices for one stored error show one box.
        if (const uint32_t error = m_receiverError.exchange(0))
            MessageBoxf(m_window, programs::Text(IDS_CONNECTION_ENDED).c_str(), "POPMSG", MB_ICONERROR, error);
        return 0;
    case WM_DESTROY:
        ShowHelp(HELP_QUIT);
        // m_position leaves out minimized and maximized states, so closing in either of them still
        // stores the normal place.
        WritePosition(m_position);
        PostQuitMessage(0);
        break;
    default:
        if (message == serviceStopped) {
            // WM_CLOSE has no case here, so the default procedure destroys the window and the
            // shutdown runs through WM_DESTROY as usual.
            PostMessageA(m_window, WM_CLOSE, 0, 0);
        } else if (message == loginChanged && wParam == 0) {
            m_list.Clear();
            ShowCount();
        }
    }
    return std::nullopt;
}

// Measures the font and makes both children before the window is moved: MoveWindow sends WM_SIZE
// at once, and OnSize needs the unit and the child windows.
bool MainWindow::OnCreate()
{
    const auto font = static_cast<HFONT>(GetStockObject(DEFAULT_GUI_FONT));
    m_unit = MeasureFont(m_window, font);
    m_count = CreateWindowA("STATIC", "", WS_CHILD | WS_VISIBLE | SS_LEFTNOWORDWRAP, 0, 0, 0, 0, m_window,
                            reinterpret_cast<HMENU>(IDC_COUNT), nullptr, nullptr);
    if (!m_count || !m_list.Create(m_window, font))
        return false;
    SendMessageA(m_count, WM_SETFONT, reinterpret_cast<WPARAM>(font), FALSE);
    ShowCount();

    m_localSound = ReadLocalSound();
    m_position = ReadPosition().value_or(DefaultPosition());
    // This is a copy, so RememberPosition can overwrite m_position during the move without
    // changing the arguments.
    const auto [left, top, right, bottom] = m_position;
    MoveWindow(m_window, left, top, right - left, bottom - top, FALSE);
    return true;
}

RECT MainWindow::DefaultPosition() const
{
    constexpr int kColumns = 80;
    constexpr int kLines = 10;
    const int listWidth = kColumns * m_unit.cx + 2 * GetSystemMetrics(SM_CXBORDER) + GetSystemMetrics(SM_CXVSCROLL);
    const int listHeight = kLines * m_unit.cy + 2 * GetSystemMetrics(SM_CYBORDER);
    // Two and a half lines are what OnSize keeps free above and below the list. With a line of 16
    // pixels that is 40, and ten lines of list add 160 plus its borders.
    RECT frame{0, 0, m_unit.cx + listWidth, m_unit.cy * 5 / 2 + listHeight};
    AdjustWindowRect(&frame, WS_OVERLAPPEDWINDOW, /*menu*/ TRUE);

    const LONG left = GetSystemMetrics(SM_CXSIZE) * 3 / 2;
    const LONG top = GetSystemMetrics(SM_CYSIZE) * 3 / 2;
    // The width is limited so that the right margin is at least as wide as the left one. With left
    // at 50 on a screen of 1024, it is at most 924.
    const LONG width = std::min(frame.right - frame.left, GetSystemMetrics(SM_CXSCREEN) - 2 * left);
    return {left, top, left + width, top + frame.bottom - frame.top};
}

void MainWindow::RememberPosition()
{
    if (!IsIconic(m_window) && !IsZoomed(m_window))
        GetWindowRect(m_window, &m_position);
}

void MainWindow::OnSize(WPARAM kind, int width, int height)
{
    // A minimized window has no useful client size, and its children keep their layout for the
    // restore.
    if (kind == SIZE_MINIMIZED)
        return;
    RememberPosition();
    const auto [margin, line] = m_unit;
    MoveWindow(m_count, margin, line / 2, width - 2 * margin, line, TRUE);
    // The list begins at two lines and leaves half a line below. With a line of 16 and a height of
    // 240 it runs from 32 to 232.
    MoveWindow(m_list.Window(), margin, 2 * line, width - 2 * margin, height - 2 * line - line / 2, TRUE);
    // Showing the window again counts as having seen the new messages. The comparison works
    // because LoadIconA returns the same shared handle for the same icon.
    if (reinterpret_cast<HICON>(GetClassLongPtrA(m_window, GCLP_HICON)) == Icon(kUnreadIcon))
        ShowIcon(kReadIcon);
}

void MainWindow::OnMenuOpening(HMENU menu) const
{
    for (const UINT id : {ID_DETAILS, ID_CUT, ID_COPY, ID_DELETE})
        EnableMenuItem(menu, id, m_list.HasSelection() ? MF_ENABLED : MF_GRAYED);
    EnableMenuItem(menu, ID_SELECT_ALL, m_list.Count() ? MF_ENABLED : MF_GRAYED);
    CheckMenuItem(menu, ID_LOCAL_SOUND, m_localSound ? MF_CHECKED : MF_UNCHECKED);
}

/// F1 closes a menu without carrying out the item under the cursor.
void MainWindow::OnMenuIdle()
{
    // The flag is set before Return is posted, and the exchange keeps a held F1 from posting it
    // again. Return closes the menu by choosing its item, and OnMessage then drops that command.
    if (GetKeyState(VK_F1) < 0 && !std::exchange(m_dropMenuCommand, true))
        PostMessageA(m_window, WM_KEYDOWN, VK_RETURN, 0);
}

void MainWindow::OnCommand(int id, int notification)
{
    switch (id) {
    case IDC_MESSAGES:
        if (notification != LBN_DBLCLK)
            break;
        [[fallthrough]];
    case ID_DETAILS:
        return ShowDetails(m_window, m_list.Selection());
    case ID_CUT:
        // Nothing is deleted unless the copy has reached the clipboard.
        if (CopySelection())
            DeleteSelection();
        break;
    case ID_COPY:
        CopySelection();
        break;
    case ID_DELETE:
        return DeleteSelection();
    case ID_SELECT_ALL:
        return m_list.SelectAll();
    case ID_SEND:
        return StartSender();
    case ID_POPUP_OPTIONS:
        SetPopupOptions(m_window);
        break;
    case ID_LOCAL_SOUND:
        m_localSound = !m_localSound;
        return WriteLocalSound(m_localSound);
    case ID_HELP_KEY:
    case ID_HELP_CONTENTS:
        return ShowHelp(kContentsHelpCommand);
    case ID_HELP_KEYBOARD:
    case ID_HELP_COMMANDS:
    case ID_HELP_PROCEDURES:
        // The topics follow the order of the command numbers: 1010 gives 27, 1011 gives 28 and
        // 1012 gives 29.
        return ShowHelp(HELP_CONTEXT, kKeyboardTopic + id - ID_HELP_KEYBOARD);
    case ID_HELP_ON_HELP:
        return ShowHelp(HELP_HELPONHELP);
    case ID_ABOUT:
        AboutBox(m_window, base::ThisModule(), Resources(), Icon(kUnreadIcon));
        break;
    case ID_EXIT:
        DestroyWindow(m_window);
        break;
    }
}

void MainWindow::OnArrival()
{
    bool added = false;
    // One notice empties the whole queue, so the notices of messages already taken find nothing
    // and end at the check below.
    while (auto message = m_arrivals.Take()) {
        ConvertText(message->text);
        added |= m_list.Append(*message);
    }
    if (!added)
        return;

    ShowCount();
    // With a selection the list is not scrolled, so the lines being worked on stay in view.
    if (kDrawsAttention && !m_list.HasSelection())
        m_list.ScrollToNewest();
    // While messages pop up, the pop-up program makes the sound.
    if (m_localSound && !(programs::MessageFlags() & VEV_MESSAGES_POP_UP))
        programs::SignalMessage();
    if (kDrawsAttention && IsIconic(m_window))
        ShowIcon(kUnreadIcon);
}

void MainWindow::ShowIcon(const char* name) const
{
    // The icon belongs to the window class, so it is replaced there, and the frame must be redrawn
    // to show it.
    SetClassLongPtrA(m_window, GCLP_HICON, reinterpret_cast<LONG_PTR>(Icon(name)));
    RedrawWindow(m_window, nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_FRAME);
}

void MainWindow::ShowCount() const
{
    const int count = m_list.Count();
    // None and one have texts of their own; from two on, the number is put into the general text.
    const UINT format = count == 0 ? IDS_NO_MESSAGES : count == 1 ? IDS_ONE_MESSAGE : IDS_MESSAGE_COUNT;
    char text[128] = "";
    LoadStringf(Resources(), format, text, sizeof text, count);
    SetWindowTextA(m_count, text);
}

// False means either that nothing was selected, which passes silently, or that the clipboard
// failed, which is reported here.
bool MainWindow::CopySelection() const
{
    if (!m_list.HasSelection())
        return false;
    if (CopyToClipboard(m_window, m_list.Selection()))
        return true;
    IDMessageBox(Resources(), m_window, IDS_NO_CLIPBOARD, IDS_TITLE, MB_ICONERROR);
    return false;
}

void MainWindow::DeleteSelection()
{
    m_list.DeleteSelection();
    ShowCount();
}

void MainWindow::StartSender() const
{
    constexpr UINT kHighestFailure = 32;
    const UINT result =
        WinExec(base::Format("SENDMSG.EXE /PARENT:%u", reinterpret_cast<UINT>(Window())).c_str(), SW_SHOWNORMAL);
    if (result > kHighestFailure)
        return;
    // WinExec returns 0 when memory or resources run out and otherwise an error code; codes
    // without a text of their own share the general one, which is also given the number.
    const UINT text = result == 0                      ? IDS_SENDER_NO_MEMORY
                      : result == ERROR_FILE_NOT_FOUND ? IDS_SENDER_NOT_FOUND
                                                       : IDS_SENDER_FAILED;
    IDMessageBoxf(Resources(), m_window, text, IDS_TITLE, MB_ICONERROR, result);
}

void MainWindow::ShowHelp(UINT command, DWORD topic) const
{
    programs::CallHelp(m_window, programs::kMessagesHelp, command, topic);
}

} // namespace messages
