// The directory tree: its root, patterns, organizations and groups.
#pragma once

#include "console/items/pattern_items.h"

namespace console {

class CGroupItem : public CContainerItem {
public:
    CGroupItem(CContainerItem& organization, std::string name);

    bool IsBranch() const override { return false; }
    bool ReadsThroughDvda() const override { return m_pDvdaClient != nullptr; }

    /// Which members to read, and through which client; null means from the directory. A change makes it unread.
    void SetSource(int32_t memberTypes, std::shared_ptr<CDvdaClient> client);
    /// Asks the user for another server, and answers whether the group went there.
    bool MoveGroup() { return Change(&CTypeItem::MoveDirvaleGroup); }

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
