#include "platform/base/plain_dialog.h"

#include "platform/base/focus.h"
#include "platform/base/strings.h"

namespace base {
namespace {

/// For these a dialog procedure returns the answer itself, not whether it has one.
bool IsAnsweredDirectly(UINT message)
{
    constexpr UINT kControlColor16 = 0x0019;
    return (message >= WM_CTLCOLORMSGBOX && message <= WM_CTLCOLORSTATIC) || message == kControlColor16 ||
           message == WM_COMPAREITEM || message == WM_VKEYTOITEM || message == WM_CHARTOITEM ||
           message == WM_QUERYDRAGICON;
}

} // namespace

PlainDialog::~PlainDialog()
{
    if (m_window) {
        SetWindowLongPtrA(m_window, DWLP_USER, 0);
        DestroyWindow(m_window);
    }
}

int PlainDialog::Run(HWND owner)
{
    return DialogBoxParamA(m_resources, m_template, owner, Procedure, reinterpret_cast<LPARAM>(this));
}

bool PlainDialog::Show(HWND owner)
{
    if (!CreateDialogParamA(m_resources, m_template, owner, Procedure, reinterpret_cast<LPARAM>(this)))
        return false;
    ShowWindow(m_window, SW_SHOW);
    UpdateWindow(m_window);
    return true;
}

void PlainDialog::OnCommand(int id, int)
{
    if (id == IDOK || id == IDCANCEL)
        End(id);
}

std::optional<LRESULT> PlainDialog::OnMessage(UINT, WPARAM, LPARAM)
{
    return std::nullopt;
}

LRESULT PlainDialog::Send(int id, UINT message, WPARAM wParam, LPARAM lParam) const
{
    return SendDlgItemMessageA(m_window, id, message, wParam, lParam);
}

std::string PlainDialog::Text(int id) const
{
    std::string text(GetWindowTextLengthA(Item(id)), '\0');
    text.resize(GetDlgItemTextA(m_window, id, text.data(), text.size() + 1));
    return text;
}

std::optional<DWORD> PlainDialog::Number(int id) const
{
    return ParseUnsigned(Trim(Text(id)));
}

void PlainDialog::Enable(std::initializer_list<int> ids, bool enabled) const
{
    for (const int id : ids) {
        if (!enabled)
            ReleaseFocus(Item(id));
        EnableWindow(Item(id), enabled);
    }
}

void PlainDialog::SetVisible(std::initializer_list<int> ids, bool visible) const
{
    for (const int id : ids)
        ShowWindow(Item(id), visible ? SW_SHOW : SW_HIDE);
}

void PlainDialog::Focus(int id) const
{
    SendMessageA(m_window, WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(Item(id)), TRUE);
}

INT_PTR CALLBACK PlainDialog::Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_INITDIALOG) {
        SetWindowLongPtrA(window, DWLP_USER, lParam);
        reinterpret_cast<PlainDialog*>(lParam)->m_window = window;
    }
    auto* dialog = reinterpret_cast<PlainDialog*>(GetWindowLongPtrA(window, DWLP_USER));
    return dialog ? Guarded<INT_PTR>(FALSE, [&] { return dialog->Dispatch(message, wParam, lParam); }) : FALSE;
}

INT_PTR PlainDialog::OwningProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_INITDIALOG && !lParam) {
        EndDialog(window, -1);
        return FALSE;
    }
    const INT_PTR answer = Procedure(window, message, wParam, lParam);
    if (message == WM_NCDESTROY) {
        const std::unique_ptr<PlainDialog> owned(
            reinterpret_cast<PlainDialog*>(SetWindowLongPtrA(window, DWLP_USER, 0)));
    }
    return answer;
}

INT_PTR PlainDialog::Dispatch(UINT message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_INITDIALOG:
        KeepArrowKeysAmongLikes(m_window);
        OnInit();
        return !IsChild(m_window, GetFocus());
    case WM_COMMAND:
        OnCommand(LOWORD(wParam), HIWORD(wParam));
        return TRUE;
    case WM_NCDESTROY:
        m_window = nullptr;
        return FALSE;
    }
    const auto answer = OnMessage(message, wParam, lParam);
    if (!answer)
        return FALSE;
    SetWindowLongPtrA(m_window, DWLP_MSGRESULT, *answer);
    return IsAnsweredDirectly(message) ? *answer : TRUE;
}

void PumpMessages(HWND dialog)
{
    for (MSG message; PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE);) {
        if (message.message == WM_QUIT) {
            PostQuitMessage(message.wParam);
            return;
        }
        if (!dialog || !IsDialogMessageA(dialog, &message)) {
            TranslateMessage(&message);
            DispatchMessageA(&message);
        }
    }
}

} // namespace base
