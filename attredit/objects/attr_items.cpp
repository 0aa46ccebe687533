#include "attredit/objects/attr_items.h"

#include "attredit/objects/stored_value.h"
#include "platform/base/wait_cursor.h"

namespace attredit {

const CAttrAttributeItem* AttributeCache::AddCachedAttribute(CAttrAttributeItem item)
{
    const auto [entry, isNew] = m_items.try_emplace({item.key.vendor, item.key.number}, item);
    return isNew ? &entry->second : nullptr;
}

const CAttrAttributeItem* AttributeCache::LookupCachedAttribute(int32_t vendor, int32_t number) const
{
    const auto entry = m_items.find({vendor, number});
    return entry == m_items.end() ? nullptr : &entry->second;
}

CAttrCollectionItem::CAttrCollectionItem(CAttrObject& object, dirvale::ViewEntry collection)
    : m_object(object), m_collection(std::move(collection)), m_hasAttributes(Enter() && object.ReadNextAttribute())
{
}

bool CAttrCollectionItem::Enter() const
{
    m_object.SetCurrentCollectionKey(m_collection.key);
    return m_object.PositionAttributeAtStart();
}

std::vector<const CAttrAttributeItem*> CAttrCollectionItem::Expand(AttributeCache& cache) const
{
    const base::WaitCursor waiting;
    std::vector<const CAttrAttributeItem*> children;
    if (!Enter()) {
        if (const int32_t code = m_object.GetErrorCode(); code && code != VEV_ATTR_NOT_FOUND)
            throw ErrorOf(m_object);
        return children;
    }
    while (const auto key = m_object.ReadNextAttribute()) {
        m_object.GetAttribute({"", key->vendor, key->number});
        if (const auto* item = cache.AddCachedAttribute({*key, m_object.GetAttributeType()}))
            children.push_back(item);
    }
    return children;
}

std::vector<CAttrCollectionItem> LoadCollections(CAttrObject& object)
{
    const base::WaitCursor waiting;
    std::vector<CAttrCollectionItem> collections;
    if (object.PositionCollectionAtStart()) {
        while (const auto collection = object.ReadNextCollection())
            collections.emplace_back(object, *collection);
    } else if (object.GetErrorCode()) {
        throw ErrorOf(object);
    }
    return collections;
}

} // namespace attredit
