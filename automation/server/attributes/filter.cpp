/*
 * Steps through the collections of one filter and the attributes of the current collection,
 * handing each to the client. SelectFilter must come first, since without a filter there is
 * nothing to find. Entering a collection, by reading on or by choosing it, restarts its
 * attributes.
 */
#include "automation/server/attributes/filter.h"

#include "automation/server/application.h"
#include "platform/base/strings.h"

namespace ole {

bool DeliverAttribute(const VEV_AVD_ATTR* attribute, appfw::TextBuffer name, int32_t& vendor, int32_t& number)
{
    name.Assign(attribute ? base::TextIn(attribute->name) : "");
    // Without an attribute the name is emptied, but the client's numbers stay as they were.
    if (attribute) {
        vendor = attribute->vendor;
        number = attribute->attribute;
    }
    return attribute;
}

bool DeliverCollection(const CViewCollection* collection, appfw::TextBuffer name, int32_t& key)
{
    name.Assign(collection ? collection->Name() : "");
    if (collection)
        key = collection->Key();
    return collection;
}

void CFilter::SelectFilter(const ViewSubject& subject)
{
    // m_collection points into the old filter, which this assignment may free, so the
    // repositioning below has to follow at once.
    m_filter = App().AttributeView().MapFilter(subject);
    PositionCollectionAtStart();
}

void CFilter::Enter(CViewCollection* collection)
{
    m_collection = collection;
    m_nextAttribute = 0;
}

std::string CFilter::CurrentCollectionName()
{
    return std::string(m_collection ? m_collection->Name() : "");
}

void CFilter::SetCurrentCollectionName(const std::string& name)
{
    // An unknown name leaves no collection current, and ReadNextAttribute then answers false.
    Enter(m_filter ? m_filter->FindCollectionByName(name) : nullptr);
}

int32_t CFilter::CurrentCollectionKey()
{
    return m_collection ? m_collection->Key() : 0;
}

void CFilter::SetCurrentCollectionKey(int32_t key)
{
    Enter(m_filter ? m_filter->FindCollectionByKey(key) : nullptr);
}

bool CFilter::PositionCollectionAtStart()
{
    m_firstReadPending = true;
    m_nextCollection = 0;
    Enter(m_filter ? m_filter->CollectionAt(0) : nullptr);
    return m_filter != nullptr;
}

bool CFilter::ReadNextCollection(appfw::TextBuffer name, int32_t& key)
{
    // The first read returns the current collection, which the client may have chosen meanwhile.
    const bool keepsCurrent = std::exchange(m_firstReadPending, false) || !m_filter;
    // Past the end this enters null and the index stays put, so further reads keep answering false
    // until the position is reset.
    Enter(keepsCurrent ? m_collection : m_filter->CollectionAt(m_nextCollection));
    if (m_collection)
        ++m_nextCollection;
    return DeliverCollection(m_collection, name, key);
}

bool CFilter::PositionAttributeAtStart()
{
    m_nextAttribute = 0;
    return true;
}

bool CFilter::ReadNextAttribute(appfw::TextBuffer name, int32_t& vendor, int32_t& number)
{
    const VEV_AVD_ATTR* attribute = m_collection ? m_collection->AttributeAt(m_nextAttribute) : nullptr;
    if (attribute)
        ++m_nextAttribute;
    return DeliverAttribute(attribute, name, vendor, number);
}

} // namespace ole
