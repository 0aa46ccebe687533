#pragma once

#include "client/programs/login/session_start.h"
#include "orvex/status.h"
#include "platform/base/plain_dialog.h"

namespace login {

/// Asks for a name and a password until the network accepts them, and starts the session. It ends with an ExitCode.
class LoginDialog : public base::PlainDialog {
public:
    /// The password among the options is wiped once it stands in the dialog.
    explicit LoginDialog(Options& options);

private:
    void OnInit() override;
    void OnCommand(int id, int notification) override;

    void Attempt();
    VEV_STATUS LogIn(UserName& user, Password& password, Admission& admission) const;
    void ReportFailure(VEV_STATUS status, const UserName& user) const;

    Options& m_options;
    bool m_wasRefused = false;
};

} // namespace login
