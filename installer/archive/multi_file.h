// Reads a multi-file archive from start to end, passing from one volume to the next.
//
//     archive.OpenArchive(path);
//     for (CMultiFileEntry entry; archive.NextEntry(entry);) {
//         entry.SetOutputPath(folder + entry.FileName());
//         archive.Extract(entry);
//     }
#pragma once

#include "installer/archive/codecs.h"
#include "installer/archive/format.h"

#include <memory>
#include <string_view>

namespace installer {

class CMultiFile;

/// An entry's header, and the file into which it is extracted.
class CMultiFileEntry : public CVolumeFile {
public:
    EntryHeader header;

    void SetOutputPath(std::string path) { m_outputPath = std::move(path); }
    void SetName(std::string_view name);
    /// The name without drive and folders.
    std::string FileName() const;
    /// Describes a plain file as a stored entry without a checksum.
    void SetFromFile(const std::string& path);

    /// False at the end of the archive. A header whose file name is not that of one ordinary file is refused.
    bool ReadHeader(CMultiFile& archive);
    void BeginOutput();
    /// Gives the closed output file the entry's time and attributes.
    void ApplyStatus() const;

private:
    std::string m_outputPath;
};

class CMultiFile : public CVolumeFile {
public:
    static constexpr uint32_t kBlockSize = 4096;

    CMultiFile() : CVolumeFile(kBlockSize) {}

    /// Opens the first volume or, from OnLimit, the next.
    void OpenArchive(const std::string& path);
    /// Passes over the data of the previous entry, unless it was extracted. False at the end of the archive.
    /// With `seek`, data that lies in one volume is not read. That suits a listing, but not an installation: a volume
    /// that was cut short would go unnoticed.
    bool NextEntry(CMultiFileEntry& entry, bool seek = false);
    /// Extracts the entry whose header was read last. What a failure leaves of the output file is closed.
    void Extract(CMultiFileEntry& entry);
    /// From OnBlock: has the extraction in progress end in a CXUserException.
    void Abort();

    virtual std::unique_ptr<CMultiFileEntry> CreateEntry() { return std::make_unique<CMultiFileEntry>(); }
    /// The name of the next volume.
    static std::string IncrementName(std::string name);
    /// Null for an unknown method.
    static std::unique_ptr<CMultiFileCodec> CreateCodec(uint32_t method);

protected:
    void ReadFileHeader();
    /// Whether the entry whose data is being read goes on in the next volume.
    bool IsContinued() const { return m_continued; }

private:
    void BeginData(const EntryHeader& header);
    void SkipRestOfData();

    std::unique_ptr<CMultiFileCodec> m_codec;
    /// The read count at which the current entry's data ends.
    uint64_t m_endOfData = 0;
    bool m_continued = false;
};

} // namespace installer
