#include "attredit/objects/name_lookup.h"

#include "automation/client/container_driver.h"
#include "automation/client/list_driver.h"
#include "automation/client/name_space_driver.h"
#include "automation/client/nickname_driver.h"
#include "orvex/directory_listing.h"

#include <set>

namespace attredit {
namespace {

using namespace dirvale;

void Check(const auto& driver)
{
    if (const int32_t code = driver.ObjectErrorCode())
        throw DirectoryError(code, driver.ErrorString());
}

FoundName LookUp(CDirvaleNameSpaceDriver& names, const std::string& name)
{
    names.SetASCIIName(name);
    Check(names);
    return {names.FormattedName(), names.ObjectType()};
}

FoundName LookUpThroughNickname(CDirvaleNameSpaceDriver& names, const std::string& name)
{
    FoundName found = LookUp(names, name);
    if (found.type != kNickname)
        return found;
    CDirvaleNickNameDriver nickname;
    nickname.SetNickName(name);
    const std::string target = nickname.ResolvedName();
    if (target.empty())
        Check(nickname);
    return LookUp(names, target);
}

class TargetSearch {
public:
    TargetSearch(ClassCode type, TextSink onTarget, TextSink onFailure)
        : m_type(type), m_onTarget(std::move(onTarget)), m_onFailure(std::move(onFailure))
    {
    }

    bool AddTargets(const std::string& name)
    {
        FoundName found;
        try {
            found = LookUpThroughNickname(m_names, name);
        } catch (const DirectoryError& error) {
            m_onFailure(error.what());
            return false;
        }
        // Lists may hold each other.
        if (m_seen.insert(found.name).second)
            Expand(found);
        return true;
    }

private:
    void Expand(const FoundName& found)
    {
        if (found.type == m_type)
            return m_onTarget(found.name);
        switch (found.type) {
        case kList:
            return AddListMembers(found.name);
        case kGroup:
            return AddItems(found.name, "");
        case kOrganization:
            return AddMembers(found.name, "", kGroup);
        case kOrganizationPattern:
        case kGroupPattern:
        case kItemPattern:
            return AddMatches(found.name);
        }
    }

    void AddMatches(const std::string& pattern)
    {
        m_names.SetBreakName(pattern);
        const std::string item = m_names.ItemName(), group = m_names.GroupName();
        const std::string organization = m_names.OrganizationName();
        if (!item.empty())
            AddItems(organization, item + '@' + group);
        else
            AddMembers(organization, group, group.empty() ? m_type : kGroup);
    }

    void AddItems(const std::string& container, const std::string& pattern)
    {
        if (m_type != kGroup && m_type != kOrganization)
            AddMembers(container, pattern, m_type);
    }

    void AddMembers(const std::string& name, const std::string& pattern, ClassCode type)
    {
        CDirvaleContainerDriver container;
        container.SetContainerName(name);
        container.SetMatchString(pattern);
        container.SetReadMemberType(type);
        Walk(container);
    }

    void AddListMembers(const std::string& name)
    {
        CDirvaleListDriver list;
        list.SetListName(name);
        list.SetReadMemberType(kUnknownClass);
        Walk(list);
    }

    void Walk(auto& holder)
    {
        if (holder.PositionMemberAtStart()) {
            while (const auto member = holder.ReadNextMember())
                AddTargets(std::string(orvex::WithoutRemark(member->name)));
        }
        if (const int32_t code = holder.ObjectErrorCode(); code && code != VEV_DV_NO_MORE)
            m_onFailure(holder.ErrorString());
    }

    ClassCode m_type;
    TextSink m_onTarget;
    TextSink m_onFailure;
    CDirvaleNameSpaceDriver m_names;
    std::set<std::string, base::LessNoCase> m_seen;
};

} // namespace

FoundName LookUpName(const std::string& name)
{
    CDirvaleNameSpaceDriver names;
    return LookUpThroughNickname(names, name);
}

bool FindTargets(const std::string& name, ClassCode type, TextSink onTarget, TextSink onFailure)
{
    return TargetSearch(type, std::move(onTarget), std::move(onFailure)).AddTargets(name);
}

} // namespace attredit
