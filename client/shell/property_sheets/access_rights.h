// The access rights list of a file or directory, while the pages of one sheet edit it.
#pragma once

#include "client/shell/property_sheets/network_object.h"
#include "orvex/files.h"

#include <memory>

namespace shell {

class AccessRights {
public:
    /// Null when the list cannot be read.
    static std::shared_ptr<AccessRights> Read(const NetworkObject& object);

    /// Its names are in the PC code page.
    VEV_ACCESS_RIGHTS_LIST list{};
    /// Whether the next Write also gives the list to everything below the directory.
    bool copyBelow = false;

    bool IsOfFile() const { return m_object.kind == NetworkObject::Kind::File; }
    /// An old drive keeps only the further entries.
    bool IsOnOldDrive() const { return m_isOnOldDrive; }
    bool MayEdit() const { return m_mayEdit; }

    /// Does nothing unless the list has changed or is to be copied. What has failed is tried again by the next call.
    uint32_t Write();
    /// Whether the copy broke off, so that some of what is below may have the list already.
    bool IsPartlyCopied() const { return m_isPartlyCopied; }

private:
    NetworkObject m_object;
    /// Nothing while it is not known, as after a write that failed: perhaps only its answer was lost.
    std::optional<VEV_ACCESS_RIGHTS_LIST> m_stored;
    bool m_isPartlyCopied = false;
    bool m_isOnOldDrive = false;
    bool m_mayEdit = false;
};

/// The text that stands for a name of the list.
std::string ShownName(const char (&name)[VEV_NAME_SIZE]);

/// An entry without rights for what the user has typed, with its type and the directory's spelling. Nothing unless it
/// is the full name of a user or a list, or a pattern for a group or an organization.
std::optional<VEV_RIGHTS_ENTRY> EntryFor(const std::string& typed);

} // namespace shell
