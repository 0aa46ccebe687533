// An object's attributes, grouped into collections as the attribute view file has them.
#pragma once

#include "attredit/objects/attr_object.h"

#include <map>
#include <vector>

namespace attredit {

struct CAttrAttributeItem {
    AttributeKey key;
    ValueType type = kNoType;
};

/// The attributes of the collections that were expanded, by their numbers.
class AttributeCache {
public:
    /// Null, and the item is dropped, when its numbers are known already. The others stay in place until Clear.
    const CAttrAttributeItem* AddCachedAttribute(CAttrAttributeItem item);
    const CAttrAttributeItem* LookupCachedAttribute(int32_t vendor, int32_t number) const;
    void Clear() { m_items.clear(); }

private:
    std::map<std::pair<int32_t, int32_t>, CAttrAttributeItem> m_items;
};

class CAttrCollectionItem {
public:
    CAttrCollectionItem(CAttrObject& object, dirvale::ViewEntry collection);

    const std::string& Name() const { return m_collection.name; }
    bool HasChildren() const { return m_hasAttributes; }
    /// Its attributes, but for those that another collection has entered in the cache. Throws DirectoryError.
    std::vector<const CAttrAttributeItem*> Expand(AttributeCache& cache) const;

private:
    bool Enter() const;

    CAttrObject& m_object;
    dirvale::ViewEntry m_collection;
    bool m_hasAttributes;
};

/// Throws DirectoryError.
std::vector<CAttrCollectionItem> LoadCollections(CAttrObject& object);

} // namespace attredit
