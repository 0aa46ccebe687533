#include "setup/library/areas/workstation/settings.h"

#include "orvex/client_common.h"
#include "orvex/setup.h"
#include "orvex/workstation_service.h"
#include "platform/base/trace.h"
#include "setup/library/areas/area.h"
#include "setup/library/desktop/autoexec.h"
#include "setup/library/install/install_list.h"
#include "setup/library/machine.h"
#include "setup/library/registry/keys.h"
#include "setup/library/registry/services.h"

namespace setup {
namespace {

constexpr const char* kEventSources[] = {"Application\\" VEV_EVENT_SOURCE, "System\\" VEV_EVENT_SOURCE,
                                         "System\\OrvexIFS"};

WorkstationSettings g_workstation;

} // namespace

SettingsKey WorkstationSettings::ServiceValues()
{
    return {ServiceKey(VEV_WORKSTATION_SERVICE), {{"Start", &startType}}};
}

SettingsKey WorkstationSettings::LoginValues()
{
    return {
        kLoginKey,
        {{"Groups", &searchList}, {"UseWindowsNtLogon", &useWindowsLogon}, {"StatusDialogTimeout", &statusTimeout}}};
}

SettingsKey WorkstationSettings::DosValues()
{
    return {kDosKey, {{"TolvInterrupt", &dosInterrupt}}};
}

void WorkstationSettings::ReadRegistry()
{
    ServiceValues().Read();
    LoginValues().Read();
    SettingsKey{kDesktopKey, {{"ProgmanGroup", &programGroup}}}.Read();
    DosValues().Read();
}

IniSections WorkstationSettings::InIniFile()
{
    return {{"wssvc",
             {{"clientstart", &startType},
              {"searchlist", &searchList, kSearchGroups * VEV_NAME_SIZE + 1},
              {"commonlogin", &useWindowsLogon},
              {"statusdialogtimeout", &statusTimeout}}},
            {"desktop", {{"ProgmanGroup", &programGroup, VEV_NAME_SIZE}}},
            {"vdd", {{.name = "TolvInterrupt", .field = &dosInterrupt, .radix = 16}}}};
}

void SaveWorkstationSettings(const std::string& iniPath)
{
    WorkstationSettings settings;
    settings.ReadRegistry();
    WriteIniFile(iniPath, settings.InIniFile());
}

} // namespace setup

using namespace setup;

int WINAPI VevSetupWsGetConfig(HWND owner, BOOL showDialogs, BOOL setupMode, BOOL fromRegistry, BOOL*)
{
    return base::Guarded(IDCANCEL, [&] {
        if (setupMode) {
            TheInstallList().AddSection(kWorkstationSection);
            if (!IsServerMachine())
                TheInstallList().AddSection("ws2");
        }
        if (fromRegistry)
            g_workstation.ReadRegistry();
        else
            ReadSavedSettings(g_workstation.InIniFile());
        if (fromRegistry && OpenMachineKey(kLoginKey)) {
            g_workstation.createProgramGroup = static_cast<bool>(OpenMachineKey(kDesktopKey));
            g_workstation.dosSupport = AutoexecNtHasRedirector();
        }
        g_workstation.previousProgramGroup = g_workstation.programGroup;
        return showDialogs ? EditWorkstationSettings(owner, setupMode, g_workstation) : IDOK;
    });
}

int WINAPI VevSetupWsSetConfig(BOOL full)
{
    base::Guarded([&] { RegisterWorkstation(g_workstation, full); });
    return 0;
}

int WINAPI VevSetupWsUnload(BOOL keep)
{
    return Perform([&] {
        UnregisterWorkstation(keep);
        for (const char* source : kEventSources)
            DeleteEventSource(source);
    });
}

BOOL WINAPI VevGetLoginSearchList(char* buffer, DWORD size)
{
    const VEV_REG_VALUE groups{"Groups", REG_MULTI_SZ, buffer, size};
    return RegistryReadSingleKey(HKEY_LOCAL_MACHINE, kLoginKey, &groups) == ERROR_SUCCESS;
}

LONG WINAPI VevSetupInitEventLog()
{
    return base::Guarded<LONG>(ERROR_NOT_ENOUGH_MEMORY, []() -> LONG {
        char folder[MAX_PATH];
        DWORD size = sizeof folder;
        GetOrvexResourcePath(folder, &size);
        const std::string messageFile = std::string(folder) + "\\orvexmsg.dll";
        base::Trace("$ ORVEX message file at %s.\r\n", messageFile.c_str());
        for (const char* source : kEventSources) {
            if (const LSTATUS error = CreateEventSource(source, messageFile))
                return error;
        }
        return ERROR_SUCCESS;
    });
}
