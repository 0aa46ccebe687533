// The attribute values of one entry of a change file, in a caller's buffer. Free of windows.h.
//
// While a block is filled, its entries grow up from the head and their data down from the end of the buffer. Once it
// is compacted the data follow the entries, which is the form that a file holds.
#pragma once

#include "lib/api/dvda/storage.h"
#include "lib/wire/status.h"
#include "orvex/dvda_changes.h"

namespace api {

class AttributeBlock {
public:
#pragma pack(push, 1)
    struct Entry {
        uint32_t vendor;
        uint32_t attribute;
        uint16_t type;
        uint16_t count;
        uint32_t operation;
        uint32_t dataOffset; ///< from the first entry

        uint32_t DataSize() const;
    };
#pragma pack(pop)

    /// A buffer that Initialize has prepared.
    explicit AttributeBlock(void* buffer) : m_head(*static_cast<Head*>(buffer)) {}
    /// An empty block in a buffer of at least VEV_DA_MIN_BLOCK_SIZE bytes.
    static AttributeBlock Initialize(void* buffer, uint32_t size);

    /// Whether the counts and offsets keep within the buffer. The members below rely on it.
    bool IsSound() const;

    /// Ordered by vendor and attribute.
    std::span<Entry> Entries() const;
    wire::ByteView DataOf(const Entry& entry) const;
    bool Holds(uint32_t vendor, uint32_t attribute) const;

    /// `data` is DataSize() bytes long.
    Status Add(Entry entry, wire::ByteView data);
    /// Returns the file form.
    wire::ByteView Compact();
    /// Fills an empty block from the file form at `offset`. After a failure it is still empty.
    Status Load(const Storage& storage, uint32_t offset);

private:
#pragma pack(push, 1)
    struct Totals {
        uint32_t count;
        uint32_t size; ///< of the file form; that of these two words alone until the block is compacted
    };
    struct Head {
        uint32_t capacity;  ///< the buffer's size without this word
        uint32_t dataStart; ///< from the first entry
        Totals totals;
    };
#pragma pack(pop)

    uint8_t* Area() const
    {
        return reinterpret_cast<uint8_t*>(&m_head + 1);
    }
    uint32_t AreaSize() const
    {
        return m_head.capacity + sizeof m_head.capacity - sizeof m_head;
    }
    uint32_t DataEnd() const;
    void MoveData(uint32_t start);

    Head& m_head;
};

} // namespace api
