// The attribute view file of the process: filters, their collections and those collections' attributes.
// Collections and attributes are read when first asked for; what cannot be read is not there, until a later try
// succeeds. Any thread may ask.
#pragma once

#include "orvex/attribute_views.h"
#include "platform/base/sync.h"

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace ole {

class CViewCollection {
public:
    CViewCollection(std::string path, const VEV_AVD_COLLECTION& record) : m_path(std::move(path)), m_record(record) {}

    int32_t Key() const { return m_record.key; }
    std::string_view Name() const;
    std::span<const VEV_AVD_ATTR> Attributes();
    const VEV_AVD_ATTR* AttributeAt(int index);

private:
    std::string m_path;
    VEV_AVD_COLLECTION m_record;
    std::optional<std::vector<VEV_AVD_ATTR>> m_attributes;
};

/// What is returned by pointer is null when there is none, and lives as long as the filter.
class CViewFilter {
public:
    CViewFilter(std::string path, const VEV_AVD_FILTER& record) : m_path(std::move(path)), m_record(record) {}

    const VEV_AVD_FILTER& Record() const { return m_record; }
    CViewCollection* CollectionAt(int index);
    CViewCollection* FindCollectionByKey(int32_t key);
    CViewCollection* FindCollectionByName(std::string_view name);
    const VEV_AVD_ATTR* FindAttributeByName(std::string_view name);
    const VEV_AVD_ATTR* FindAttributeById(uint32_t vendor, uint32_t number);

private:
    std::span<CViewCollection> Collections();
    template <typename Predicate>
    const VEV_AVD_ATTR* FindAttribute(const Predicate& matches);

    std::string m_path;
    VEV_AVD_FILTER m_record;
    std::optional<std::vector<CViewCollection>> m_collections;
};

/// Shared, so that loading another file does not pull a filter from under an object that walks it.
using FilterPtr = std::shared_ptr<CViewFilter>;

/// The kind of object for which a filter is wanted.
struct ViewSubject {
    uint32_t type = 0;
    uint32_t subtype = 0;
    int32_t viewClass = -1;

    bool operator==(const ViewSubject&) const = default;
};

class CAVDInternals {
public:
    void Load(const std::string& path);
    /// Empty unless a file was loaded.
    std::string Path() const;
    std::string Author() const;

    FilterPtr FilterAt(int index) const;
    FilterPtr FindFilterByKey(int32_t key) const;
    FilterPtr MapFilter(const ViewSubject& subject);

private:
    struct Contents {
        std::string path;
        std::string author;
        std::vector<FilterPtr> filters;
        /// Mapping opens the file, and every binding asks for it.
        std::vector<std::pair<ViewSubject, FilterPtr>> mapped;
    };

    static Contents Read(const std::string& path);

    mutable base::CriticalSection m_lock;
    Contents m_contents;
};

} // namespace ole
