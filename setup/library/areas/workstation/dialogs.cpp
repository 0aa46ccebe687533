#include "orvex/setup.h"
#include "platform/base/strings.h"
#include "setup/library/areas/workstation/settings.h"
#include "setup/library/dialogs/setup_dialog.h"

namespace setup {
namespace {

class WorkstationDialog : public SetupDialog {
public:
    WorkstationDialog(bool setupMode, WorkstationSettings& settings)
        : SetupDialog(IDD_WORKSTATION, setupMode, {10}), m_settings(settings)
    {
    }

private:
    static constexpr DWORD kProposedTimeout = 6;

    void Load() override
    {
        for (size_t index = 0; index < WorkstationSettings::kSearchGroups; ++index) {
            LimitText(IDC_SEARCH_GROUP_1 + index, VEV_NAME_SIZE - 1);
            if (index < m_settings.searchList.size())
                SetText(IDC_SEARCH_GROUP_1 + index, m_settings.searchList[index]);
        }
        SetChecked(IDC_AUTOMATIC_START, m_settings.startType == SERVICE_AUTO_START);
        SetChecked(IDC_WINDOWS_LOGON, m_settings.useWindowsLogon);
        SetChecked(IDC_CLOSE_STATUS, m_settings.statusTimeout);
        if (m_settings.statusTimeout)
            SetNumber(IDC_STATUS_SECONDS, m_settings.statusTimeout);
        EnableTimeout();
        if (!IsUserWorkstationAdministrator())
            Enable({IDC_WINDOWS_LOGON, IDC_CLOSE_STATUS, IDC_STATUS_SECONDS, IDC_STATUS_SECONDS_LABEL,
                    IDC_AUTOMATIC_START, IDC_START_GROUP},
                   false);
    }

    void OnControl(int id, int) override
    {
        // Logging in together with Windows needs a service that is running by then.
        if ((id == IDC_WINDOWS_LOGON || id == IDC_AUTOMATIC_START) && Checked(IDC_WINDOWS_LOGON))
            SetChecked(IDC_AUTOMATIC_START, true);
        else if (id == IDC_CLOSE_STATUS)
            EnableTimeout();
    }

    bool Store() override
    {
        DWORD timeout = 0;
        if (Checked(IDC_CLOSE_STATUS) && !TakeNumber(IDC_STATUS_SECONDS, timeout))
            return false;
        m_settings.statusTimeout = timeout;
        m_settings.useWindowsLogon = Checked(IDC_WINDOWS_LOGON);
        m_settings.startType =
            Checked(IDC_AUTOMATIC_START) || m_settings.useWindowsLogon ? SERVICE_AUTO_START : SERVICE_DEMAND_START;
        m_settings.searchList.clear();
        for (size_t index = 0; index < WorkstationSettings::kSearchGroups; ++index) {
            if (const std::string group(base::Trim(Text(IDC_SEARCH_GROUP_1 + index))); !group.empty())
                m_settings.searchList.push_back(group);
        }
        return true;
    }

    void EnableTimeout() const
    {
        const bool hasTimeout = Checked(IDC_CLOSE_STATUS);
        Enable({IDC_STATUS_SECONDS, IDC_STATUS_SECONDS_LABEL}, hasTimeout);
        if (hasTimeout && !Number(IDC_STATUS_SECONDS).value_or(0))
            SetNumber(IDC_STATUS_SECONDS, kProposedTimeout);
    }

    WorkstationSettings& m_settings;
};

class DesktopDialog : public SetupDialog {
public:
    explicit DesktopDialog(WorkstationSettings& settings) : SetupDialog(IDD_DESKTOP, true, {12}), m_settings(settings)
    {
    }

private:
    void Load() override
    {
        LimitText(IDC_GROUP_NAME, VEV_NAME_SIZE - 1);
        SetText(IDC_GROUP_NAME, m_settings.programGroup);
        SetChecked(IDC_CREATE_GROUP, m_settings.createProgramGroup);
        SetChecked(IDC_DOS_SUPPORT, m_settings.dosSupport);
        OnControl(IDC_CREATE_GROUP, BN_CLICKED);
    }

    void OnControl(int id, int) override
    {
        if (id == IDC_CREATE_GROUP)
            Enable({IDC_GROUP_NAME}, Checked(id));
    }

    bool Store() override
    {
        m_settings.programGroup = base::Trim(Text(IDC_GROUP_NAME));
        m_settings.createProgramGroup = Checked(IDC_CREATE_GROUP);
        m_settings.dosSupport = Checked(IDC_DOS_SUPPORT);
        return true;
    }

    WorkstationSettings& m_settings;
};

} // namespace

int EditWorkstationSettings(HWND owner, bool setupMode, WorkstationSettings& settings)
{
    const int result = WorkstationDialog(setupMode, settings).Run(owner);
    return result == IDOK && setupMode ? DesktopDialog(settings).Run(owner) : result;
}

} // namespace setup
