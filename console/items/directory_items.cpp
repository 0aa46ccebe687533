/*
 * Gives each level of the directory tree its way to read and its kind of child. The root makes
 * patterns, a pattern lists organizations, an organization lists groups, and a group lists
 * members, for which the base class's MakeChild is enough. A group reads through a CDvdaClient
 * when it has one.
 */
#include "console/items/directory_items.h"

#include "console/resources/resource.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace console {

CGroupItem::CGroupItem(CContainerItem& organization, std::string name)
    : CContainerItem(organization, {std::move(name), kGroupType})
{
}

void CGroupItem::SetSource(int32_t memberTypes, std::shared_ptr<CDvdaClient> client, bool keepsMembers)
{
    // The group is then left wholly as it is: a different client is not taken over either.
    if (IsRead() && memberTypes == m_nChildTypes && keepsMembers)
        return;
    // Needs the old values, so it comes before the assignments below.
    if (memberTypes != m_nChildTypes || client != m_pDvdaClient)
        MarkUnread();
    m_nChildTypes = memberTypes;
    m_pDvdaClient = std::move(client);
}

void CGroupItem::StartEnumeration()
{
    if (!m_pDvdaClient)
        return ReadDirectory(m_nChildTypes);
    // The lambda holds its own share of the client, so SetSource can replace m_pDvdaClient while
    // the worker still reads.
    StartWorker([query = Query(m_nChildTypes), client = m_pDvdaClient](Reading& reading) {
        return PatternEnumThread(query, *client, reading);
    });
}

COrganizationItem::COrganizationItem(CContainerItem& pattern, std::string name)
    : CContainerItem(pattern, {std::move(name), kOrganizationType})
{
}

void COrganizationItem::StartEnumeration()
{
    ReadDirectory(kGroupType);
}

std::unique_ptr<CDirvaleItem> COrganizationItem::MakeChild(Member member)
{
    // Only the name is passed on; CGroupItem sets its type itself.
    return std::make_unique<CGroupItem>(*this, std::move(member.name));
}

CDvPatternItem::CDvPatternItem(CContainerItem& root, std::string text)
    : CPatternItem(root, kDirectoryPatternType, std::move(text))
{
}

std::string CDvPatternItem::GetTypeDescription() const
{
    return appfw::LoadText(IDS_DIRECTORY_PATTERN);
}

UINT CDvPatternItem::GetContextMenuId() const
{
    return IDR_DIRECTORY_PATTERN_MENU;
}

void CDvPatternItem::StartEnumeration()
{
    ReadDirectory(kOrganizationType);
}

std::unique_ptr<CDirvaleItem> CDvPatternItem::MakeChild(Member member)
{
    return std::make_unique<COrganizationItem>(*this, std::move(member.name));
}

CDvRootItem::CDvRootItem(Surroundings& surroundings)
    : CRootItem(surroundings, kDirectoryRootType, IDS_DIRECTORY_ROOT, "SearchPatterns")
{
}

bool CDvRootItem::IsValidPattern(std::string_view text) const
{
    constexpr size_t kMostParts = 3;
    // "a@b@c" gives three parts and passes, "a@b@c@d" gives four and fails.
    const auto parts = base::Split(text, '@');
    return parts.size() <= kMostParts && std::ranges::none_of(parts, &std::string_view::empty);
}

std::unique_ptr<CDirvaleItem> CDvRootItem::MakeChild(Member member)
{
    return std::make_unique<CDvPatternItem>(*this, std::move(member.name));
}

} // namespace console
