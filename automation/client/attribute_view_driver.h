// The wrapper of Dirvale.AttributeView.
#pragma once

#include "automation/client/object_driver.h"

namespace dirvale {

/// One view serves the whole process. Indexes start at 0.
class CAttrViewDefinitionDriver : public appfw::CConnector<kAttributeViewClass> {
public:
    std::string PathnameToFile() const { return GetText("PathnameToFile"); }
    /// Loads the file. Objects that are bound already keep the old view until RenewCollections.
    void SetPathnameToFile(std::string_view path) { Put("PathnameToFile", path); }
    std::string Author() const { return GetText("Author"); }

    std::optional<ViewEntry> GetFilter(int16_t index)
    {
        ViewEntry filter;
        const bool read = Call("GetFilter", index, &filter.key, OutName(filter.name));
        return ValueIf(read, filter);
    }

    std::optional<ViewEntry> GetCollectionByFilterId(int16_t index, int32_t filter)
    {
        ViewEntry collection;
        const bool read = Call("GetCollectionByFilterId", index, filter, &collection.key, OutName(collection.name));
        return ValueIf(read, collection);
    }

    std::optional<AttributeKey> GetAttributesByIds(int16_t index, int32_t filter, int32_t collection)
    {
        AttributeKey key;
        const bool read =
            Call("GetAttributesByIds", index, filter, collection, &key.vendor, &key.number, OutName(key.name));
        return ValueIf(read, key);
    }
};

} // namespace dirvale
