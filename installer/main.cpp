// usage: install [/U] [/B] [/I] [/D:directory]
//
// Installs the Trevvo Console from its diskettes, or with /U removes it. Exits with 1 when that was not completed.
#include "installer/wizard/install_app.h"

int WINAPI WinMain(HINSTANCE, HINSTANCE, char* arguments, int show)
{
    return installer::CInstallApp(arguments).RunProgram(show);
}
