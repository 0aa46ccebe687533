#include "client/programs/login/edition.h"

#include "client/programs/login/companions.h"
#include "client/shared/settings.h"
#include "orvex/login.h"
#include "orvex/setup.h"
#include "platform/base/files.h"
#include "platform/base/process.h"

namespace login {

const Edition kEdition{.takesQuotedValues = false, .changeNeedsPassword = false, .lineWidth = 0};

bool PrepareToRun()
{
    const std::string host = base::JoinPath(base::SystemFolder(), "wowexec.exe");
    StartCompanion(host, base::QuoteArgument(host));
    return true;
}

int RunLogout()
{
    return RunCompanion(nullptr, BesideLogin("LOGOUT.EXE"), "/NC");
}

bool UpdateClientFor(HWND, VEV_STATUS)
{
    return false;
}

bool ChangePassword(HWND owner, uint16_t state, Password&)
{
    const char* commandLine = state == VEV_PASSWORD_MUST_CHANGE     ? "ntpasswd MUST"
                              : state == VEV_PASSWORD_SHOULD_CHANGE ? "ntpasswd WARN"
                                                                    : "ntpasswd";
    return RunCompanion(owner, BesideLogin("ntpasswd.exe"), commandLine) == 0;
}

DWORD ProfileWindowTimeout()
{
    DWORD seconds = 0;
    const VEV_REG_VALUE table[] = {{"StatusDialogTimeout", REG_DWORD, &seconds, sizeof seconds}, {}};
    RegistryReadKey(HKEY_LOCAL_MACHINE, client::kLoginKey, table);
    return seconds;
}

void RedrawPointer() {}

void FinishLogin() {}

} // namespace login
