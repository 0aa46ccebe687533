/*
 * Counts and sums the bytes that pass through, and cuts each transfer so that block ends and the
 * limit fall between two raw calls. At those points OnBlock and OnLimit let a derived class act,
 * for instance by opening the next volume, and the loop can then go on with the same buffer. Both
 * directions share one checksum.
 */
#include "installer/archive/volume_file.h"

#include "installer/archive/checksum.h"

#include <algorithm>

namespace installer {

void CVolumeFile::Reopen(const std::string& path)
{
    OpenForRead(path);
    // Set after OpenForRead, whose OnOpen clears both bases.
    m_readBase = m_readCount;
    m_writeBase = m_writeCount;
}

size_t CVolumeFile::Portion(uint64_t count, size_t wanted) const
{
    // With blocks of 4096, a count of 5000 and 8000 wanted, the portion is 3192, up to the
    // boundary at 8192. The inner min keeps a count beyond the limit from wrapping round.
    const uint64_t toLimit = m_limit - std::min(count, m_limit);
    const uint64_t toBoundary = m_blockSize ? m_blockSize - count % m_blockSize : UINT64_MAX;
    return std::min<uint64_t>({wanted, toLimit, toBoundary});
}

size_t CVolumeFile::Read(std::span<uint8_t> buffer)
{
    size_t done = 0;
    while (done < buffer.size()) {
        const size_t wanted = Portion(m_readCount, buffer.size() - done);
        const size_t count = RawRead(buffer.subspan(done, wanted));
        done += count;
        m_readCount += count;
        if (count > 0 && m_blockSize && m_readCount % m_blockSize == 0)
            OnBlock();
        if ((count < wanted || m_readCount >= m_limit) && OnLimit())
            break;
    }
    m_checksum = AddToChecksum(m_checksum, buffer.first(done));
    return done;
}

void CVolumeFile::Write(std::span<const uint8_t> bytes)
{
    m_checksum = AddToChecksum(m_checksum, bytes);
    while (!bytes.empty()) {
        const size_t count = Portion(m_writeCount, bytes.size());
        // Reached when OnLimit made no room: its result is ignored below, and only a raised limit
        // gives a portion above 0.
        if (count == 0)
            throw CXFileException(CXFileException::kDiskFull);
        RawWrite(bytes.first(count));
        bytes = bytes.subspan(count);
        m_writeCount += count;
        if (m_writeCount >= m_limit)
            OnLimit();
    }
}

void CVolumeFile::Skip(uint32_t count)
{
    CInstallFile::Skip(count);
    m_readCount += count;
}

void CVolumeFile::RestartWriteCount()
{
    m_writeCount = 0;
    m_checksum = 0;
}

} // namespace installer
