// The two ways in which an entry's data is stored.
#pragma once

#include "installer/archive/volume_file.h"

#include <array>
#include <optional>

namespace installer {

class CMultiFileCodec {
public:
    virtual ~CMultiFileCodec() = default;

    /// Packs all that the source has.
    void Compress(CVolumeFile& source, CVolumeFile& sink);
    /// Reads no more than `storedSize`, but perhaps less.
    void Expand(CVolumeFile& source, CVolumeFile& sink, uint32_t storedSize, uint32_t fileSize);

    /// Only leaves a mark: the entry is finished all the same.
    void Cancel() { m_cancelled = true; }
    bool IsCancelled() const { return m_cancelled; }

protected:
    virtual void Encode() = 0;
    virtual void Decode(uint32_t storedSize, uint32_t fileSize) = 0;

    /// The source and the sink of those two. At the source's end there is no byte, and a block is short.
    std::optional<uint8_t> ReadByte();
    size_t ReadBlock(std::span<uint8_t> buffer) { return m_source->Read(buffer); }
    void WriteByte(uint8_t byte) { WriteBlock({&byte, 1}); }
    void WriteBlock(std::span<const uint8_t> bytes) { m_sink->Write(bytes); }

private:
    [[nodiscard]] auto Bind(CVolumeFile& source, CVolumeFile& sink);

    CVolumeFile* m_source = nullptr;
    CVolumeFile* m_sink = nullptr;
    bool m_cancelled = false;
};

class CStoredCodec : public CMultiFileCodec {
private:
    void Encode() override;
    void Decode(uint32_t storedSize, uint32_t fileSize) override;

    std::array<uint8_t, 16384> m_buffer;
};

class CZLibCodec : public CMultiFileCodec {
private:
    void Encode() override;
    void Decode(uint32_t storedSize, uint32_t fileSize) override;

    std::array<uint8_t, 4096> m_input;
    std::array<uint8_t, 4096> m_output;
};

} // namespace installer
