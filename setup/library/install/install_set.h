// The files that describe an install set.
#pragma once

#include "platform/base/profile_file.h"
#include "setup/library/machine.h"

namespace setup {

/// What to copy where, the options and the program items.
inline base::ProfileFile SetupIni()
{
    return base::ProfileFile(SetupValue("IniPath") + "\\SETUP.INI");
}

/// The same file beside the running setup program, for use before the set has been staged.
inline base::ProfileFile CurrentSetupIni()
{
    return base::ProfileFile(".\\setup.ini");
}

/// The locations that the set offers.
inline base::ProfileFile LanguageIni()
{
    return base::ProfileFile(SetupValue("IniPath") + "\\language.ini");
}

/// The disks' labels and the items' names, in setup's language. `folderValue` names the value that holds the folder.
inline base::ProfileFile SetupDescriptions(const char* folderValue = "IniPath")
{
    return base::ProfileFile(SetupValue(folderValue) + "\\" + SetupLocation() + "\\setup.dsc");
}

inline int DiskCount(const base::ProfileFile& setupIni)
{
    return setupIni.Number("install", "disks", 1);
}

} // namespace setup
