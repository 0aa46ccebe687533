#include "client/programs/login/edition.h"

#include "client/programs/common/network_files_95.h"
#include "client/programs/common/program.h"
#include "client/programs/login/companions.h"
#include "client/programs/login/resources/resource_ids.h"
#include "client/providers/password_change.h"
#include "client/shared/login_state.h"
#include "client/shared/settings.h"
#include "orvex/login.h"
#include "platform/base/files.h"
#include "platform/base/process.h"

namespace login {
namespace {

int RunWithSwitch(HWND owner, const std::string& path, const char* option)
{
    return RunCompanion(owner, path, base::QuoteArgument(path) + ' ' + option);
}

/// An update that failed may have removed the client's settings, with its folder among them.
std::string ClientProgram(const char* fileName)
{
    const auto folder = client::ProgramFolder();
    return folder ? base::JoinPath(*folder, fileName) : BesideLogin(fileName);
}

} // namespace

const Edition kEdition{.takesQuotedValues = true, .changeNeedsPassword = true, .lineWidth = 1000};

bool PrepareToRun()
{
    if (!programs::RunsFromNetworkFiles())
        return true;
    MessageBoxA(nullptr, programs::Text(IDS_ON_NETWORK_FILES).c_str(), "LOGIN", MB_ICONERROR);
    return false;
}

int RunLogout()
{
    return RunWithSwitch(nullptr, ClientProgram("LOGOUT.EXE"), "/NC");
}

bool UpdateClientFor(HWND owner, VEV_STATUS status)
{
    if (status != VEV_LOGIN_CLIENT_OUTDATED)
        return false;
    if (RunWithSwitch(owner, ClientProgram("REVUPDATE.EXE"), "/AUTO") != 0)
        MessageBoxA(owner, programs::Text(IDS_UPDATE_FAILED).c_str(), "REVUPDATE", MB_ICONERROR);
    return true;
}

bool ChangePassword(HWND owner, uint16_t, Password& current)
{
    UserName user = client::LoggedInUser();
    return provider::AskForNewPassword(owner, {user.data(), current.data(), Password::kSize}) == ERROR_SUCCESS;
}

DWORD ProfileWindowTimeout()
{
    const auto settings = client::Settings();
    return settings.ReadDword("TimeoutStatus").value_or(0) ? settings.ReadDword("TimeoutValue").value_or(0) : 0;
}

void RedrawPointer()
{
    if (POINT pointer; GetCursorPos(&pointer))
        SetCursorPos(pointer.x + 1, pointer.y);
}

void FinishLogin()
{
    client::ForgetFailedLogins();
}

} // namespace login
