// The directory tree: its root, patterns, organizations and groups.
#pragma once

#include "console/items/pattern_items.h"

namespace console {

class CGroupItem : public CContainerItem {
public:
    CGroupItem(CContainerItem& organization, std::string name);

    bool IsBranch() const override { return false; }
    bool ReadsThroughDvda() const override { return m_pDvdaClient != nullptr; }

    /// Which members to read, and through which client; null means from the directory. A change makes it unread, unless
    /// only the client changes and `keepsMembers` is set.
    void SetSource(int32_t memberTypes, std::shared_ptr<CDvdaClient> client, bool keepsMembers);
    /// Asks the user for another server. `done` is called when the group went there.
    void MoveGroup(Done done) { Change(&CTypeItem::MoveDirvaleGroup, std::move(done)); }

private:
    void StartEnumeration() override;

    int32_t m_nChildTypes = kAllMemberTypes;
    std::shared_ptr<CDvdaClient> m_pDvdaClient;
};

class COrganizationItem : public CContainerItem {
public:
    COrganizationItem(CContainerItem& pattern, std::string name);

private:
    void StartEnumeration() override;
    std::unique_ptr<CDirvaleItem> MakeChild(Member member) override;
};

class CDvPatternItem : public CPatternItem {
public:
    CDvPatternItem(CContainerItem& root, std::string text);

    std::string Pattern() const override { return GetName(); }
    std::string GetTypeDescription() const override;
    UINT GetContextMenuId() const override;

private:
    void StartEnumeration() override;
    std::unique_ptr<CDirvaleItem> MakeChild(Member member) override;
};

class CDvRootItem : public CRootItem {
public:
    explicit CDvRootItem(Surroundings& surroundings);

    /// One to three parts, none of them empty.
    bool IsValidPattern(std::string_view text) const override;

private:
    std::unique_ptr<CDirvaleItem> MakeChild(Member member) override;
};

} // namespace console
