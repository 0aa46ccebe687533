#include "console/items/server_items.h"

#include "console/reading/name_parts.h"

namespace console {

CServerItem::CServerItem(CContainerItem& pattern, std::string name)
    : CContainerItem(pattern, {std::move(name), kServerType})
{
}

std::string CServerItem::GetDisplayName() const
{
    return FirstPart(GetName());
}

void CServerItem::StartEnumeration()
{
    StartWorker([server = GetDisplayName()](Reading& reading) { return ServiceEnumThread(server, reading); },
                THREAD_PRIORITY_NORMAL);
}

CSvrPatternItem::CSvrPatternItem(CContainerItem& root, std::string text)
    : CPatternItem(root, kServerPatternType, std::move(text))
{
}

std::string CSvrPatternItem::Pattern() const
{
    return GetName() + '@' + kServersOrganization;
}

std::string CSvrPatternItem::GetTypeDescription() const
{
    return appfw::LoadText(IDS_SERVER_PATTERN);
}

UINT CSvrPatternItem::GetContextMenuId() const
{
    return IDR_SERVER_PATTERN_MENU;
}

std::unique_ptr<CDirvaleItem> CSvrPatternItem::MakeChild(Member member)
{
    return std::make_unique<CServerItem>(*this, std::move(member.name));
}

CSvrRootItem::CSvrRootItem(Surroundings& surroundings)
    : CRootItem(surroundings, kServersRootType, IDS_SERVERS_ROOT, "ServerSearchPatterns")
{
}

bool CSvrRootItem::IsValidPattern(std::string_view text) const
{
    return text.find('@') == text.npos && text.find(kWildcard) != text.npos;
}

std::unique_ptr<CDirvaleItem> CSvrRootItem::MakeChild(Member member)
{
    return std::make_unique<CSvrPatternItem>(*this, std::move(member.name));
}

} // namespace console
