#include "orvex/setup.h"
#include "platform/base/files.h"
#include "platform/base/guarded.h"
#include "platform/base/strings.h"
#include "setup/library/dialogs/setup_dialog.h"
#include "setup/library/machine.h"
#include "setup/library/registry/keys.h"

namespace setup {
namespace {

constexpr char kDefaultInstallPath[] = "C:\\orvex";
/// Leaves room for the longest name below it.
constexpr size_t kLongestInstallPath = MAX_PATH - 64;

std::string VersionText(DWORD version)
{
    char text[VEV_CLIENT_VERSION_SIZE];
    return {text, static_cast<size_t>(VersionToString(version, text))};
}

/// A relative path would mean something else to each of the programs that setup registers.
bool IsFullPath(std::string_view path)
{
    return path.starts_with("\\\\") || (path.size() > 2 && path.substr(1, 2) == ":\\");
}

/// A comma would cut the starter's path in two in Winlogon's list of programs.
bool IsUsable(const std::string& path)
{
    return IsFullPath(path) && (path.find(',') == path.npos || path == HomeDirectory());
}

class InstallPathDialog : public SetupDialog {
public:
    InstallPathDialog() : SetupDialog(IDD_INSTALL_PATH, true, {4}) {}

private:
    void Load() override
    {
        const std::string home = HomeDirectory();
        const bool isServer = IsServerMachine();
        LimitText(IDC_INSTALL_PATH, kLongestInstallPath);
        SetText(IDC_INSTALL_PATH, home.empty() ? kDefaultInstallPath : home);
        // A server looks for the client below its own home, and nowhere else.
        Send(IDC_INSTALL_PATH, EM_SETREADONLY, isServer && !home.empty());

        if (isServer && !OpenMachineKey(kLoginKey))
            SetText(IDC_INSTALL_NOTE, LoadText(IDS_INSTALL_ON_SERVER));
        else if (!home.empty())
            SetText(IDC_INSTALL_NOTE,
                    base::Format(LoadText(isServer ? IDS_UPGRADE_ON_SERVER : IDS_UPGRADE).c_str(),
                                 VersionText(GetClientVersion()).c_str(), VersionText(GetIniVersion()).c_str()));
    }

    bool Store() override
    {
        std::string path(base::Trim(Text(IDC_INSTALL_PATH)));
        if (!IsUsable(path) || !base::CreateFolders(path))
            return Refuse(IDC_INSTALL_PATH, LoadText(IDS_BAD_INSTALL_PATH));
        if (path.ends_with('\\') && !path.ends_with(":\\"))
            path.pop_back();
        SetSetupValue("OrvexPath", path);
        return true;
    }
};

int TakeHomeDirectory()
{
    const std::string home = HomeDirectory();
    if (home.empty())
        return IDCANCEL;
    SetSetupValue("OrvexPath", home);
    return IDOK;
}

} // namespace
} // namespace setup

int WINAPI VevSetupChoosePath(HWND owner, BOOL showDialog)
{
    return base::Guarded(
        IDCANCEL, [&] { return showDialog ? setup::InstallPathDialog().Run(owner) : setup::TakeHomeDirectory(); });
}
