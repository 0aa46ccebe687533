// The files and folders that this run of setup is to install, in the order of the install set.
#pragma once

#include "setup/library/setting.h"

namespace setup {

struct VEV_INSTALL_ITEM {
    std::string source;
    std::string destination;
    /// Where the file waits until all have been copied. No two destinations share one.
    std::string temporary;
    int disk;
};

struct InstallList {
    std::vector<VEV_INSTALL_ITEM> files;
    Strings folders;
    /// The files of the system directory that an old server removes with itself, in upper case.
    Strings keptForServer;
    /// Each section is followed by its variants for these.
    Strings locations;

    void AddSection(const std::string& section);
    /// Asks about each optional component, and adds those that the user wants.
    void OfferOptions(HWND owner);
    /// The client's folder, its resource folders and the listed ones.
    void CreateFolders() const;
};

InstallList& TheInstallList();

/// The order in which folders can be removed.
Strings DeepestFirst(Strings folders);

/// The workstation's section of system files.
constexpr char kWorkstationSection[] = "ws1";

} // namespace setup
