#include "automation/server/attributes/view_cache.h"

#include "automation/server/directory/session.h"
#include "orvex/attribute_listing.h"
#include "platform/base/fixed_string.h"

#include <algorithm>

namespace ole {
namespace {

/// The toolkit has one view file open at a time, so it is held only while it is being read.
class CViewFile {
public:
    explicit CViewFile(const std::string& path)
        : m_open(!m_session.Ensure(1) && !VevOpenAvdFile(m_session.Get(), path.c_str(), m_work, sizeof m_work))
    {
    }
    ~CViewFile()
    {
        if (m_open)
            VevCloseAvdFile();
    }

    explicit operator bool() const { return m_open; }

private:
    CDirectorySession m_session;
    uint8_t m_work[4096];
    bool m_open;
};

template <typename Record, typename ReadPage>
std::vector<Record> ReadAll(const CViewFile& file, const ReadPage& readPage)
{
    std::vector<Record> records;
    if (file)
        orvex::ReadViewList(readPage, records);
    return records;
}

template <typename T>
T* ElementAt(std::span<T> elements, int index)
{
    return index >= 0 && static_cast<size_t>(index) < elements.size() ? &elements[index] : nullptr;
}

template <typename Range, typename Predicate>
auto FindIn(Range& range, const Predicate& matches)
{
    const auto found = std::ranges::find_if(range, matches);
    return found == range.end() ? nullptr : &*found;
}

} // namespace

std::string_view CViewCollection::Name() const
{
    return base::TextIn(m_record.name);
}

const std::vector<VEV_AVD_ATTR>& CViewCollection::Attributes()
{
    if (!m_attributes) {
        m_attributes = ReadAll<VEV_AVD_ATTR>(CViewFile(m_path), [this](VEV_AVD_LIST* list, VEV_AVD_ATTR* page) {
            return VevGetAvdAttributes(list, m_record.key, page);
        });
    }
    return *m_attributes;
}

const VEV_AVD_ATTR* CViewCollection::AttributeAt(int index)
{
    return ElementAt(std::span(Attributes()), index);
}

std::vector<CViewCollection>& CViewFilter::Collections()
{
    if (!m_collections) {
        const auto readPage = [this](VEV_AVD_LIST* list, VEV_AVD_COLLECTION* page) {
            return VevGetAvdCollections(list, m_record.index, page);
        };
        m_collections.emplace();
        for (const VEV_AVD_COLLECTION& record : ReadAll<VEV_AVD_COLLECTION>(CViewFile(m_path), readPage))
            m_collections->emplace_back(m_path, record);
    }
    return *m_collections;
}

CViewCollection* CViewFilter::CollectionAt(int index)
{
    return ElementAt(std::span(Collections()), index);
}

CViewCollection* CViewFilter::FindCollectionByKey(int32_t key)
{
    return FindIn(Collections(), [key](const CViewCollection& collection) { return collection.Key() == key; });
}

CViewCollection* CViewFilter::FindCollectionByName(std::string_view name)
{
    return FindIn(Collections(), [name](const CViewCollection& collection) { return collection.Name() == name; });
}

template <typename Predicate>
const VEV_AVD_ATTR* CViewFilter::FindAttribute(const Predicate& matches)
{
    for (CViewCollection& collection : Collections()) {
        if (const VEV_AVD_ATTR* attribute = FindIn(collection.Attributes(), matches))
            return attribute;
    }
    return nullptr;
}

const VEV_AVD_ATTR* CViewFilter::FindAttributeByName(std::string_view name)
{
    return FindAttribute([name](const VEV_AVD_ATTR& entry) { return base::TextIn(entry.name) == name; });
}

const VEV_AVD_ATTR* CViewFilter::FindAttributeById(uint32_t vendor, uint32_t number)
{
    return FindAttribute(
        [=](const VEV_AVD_ATTR& entry) { return entry.vendor == vendor && entry.attribute == number; });
}

void CAVDInternals::Load(const std::string& path)
{
    const std::scoped_lock hold(m_lock);
    m_contents = {};
    if (path.empty())
        return;

    const CViewFile file(path);
    uint32_t changed = 0;
    base::FixedString<VEV_AVD_AUTHOR_SIZE> author;
    if (!file || VevGetAvdHistory(&changed, author.data()))
        return;
    m_contents = {path, author.c_str()};
    for (const VEV_AVD_FILTER& record : ReadAll<VEV_AVD_FILTER>(file, VevGetAvdFilters))
        m_contents.filters.push_back(std::make_shared<CViewFilter>(path, record));
}

std::string CAVDInternals::Path() const
{
    const std::scoped_lock hold(m_lock);
    return m_contents.path;
}

std::string CAVDInternals::Author() const
{
    const std::scoped_lock hold(m_lock);
    return m_contents.author;
}

FilterPtr CAVDInternals::FilterAt(int index) const
{
    const std::scoped_lock hold(m_lock);
    const FilterPtr* filter = ElementAt(std::span(m_contents.filters), index);
    return filter ? *filter : nullptr;
}

FilterPtr CAVDInternals::FindFilterByKey(int32_t key) const
{
    const std::scoped_lock hold(m_lock);
    const FilterPtr* filter = FindIn(m_contents.filters, [key](const FilterPtr& candidate) {
        return candidate->Record().index == static_cast<uint32_t>(key);
    });
    return filter ? *filter : nullptr;
}

FilterPtr CAVDInternals::MapFilter(const ViewSubject& subject)
{
    const std::scoped_lock hold(m_lock);
    if (m_contents.filters.empty())
        return nullptr;
    if (const auto* known = FindIn(m_contents.mapped, [&](const auto& entry) { return entry.first == subject; }))
        return known->second;

    const CViewFile file(m_contents.path);
    if (!file)
        return nullptr;
    // Where the file has nothing for the subtype, the toolkit answers with the type's general filter.
    VEV_AVD_FILTER record{.type = subject.type, .subtype = subject.subtype};
    const Status status = VevMapAvdFilter(VEV_AVD_BY_TYPE, &record);
    if (status && status != VEV_AVD_GENERAL_MATCH)
        return nullptr;
    return m_contents.mapped.emplace_back(subject, FindFilterByKey(record.index)).second;
}

} // namespace ole
