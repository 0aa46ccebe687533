// The content of an attribute view definition file. Names are Latin-1. Free of windows.h.
#pragma once

#include "lib/wire/status.h"
#include "orvex/attribute_views.h"

#include <array>
#include <optional>
#include <string>
#include <string_view>

namespace api {

/// Whatever the file holds, no read leaves it: the call that meets a bad count or offset gives VEV_AVD_READ_FAILED.
class ViewFile {
public:
    /// `textLimit` is the size of the longest text, terminator included.
    Status Load(std::string content, size_t textLimit);

    Status History(uint32_t& time, std::string_view& author);

    Status Filters(VEV_AVD_LIST& request, VEV_AVD_FILTER* filters);
    Status Collections(VEV_AVD_LIST& request, uint32_t filterIndex, VEV_AVD_COLLECTION* collections);
    Status Attributes(VEV_AVD_LIST& request, uint32_t collectionKey, VEV_AVD_ATTR* attributes);

    Status MapFilter(uint32_t way, VEV_AVD_FILTER& filter);
    Status MapAttribute(uint32_t way, uint32_t filterIndex, VEV_AVD_ATTR& attribute);

private:
    /// Where one byte of a number lies.
    struct BytePlace {
        size_t position = 0;
        bool reversed = false;
    };

    /// Records of one size, each of which ends with the offset of its name.
    struct Table {
        uint64_t offset = 0;
        uint32_t count = 0;
        uint32_t recordSize = 0;

        uint64_t At(uint32_t index) const { return offset + uint64_t{index} * recordSize; }
    };

    bool LearnArrangement();
    uint32_t Number(uint64_t offset);
    std::string_view Text(uint64_t offset);
    std::string_view NameAt(const Table& table, uint32_t index);
    /// Ends a call: `status`, unless one of its reads failed.
    Status Finish(Status status);

    std::optional<Table> CollectionsOf(uint32_t filterIndex);
    Table AttributesOf(uint32_t collectionKey);
    void Read(const Table& table, uint32_t index, VEV_AVD_FILTER& filter);
    void Read(const Table& table, uint32_t index, VEV_AVD_COLLECTION& collection);
    void Read(const Table& table, uint32_t index, VEV_AVD_ATTR& attribute);

    template <typename Record>
    Status Page(VEV_AVD_LIST& request, const std::optional<Table>& chosen, Record* records);
    uint32_t FirstNotBelow(const Table& table, std::string_view name);
    std::optional<VEV_AVD_ATTR> FindAttribute(const Table& attributes, uint32_t way, const VEV_AVD_ATTR& key);

    std::string m_content;
    size_t m_textLimit = 0;
    std::array<BytePlace, 4> m_arrangement; ///< from the lowest byte up
    Table m_filters;
    uint32_t m_attributeAreaStart = 0;
    uint32_t m_attributeAreaEnd = 0;
    bool m_readFailed = false;
};

} // namespace api
