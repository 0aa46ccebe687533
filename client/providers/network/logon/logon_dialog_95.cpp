#include "client/providers/network/logon/logon_dialog_95.h"

#include "client/providers/network/library.h"
#include "client/providers/network/resources/resource_ids.h"
#include "orvex/convert.h"
#include "platform/base/plain_dialog.h"

namespace provider {
namespace {

class LogonDialog : public base::PlainDialog {
public:
    explicit LogonDialog(Credentials& credentials) : PlainDialog(Resources(), IDD_LOGON), m_credentials(credentials) {}

private:
    void OnInit() override
    {
        char version[VEV_VERSION_TEXT_SIZE] = "";
        VevGetClientVersionString(version);
        SetText(IDC_VERSION, provider::Text(IDS_VERSION, version));
        LimitText(IDC_USER, VEV_NAME_SIZE - 1);
        LimitText(IDC_PASSWORD, VEV_PASSWORD_SIZE - 1);
        SetText(IDC_USER, m_credentials.user.c_str());
        if (!m_credentials.user.empty())
            Focus(IDC_PASSWORD);
    }

    void OnCommand(int id, int) override
    {
        if (id == IDOK) {
            m_credentials.user = Text(IDC_USER);
            GetDlgItemTextA(Window(), IDC_PASSWORD, m_credentials.password.data(), VEV_PASSWORD_SIZE);
        }
        if (id == IDOK || id == IDCANCEL) {
            SetText(IDC_PASSWORD, "");
            End(id);
        }
    }

    Credentials& m_credentials;
};

} // namespace

bool AskForCredentials(HWND owner, Credentials& credentials)
{
    return LogonDialog(credentials).Run(owner) == IDOK;
}

} // namespace provider
