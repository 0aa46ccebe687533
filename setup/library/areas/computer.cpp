#include "orvex/setup.h"
#include "platform/base/strings.h"
#include "setup/library/areas/area.h"
#include "setup/library/dialogs/setup_dialog.h"
#include "setup/library/registry/keys.h"
#include "setup/library/registry/settings_key.h"
#include "setup/library/registry/shared_lists.h"
#include "setup/library/saved_settings.h"

namespace setup {
namespace {

constexpr char kComputerKey[] = "SOFTWARE\\Tolmar\\Computer";
constexpr size_t kMaxGroups = 10;
constexpr size_t kGroupsSize = kMaxGroups * VEV_NAME_SIZE + 1;

/// The name under which the login registers this computer, and the groups in which it tries to.
struct ComputerSettings {
    std::string name;
    Strings groups;

    SettingsKey InRegistry() { return {kComputerKey, {{"Name", &name}, {"Groups", &groups}}}; }
    IniSections InIniFile()
    {
        return {{"computer", {{"name", &name, VEV_NAME_SIZE}, {"searchlist", &groups, kGroupsSize}}}};
    }
};

ComputerSettings g_computer;

std::string WindowsComputerName()
{
    char name[MAX_COMPUTERNAME_LENGTH + 1] = {};
    DWORD size = sizeof name;
    return GetComputerNameA(name, &size) ? name : "";
}

class ComputerDialog : public SetupDialog {
public:
    explicit ComputerDialog(bool setupMode) : SetupDialog(IDD_COMPUTER, setupMode, {17}) {}

private:
    void Load() override
    {
        LimitText(IDC_COMPUTER_NAME, VEV_NAME_SIZE - 1);
        LimitText(IDC_COMPUTER_GROUPS, kGroupsSize - 2);
        SetChecked(IDC_USE_COMPUTER_NAME, !g_computer.name.empty());
        SetText(IDC_COMPUTER_NAME, g_computer.name.empty() ? WindowsComputerName() : g_computer.name);
        SetText(IDC_COMPUTER_GROUPS, base::Join(g_computer.groups, ","));
        OnControl(IDC_USE_COMPUTER_NAME, BN_CLICKED);
    }

    void OnControl(int id, int) override
    {
        if (id == IDC_USE_COMPUTER_NAME)
            Enable({IDC_COMPUTER_NAME, IDC_COMPUTER_NAME_LABEL}, Checked(id));
    }

    bool Store() override
    {
        g_computer.name = Checked(IDC_USE_COMPUTER_NAME) ? Text(IDC_COMPUTER_NAME) : "";
        g_computer.groups = SplitList(Text(IDC_COMPUTER_GROUPS), ',');
        g_computer.groups.resize(std::min(g_computer.groups.size(), kMaxGroups));
        return true;
    }
};

} // namespace

void SaveComputerSettings(const std::string& iniPath)
{
    ComputerSettings settings;
    settings.InRegistry().Read();
    WriteIniFile(iniPath, settings.InIniFile());
}

} // namespace setup

using namespace setup;

int WINAPI VevSetupCpnGetConfig(HWND owner, BOOL showDialogs, BOOL setupMode, BOOL fromRegistry, BOOL*)
{
    return base::Guarded(IDCANCEL, [&] {
        g_computer = {};
        if (fromRegistry)
            g_computer.InRegistry().Read();
        else
            ReadSavedSettings(g_computer.InIniFile());
        return showDialogs ? ComputerDialog(setupMode).Run(owner) : IDOK;
    });
}

int WINAPI VevSetupCpnSetConfig(BOOL)
{
    return Perform([] { g_computer.InRegistry().Write(); });
}

int WINAPI VevSetupCpnUnload(BOOL)
{
    return Perform([] { DeleteMachineKey(kComputerKey); });
}
