// Dirvale.AttributeView: loads the process's attribute view file and shows what is in it.
#pragma once

#include "automation/server/objects/dirvale_class.h"

namespace ole {

class CAttrViewDefinition final : public CDirvaleClass {
private:
    const DispatchTable& Members() const override;

    bool GetFilter(int16_t index, int32_t& key, TextBuffer name);
    bool GetCollectionByFilterId(int16_t index, int32_t filterKey, int32_t& key, TextBuffer name);
    bool GetAttributesByIds(int16_t index, int32_t filterKey, int32_t collectionKey, int32_t& vendor, int32_t& number,
                            TextBuffer name);
};

} // namespace ole
