#include "modules/objects/group_creation.h"

#include "orvex/directory.h"
#include "platform/base/wait_cursor.h"

namespace modules {

GroupCreation::Outcome GroupCreation::Create(const std::string& group, const std::string& server)
{
    const base::WaitCursor wait;
    if (!HasBegun(group)) {
        m_begun.clear();
        m_container.SetContainerName(group);
        if (m_container.ObjectExists() && m_container.ContainerType() == dirvale::kGroup)
            return Outcome::GroupExists;
        // A pattern or an organization can be bound too.
        if (m_container.ObjectErrorCode() == VEV_OK)
            m_container.SetObjectErrorCode(VEV_DV_BAD_GROUP_NAME);
        if (m_container.ObjectErrorCode() != VEV_DV_NO_SUCH_GROUP || !m_container.New())
            return Outcome::Failed;
        m_begun = group;
    }
    m_container.SetServerName(server);
    return !m_container.ObjectErrorCode() && m_container.CommitChanges() ? Outcome::Created : Outcome::Failed;
}

} // namespace modules
