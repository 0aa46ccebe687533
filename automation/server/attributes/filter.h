// An object's position among the collections and attributes that the attribute view defines for its kind.
#pragma once

#include "automation/server/attributes/view_cache.h"
#include "platform/appfw/automation/bstr.h"

namespace ole {

/// A method that answers false has nothing to return; none of them can fail.
class CFilter {
public:
    void SelectFilter(const ViewSubject& subject);
    /// Null when the view has nothing for this kind of object.
    CViewFilter* Filter() const { return m_filter.get(); }

    std::string CurrentCollectionName();
    void SetCurrentCollectionName(const std::string& name);
    int32_t CurrentCollectionKey();
    void SetCurrentCollectionKey(int32_t key);

    bool PositionCollectionAtStart();
    bool ReadNextCollection(appfw::TextBuffer name, int32_t& key);
    bool PositionAttributeAtStart();
    bool ReadNextAttribute(appfw::TextBuffer name, int32_t& vendor, int32_t& number);

private:
    void Enter(CViewCollection* collection);

    FilterPtr m_filter;
    CViewCollection* m_collection = nullptr;
    bool m_firstReadPending = true;
    int m_nextCollection = 0;
    int m_nextAttribute = 0;
};

/// Answers a client's request for an attribute of the view; false when there is none.
bool DeliverAttribute(const VEV_AVD_ATTR* attribute, appfw::TextBuffer name, int32_t& vendor, int32_t& number);
bool DeliverCollection(const CViewCollection* collection, appfw::TextBuffer name, int32_t& key);

} // namespace ole
