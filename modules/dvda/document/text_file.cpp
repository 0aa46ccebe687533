#include "modules/dvda/document/text_file.h"

#include "platform/base/system_error.h"

namespace dvda {

FileError::FileError(const std::string& path, DWORD error) : runtime_error(path + "\n\n" + base::SystemErrorText(error))
{
}

CDvdaTextFile::CDvdaTextFile(std::string path, Mode mode) : m_path(std::move(path))
{
    const bool creates = mode == Mode::Create;
    m_file.Reset(CreateFileA(m_path.c_str(), GENERIC_READ | (creates ? GENERIC_WRITE : 0), FILE_SHARE_READ, nullptr,
                             creates ? CREATE_ALWAYS : OPEN_EXISTING, FILE_ATTRIBUTE_NORMAL, nullptr));
    if (!m_file)
        throw FileError(m_path);
}

DWORD CDvdaTextFile::FillBuffer()
{
    ResetBuffer();
    if (!ReadFile(m_file.Get(), m_buffer, sizeof m_buffer, &m_count, nullptr))
        throw FileError(m_path);
    return m_count;
}

std::optional<char> CDvdaTextFile::ReadChar()
{
    if (Unread() == 0 && FillBuffer() == 0)
        return std::nullopt;
    return m_buffer[m_position++];
}

size_t CDvdaTextFile::Read(std::span<char> bytes)
{
    size_t count = 0;
    for (std::optional<char> next; count < bytes.size() && (next = ReadChar());)
        bytes[count++] = *next;
    return count;
}

bool CDvdaTextFile::ReadLine(std::string& line)
{
    line.clear();
    std::optional<char> next = ReadChar();
    if (!next)
        return false;
    for (; next && next != '\n'; next = ReadChar()) {
        if (next != '\r')
            line += *next;
    }
    return true;
}

void CDvdaTextFile::Write(std::string_view text)
{
    std::string bytes;
    for (const char c : text) {
        if (c == '\n')
            bytes += '\r';
        bytes += c;
    }
    Seek(0, FILE_CURRENT);
    if (DWORD written = 0; !WriteFile(m_file.Get(), bytes.data(), bytes.size(), &written, nullptr))
        throw FileError(m_path);
}

void CDvdaTextFile::Seek(LONG offset, DWORD origin)
{
    // The file's own pointer is ahead by what the buffer still holds.
    MovePointer(origin == FILE_CURRENT ? offset - Unread() : offset, origin);
    ResetBuffer();
}

DWORD CDvdaTextFile::MovePointer(LONG offset, DWORD origin) const
{
    const DWORD position = SetFilePointer(m_file.Get(), offset, nullptr, origin);
    if (position == INVALID_SET_FILE_POINTER)
        throw FileError(m_path);
    return position;
}

} // namespace dvda
