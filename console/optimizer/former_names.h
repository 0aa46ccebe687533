// The names that users had before they were renamed. A mailbox keeps such a name.
#pragma once

#include "console/optimizer/session.h"

#include <atomic>
#include <map>
#include <string>
#include <vector>

namespace optimizer {

/// Each group is read once, when it is first needed.
class FormerNames {
public:
    explicit FormerNames(const std::atomic<bool>& cancelled) : m_cancelled(cancelled) {}

    /// Looks among the users of `groups` and of the name's own organization, because renaming can move a user. `user`
    /// stays empty when none of them had the name; after a failure that proves nothing.
    VEV_STATUS FindUser(Session& session, std::vector<std::string> groups, const std::string& name, std::string& user);

private:
    /// From the former name in plain capitals to the present one.
    using Renames = std::map<std::string, std::string>;

    VEV_STATUS ReadGroup(Session& session, const std::string& group, Renames& renames) const;

    const std::atomic<bool>& m_cancelled;
    std::map<std::string, Renames> m_groups;
};

} // namespace optimizer
