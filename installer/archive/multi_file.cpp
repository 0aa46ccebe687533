/*
 * Walks a multi-file archive entry by entry and extracts entries on demand. NextEntry passes over
 * what is left of the previous entry's data, then reads and checks the next header; Extract runs
 * the codec that the header names, from the archive into the entry's own output file. Both rely on
 * m_endOfData, a position in the archive's read count, which keeps rising across volumes. Headers
 * are read raw and so do not disturb that count.
 */
#include "installer/archive/multi_file.h"

#include "platform/base/scope_exit.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <cstring>

namespace installer {
namespace {

template <typename Header>
bool ReadWhole(CVolumeFile& file, Header& header)
{
    return file.RawRead({reinterpret_cast<uint8_t*>(&header), sizeof header}) == sizeof header;
}

/// Such a name means the device in every directory, and with any extension.
bool IsDeviceName(std::string_view name)
{
    constexpr std::string_view kDevices[] = {"aux", "clock$", "con", "conin$", "conout$", "nul", "prn"};
    // What counts is the part before the first dot, without trailing spaces: "NUL .txt" is tested
    // as "nul".
    std::string title(name.substr(0, name.find('.')));
    title.resize(title.find_last_not_of(' ') + 1);
    for (char& c : title)
        c = base::ToLower(c);
    const bool isPort = title.size() == 4 && (title.starts_with("com") || title.starts_with("lpt")) &&
                        title[3] >= '1' && title[3] <= '9';
    return isPort || std::count(std::begin(kDevices), std::end(kDevices), title) > 0;
}

/// The name must mean one file of the destination, and the same file again as a key of the uninstall log.
bool IsOrdinaryFileName(std::string_view name)
{
    // Taken as unsigned, so that bytes from 0x80 up are not mistaken for control characters where
    // char is signed.
    const auto isControl = [](unsigned char c) { return c < ' '; };
    return name.find_first_not_of(". ") != name.npos && name.find_first_of(":*?=<>\"|") == name.npos &&
           name.find_first_of(" [;") != 0 && std::none_of(name.begin(), name.end(), isControl) && !IsDeviceName(name);
}

} // namespace

void CMultiFileEntry::SetName(std::string_view name)
{
    std::memset(header.name, 0, sizeof header.name);
    // At most 259 characters are copied, which leaves the terminator that ReadHeader insists on.
    name.copy(header.name, sizeof header.name - 1);
}

std::string CMultiFileEntry::FileName() const
{
    std::string_view name(header.name, strnlen(header.name, sizeof header.name));
    // A drive may stand without a slash, as in "c:a.txt", which gives "a.txt". If there is no
    // slash, npos + 1 is 0 and the whole name is kept.
    if (name.size() >= 2 && name[1] == ':')
        name.remove_prefix(2);
    return std::string(name.substr(name.find_last_of("\\/") + 1));
}

void CMultiFileEntry::SetFromFile(const std::string& path)
{
    const FileStatus status = ReadFileStatus(path);
    header = {.modifyTime = status.modifyTime,
              .fileSize = status.size,
              .storedSize = status.size,
              .attributes = status.attributes};
    SetName(path);
}

bool CMultiFileEntry::ReadHeader(CMultiFile& archive)
{
    if (!ReadWhole(archive, header))
        return false;
    const bool terminated = std::memchr(header.name, '\0', sizeof header.name);
    if (header.magic != kEntryMagic || !terminated || !IsOrdinaryFileName(FileName()))
        throw CMultiFileException(CMultiFileException::kNoEntryHeader);
    return true;
}

void CMultiFileEntry::BeginOutput()
{
    OpenForWrite(m_outputPath);
    // An entry object may serve for several files in turn, and Extract compares the count and
    // checksum of this one alone.
    RestartWriteCount();
}

void CMultiFileEntry::ApplyStatus() const
{
    WriteFileStatus(m_outputPath,
                    {.modifyTime = header.modifyTime, .attributes = static_cast<uint8_t>(header.attributes)});
}

void CMultiFile::OpenArchive(const std::string& path)
{
    OpenForRead(path);
    ReadFileHeader();
}

void CMultiFile::ReadFileHeader()
{
    FileHeader header;
    if (!ReadWhole(*this, header))
        throw CXFileException(CXFileException::kEndOfFile);
    if (header.magic != kFileMagic)
        throw CMultiFileException(CMultiFileException::kNoArchive);
}

bool CMultiFile::NextEntry(CMultiFileEntry& entry, bool seek)
{
    // A seek cannot leave the open file, so data that goes on in the next volume has to be read.
    if (seek && !m_continued && ReadCount() < m_endOfData)
        Skip(m_endOfData - ReadCount());
    SkipRestOfData();
    if (!entry.ReadHeader(*this))
        return false;
    BeginData(entry.header);
    return true;
}

void CMultiFile::Extract(CMultiFileEntry& entry)
{
    const EntryHeader& header = entry.header;
    const base::ScopeExit finish([&] {
        entry.Close();
        m_codec.reset();
    });
    entry.BeginOutput();
    m_codec = CreateCodec(header.method);
    if (!m_codec)
        throw CMultiFileException(CMultiFileException::kUnknownMethod);

    // A plain file has no header that NextEntry could have read.
    BeginData(header);
    m_codec->Expand(*this, entry, header.storedSize, header.fileSize);
    SkipRestOfData();
    // The output is open without sharing, so ApplyStatus could not open it before this.
    entry.Close();
    entry.ApplyStatus();

    if (m_codec->IsCancelled())
        throw CXUserException();
    if (header.checksum != 0 && header.checksum != entry.Checksum())
        throw CMultiFileException(CMultiFileException::kChecksumMismatch);
    if (entry.WriteCount() < header.fileSize)
        throw CXFileException(CXFileException::kEndOfFile);
}

void CMultiFile::Abort()
{
    if (m_codec)
        m_codec->Cancel();
}

void CMultiFile::BeginData(const EntryHeader& header)
{
    // With 5000 bytes counted and 3000 stored, the data ends at 8000, in whichever volume that
    // falls. Calling this again before any data is read gives the same end.
    m_endOfData = ReadCount() + header.storedSize;
    m_continued = header.continued != 0;
}

void CMultiFile::SkipRestOfData()
{
    uint8_t block[kBlockSize];
    // These reads go through the counting Read, so OnLimit can open the next volume; an end that
    // comes too early throws kEndOfFile.
    while (ReadCount() < m_endOfData)
        ReadExactly({block, static_cast<size_t>(std::min<uint64_t>(m_endOfData - ReadCount(), sizeof block))});
}

std::string CMultiFile::IncrementName(std::string name)
{
    for (char& c : name)
        c = base::ToLower(c);
    // "DATA.1" becomes "data.2"; an empty name stays empty.
    if (!name.empty())
        ++name.back();
    return name;
}

std::unique_ptr<CMultiFileCodec> CMultiFile::CreateCodec(uint32_t method)
{
    if (method == kMethodStored)
        return std::make_unique<CStoredCodec>();
    if (method == kMethodDeflated)
        return std::make_unique<CZLibCodec>();
    return nullptr;
}

} // namespace installer
