/*
 * Lets a script load an attribute view file and walk down through it, from filters to their
 * collections to their attributes. Each step takes an index, counted within a parent that is named
 * by its key: the key from GetFilter goes into GetCollectionByFilterId, and both keys go into
 * GetAttributesByIds. The view belongs to App(), not to the object, so a path set through one
 * object changes what the others show.
 */
#include "automation/server/objects/attribute_view.h"

#include "automation/server/application.h"

namespace ole {

using Self = CAttrViewDefinition;

const DispatchTable& CAttrViewDefinition::Members() const
{
    static const DispatchTable kTable{
        IAttrViewDefinition,
        {
            Property(
                "PathnameToFile", [](Self&) { return App().AttributeView().Path(); },
                [](Self&, const std::string& path) { App().AttributeView().Load(path); }),
            Property(
                "Author", [](Self&) { return App().AttributeView().Author(); }, [](Self&, const std::string&) {}),
            Method("GetFilter", &Self::GetFilter),
            Method("GetCollectionByFilterId", &Self::GetCollectionByFilterId),
            Method("GetAttributesByIds", &Self::GetAttributesByIds),
        }};
    return kTable;
}

bool CAttrViewDefinition::GetFilter(int16_t index, int32_t& key, TextBuffer name)
{
    const FilterPtr filter = App().AttributeView().FilterAt(index);
    name.Assign(filter ? base::TextIn(filter->Record().name) : "");
    // Past the last filter the name is emptied, but the caller's key keeps its old value.
    if (filter)
        key = filter->Record().index;
    return filter != nullptr;
}

bool CAttrViewDefinition::GetCollectionByFilterId(int16_t index, int32_t filterKey, int32_t& key, TextBuffer name)
{
    const FilterPtr filter = App().AttributeView().FindFilterByKey(filterKey);
    return DeliverCollection(filter ? filter->CollectionAt(index) : nullptr, name, key);
}

bool CAttrViewDefinition::GetAttributesByIds(int16_t index, int32_t filterKey, int32_t collectionKey, int32_t& vendor,
                                             int32_t& number, TextBuffer name)
{
    const FilterPtr filter = App().AttributeView().FindFilterByKey(filterKey);
    CViewCollection* collection = filter ? filter->FindCollectionByKey(collectionKey) : nullptr;
    return DeliverAttribute(collection ? collection->AttributeAt(index) : nullptr, name, vendor, number);
}

} // namespace ole
