// Creates a group and, if it is the first of its organization, the organization with it.
#pragma once

#include "automation/client/container_driver.h"

namespace modules {

/// Keep it between tries: a creation takes several requests, and the next try goes on where one broke off.
class GroupCreation {
public:
    enum class Outcome {
        Created,
        GroupExists,
        Failed,
    };

    Outcome Create(const std::string& group, const std::string& server);
    /// Whether an earlier try may have left a part of this group in the directory.
    bool HasBegun(const std::string& group) const { return group == m_begun; }
    std::string ErrorString() const { return m_container.ErrorString(); }

private:
    dirvale::CDirvaleContainerDriver m_container;
    std::string m_begun;
};

} // namespace modules
