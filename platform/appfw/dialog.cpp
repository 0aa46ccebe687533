#include "platform/appfw/dialog.h"

#include "platform/appfw/guarded.h"
#include "platform/base/focus.h"

namespace appfw {
namespace {

UINT DestroyMessage()
{
    static const UINT id = RegisterWindowMessageA("OrvexDestroyDialog");
    return id;
}

} // namespace

CDialog::CDialog(UINT templateId, Module& module) : ModalWindow(module), m_templateId(templateId)
{
    OnCommand(IDOK, &CDialog::OnOK);
    OnCommand(IDCANCEL, &CDialog::OnCancel);
    OnCommand(ID_HELP, &CDialog::ShowHelp);
}

bool CDialog::CreateModeless(HWND owner)
{
    RegisterCommonControls();
    m_ending = false;
    CreateDialogParamA(OwningModule().Holding(RT_DIALOG, m_templateId), MAKEINTRESOURCEA(m_templateId), owner,
                       DialogProcedure, reinterpret_cast<LPARAM>(this));
    return Handle();
}

bool CDialog::ShowModeless(HWND owner)
{
    if (!CreateModeless(owner))
        return false;
    OwnWindow();
    if (!m_ending)
        Show();
    return true;
}

HWND CDialog::ShowModeless(std::unique_ptr<CDialog> dialog, HWND owner)
{
    CDialog& shown = *dialog;
    if (!shown.ShowModeless(owner))
        return nullptr;
    shown.m_self = std::move(dialog);
    return shown;
}

void CDialog::EndDialog(int result)
{
    m_ending = true;
    if (IsModal())
        return EndModal(result);
    // Handlers of the dialog and of its controls may still be running.
    Show(false);
    Post(DestroyMessage());
}

void CDialog::OnDestroyed()
{
    const auto self = std::move(m_self);
}

INT_PTR CALLBACK CDialog::DialogProcedure(HWND window, UINT id, WPARAM, LPARAM lParam)
{
    if (id != WM_INITDIALOG)
        return FALSE;
    auto& dialog = *reinterpret_cast<CDialog*>(lParam);
    dialog.Adopt(window);
    if (!(dialog.Style() & WS_CHILD))
        dialog.CentreWindow();
    return dialog.Initialise();
}

bool CDialog::Initialise()
{
    base::KeepArrowKeysAmongLikes(*this);
    const HWND focus = GetFocus();
    const bool completed = ReportingFailure(false, [this] {
        const NoticeLock quiet(*this);
        WriteControls();
        OnInitDialog();
        return true;
    });
    if (!completed)
        OnInitFailed();
    return GetFocus() == focus || !IsChild(*this, GetFocus());
}

void CDialog::OnInitFailed()
{
    EndDialog(kNotShown);
}

bool CDialog::ReadControls()
{
    DataExchange data(*this, DataExchange::Direction::ToMembers, OwningModule());
    if (Handle())
        DoDataExchange(data);
    return !data.Failed();
}

void CDialog::WriteControls()
{
    const NoticeLock quiet(*this);
    DataExchange data(*this, DataExchange::Direction::ToControls, OwningModule());
    if (Handle())
        DoDataExchange(data);
}

void CDialog::EnableItems(std::initializer_list<UINT> ids, bool enable) const
{
    for (const UINT id : ids)
        EnableItem(id, enable);
}

void CDialog::OnOK()
{
    if (ReadControls())
        EndDialog(IDOK);
}

void CDialog::OnCancel()
{
    EndDialog(IDCANCEL);
}

void CDialog::ShowHelp()
{
    ShowHelpOrComplain(OwningModule(), *this, HELP_CONTEXT, kHelpContextBase + m_templateId);
}

bool CDialog::ShowControlHelp(HWND control, UINT command) const
{
    const DWORD* const ids = GetHelpIds();
    if (!ids || !IsChild(*this, control))
        return false;
    OwningModule().ShowHelp(control, command, reinterpret_cast<ULONG_PTR>(ids));
    return true;
}

LRESULT CDialog::Default(const Message& message)
{
    if (message.id == DestroyMessage()) {
        Destroy();
        return 0;
    }
    if (message.id == WM_HELP) {
        if (!ShowControlHelp(static_cast<HWND>(message.Record<HELPINFO>().hItemHandle), HELP_WM_HELP))
            ShowHelp();
        return TRUE;
    }
    if (message.id == WM_CONTEXTMENU && ShowControlHelp(reinterpret_cast<HWND>(message.wParam), HELP_CONTEXTMENU))
        return 0;
    return CWnd::Default(message);
}

bool CDialog::PreTranslateMessage(MSG& message)
{
    // The keyboard of a page is its sheet's business.
    return CWnd::PreTranslateMessage(message) || (!(Style() & WS_CHILD) && IsDialogMessageA(*this, &message));
}

} // namespace appfw
