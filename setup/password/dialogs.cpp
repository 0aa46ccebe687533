#include "setup/password/dialogs.h"

#include "client/programs/common/help.h"
#include "client/programs/common/program.h"
#include "orvex/client_support.h"
#include "orvex/convert.h"
#include "orvex/setup.h"
#include "platform/base/files.h"
#include "platform/base/system_call.h"
#include "setup/password/resources/resource_ids.h"

namespace password {
namespace {

constexpr DWORD kHelpTopic = 8;
/// Windows keeps the low four bits of a system command for itself.
constexpr UINT kAboutCommand = 0x10;
constexpr UINT kSystemCommandMask = 0xFFF0;

class CPasswordErrorDlg : public CPasswordDlg {
public:
    explicit CPasswordErrorDlg(UINT text) : CPasswordDlg(IDD_ERROR), m_text(programs::Text(text)) {}

private:
    void OnInit() override
    {
        CPasswordDlg::OnInit();
        SetText(IDC_ERROR, m_text.empty() ? "UNABLE TO LOAD ERROR STRING." : m_text);
    }

    const std::string m_text;
};

class CAboutDlg : public CPasswordDlg {
public:
    CAboutDlg() : CPasswordDlg(IDD_ABOUT) {}

private:
    void OnInit() override
    {
        CPasswordDlg::OnInit();
        char version[VEV_VERSION_TEXT_SIZE] = "";
        VevGetClientVersionString(version);
        SetDlgItemTextf(Window(), IDC_VERSION, version);
    }
};

void ShowEnglishHelp(HWND owner)
{
    static const auto winHelp = base::BindSystemCall<decltype(WinHelpA)>("user32.dll", "WinHelpA");
    char home[MAX_PATH] = "";
    VevSetupGetHomeDirectory(home);
    winHelp(owner, base::JoinPath(home, "resource\\USA\\login.hlp").c_str(), HELP_CONTEXT, kHelpTopic);
}

} // namespace

CPasswordDlg::CPasswordDlg(int templateId) : PlainDialog(programs::Resources(), templateId) {}

void CPasswordDlg::OnInit()
{
    programs::SetProgramIcon(Window());
}

CChangePasswordDlg::CChangePasswordDlg(const Request& request, Entries& entries, WindowsPassword& windows)
    : CPasswordDlg(IDD_CHANGE_PASSWORD), m_request(request), m_entries(entries), m_windows(windows)
{
}

void CChangePasswordDlg::OnInit()
{
    CPasswordDlg::OnInit();
    const HMENU menu = GetSystemMenu(Window(), FALSE);
    AppendMenuA(menu, MF_SEPARATOR, 0, nullptr);
    AppendMenuA(menu, MF_STRING, kAboutCommand, programs::Text(IDS_ABOUT_COMMAND).c_str());

    SetText(IDC_USER, m_request.user);
    SetText(IDC_INTRODUCTION, m_request.introduction);
    for (const int id : {IDC_OLD_PASSWORD, IDC_NEW_PASSWORD, IDC_CONFIRMATION})
        LimitText(id, Secret::kMaxLength);
    SetChecked(IDC_WINDOWS_TOO, m_windows == WindowsPassword::Changed);
    Enable({IDC_WINDOWS_TOO}, m_windows != WindowsPassword::Unavailable);
}

void CChangePasswordDlg::OnCommand(int id, int)
{
    if (id == IDOK) {
        Confirm();
    } else if (id == IDCANCEL) {
        if (!m_request.isCompulsory || CMustChangeDlg().Run(Window()) != IDCANCEL)
            End(IDCANCEL);
    } else if (id == IDHELP) {
        programs::ShowHelp(Window(), kHelpTopic);
    } else if (id == IDC_WINDOWS_TOO && m_windows == WindowsPassword::Unavailable) {
        SetChecked(id, false);
        ShowError(IDS_OLD_WINDOWS, Window());
    }
}

std::optional<LRESULT> CChangePasswordDlg::OnMessage(UINT message, WPARAM wParam, LPARAM)
{
    if (message != WM_SYSCOMMAND || (wParam & kSystemCommandMask) != kAboutCommand)
        return std::nullopt;
    CAboutDlg().Run(Window());
    return 0;
}

void CChangePasswordDlg::Confirm()
{
    m_entries.old.ReadFrom(Item(IDC_OLD_PASSWORD));
    m_entries.wanted.ReadFrom(Item(IDC_NEW_PASSWORD));
    m_entries.confirmation.ReadFrom(Item(IDC_CONFIRMATION));
    if (m_entries.wanted != m_entries.confirmation)
        return AskAgain(IDS_MISMATCH, {IDC_NEW_PASSWORD, IDC_CONFIRMATION});
    // Only the button itself takes the password away, not one Enter too many in a field.
    if (m_entries.wanted == Secret() && GetFocus() != Item(IDOK))
        return Focus(IDC_NEW_PASSWORD);
    if (!m_request.isOldPassword(m_entries.old))
        return AskAgain(IDS_WRONG_OLD_PASSWORD, {IDC_OLD_PASSWORD});
    if (m_windows != WindowsPassword::Unavailable)
        m_windows = Checked(IDC_WINDOWS_TOO) ? WindowsPassword::Changed : WindowsPassword::Kept;
    End(IDOK);
}

void CChangePasswordDlg::AskAgain(UINT reason, std::initializer_list<int> fields) const
{
    for (const int id : fields)
        SetText(id, "");
    Focus(*fields.begin());
    ShowError(reason, Window());
}

CMustChangeDlg::CMustChangeDlg() : CPasswordDlg(IDD_MUST_CHANGE) {}

CPasswordResultDlg::CPasswordResultDlg(Results results) : CPasswordDlg(IDD_RESULT), m_results(results) {}

void CPasswordResultDlg::OnInit()
{
    CPasswordDlg::OnInit();
    SetText(IDC_NETWORK_RESULT, programs::Text(m_results.networkChanged ? IDS_NETWORK_CHANGED : IDS_NETWORK_UNCHANGED));
    SetText(IDC_WINDOWS_RESULT, programs::Text(m_results.windowsChanged ? IDS_WINDOWS_CHANGED : IDS_WINDOWS_UNCHANGED));
}

void CPasswordResultDlg::OnCommand(int id, int notification)
{
    if (id == IDHELP)
        ShowEnglishHelp(Window());
    CPasswordDlg::OnCommand(id, notification);
}

void ShowError(UINT text, HWND owner)
{
    CPasswordErrorDlg(text).Run(owner);
}

} // namespace password
