// The two ways in which an entry's data is stored.
#pragma once

#include "installer/archive/volume_file.h"

#include <array>

namespace installer {

class CMultiFileCodec {
public:
    virtual ~CMultiFileCodec() = default;

    /// Packs all that the source has.
    virtual void Compress(CVolumeFile& source, CVolumeFile& sink) = 0;
    /// Reads no more than `storedSize`, but perhaps less.
    virtual void Expand(CVolumeFile& source, CVolumeFile& sink, uint32_t storedSize, uint32_t fileSize) = 0;

    /// Only leaves a mark: the entry is finished all the same.
    void Cancel() { m_cancelled = true; }
    bool IsCancelled() const { return m_cancelled; }

private:
    bool m_cancelled = false;
};

class CStoredCodec : public CMultiFileCodec {
public:
    void Compress(CVolumeFile& source, CVolumeFile& sink) override;
    void Expand(CVolumeFile& source, CVolumeFile& sink, uint32_t storedSize, uint32_t fileSize) override;

private:
    std::array<uint8_t, 16384> m_buffer;
};

class CZLibCodec : public CMultiFileCodec {
public:
    void Compress(CVolumeFile& source, CVolumeFile& sink) override;
    void Expand(CVolumeFile& source, CVolumeFile& sink, uint32_t storedSize, uint32_t fileSize) override;

private:
    std::array<uint8_t, 4096> m_input;
    std::array<uint8_t, 4096> m_output;
};

} // namespace installer
