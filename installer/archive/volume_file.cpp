#include "installer/archive/volume_file.h"

#include "installer/archive/checksum.h"

#include <algorithm>

namespace installer {

size_t CVolumeFile::Read(std::span<uint8_t> buffer)
{
    size_t done = 0;
    while (done < buffer.size()) {
        const size_t toBoundary = m_blockSize ? m_blockSize - m_readCount % m_blockSize : SIZE_MAX;
        const size_t wanted = std::min(buffer.size() - done, toBoundary);
        const size_t count = RawRead(buffer.subspan(done, wanted));
        done += count;
        m_readCount += count;
        if (count == toBoundary)
            OnBlock();
        if (count < wanted && OnLimit())
            break;
    }
    return done;
}

void CVolumeFile::Write(std::span<const uint8_t> bytes)
{
    if (bytes.empty())
        return;
    m_checksum = AddToChecksum(m_checksum, bytes);
    RawWrite(bytes);
    m_writeCount += bytes.size();
}

void CVolumeFile::RestartWriteCount()
{
    m_writeCount = 0;
    m_checksum = 0;
}

} // namespace installer
