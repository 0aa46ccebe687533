#include "orvex/setup.h"
#include "platform/base/files.h"
#include "setup/library/areas/area.h"
#include "setup/library/install/install_list.h"
#include "setup/library/machine.h"
#include "setup/library/registry/services.h"

using namespace setup;

int WINAPI VevSetupIfsGetConfig(HWND, BOOL, BOOL setupMode, BOOL, BOOL* fromIni)
{
    return base::Guarded(IDCANCEL, [&] {
        if (setupMode)
            TheInstallList().AddSection(IsWindowsNt31() ? "ifs31" : "ifs");
        if (fromIni)
            *fromIni = FALSE;
        return IDOK;
    });
}

int WINAPI VevSetupIfsSetConfig(BOOL)
{
    return Perform([] {
        RegisterDriver({kRedirectorService, SERVICE_FILE_SYSTEM_DRIVER, SERVICE_DEMAND_START,
                        base::JoinPath(ClientPath(), "drivers\\OrvexIFS.sys"), kRedirectorGroup, kTransportGroup});
        KeepService(kRedirectorService);
    });
}

int WINAPI VevSetupIfsUnload(BOOL keep)
{
    return Perform([&] {
        if (!IsUpgrade(keep))
            UnregisterDriver(kRedirectorService);
    });
}
