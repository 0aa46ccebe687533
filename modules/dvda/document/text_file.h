// A text file that is read through a buffer, and written with the line ends of Windows.
#pragma once

#include "platform/base/handle.h"

#include <optional>
#include <span>
#include <stdexcept>
#include <string>

namespace dvda {

/// Names the file, and says what GetLastError does.
class FileError : public std::runtime_error {
public:
    explicit FileError(const std::string& path, DWORD error = GetLastError());
};

/// Every failure throws FileError; the end of the file is none.
class CDvdaTextFile {
public:
    enum class Mode {
        Read,
        /// Empties a file that exists. It can be read too.
        Create,
    };

    CDvdaTextFile(std::string path, Mode mode);

    /// Nothing at the end.
    std::optional<char> ReadChar();
    /// Returns how many bytes there still were.
    size_t Read(std::span<char> bytes);
    /// Without its line feed and any carriage returns. False at the end.
    bool ReadLine(std::string& line);
    /// Writes a carriage return before each line feed.
    void Write(std::string_view text);

    /// `origin` is FILE_BEGIN, FILE_CURRENT or FILE_END.
    void Seek(LONG offset, DWORD origin);
    /// That of the byte which ReadChar would return.
    DWORD GetReadPosition() const { return MovePointer(0, FILE_CURRENT) - Unread(); }

private:
    DWORD MovePointer(LONG offset, DWORD origin) const;
    DWORD Unread() const { return m_count - m_position; }
    void ResetBuffer() { m_count = m_position = 0; }
    DWORD FillBuffer();

    std::string m_path;
    base::FileHandle m_file;
    char m_buffer[512];
    DWORD m_count = 0;
    DWORD m_position = 0;
};

} // namespace dvda
