// The ORVEX.INI of the home directory, which carries the settings across an upgrade. It has a syntax of its own, and
// nothing to do with the file of that name in the Windows directory.
#pragma once

#include "setup/library/setting.h"

namespace setup {

struct VEV_INI_KEY {
    const char* name;
    SettingField field;
    size_t size = sizeof(DWORD); ///< of a text or list, with its terminators
    int radix = 10;
};

struct VEV_INI_SECTION {
    const char* name;
    std::vector<VEV_INI_KEY> keys;
};

using IniSections = std::vector<VEV_INI_SECTION>;

std::string GetIniFilePath();

/// Sets the fields that the file names; false when it is empty or cannot be read.
bool ReadIniFile(const std::string& path, const IniSections& sections);
/// Appends to the file; a failure leaves it as it was.
bool WriteIniFile(const std::string& path, const IniSections& sections);

/// Reads the home directory's file, or else the install set's.
void ReadSavedSettings(const IniSections& sections);

} // namespace setup
