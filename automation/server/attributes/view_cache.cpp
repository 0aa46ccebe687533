/*
 * Answers what a view file defines, from lists kept in memory. Load reads the filters; a filter's
 * collections and a collection's attributes are read when first asked for, by opening the file
 * again from the stored path. Two locks are at work: the one from HoldViews covers the toolkit's
 * open file and the lists filled on demand, while m_lock covers the contents that Load exchanges.
 * Filters are shared, so an object can go on using one after another view has been loaded.
 */
#include "automation/server/attributes/view_cache.h"

#include "automation/server/directory/session.h"
#include "orvex/attribute_listing.h"
#include "platform/base/fixed_string.h"
#include "platform/base/immortal.h"

#include <algorithm>

namespace ole {
namespace {

/// Guards the toolkit's one view file and the lists that are filled from it. Never held across a request to a server.
std::unique_lock<base::CriticalSection> HoldViews()
{
    static base::Immortal<base::CriticalSection> lock;
    return std::unique_lock(*lock);
}

/// The toolkit has one view file open at a time, so it is held only while it is being read.
class CViewFile {
public:
    explicit CViewFile(const std::string& path)
    {
        // The session is settled before the lock is taken, because getting one may need a server.
        // Without it the file stays closed and the lock free.
        if (m_session.Ensure(1))
            return;
        m_hold = HoldViews();
        m_open = !VevOpenAvdFile(m_session.Get(), path.c_str(), m_work, sizeof m_work);
    }
    ~CViewFile()
    {
        // The destructor's body runs before the members are destroyed, so the file is closed while
        // m_hold still has the lock.
        if (m_open)
            VevCloseAvdFile();
    }

    explicit operator bool() const { return m_open; }

private:
    CDirectorySession m_session;
    // Declared after the session, so the lock is released before the session goes.
    std::unique_lock<base::CriticalSection> m_hold;
    uint8_t m_work[4096];
    bool m_open = false;
};

template <typename Record, typename ReadPage>
std::optional<std::vector<Record>> ReadAll(const CViewFile& file, const ReadPage& readPage)
{
    std::vector<Record> records;
    // A view without such records gives an empty list, which may be kept. Other failures give no
    // list at all, so that Filled tries again.
    const Status status = file ? orvex::ReadViewList(readPage, records) : VEV_AVD_NOT_OPEN;
    if (status && status != VEV_AVD_NOT_FOUND)
        return std::nullopt;
    return records;
}

/// A list that is read when first asked for, and never changes afterwards. After a failure it is read again.
template <typename Element, typename Read>
std::span<Element> Filled(std::optional<std::vector<Element>>& list, const std::string& path, const Read& read)
{
    // The lock ends with this statement. CViewFile takes it anew, after its session, and must not
    // find it held here.
    if (const auto hold = HoldViews(); list)
        return *list;
    const CViewFile file(path);
    // Another thread may have filled the list since the first look. Reading it again would free
    // elements to which that thread already has pointers.
    if (file && !list)
        list = read(file);
    // The file is tested first: if it is not open, the lock may not be held and the list must not
    // be looked at. The span outlives the lock because a filled list does not change.
    return file && list ? *list : std::span<Element>();
}

template <typename T>
T* ElementAt(std::span<T> elements, int index)
{
    // The sign is tested before the cast, so -1 gives null like an index past the end.
    return index >= 0 && static_cast<size_t>(index) < elements.size() ? &elements[index] : nullptr;
}

template <typename Range, typename Predicate>
auto FindIn(Range&& range, const Predicate& matches)
{
    // The range may be a temporary span; the pointer returned is to the element in the list behind
    // it and stays good as long as that list.
    const auto found = std::ranges::find_if(range, matches);
    return found == range.end() ? nullptr : &*found;
}

std::optional<uint32_t> FilterKeyOf(const std::string& path, const ViewSubject& subject)
{
    // Opened for this one question, so the lock on the views is free again on return.
    const CViewFile file(path);
    if (!file)
        return std::nullopt;
    // Where the file has nothing for the subtype, the toolkit answers with the type's general filter.
    VEV_AVD_FILTER record{.type = subject.type, .subtype = subject.subtype};
    const Status status = VevMapAvdFilter(VEV_AVD_BY_TYPE, &record);
    if (status && status != VEV_AVD_GENERAL_MATCH)
        return std::nullopt;
    return uint32_t{record.index};
}

} // namespace

std::string_view CViewCollection::Name() const
{
    return base::TextIn(m_record.name);
}

std::span<const VEV_AVD_ATTR> CViewCollection::Attributes()
{
    return Filled(m_attributes, m_path, [this](const CViewFile& file) {
        return ReadAll<VEV_AVD_ATTR>(file, [this](VEV_AVD_LIST* list, VEV_AVD_ATTR* page) {
            return VevGetAvdAttributes(list, m_record.key, page);
        });
    });
}

const VEV_AVD_ATTR* CViewCollection::AttributeAt(int index)
{
    return ElementAt(Attributes(), index);
}

std::span<CViewCollection> CViewFilter::Collections()
{
    return Filled(m_collections, m_path, [this](const CViewFile& file) {
        const auto readPage = [this](VEV_AVD_LIST* list, VEV_AVD_COLLECTION* page) {
            return VevGetAvdCollections(list, m_record.index, page);
        };
        // Stays without a value when the records could not be read, which makes Filled try again,
        // unlike a filter that has no collections.
        std::optional<std::vector<CViewCollection>> collections;
        if (const auto records = ReadAll<VEV_AVD_COLLECTION>(file, readPage)) {
            collections.emplace();
            for (const VEV_AVD_COLLECTION& record : *records)
                collections->emplace_back(m_path, record);
        }
        return collections;
    });
}

CViewCollection* CViewFilter::CollectionAt(int index)
{
    return ElementAt(Collections(), index);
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
    // The first match in the order of the collections wins. Attributes are loaded as the search
    // reaches them, so a name that is nowhere loads those of every collection.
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

CAVDInternals::Contents CAVDInternals::Read(const std::string& path)
{
    // Has to stay open until the history is read, as that call works on the open file.
    const CViewFile file(path);
    uint32_t changed = 0;
    base::FixedString<VEV_AVD_AUTHOR_SIZE> author;
    const auto records = ReadAll<VEV_AVD_FILTER>(file, VevGetAvdFilters);
    // If either part fails nothing is kept, and Path is then empty too.
    if (!records || VevGetAvdHistory(&changed, author.data()))
        return {};
    Contents contents{path, author.c_str()};
    for (const VEV_AVD_FILTER& record : *records)
        contents.filters.push_back(std::make_shared<CViewFilter>(path, record));
    return contents;
}

void CAVDInternals::Load(const std::string& path)
{
    // Read before m_lock is taken, so that others can use the old view meanwhile. An empty path,
    // or a file that cannot be read, leaves no view.
    Contents contents = path.empty() ? Contents() : Read(path);
    const std::scoped_lock hold(m_lock);
    m_contents = std::move(contents);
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
    // The shared pointer is copied under the lock, so the filter survives a Load that follows.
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
    std::unique_lock hold(m_lock);
    if (m_contents.filters.empty())
        return nullptr;
    // A subject that was mapped before needs no file, even if the answer was that the view has no
    // such filter.
    if (const auto* known = FindIn(m_contents.mapped, [&](const auto& entry) { return entry.first == subject; }))
        return known->second;

    // The path is copied because m_lock is given up while the file is read, and Load may exchange
    // the contents in that time.
    const std::string path = m_contents.path;
    hold.unlock();
    const std::optional<uint32_t> key = FilterKeyOf(path, subject);
    hold.lock();
    // A key from the former file means nothing in a new one. Neither this nor a failed mapping is
    // remembered, so the next call asks again.
    if (!key || m_contents.path != path)
        return nullptr;
    // FindFilterByKey takes m_lock once more on this thread, so the lock must be of a kind that
    // allows it.
    return m_contents.mapped.emplace_back(subject, FindFilterByKey(*key)).second;
}

} // namespace ole
