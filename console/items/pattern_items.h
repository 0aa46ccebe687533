// What the two trees have in common: a root, and under it the user's search patterns.
#pragma once

#include "console/items/container_item.h"

namespace console {

/// Its name is the pattern as the user typed it.
class CPatternItem : public CContainerItem {
public:
    /// Whether it is the wildcard that every root has.
    bool IsFixed() const;
    /// Its children must have been discarded.
    using CContainerItem::SetName;
    /// A pattern is nothing in the directory, so there is nothing to ask.
    void Delete(Done done) override
    {
        if (!IsFixed())
            done();
    }

protected:
    CPatternItem(CContainerItem& root, TypeId type, std::string text) : CContainerItem(root, {std::move(text), type}) {}
};

class CRootItem : public CContainerItem {
public:
    UINT GetContextMenuId() const override;

    virtual bool IsValidPattern(std::string_view text) const = 0;
    CPatternItem* FindPattern(const std::string& text) const;
    /// Checks nothing.
    void AddPattern(const std::string& text) { AddChild({text}); }
    /// Destroys it, and saves those that remain.
    void RemovePattern(const CDirvaleItem& pattern);
    void SavePatterns() const;

protected:
    /// `section` is where the user's settings keep the patterns.
    CRootItem(Surroundings& surroundings, TypeId type, UINT nameId, const char* section);

private:
    void StartEnumeration() override;

    std::string m_key;
};

} // namespace console
