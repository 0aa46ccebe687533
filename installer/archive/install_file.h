#pragma once

#include "installer/archive/native_file.h"
#include "installer/errors/exceptions.h"

#include <vector>

namespace installer {

/// A binary file whose reads are buffered and whose writes are not. Failures throw CXFileException.
class CInstallFile {
public:
    virtual ~CInstallFile() = default;

    void OpenForRead(const std::string& path);
    void OpenForWrite(const std::string& path);
    void Close();
    bool IsOpen() const { return m_file.IsOpen(); }
    const std::string& GetPathName() const { return m_path; }

    /// Fills the buffer, unless the file ends first.
    virtual size_t Read(std::span<uint8_t> buffer);
    void ReadExactly(std::span<uint8_t> buffer);
    virtual void Write(std::span<const uint8_t> bytes);

protected:
    /// True has the write tried again.
    virtual bool OnDiskFull(const CXFileException&) { return false; }

private:
    NativeFile m_file;
    std::string m_path;
    std::vector<uint8_t> m_readBuffer;
    std::span<const uint8_t> m_unread;
};

} // namespace installer
