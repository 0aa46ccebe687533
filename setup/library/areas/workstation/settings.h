// The settings of the workstation service, the login and the desktop.
#pragma once

#include "orvex/types.h"
#include "setup/library/registry/settings_key.h"
#include "setup/library/saved_settings.h"

#include <winsvc.h>

namespace setup {

struct WorkstationSettings {
    static constexpr size_t kSearchGroups = 3;

    DWORD startType = SERVICE_AUTO_START;
    Strings searchList;
    DWORD useWindowsLogon = FALSE;
    DWORD statusTimeout = 0; ///< in seconds; with 0 the login's status window stays
    std::string programGroup = "ORVEX";
    DWORD dosInterrupt = 99;

    // These are not stored. An upgrade proposes what the installed client has.
    std::string previousProgramGroup;
    bool createProgramGroup = true;
    bool dosSupport = true;

    SettingsKey ServiceValues();
    SettingsKey LoginValues();
    SettingsKey DosValues();
    void ReadRegistry();
    IniSections InIniFile();
};

/// Returns IDOK or IDCANCEL. In setup mode the desktop's dialog follows the workstation's.
int EditWorkstationSettings(HWND owner, bool setupMode, WorkstationSettings& settings);

void RegisterWorkstation(WorkstationSettings& settings, bool full);
void UnregisterWorkstation(bool keepProgramGroup);

} // namespace setup
