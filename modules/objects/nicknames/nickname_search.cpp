#include "modules/objects/nicknames/nickname_search.h"

#include "automation/client/list_driver.h"
#include "automation/client/nickname_driver.h"
#include "automation/client/service_driver.h"
#include "automation/client/user_driver.h"
#include "orvex/directory.h"
#include "platform/appfw/message_box.h"

namespace modules {
namespace {

using namespace dirvale;

bool LeadsTo(std::string_view nickname, std::string_view target, const NicknameTargets& targets)
{
    // A chain with more links than there are nicknames is a ring.
    auto link = targets.find(nickname);
    for (size_t steps = 0; link != targets.end() && steps < targets.size(); ++steps) {
        if (base::EqualsNoCase(link->second, target))
            return true;
        link = targets.find(link->second);
    }
    return false;
}

/// The directory lists nicknames by a short hash of their target, which other names share.
bool PointsElsewhere(const std::string& candidate, const CDirvaleNameSpaceDriver& target)
{
    CDirvaleNickNameDriver nickname;
    nickname.SetNickName(candidate);
    if (nickname.ObjectErrorCode())
        return false;
    CDirvaleNameSpaceDriver resolved;
    resolved.SetASCIIName(nickname.ResolvedName());
    return resolved.ObjectErrorCode() == VEV_DV_NOT_FOUND ||
           (!resolved.ObjectErrorCode() && !base::EqualsNoCase(resolved.FormattedName(), target.FormattedName()));
}

} // namespace

std::vector<std::string> NicknamesLeadingTo(const std::string& target, const NicknameTargets& targets)
{
    std::vector<std::string> nicknames;
    for (const auto& [nickname, next] : targets) {
        if (!base::EqualsNoCase(nickname, target) && LeadsTo(nickname, target, targets))
            nicknames.push_back(nickname);
    }
    return nicknames;
}

bool NicknameSearch::SearchNicknamesByDvda(console::CDvdaClient& client, const std::string& target)
{
    NicknameTargets targets;
    const std::string pattern = (m_groupPattern.starts_with('@') ? "*" : "*@") + m_groupPattern;
    const bool answered = client.Search(pattern, console::kNicknameType, [&](const auto& match) {
        targets[match.name] = match.description;
        return true;
    });
    if (answered)
        m_found = NicknamesLeadingTo(target, targets);
    return answered;
}

void NicknameSearch::SearchNicknames(const CDirvaleNameSpaceDriver& name)
{
    m_visited.insert(name.ASCIIName());
    for (const std::string& candidate : CandidatesFor(name)) {
        if (!m_visited.contains(candidate) && !PointsElsewhere(candidate, name))
            Follow(candidate);
    }
}

void NicknameSearch::Follow(const std::string& nickname)
{
    m_found.push_back(nickname);
    CDirvaleNameSpaceDriver name;
    name.SetASCIIName(nickname);
    if (name.ObjectErrorCode())
        appfw::ShowMessage(name.ErrorString());
    else
        SearchNicknames(name);
}

template <typename Driver>
std::vector<std::string> NicknameSearch::ListCandidates(void (Driver::*bind)(std::string_view), const std::string& name)
{
    std::vector<std::string> candidates;
    Driver object;
    (object.*bind)(name);
    if (!object.ObjectErrorCode()) {
        object.PositionNickNameAtStart();
        object.SetSearchPattern(m_groupPattern);
        while (const auto nickname = object.ReadNextNickName())
            candidates.push_back(*nickname);
    }

    const int32_t ending = object.ObjectErrorCode();
    if (ending == VEV_DV_NO_MATCH)
        m_mayBeIncomplete = true;
    else if (ending != VEV_OK && ending != VEV_DV_NO_MORE)
        appfw::ShowMessage(object.ErrorString(), MB_ICONEXCLAMATION);
    return candidates;
}

std::vector<std::string> NicknameSearch::CandidatesFor(const CDirvaleNameSpaceDriver& name)
{
    switch (name.ObjectType()) {
    case kUser:
        return ListCandidates(&CDirvaleUserDriver::SetUserName, name.ASCIIName());
    case kList:
        return ListCandidates(&CDirvaleListDriver::SetListName, name.ASCIIName());
    case kNickname:
        return ListCandidates(&CDirvaleNickNameDriver::SetNickName, name.ASCIIName());
    case kService:
        return ListCandidates(&CDirvaleServiceDriver::SetServiceName, name.ASCIIName());
    default:
        return {};
    }
}

} // namespace modules
