#include "lib/api/login/computer_name_dialog.h"

#include "lib/api/resources.h"

namespace api {
namespace {

struct Option {
    int button;
    int focusMark;
    NameChoice choice;
};

constexpr Option kOptions[] = {
    {IDC_LEAVE_NAME, IDC_LEAVE_MARK, NameChoice::Leave},
    {IDC_TAKE_OVER, IDC_TAKE_OVER_MARK, NameChoice::TakeOver},
    {IDC_USE_TYPED_NAME, IDC_USE_TYPED_MARK, NameChoice::UseTypedName},
};

void ShowFocusMark(HWND dialog, const Option& option, bool shown)
{
    const HWND mark = GetDlgItem(dialog, option.focusMark);
    EnableWindow(mark, shown);
    ShowWindow(mark, shown ? SW_SHOWNA : SW_HIDE);
}

void OfferTypedName(HWND dialog, bool offered)
{
    for (const int id : {IDC_USE_TYPED_NAME, IDC_USE_TYPED_HEADING, IDC_USE_TYPED_TEXT})
        EnableWindow(GetDlgItem(dialog, id), offered);
}

void Start(HWND dialog, NameConflict& conflict)
{
    SetWindowLongPtrA(dialog, DWLP_USER, reinterpret_cast<LONG_PTR>(&conflict));
    SendDlgItemMessageA(dialog, IDC_COMPUTER_NAME, EM_LIMITTEXT, Name::kSize - 1, 0);
    SetDlgItemTextA(dialog, IDC_COMPUTER_NAME, conflict.computer.c_str());
    SetDlgItemTextA(dialog, IDC_FORMER_USER, conflict.formerUser.c_str());
    OfferTypedName(dialog, false);
}

void Choose(HWND dialog, NameChoice choice)
{
    if (choice == NameChoice::UseTypedName) {
        if (!IsWindowEnabled(GetDlgItem(dialog, IDC_USE_TYPED_NAME)))
            return;
        auto& conflict = *reinterpret_cast<NameConflict*>(GetWindowLongPtrA(dialog, DWLP_USER));
        GetDlgItemTextA(dialog, IDC_COMPUTER_NAME, conflict.computer.data(), Name::kSize);
    }
    EndDialog(dialog, static_cast<INT_PTR>(choice));
}

void OnCommand(HWND dialog, int id, int notice)
{
    if (id == IDC_COMPUTER_NAME && notice == EN_CHANGE)
        return OfferTypedName(dialog, true);
    if (id == IDCANCEL)
        return Choose(dialog, NameChoice::Leave);
    // Enter in the name's field.
    if (id == IDOK)
        return Choose(dialog, NameChoice::UseTypedName);

    for (const Option& option : kOptions) {
        if (id != option.button && id != static_cast<int>(option.choice))
            continue;
        if (notice == BN_SETFOCUS || notice == BN_KILLFOCUS)
            ShowFocusMark(dialog, option, notice == BN_SETFOCUS);
        else if (notice == BN_CLICKED)
            Choose(dialog, option.choice);
    }
}

INT_PTR CALLBACK DialogProcedure(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_INITDIALOG:
        Start(dialog, *reinterpret_cast<NameConflict*>(lParam));
        return TRUE;
    case WM_COMMAND:
        OnCommand(dialog, LOWORD(wParam), HIWORD(wParam));
        return TRUE;
    default:
        return FALSE;
    }
}

} // namespace

NameChoice AskAboutComputerName(NameConflict& conflict)
{
    if (!ResourceModule())
        return NameChoice::TakeOver;
    const INT_PTR result = DialogBoxParamA(ResourceModule(), MAKEINTRESOURCEA(IDD_COMPUTER_NAME), GetForegroundWindow(),
                                           DialogProcedure, reinterpret_cast<LPARAM>(&conflict));
    return result > 0 ? static_cast<NameChoice>(result) : NameChoice::Leave;
}

} // namespace api
