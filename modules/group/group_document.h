// The connections through which a sheet or a dialog works on one group.
#pragma once

#include "automation/client/container_driver.h"
#include "automation/client/name_space_driver.h"
#include "modules/objects/object_messages.h"

namespace group {

using modules::Succeeded;

class CGroupDoc {
public:
    /// Reads a group. After a failure the container has the reason.
    bool Open(const std::string& name)
    {
        const base::WaitCursor wait;
        m_group.SetContainerName(name);
        m_read = m_group.ObjectErrorCode() == 0;
        m_master = m_group.ServerName();
        return m_read;
    }

    /// Not even an administrator may change a group that could be read only in part.
    bool MayChange() const { return m_read && m_group.IsAnAdministrator(); }

    dirvale::CDirvaleContainerDriver& Group() { return m_group; }
    dirvale::CDirvaleNameSpaceDriver& Name() { return m_name; }

    /// The server that holds the group.
    const std::string& Master() const { return m_master; }
    void SetMaster(std::string server) { m_master = std::move(server); }

    std::string GetErrorString() const { return m_group.ErrorString(); }

private:
    dirvale::CDirvaleContainerDriver m_group;
    dirvale::CDirvaleNameSpaceDriver m_name;
    std::string m_master;
    bool m_read = false;
};

} // namespace group
