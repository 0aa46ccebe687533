#pragma once

#include "installer/archive/install_file.h"

namespace installer {

/// A file that counts what passes through Read and Write, and whose reads may run on in another file.
class CVolumeFile : public CInstallFile {
public:
    /// Reads are cut at the multiples of a block size other than 0.
    explicit CVolumeFile(uint32_t blockSize = 0) : m_blockSize(blockSize) {}

    /// Goes on reading in another file, and remembers at which counts that one began.
    void Reopen(const std::string& path);
    /// Neither count may pass it. A write that would, and for which OnLimit makes no room, fails as on a full disk.
    void SetLimit(uint64_t limit) { m_limit = limit; }

    size_t Read(std::span<uint8_t> buffer) override;
    void Write(std::span<const uint8_t> bytes) override;
    /// Counts as read, but is not summed.
    void Skip(uint32_t count) override;

    /// These two are neither counted nor summed.
    virtual size_t RawRead(std::span<uint8_t> buffer) { return CInstallFile::Read(buffer); }
    virtual void RawWrite(std::span<const uint8_t> bytes) { CInstallFile::Write(bytes); }

    /// The counts go on when another file is opened.
    uint64_t ReadCount() const { return m_readCount; }
    uint64_t WriteCount() const { return m_writeCount; }
    /// The counts at the last Reopen; 0 for a file that was opened otherwise.
    uint64_t ReadBase() const { return m_readBase; }
    uint64_t WriteBase() const { return m_writeBase; }
    /// Of the bytes read and written.
    uint32_t Checksum() const { return m_checksum; }

protected:
    void RestartWriteCount();

    /// Reading has reached the end of a block.
    virtual void OnBlock() {}
    /// A count has reached the limit, or reading the end of the file. True stops there; false says that the limit was
    /// raised, or that the next volume is open.
    virtual bool OnLimit() { return true; }

private:
    void OnOpen() override { m_readBase = m_writeBase = 0; }
    /// As much of `wanted` as the limit and the block allow at this count.
    size_t Portion(uint64_t count, size_t wanted) const;

    uint32_t m_blockSize;
    uint64_t m_limit = UINT64_MAX;
    uint64_t m_readBase = 0;
    uint64_t m_writeBase = 0;
    uint64_t m_readCount = 0;
    uint64_t m_writeCount = 0;
    uint32_t m_checksum = 0;
};

} // namespace installer
