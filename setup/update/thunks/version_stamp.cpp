#include "setup/update/thunks/version_stamp.h"

#include "platform/base/handle.h"
#include "platform/base/strings.h"

#include <cstring>
#include <optional>

namespace update {
namespace {

using Image = std::span<const uint8_t>;

/// Offsets are 64 bits wide, so that no sum of the file's own numbers wraps around.
template <typename Record>
std::optional<Record> RecordAt(Image file, uint64_t offset)
{
    if (offset + sizeof(Record) > file.size())
        return std::nullopt;
    Record record;
    std::memcpy(&record, file.data() + offset, sizeof record);
    return record;
}

bool IsObjectFile(Image file)
{
    const auto header = RecordAt<IMAGE_FILE_HEADER>(file, 0);
    return header && header->Machine == IMAGE_FILE_MACHINE_I386 && header->SizeOfOptionalHeader == 0;
}

std::optional<IMAGE_SECTION_HEADER> FindResourceSection(Image file, uint64_t table, WORD sections)
{
    for (WORD index = 0; index < sections; ++index) {
        const auto section = RecordAt<IMAGE_SECTION_HEADER>(file, table + index * sizeof(IMAGE_SECTION_HEADER));
        if (section && base::TextIn({reinterpret_cast<const char*>(section->Name), sizeof section->Name}) == ".rsrc")
            return section->PointerToRawData < file.size() ? section : std::nullopt;
    }
    return std::nullopt;
}

/// Where the entry with that id leads, or without one the first that has an id. Offsets count from the section's start.
std::optional<uint32_t> FollowDirectory(Image resources, uint64_t offset, std::optional<DWORD> id)
{
    using Entry = IMAGE_RESOURCE_DIRECTORY_ENTRY;
    const auto directory = RecordAt<IMAGE_RESOURCE_DIRECTORY>(resources, offset);
    if (!directory)
        return std::nullopt;
    const uint64_t firstWithId = offset + sizeof *directory + directory->NumberOfNamedEntries * sizeof(Entry);
    for (WORD index = 0; index < directory->NumberOfIdEntries; ++index) {
        const auto entry = RecordAt<Entry>(resources, firstWithId + index * sizeof(Entry));
        if (entry && entry->Name == id.value_or(entry->Name))
            return entry->OffsetToData & ~IMAGE_RESOURCE_DATA_IS_DIRECTORY;
    }
    return std::nullopt;
}

std::optional<size_t> FindFixedBlock(Image file, const IMAGE_SECTION_HEADER& section)
{
    constexpr DWORD kVersionType = 16;
    // Before the block stand three words and the text "VS_VERSION_INFO".
    constexpr size_t kBlockInResource = 40;

    const Image resources = file.subspan(section.PointerToRawData);
    const auto names = FollowDirectory(resources, 0, kVersionType);
    const auto languages = names ? FollowDirectory(resources, *names, std::nullopt) : std::nullopt;
    const auto leaf = languages ? FollowDirectory(resources, *languages, std::nullopt) : std::nullopt;
    const auto data = leaf ? RecordAt<IMAGE_RESOURCE_DATA_ENTRY>(resources, *leaf) : std::nullopt;
    if (!data || data->OffsetToData < section.VirtualAddress)
        return std::nullopt;
    const uint64_t offset =
        uint64_t{data->OffsetToData} - section.VirtualAddress + section.PointerToRawData + kBlockInResource;
    const auto block = RecordAt<VS_FIXEDFILEINFO>(file, offset);
    return block && block->dwSignature == VS_FFI_SIGNATURE ? std::optional<size_t>(offset) : std::nullopt;
}

/// Maps a file, and lets `use` at its fixed version block.
template <typename Use>
StampStatus WithFixedBlock(const std::string& path, bool forWriting, const Use& use)
{
    const base::FileHandle file(CreateFileA(path.c_str(), GENERIC_READ | (forWriting ? GENERIC_WRITE : 0),
                                            FILE_SHARE_READ, nullptr, OPEN_EXISTING, 0, nullptr));
    const base::KernelHandle mapping(
        file ? CreateFileMappingA(file.Get(), nullptr, forWriting ? PAGE_READWRITE : PAGE_READONLY, 0, 0, nullptr)
             : nullptr);
    if (!mapping)
        return StampStatus::NotMapped;
    const base::MappedView view(MapViewOfFile(mapping.Get(), forWriting ? FILE_MAP_WRITE : FILE_MAP_READ, 0, 0, 0));
    if (!view)
        return StampStatus::NoView;

    const std::span bytes(static_cast<uint8_t*>(view.Get()), GetFileSize(file.Get(), nullptr));
    size_t offset;
    if (const StampStatus status = FindVersionResource(bytes, offset); status != StampStatus::Ok)
        return status;
    use(bytes.data() + offset);
    return !forWriting || FlushViewOfFile(view.Get(), 0) ? StampStatus::Ok : StampStatus::NotWritten;
}

} // namespace

FileVersion RevisionToFileVersion(uint32_t revision)
{
    return {revision / 10000 << 16 | revision % 10000 / 100, revision % 100 / 10 << 16 | revision % 10};
}

StampStatus FindVersionResource(Image file, size_t& offset)
{
    if (RecordAt<WORD>(file, 0) != IMAGE_DOS_SIGNATURE)
        return IsObjectFile(file) ? StampStatus::ObjectFile : StampStatus::NotExecutable;
    const auto start = RecordAt<DWORD>(file, offsetof(IMAGE_DOS_HEADER, e_lfanew));
    const auto headers = start ? RecordAt<IMAGE_NT_HEADERS32>(file, *start) : std::nullopt;
    if (!headers || headers->Signature != IMAGE_NT_SIGNATURE)
        return StampStatus::NoHeader;

    const uint64_t sectionTable =
        uint64_t{*start} + offsetof(IMAGE_NT_HEADERS32, OptionalHeader) + headers->FileHeader.SizeOfOptionalHeader;
    const auto section = FindResourceSection(file, sectionTable, headers->FileHeader.NumberOfSections);
    if (!section)
        return StampStatus::NoResources;
    const auto block = FindFixedBlock(file, *section);
    offset = block.value_or(0);
    return block ? StampStatus::Ok : StampStatus::NoVersion;
}

StampStatus ReadFixedVersionInfo(const std::string& path, VS_FIXEDFILEINFO& block)
{
    return WithFixedBlock(path, false, [&](const uint8_t* stored) { std::memcpy(&block, stored, sizeof block); });
}

StampStatus WriteFixedVersionInfo(const std::string& path, const VS_FIXEDFILEINFO& block)
{
    return WithFixedBlock(path, true, [&](uint8_t* stored) { std::memcpy(stored, &block, sizeof block); });
}

StampStatus SetFileVersionStamp(const std::string& path, FileVersion& former, FileVersion wanted)
{
    VS_FIXEDFILEINFO block;
    if (const StampStatus status = ReadFixedVersionInfo(path, block); status != StampStatus::Ok)
        return status;
    former = {std::exchange(block.dwFileVersionMS, wanted.high), std::exchange(block.dwFileVersionLS, wanted.low)};
    return WriteFixedVersionInfo(path, block);
}

} // namespace update
