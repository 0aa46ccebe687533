// The servers tree: its root, patterns and servers.
#pragma once

#include "console/items/pattern_items.h"

namespace console {

/// Its children are the services that it runs.
class CServerItem : public CContainerItem {
public:
    CServerItem(CContainerItem& pattern, std::string name);

    bool IsBranch() const override { return false; }
    std::string GetDisplayName() const override;

private:
    void StartEnumeration() override;
};

class CSvrPatternItem : public CPatternItem {
public:
    CSvrPatternItem(CContainerItem& root, std::string text);

    std::string Pattern() const override;
    std::string GetTypeDescription() const override;
    UINT GetContextMenuId() const override;

private:
    void StartEnumeration() override { ReadDirectory(kGroupType); }
    std::unique_ptr<CDirvaleItem> MakeChild(Member member) override;
};

class CSvrRootItem : public CRootItem {
public:
    explicit CSvrRootItem(Surroundings& surroundings);

    /// One part, with a wildcard in it.
    bool IsValidPattern(std::string_view text) const override;

private:
    std::unique_ptr<CDirvaleItem> MakeChild(Member member) override;
};

} // namespace console
