// The format of a change file: a header, a linked list of entries, and their attribute blocks. Numbers are
// little-endian and names Latin-1. Free of windows.h.
#pragma once

#include "lib/api/dvda/attribute_block.h"
#include "platform/base/fixed_string.h"

namespace api {

constexpr uint32_t kNoOffset = VEV_DA_NO_BLOCK;

struct ChangeHeader {
    static constexpr uint32_t kMagic = 0x12345678;
    static constexpr uint32_t kVersion = 14;

    enum class Origin : uint8_t {
        ChangeList,
        Workstation,
    };

    // The constants are the change service's; nothing here interprets them.
    uint32_t magic = kMagic;
    uint32_t version = kVersion;
    uint32_t serviceValueA = 0;
    uint32_t firstConstant = 127;
    uint32_t serviceValueB = 0;
    uint32_t defaultThird = 0;
    uint32_t defaultSecond = 1;
    uint32_t defaultFirst = 0;
    uint8_t secondConstant = 64;
    uint8_t reserved = 0;
    Origin origin = Origin::Workstation;
    uint8_t thirdConstant = 11;
    uint32_t firstEntry = kNoOffset;
    uint32_t lastEntry = kNoOffset; ///< not in older versions
};
static_assert(sizeof(ChangeHeader) == 44);

/// The only first and second values with which entries are written and files are sent.
constexpr bool AreUsualValues(uint32_t first, uint32_t second)
{
    return first == ChangeHeader().defaultFirst && second == ChangeHeader().defaultSecond;
}

struct ChangeEntry {
    /// What every record starts with.
    struct Links {
        uint32_t flags = 0;
        uint32_t next = kNoOffset;
        uint32_t value = 0;
        uint32_t block = kNoOffset;
    };
    /// What follows in the long form; the short one has the header's defaults.
    struct Values {
        uint32_t first = 0;
        uint32_t third = 0;
        uint32_t second = 0;
    };

    uint32_t offset = kNoOffset;
    Links links;
    Values values;
    base::FixedString<VEV_NAME_SIZE> name;
};

/// How far a reader has come. It counts its steps, so that a list which runs in a circle is noticed.
struct ChangeCursor {
    uint32_t next = kNoOffset;
    uint32_t steps = 0;
};

/// A view of a file and of its header's copy. The stored header is brought up to date by every change.
class ChangeFile {
public:
    ChangeFile(Storage& storage, ChangeHeader& header) : m_storage(storage), m_header(header) {}

    Status ReadHeader();
    Status WriteHeader();

    Status ReadEntry(uint32_t offset, ChangeEntry& entry) const;
    /// VEV_DA_NO_ENTRY at the end of the list.
    Status Next(ChangeCursor& cursor, ChangeEntry& entry) const;
    /// The entry of that key which is not deleted, or VEV_DA_NO_ENTRY.
    Status Find(std::string_view name, uint32_t value, ChangeEntry& entry) const;
    /// Leaves the block empty when `offset` leads to none.
    Status LoadBlock(uint32_t offset, AttributeBlock& block) const;

    /// Adds, replaces or deletes as the entry's flags say, and sets its offset. `block` may be null.
    Status Put(ChangeEntry& entry, AttributeBlock* block);
    /// Gives a block to an entry that has none.
    Status Attach(ChangeEntry entry, AttributeBlock& block);

private:
    uint32_t HeaderSize() const;
    uint32_t End() const { return PadToWord(m_storage.Size()); }
    Status Write(uint32_t offset, wire::ByteView bytes);
    Status WriteLinks(const ChangeEntry& entry);
    Status WriteEntry(const ChangeEntry& entry);
    Status AppendBlock(AttributeBlock& block, ChangeEntry& owner);
    Status AppendEntry(ChangeEntry& entry);

    Storage& m_storage;
    ChangeHeader& m_header;
};

} // namespace api
