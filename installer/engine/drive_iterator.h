#pragma once

#include "installer/engine/install_path.h"

#include <windows.h>

namespace installer {

/// Walks the drives from A to Z. It starts before the first, and stays where it is when a search finds nothing.
class CDriveIterator {
public:
    char GetLetter() const { return 'A' + m_index; }
    CInstallPath GetRootPath() const { return CInstallPath(std::string{GetLetter(), ':', '\\'}); }
    UINT GetType() const { return GetDriveTypeA(GetRootPath().c_str()); }

    bool Next();
    bool NextOfType(UINT type);
    bool FindFixed() { return NextOfType(DRIVE_FIXED); }

private:
    int m_index = -1;
};

} // namespace installer
