// Finds the nicknames that lead to an object, directly or by way of other nicknames.
#pragma once

#include "automation/client/name_space_driver.h"
#include "console/plugin/dvda_client.h"
#include "platform/base/strings.h"

#include <map>
#include <set>

namespace modules {

/// From each nickname to the name that it stands for.
using NicknameTargets = std::map<std::string, std::string, base::LessNoCase>;

std::vector<std::string> NicknamesLeadingTo(const std::string& target, const NicknameTargets& targets);

/// One search of the groups that match a pattern. It tells the user of the errors that it meets.
class NicknameSearch {
public:
    explicit NicknameSearch(std::string groupPattern) : m_groupPattern(std::move(groupPattern)) {}

    /// Walks the directory from the object that `name` has looked up.
    void SearchNicknames(const dirvale::CDirvaleNameSpaceDriver& name);
    /// False, with nothing found, when directory assistance fails.
    bool SearchNicknamesByDvda(console::CDvdaClient& client, const std::string& target);

    /// In a walk, each nickname is followed by those that point to it.
    const std::vector<std::string>& Found() const { return m_found; }
    /// Some server did not answer.
    bool MayBeIncomplete() const { return m_mayBeIncomplete; }

private:
    template <typename Driver>
    std::vector<std::string> ListCandidates(void (Driver::*bind)(std::string_view), const std::string& name);
    std::vector<std::string> CandidatesFor(const dirvale::CDirvaleNameSpaceDriver& name);
    void Follow(const std::string& nickname);

    std::string m_groupPattern;
    std::vector<std::string> m_found;
    std::set<std::string, base::LessNoCase> m_visited;
    bool m_mayBeIncomplete = false;
};

} // namespace modules
