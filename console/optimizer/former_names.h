// The names that users had before they were renamed. A mailbox keeps such a name.
#pragma once

#include "console/optimizer/session.h"

#include <atomic>
#include <map>
#include <string>

namespace optimizer {

/// The directory notes only the last of a user's former names, and an old server not even that.
class FormerNames {
public:
    /// Asks about every user of the directory, because renaming can move a user anywhere.
    VEV_STATUS Read(Session& session, const std::atomic<bool>& cancelled);

    /// Why a name that is gone may have been that of a user who still exists, as a line of the report. Empty once that
    /// is ruled out.
    std::string DoubtAbout(const std::string& name) const;

private:
    VEV_STATUS ReadGroup(Session& session, const std::string& group, const std::atomic<bool>& cancelled);

    /// From the former name in plain capitals to the present one.
    std::map<std::string, std::string> m_renames;
    /// One whose server notes no former names; empty when there is none.
    std::string m_groupWithoutNotes;
};

} // namespace optimizer
