/*
 * Gives buffered reads and direct writes over a native file, with an optional translation of line
 * ends. Reads take from m_unread, a view of the part of m_readBuffer not yet handed out, and
 * FillBuffer goes to the file only when that view is empty. Writes pass through WriteWhole, which
 * lets a derived class respond to a full disk.
 */
#include "installer/archive/install_file.h"

#include <algorithm>
#include <cstring>

namespace installer {
namespace {

constexpr size_t kReadBufferSize = 16384;

} // namespace

void CInstallFile::OpenForRead(const std::string& path, Mode mode)
{
    Close();
    m_file.Open(path);
    m_readBuffer.resize(kReadBufferSize);
    Opened(path, mode);
}

void CInstallFile::OpenForWrite(const std::string& path, Mode mode)
{
    Close();
    m_file.Create(path);
    Opened(path, mode);
}

void CInstallFile::Opened(const std::string& path, Mode mode)
{
    m_path = path;
    m_mode = mode;
    OnOpen();
}

void CInstallFile::Close()
{
    m_file.Close();
    // Bytes left over from this file must not be served as the start of the next one.
    m_unread = {};
}

bool CInstallFile::FillBuffer()
{
    if (m_unread.empty())
        m_unread = {m_readBuffer.data(), m_file.Read(m_readBuffer)};
    return !m_unread.empty();
}

size_t CInstallFile::Read(std::span<uint8_t> buffer)
{
    size_t done = 0;
    while (done < buffer.size() && FillBuffer()) {
        const size_t count = m_mode == Mode::Text ? 1 : std::min(buffer.size() - done, m_unread.size());
        std::memcpy(&buffer[done], m_unread.data(), count);
        m_unread = m_unread.subspan(count);
        // In text mode a '\r' before a '\n' is not counted, so the next byte overwrites it:
        // "a\r\nb" gives "a\nb". FillBuffer is called first because the '\n' may lie in the next
        // buffer load; a '\r' that ends the file is kept.
        if (m_mode == Mode::Binary || buffer[done] != '\r' || !FillBuffer() || m_unread.front() != '\n')
            done += count;
    }
    return done;
}

void CInstallFile::Skip(uint32_t count)
{
    // The file's position is already past the buffered bytes, so with 100 of them left, a skip of
    // 300 moves it by only 200.
    const size_t buffered = std::min<size_t>(count, m_unread.size());
    m_unread = m_unread.subspan(buffered);
    m_file.Skip(count - buffered);
}

void CInstallFile::ReadExactly(std::span<uint8_t> buffer)
{
    if (Read(buffer) < buffer.size())
        throw CXFileException(CXFileException::kEndOfFile);
}

void CInstallFile::Write(std::span<const uint8_t> bytes)
{
    if (m_mode == Mode::Binary)
        return WriteWhole(bytes);
    std::vector<uint8_t> text;
    for (const uint8_t byte : bytes) {
        if (byte == '\n')
            text.push_back('\r');
        text.push_back(byte);
    }
    WriteWhole(text);
}

void CInstallFile::WriteWhole(std::span<const uint8_t> bytes)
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
