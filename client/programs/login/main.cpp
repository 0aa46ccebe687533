// usage: login [/USERNAME:name] [/PASSWORD:password] [/GO] [/CHANGEPWD [/PWDEXPIRED]] [/PROCPROF[:last login]]
//
// Logs the workstation's user in and runs the login profile.
#include "client/programs/common/program.h"
#include "client/programs/login/edition.h"
#include "client/programs/login/exit_codes.h"
#include "client/programs/login/login_dialog.h"
#include "client/programs/login/resources/resource_ids.h"
#include "client/shared/login_state.h"
#include "lib/api/environment/user_environment.h"
#include "orvex/client_support.h"
#include "orvex/dvda.h"
#include "orvex/login.h"
#include "platform/base/memory.h"

namespace login {
namespace {

using programs::Resources;

/// The login that somebody else has made, as the switches describe it.
Admission AdmissionFrom(const Options& options)
{
    Admission admission{VEV_PASSWORD_GOOD, options.changePassword,
                        options.lastLogin.value_or(programs::Text(IDS_NO_LAST_LOGIN))};
    if (options.changePassword)
        admission.passwordState = options.passwordExpired ? VEV_PASSWORD_MUST_CHANGE : VEV_PASSWORD_SHOULD_CHANGE;
    return admission;
}

/// False when somebody stays logged in.
bool VacateWorkstation()
{
    const std::string user = client::LoggedInUser();
    if (user.empty())
        return true;
    if (IDMessageBoxf(Resources(), nullptr, IDS_ALREADY_LOGGED_IN, IDS_CAPTION, MB_ICONERROR | MB_YESNO,
                      user.c_str()) != IDYES)
        return false;
    // The logout cannot reach this process, whose environment the next user's programs inherit.
    api::ForgetEnvironmentChanges();
    const int exitCode = RunLogout();
    if (exitCode != 0)
        IDMessageBoxf(Resources(), nullptr, IDS_LOGOUT_FAILED, IDS_CAPTION, MB_ICONERROR, exitCode);
    return exitCode == 0;
}

int Run()
{
    if (!PrepareToRun())
        return kNoLogin;
    Options options = ParseCommandLine(GetCommandLineA(), kEdition.takesQuotedValues);
    const base::WipeOnExit wipe(options.password);
    AddDefaults(options);

    if (options.profileOnly) {
        // Whoever made the login had no access to this user's registry.
        VevGetDefaultDvdaService(nullptr);
        StartSession(nullptr, AdmissionFrom(options), options.password);
        return kNoLogin;
    }
    if (!VacateWorkstation())
        return kSettled;
    if (const int result = LoginDialog(options).Run(nullptr); result >= 0)
        return result;
    IDMessageBox(Resources(), nullptr, IDS_NO_DIALOG, IDS_CAPTION, MB_ICONERROR);
    return kNoDialog;
}

} // namespace
} // namespace login

int WINAPI WinMain(HINSTANCE, HINSTANCE, char*, int)
{
    return programs::RunProgram("loginr.dll", login::Run);
}
