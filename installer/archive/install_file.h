#pragma once

#include "installer/archive/native_file.h"
#include "installer/errors/exceptions.h"

#include <vector>

namespace installer {

/// A file whose reads are buffered and whose writes are not. Failures throw CXFileException.
class CInstallFile {
public:
    enum class Mode {
        Binary,
        /// A line's end is "\n" to the caller, and "\r\n" in the file.
        Text,
    };

    virtual ~CInstallFile() = default;

    void OpenForRead(const std::string& path, Mode mode = Mode::Binary);
    void OpenForWrite(const std::string& path, Mode mode = Mode::Binary);
    void Close();
    bool IsOpen() const { return m_file.IsOpen(); }
    const std::string& GetPathName() const { return m_path; }

    /// Fills the buffer, unless the file ends first.
    virtual size_t Read(std::span<uint8_t> buffer);
    void ReadExactly(std::span<uint8_t> buffer);
    virtual void Write(std::span<const uint8_t> bytes);
    /// Passes over bytes of the file without reading them, or noticing its end.
    virtual void Skip(uint32_t count);

protected:
    virtual void OnOpen() {}
    /// True has the write tried again.
    virtual bool OnDiskFull(const CXFileException&) { return false; }

private:
    void Opened(const std::string& path, Mode mode);
    /// False at the end of the file.
    bool FillBuffer();
    void WriteWhole(std::span<const uint8_t> bytes);

    NativeFile m_file;
    Mode m_mode = Mode::Binary;
    std::string m_path;
    std::vector<uint8_t> m_readBuffer;
    std::span<const uint8_t> m_unread;
};

} // namespace installer
