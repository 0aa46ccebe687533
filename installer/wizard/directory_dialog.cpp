#include "installer/wizard/directory_dialog.h"

#include "installer/resource.h"
#include "installer/wizard/setup_dialog.h"
#include "platform/base/strings.h"

#include <commdlg.h>
#include <dlgs.h>

namespace installer {

CDirectoryDialog::CDirectoryDialog()
{
    UseSetupColours(*this);
    OnMessage(WM_COMMAND, [this](const appfw::Message& message) { return HandleCommand(message); });
}

std::optional<std::string> CDirectoryDialog::Choose(HWND owner, CInstallPath start)
{
    while (!start.Exists() && !start.GoUp().empty()) {
    }
    const std::string initialDirectory = start.GetDriveAndDirectory();
    const std::string title = appfw::LoadText(IDS_BROWSE);
    // The dialog wants a file name, which nobody sees.
    char file[MAX_PATH] = "tmp31415.926";
    OPENFILENAMEA request{.lStructSize = OPENFILENAME_SIZE_VERSION_400A,
                          .hwndOwner = owner,
                          .hInstance = appfw::ThisModule().Binary(),
                          .lpstrFile = file,
                          .nMaxFile = sizeof file,
                          .lpstrInitialDir = start.IsFull() && start.Exists() ? initialDirectory.c_str() : nullptr,
                          .lpstrTitle = title.c_str(),
                          .Flags = OFN_HIDEREADONLY | OFN_SHOWHELP | OFN_ENABLETEMPLATE | OFN_ENABLEHOOK,
                          .lCustData = reinterpret_cast<LPARAM>(this),
                          .lpfnHook = Hook,
                          .lpTemplateName = MAKEINTRESOURCEA(IDD_BROWSE)};

    const CInstallPath current(SpecialFolder::Current);
    GetSaveFileNameA(&request);
    current.CanEnterDirectory();
    return m_chosen;
}

UINT_PTR CALLBACK CDirectoryDialog::Hook(HWND window, UINT id, WPARAM, LPARAM lParam)
{
    if (id != WM_INITDIALOG)
        return FALSE;
    auto& dialog = *reinterpret_cast<CDirectoryDialog*>(reinterpret_cast<OPENFILENAMEA*>(lParam)->lCustData);
    dialog.Attach(window);
    dialog.ShowChoice();
    return TRUE;
}

LRESULT CDirectoryDialog::HandleCommand(const appfw::Message& message)
{
    if (LOWORD(message.wParam) == IDOK) {
        // Enter in the list opens a directory, as a double click does. OK would take the one that is open already.
        if (OpenSelectedDirectory())
            return 0;
        ShowChoice();
        m_chosen = Item(IDC_CHOSEN_DIRECTORY).GetText();
        // The way to end the dialog without its checks of the file name.
        Post(WM_COMMAND, IDABORT, TRUE);
        return 0;
    }
    const LRESULT result = Default(message);
    ShowChoice();
    return result;
}

bool CDirectoryDialog::OpenSelectedDirectory() const
{
    const CWnd list = Item(lst2);
    if (GetFocus() != list.Handle())
        return false;
    const std::string before = CInstallPath(SpecialFolder::Current).Text();
    Send(WM_COMMAND, MAKEWPARAM(lst2, LBN_DBLCLK), reinterpret_cast<LPARAM>(list.Handle()));
    return CInstallPath(SpecialFolder::Current).Text() != before;
}

void CDirectoryDialog::ShowChoice() const
{
    // The dialog makes the directory that it shows the current one. Its own line for it may be shortened.
    CInstallPath choice(SpecialFolder::Current);
    choice.AppendDirectory(base::Trim(Item(IDC_NEW_SUBDIRECTORY).GetText()));
    Item(IDC_CHOSEN_DIRECTORY).SetText(choice.GetDriveAndDirectory());
}

} // namespace installer
