// The windows of NTPASSWD.
#pragma once

#include "platform/base/plain_dialog.h"
#include "setup/password/windows_password.h"

#include <functional>

namespace password {

/// A dialog that stands in the task list with the program's icon.
class CPasswordDlg : public base::PlainDialog {
public:
    explicit CPasswordDlg(int templateId);

protected:
    void OnInit() override;
};

/// What the user types.
struct Entries {
    Secret old;
    Secret wanted;
    Secret confirmation;
};

struct Request {
    std::string user;
    std::string introduction;
    bool isCompulsory;
    std::function<bool(const Secret&)> isOldPassword;
};

/// OK fills the entries and the choice for the Windows password, once the entries are in order.
class CChangePasswordDlg : public CPasswordDlg {
public:
    CChangePasswordDlg(const Request& request, Entries& entries, WindowsPassword& windows);

private:
    void OnInit() override;
    void OnCommand(int id, int notification) override;
    std::optional<LRESULT> OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Confirm();
    void AskAgain(UINT reason, std::initializer_list<int> fields) const;

    const Request& m_request;
    Entries& m_entries;
    WindowsPassword& m_windows;
};

/// Warns a user who would keep an expired password. IDOK gives up, and IDCANCEL goes back.
class CMustChangeDlg : public CPasswordDlg {
public:
    CMustChangeDlg();
};

struct Results {
    bool networkChanged = false;
    bool windowsChanged = false;
};

class CPasswordResultDlg : public CPasswordDlg {
public:
    explicit CPasswordResultDlg(Results results);

private:
    void OnInit() override;
    void OnCommand(int id, int notification) override;

    const Results m_results;
};

void ShowError(UINT text, HWND owner = nullptr);

} // namespace password
