/*
 * Keeps an item's children and the flag that tells whether they are complete. Enumerate goes
 * through StartEnumeration to a worker or to Complete. What a worker finds lands in OnEnumDone or
 * OnEnumError, and AddChild turns each Member into an item through the virtual MakeChild.
 */
#include "console/items/container_item.h"

#include <algorithm>

namespace console {

CContainerItem::~CContainerItem()
{
    DiscardChildren();
}

void CContainerItem::Enumerate()
{
    if (m_bRead)
        return Around().enumerations.Announce(*this, WM_ENUM_CURRENT);
    DiscardChildren();
    StartEnumeration();
}

void CContainerItem::DiscardChildren()
{
    Around().enumerations.Forget(*this);
    m_bRead = false;
    // Closing a child's sheet lets other code run, which must find the list in order.
    const CDirvaleItemList gone = std::exchange(m_children, {});
}

void CContainerItem::RemoveChild(const CDirvaleItem& child)
{
    const auto found = std::ranges::find(m_children, &child, &std::unique_ptr<CDirvaleItem>::get);
    if (found == m_children.end())
        return;
    // Holds the child until the list is in order again; it is destroyed on return, after the
    // erase.
    const auto gone = std::move(*found);
    m_children.erase(found);
}

std::unique_ptr<CDirvaleItem> CContainerItem::MakeChild(Member member)
{
    return std::make_unique<CDirvaleItem>(*this, std::move(member));
}

CDirvaleItem& CContainerItem::AddChild(Member member)
{
    return *m_children.emplace_back(MakeChild(std::move(member)));
}

void CContainerItem::OnEnumDone(std::vector<Member> members)
{
    for (Member& member : members)
        AddChild(std::move(member));
    m_bRead = true;
}

void CContainerItem::OnEnumError(std::vector<Member> members)
{
    // OnEnumDone sets m_bRead, so the mark is taken back after it, not before.
    OnEnumDone(std::move(members));
    MarkUnread();
}

void CContainerItem::Complete(const std::vector<std::string>& names)
{
    for (const std::string& name : names)
        AddChild({name});
    m_bRead = true;
    Around().enumerations.Announce(*this, WM_ENUM_DONE);
}

void CContainerItem::StartWorker(Reader reader, int priority)
{
    Around().enumerations.Start(*this, std::move(reader), priority);
}

void CContainerItem::ReadDirectory(int32_t childTypes)
{
    // The query is put together here, on the calling thread, and the worker gets it instead of
    // this item.
    StartWorker([query = Query(childTypes)](Reading& reading) { return ContainerEnumThread(query, reading); });
}

} // namespace console
