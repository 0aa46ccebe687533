// An item with children, which it reads in the background.
#pragma once

#include "console/items/dirvale_item.h"
#include "console/reading/readers.h"

namespace console {

using CDirvaleItemList = std::vector<std::unique_ptr<CDirvaleItem>>;

class CContainerItem : public CDirvaleItem {
public:
    ~CContainerItem() override;

    const CDirvaleItemList& GetChildList() const { return m_children; }
    /// Whether its children are containers, and so have nodes in the tree.
    virtual bool IsBranch() const { return true; }
    /// The search pattern under which it stands.
    virtual std::string Pattern() const { return Parent()->Pattern(); }
    virtual bool ReadsThroughDvda() const { return false; }

    /// Whether the children are complete.
    bool IsRead() const { return m_bRead; }
    bool IsReading() const { return Around().enumerations.IsReading(*this); }

    /// Has the main window told when the children are there. Unless they are read already, those that it has are
    /// destroyed, and a read that is under way starts over.
    void Enumerate();
    void StopEnumeration() { Around().enumerations.Stop(*this); }
    /// Takes what a worker has found.
    void OnEnumDone(std::vector<Member> members);
    /// Takes what a worker found before it failed. The next Enumerate reads again.
    void OnEnumError(std::vector<Member> members);

    /// The children stay until the next Enumerate.
    void MarkUnread() { m_bRead = false; }
    void DiscardChildren();
    void RemoveChild(const CDirvaleItem& child);

    /// Its node, which the tree keeps up to date; null while it has none.
    HTREEITEM TreeItem() const { return m_hTreeItem; }
    void SetTreeItem(HTREEITEM node) { m_hTreeItem = node; }
    /// Whether the node is to be expanded when the children have come.
    bool IsExpandPending() const { return m_bExpandPending; }
    void SetExpandPending(bool pending) { m_bExpandPending = pending; }

protected:
    using CDirvaleItem::CDirvaleItem;

    /// Calls StartWorker or Complete.
    virtual void StartEnumeration() = 0;
    virtual std::unique_ptr<CDirvaleItem> MakeChild(Member member);

    void StartWorker(Reader reader, int priority = THREAD_PRIORITY_BELOW_NORMAL);
    /// Starts a worker that lists the directory.
    void ReadDirectory(int32_t childTypes);
    ContainerQuery Query(int32_t childTypes) const { return {Type(), GetName(), Pattern(), childTypes}; }
    /// For children that are known without reading.
    void Complete(const std::vector<std::string>& names);
    CDirvaleItem& AddChild(Member member);

private:
    CDirvaleItemList m_children;
    bool m_bRead = false;
    HTREEITEM m_hTreeItem = nullptr;
    bool m_bExpandPending = false;
};

} // namespace console
