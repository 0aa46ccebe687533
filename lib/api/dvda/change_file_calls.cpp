// The exports that write and read a local change file through a caller's handle.
#include "lib/api/dvda/change_file.h"
#include "lib/api/dvda/disk_storage.h"
#include "lib/api/dvda/session.h"

#include <bit>

namespace api {
namespace {

// Stands at both ends of the handle. A closed or cleared handle holds zeros there and is refused.
constexpr uint32_t kGuard = 0xDEADBEEF;
constexpr uint32_t kEitherMode = 0;

/// What a VEV_DA_CNG_FILE holds.
struct FileState {
    uint32_t firstGuard = kGuard;
    // Taken when the file is opened and checked against the current login in each call that goes
    // through WithFile.
    VEV_NONCE nonce{};
    uint16_t characterSet = VEV_CHARSET_RAW;
    HANDLE file = nullptr;
    VEV_DA_ALLOCATE allocate = std::malloc;
    VEV_DA_RELEASE release = std::free;
    uint32_t mode = 0;
    // A copy that lives as long as the handle, so that appending knows the last entry without
    // reading the header again.
    ChangeHeader header;
    // Kept between calls, as VevGetDaNextCngEntry returns one entry at a time.
    ChangeCursor cursor;
    // Fills the state up to the size of the public type, since std::bit_cast requires equal sizes.
    uint8_t unused[36] = {};
    uint32_t lastGuard = kGuard;
};
static_assert(sizeof(FileState) == sizeof(VEV_DA_CNG_FILE));

/// `fresh` is the header of a file that is to be created.
Status Open(VEV_DA_CNG_FILE& handle, uint8_t option, uint32_t mode, const char* path, const ChangeHeader* fresh)
{
    // Cleared first, so that a failed open leaves a handle that the guards refuse.
    handle = {};
    FileState state;
    if (VevGetNonce(&state.nonce) != VEV_OK)
        return VEV_DA_BAD_HANDLE;
    const DWORD access = GENERIC_READ | (mode == VEV_DA_WRITE ? GENERIC_WRITE : 0);
    base::FileHandle file = OpenShared(path, access, fresh ? CREATE_ALWAYS : OPEN_EXISTING);
    if (!file)
        return VEV_DA_CANNOT_OPEN;

    DiskStorage storage(file.Get());
    // A new header is written and then read back, so that both ways of opening fill the state
    // through ReadHeader.
    if (fresh && !storage.Write(0, BytesOf(*fresh)))
        return VEV_DA_FAILED;
    if (const Status status = ChangeFile(storage, state.header).ReadHeader())
        return status;
    // An older header has no room for the last entry's offset.
    if (mode == VEV_DA_WRITE && state.header.version != ChangeHeader::kVersion)
        return VEV_DA_BAD_VERSION;

    // An option above VEV_CHARSET_RAW counts as VEV_CHARSET_RAW.
    state.characterSet = std::min<uint16_t>(option, VEV_CHARSET_RAW);
    // Ownership passes to the handle only after the last check; until then an early return leaves
    // the file to the local owner.
    state.file = file.Release();
    state.mode = mode;
    state.cursor.next = state.header.firstEntry;
    handle = std::bit_cast<VEV_DA_CNG_FILE>(state);
    return VEV_OK;
}

/// Runs `body(FileState&, ChangeFile&)` on a valid handle, whoever opened it.
template <typename Body>
Status WithHandle(VEV_DA_CNG_FILE* handle, const Body& body)
{
    if (!handle)
        return VEV_DA_BAD_ARGUMENT;
    // The body works on this copy, and ChangeFile refers to the header within it. The copy is
    // stored back even when the body returns an error, so header and cursor changes made by then
    // are kept.
    auto state = std::bit_cast<FileState>(*handle);
    if (state.firstGuard != kGuard || state.lastGuard != kGuard)
        return VEV_DA_BAD_HANDLE;

    DiskStorage storage(state.file);
    ChangeFile file(storage, state.header);
    const Status status = Guarded([&] { return body(state, file); });
    *handle = state.file ? std::bit_cast<VEV_DA_CNG_FILE>(state) : VEV_DA_CNG_FILE{};
    return status;
}

/// The same on a handle of the current login that is open in `mode`.
template <typename Body>
Status WithFile(VEV_DA_CNG_FILE* handle, uint32_t mode, const Body& body)
{
    return WithHandle(handle, [&](FileState& state, ChangeFile& file) -> Status {
        if (const Status status = CheckSameLogin(state.nonce))
            return status;
        return mode == kEitherMode || mode == state.mode ? body(state, file) : VEV_DA_BAD_HANDLE;
    });
}

/// The same with `body(FileState&, ChangeFile&, AttributeBlock&)`, for a caller's block that must be sound.
template <typename Body>
Status WithBlock(VEV_DA_CNG_FILE* handle, uint32_t mode, const void* buffer, Status whenMissing, const Body& body)
{
    return WithFile(handle, mode, [&](FileState& state, ChangeFile& file) -> Status {
        if (!buffer)
            return whenMissing;
        AttributeBlock block(const_cast<void*>(buffer));
        // The body uses counts and offsets from the caller's memory, so they are checked on every
        // call, not only after initialization.
        return block.IsSound() ? body(state, file, block) : VEV_DA_DAMAGED;
    });
}

Name StoredName(const FileState& state, const char* name)
{
    Name stored = name;
    Convert(state.characterSet, Conversion::ToLatin1, stored.data());
    return stored;
}

// A buffer that is too small gets the smallest usable size in `size`, so the caller can try again.
Status CheckBlockBuffer(const void* block, uint32_t* size)
{
    if (!block || !size)
        return VEV_DA_BAD_ARGUMENT;
    if (*size >= VEV_DA_MIN_BLOCK_SIZE)
        return VEV_OK;
    *size = VEV_DA_MIN_BLOCK_SIZE;
    return VEV_DA_NO_ROOM;
}

} // namespace
} // namespace api

using api::AttributeBlock;
using api::ChangeEntry;
using api::ChangeFile;
using api::FileState;
using api::GiveValue;

VEV_STATUS WINAPI VevInitDaCngFile(VEV_DA_CNG_FILE* file, uint8_t option, const char* path, uint32_t first,
                                   uint32_t second, uint32_t third)
{
    // Entries are written without these two values and take them from the header, whose defaults
    // are 0 and 1. Only the third may be chosen, and it holds for the whole file.
    if (!file || !api::AreUsualValues(first, second))
        return VEV_DA_BAD_ARGUMENT;
    const api::ChangeHeader header{.defaultThird = third};
    return api::Open(*file, option, VEV_DA_WRITE, path, &header);
}

VEV_STATUS WINAPI VevOpenDaCngFile(VEV_DA_CNG_FILE* file, uint8_t option, uint32_t mode, const char* path)
{
    if (!file || (mode != VEV_DA_READ && mode != VEV_DA_WRITE))
        return VEV_DA_BAD_ARGUMENT;
    return api::Open(*file, option, mode, path, nullptr);
}

VEV_STATUS WINAPI VevCloseDaCngFile(VEV_DA_CNG_FILE* file)
{
    // Leaves out the login check, so a handle can be closed after the login has changed. The
    // exchange leaves a null file, on which WithHandle clears the handle; the file itself closes
    // when `closed` goes out of scope, after the header is written.
    return api::WithHandle(file, [](FileState& state, ChangeFile& changes) {
        const base::FileHandle closed(std::exchange(state.file, nullptr));
        return state.mode == VEV_DA_WRITE ? changes.WriteHeader() : VEV_OK;
    });
}

VEV_STATUS WINAPI VevPutDaCngEntry(VEV_DA_CNG_FILE* file, const char* name, uint32_t first, uint32_t second, uint32_t,
                                   uint32_t flags, uint32_t value, uint32_t* offset)
{
    return api::WithFile(file, VEV_DA_WRITE, [&](FileState& state, ChangeFile& changes) {
        // The long form is refused because WriteEntry stores only the short one.
        if (!name || !api::AreUsualValues(first, second) || (flags & VEV_DA_ENTRY_LONG_FORM))
            return VEV_DA_BAD_ARGUMENT;
        ChangeEntry entry;
        // The next and block offsets keep their default of none, so replacing an entry this way
        // detaches its block.
        entry.links = {.flags = flags, .value = value};
        entry.name = api::StoredName(state, name);
        const Status status = changes.Put(entry, nullptr);
        // Zero cannot be the offset of an entry, as the header lies there, so it marks failure.
        GiveValue(status == VEV_OK ? entry.offset : 0, offset);
        return status;
    });
}

VEV_STATUS WINAPI VevGetDaNextCngEntry(VEV_DA_CNG_FILE* file, char name[VEV_NAME_SIZE], uint32_t* first,
                                       uint32_t* second, uint32_t* third, uint32_t* flags, uint32_t* value,
                                       uint32_t* blockOffset)
{
    return api::WithFile(file, VEV_DA_READ, [&](FileState& state, ChangeFile& changes) {
        ChangeEntry entry;
        // Deleted entries are returned too, with their flag. After the last one the cursor stays,
        // and further calls give VEV_DA_NO_ENTRY again.
        if (const Status status = changes.Next(state.cursor, entry))
            return status;
        api::Convert(state.characterSet, api::Conversion::FromLatin1, entry.name.data());
        if (name)
            base::CopyText({name, VEV_NAME_SIZE}, entry.name);
        GiveValue(entry.values.first, first);
        GiveValue(entry.values.second, second);
        GiveValue(entry.values.third, third);
        GiveValue(entry.links.flags, flags);
        GiveValue(entry.links.value, value);
        GiveValue(entry.links.block, blockOffset);
        return VEV_OK;
    });
}

VEV_STATUS WINAPI VevInitDaAttrBlock(VEV_DA_CNG_FILE* file, void* block, uint32_t* size)
{
    return api::WithFile(file, api::kEitherMode, [&](FileState&, ChangeFile&) {
        const Status status = api::CheckBlockBuffer(block, size);
        if (status == VEV_OK)
            AttributeBlock::Initialize(block, *size);
        return status;
    });
}

VEV_STATUS WINAPI VevPutDaAttrEntry(VEV_DA_CNG_FILE* file, void* block, uint32_t vendor, uint32_t attribute,
                                    uint16_t type, uint32_t operation, uint16_t count, const void* data)
{
    const auto put = [&](FileState& state, ChangeFile&, AttributeBlock& values) {
        const AttributeBlock::Entry entry{vendor, attribute, type, count, operation, 0};
        // Checked before the copy below reads `data`, which may be null only for a value without
        // bytes.
        if (entry.DataSize() > VEV_DA_MAX_VALUE_SIZE || (!data && entry.DataSize() != 0))
            return VEV_DA_BAD_ARGUMENT;
        const auto* bytes = static_cast<const uint8_t*>(data);
        wire::Bytes copy(bytes, bytes + entry.DataSize());
        if (type == VEV_ATTR_STRING)
            api::ConvertStrings(state.characterSet, api::Conversion::ToLatin1, copy);
        return values.Add(entry, copy);
    };
    return api::WithBlock(file, api::kEitherMode, block, VEV_DA_DAMAGED, put);
}

VEV_STATUS WINAPI VevCountDaAttrEntry(VEV_DA_CNG_FILE* file, const void* block, uint32_t* count)
{
    // Set ahead of the checks, so a failed call reports no entries.
    GiveValue(0, count);
    return api::WithBlock(file, api::kEitherMode, block, VEV_DA_DAMAGED,
                          [&](FileState&, ChangeFile&, AttributeBlock& values) {
                              GiveValue(values.Entries().size(), count);
                              return VEV_OK;
                          });
}

VEV_STATUS WINAPI VevGetDaAttrEntry(VEV_DA_CNG_FILE* file, const void* block, uint32_t index, uint32_t* vendor,
                                    uint32_t* attribute, uint32_t* type, uint32_t* operation, uint32_t* count,
                                    void* data)
{
    const auto get = [&](FileState& state, ChangeFile&, AttributeBlock& values) {
        if (index >= values.Entries().size() || !count)
            return VEV_DA_BAD_ARGUMENT;
        const AttributeBlock::Entry entry = values.Entries()[index];
        // Counted in elements, not bytes. Without `data` the room is 0, so for an entry of 3
        // elements `count` becomes 3 and the call returns VEV_DA_NO_ROOM; the caller can then come
        // back with a large enough buffer.
        const uint32_t room = data ? *count : 0;
        *count = entry.count;
        GiveValue(entry.type, type);
        if (room < entry.count)
            return VEV_DA_NO_ROOM;

        GiveValue(entry.vendor, vendor);
        GiveValue(entry.attribute, attribute);
        GiveValue(entry.operation, operation);
        const std::span copy(static_cast<uint8_t*>(data), entry.DataSize());
        std::ranges::copy(values.DataOf(entry), copy.begin());
        // Runs on the caller's copy, so the block keeps its Latin-1 text.
        if (entry.type == VEV_ATTR_STRING)
            api::ConvertStrings(state.characterSet, api::Conversion::FromLatin1, copy);
        return VEV_OK;
    };
    return api::WithBlock(file, api::kEitherMode, block, VEV_DA_BAD_ARGUMENT, get);
}

VEV_STATUS WINAPI VevPutDaAttrBlock(VEV_DA_CNG_FILE* file, const char* name, uint32_t entryOffset, void* block)
{
    const auto put = [&](FileState& state, ChangeFile& changes, AttributeBlock& values) {
        ChangeEntry entry;
        // Without an offset the search uses the value 0, so an entry keyed by another value can be
        // reached only by its offset.
        const Status status = entryOffset != 0 ? changes.ReadEntry(entryOffset, entry)
                                               : changes.Find(api::StoredName(state, name), 0, entry);
        // Attach refuses an entry that already has a block, and otherwise compacts the caller's. A
        // later Add spreads it out again.
        return status ? status : changes.Attach(entry, values);
    };
    return api::WithBlock(file, VEV_DA_WRITE, block, VEV_DA_DAMAGED, put);
}

VEV_STATUS WINAPI VevGetDaAttrBlock(VEV_DA_CNG_FILE* file, const char* name, uint32_t blockOffset, void* block,
                                    uint32_t* size)
{
    return api::WithFile(file, VEV_DA_READ, [&](FileState&, ChangeFile& changes) {
        if (blockOffset == 0) {
            ChangeEntry entry;
            if (const Status status = changes.Find(base::OrEmpty(name), 0, entry))
                return status;
            blockOffset = entry.links.block;
        }
        // Both failures become VEV_DA_BAD_ARGUMENT here, but a size that was too small has still
        // been raised to the minimum.
        if (api::CheckBlockBuffer(block, size) != VEV_OK)
            return VEV_DA_BAD_ARGUMENT;
        // Load needs an empty block, and the caller is left with one when there is no stored block
        // or loading fails.
        AttributeBlock values = AttributeBlock::Initialize(block, *size);
        return blockOffset == 0 ? VEV_DA_NO_ENTRY : changes.LoadBlock(blockOffset, values);
    });
}

VEV_STATUS WINAPI VevSetDaMemCalls(VEV_DA_CNG_FILE* file, VEV_DA_ALLOCATE allocate, VEV_DA_RELEASE release)
{
    return api::WithFile(file, api::kEitherMode, [&](FileState& state, ChangeFile&) {
        // Only `allocate` is required; `release` is stored as it comes, even if null.
        if (!allocate)
            return VEV_DA_BAD_ARGUMENT;
        state.allocate = allocate;
        state.release = release;
        return VEV_OK;
    });
}
