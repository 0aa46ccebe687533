#include "installer/archive/install_file.h"

#include <algorithm>
#include <cstring>

namespace installer {
namespace {

constexpr size_t kReadBufferSize = 16384;

} // namespace

void CInstallFile::OpenForRead(const std::string& path)
{
    Close();
    m_file.Open(path);
    m_path = path;
    m_readBuffer.resize(kReadBufferSize);
}

void CInstallFile::OpenForWrite(const std::string& path)
{
    Close();
    m_file.Create(path);
    m_path = path;
}

void CInstallFile::Close()
{
    m_file.Close();
    m_unread = {};
}

size_t CInstallFile::Read(std::span<uint8_t> buffer)
{
    size_t done = 0;
    while (done < buffer.size()) {
        if (m_unread.empty())
            m_unread = {m_readBuffer.data(), m_file.Read(m_readBuffer)};
        if (m_unread.empty())
            break;
        const size_t count = std::min(buffer.size() - done, m_unread.size());
        std::memcpy(&buffer[done], m_unread.data(), count);
        m_unread = m_unread.subspan(count);
        done += count;
    }
    return done;
}

void CInstallFile::ReadExactly(std::span<uint8_t> buffer)
{
    if (Read(buffer) < buffer.size())
        throw CXFileException(CXFileException::kEndOfFile);
}

void CInstallFile::Write(std::span<const uint8_t> bytes)
{
    for (;;) {
        try {
            return m_file.Write(bytes);
        } catch (const CXFileException& failure) {
            if (failure.Code() != CXFileException::kDiskFull || !OnDiskFull(failure))
                throw;
        }
    }
}

} // namespace installer
