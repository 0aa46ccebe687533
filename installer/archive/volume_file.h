#pragma once

#include "installer/archive/install_file.h"

namespace installer {

/// A file that counts what passes through Read and Write, and whose reads may run on in another file.
class CVolumeFile : public CInstallFile {
public:
    /// Reads are cut at the multiples of a block size other than 0.
    explicit CVolumeFile(uint32_t blockSize = 0) : m_blockSize(blockSize) {}

    size_t Read(std::span<uint8_t> buffer) override;
    void Write(std::span<const uint8_t> bytes) override;

    /// These two are neither counted nor summed.
    virtual size_t RawRead(std::span<uint8_t> buffer) { return CInstallFile::Read(buffer); }
    virtual void RawWrite(std::span<const uint8_t> bytes) { CInstallFile::Write(bytes); }

    /// The counts go on when another file is opened.
    uint64_t ReadCount() const { return m_readCount; }
    uint64_t WriteCount() const { return m_writeCount; }
    /// Of the bytes written.
    uint32_t Checksum() const { return m_checksum; }

protected:
    void RestartWriteCount();

    /// Reading has reached the end of a block.
    virtual void OnBlock() {}
    /// Reading has reached the end of the file. True stops it; false says that the next volume is open.
    virtual bool OnLimit() { return true; }

private:
    uint32_t m_blockSize;
    uint64_t m_readCount = 0;
    uint64_t m_writeCount = 0;
    uint32_t m_checksum = 0;
};

} // namespace installer
