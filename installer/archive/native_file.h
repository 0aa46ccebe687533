// All that the archive's classes need of the operating system. Failures throw CXFileException.
#pragma once

#include <cstdint>
#include <span>
#include <string>

namespace installer {

class NativeFile {
public:
    NativeFile() = default;
    NativeFile(const NativeFile&) = delete;
    NativeFile& operator=(const NativeFile&) = delete;
    ~NativeFile() { Close(); }

    /// Others may read and write the file meanwhile.
    void Open(const std::string& path);
    /// Creates the file, or empties it.
    void Create(const std::string& path);
    void Close() noexcept;
    bool IsOpen() const { return m_handle != kNone; }

    /// Zero at the end of the file.
    size_t Read(std::span<uint8_t> buffer);
    void Write(std::span<const uint8_t> bytes);
    /// Moves forward, also beyond the end of the file.
    void Skip(uint32_t count);

private:
    static constexpr intptr_t kNone = -1;

    intptr_t m_handle = kNone;
};

struct FileStatus {
    /// Seconds since 1970, UTC.
    uint32_t modifyTime = 0;
    uint32_t size = 0;
    uint8_t attributes = 0;
};

FileStatus ReadFileStatus(const std::string& path);
/// Sets the time and the attributes.
void WriteFileStatus(const std::string& path, const FileStatus& status);

/// Throws the CXFileException that stands for the system's last error.
[[noreturn]] void ThrowLastFileError();

} // namespace installer
