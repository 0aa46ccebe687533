// What the archive's classes need of the operating system, for the programs that run on the host.
#include "installer/archive/native_file.h"

#include "installer/errors/exceptions.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <utime.h>

#include <cerrno>
#include <utility>

namespace installer {
namespace {

template <typename Result>
Result Checked(Result result)
{
    if (result < 0)
        ThrowLastFileError();
    return result;
}

} // namespace

void ThrowLastFileError()
{
    const bool missing = errno == ENOENT;
    throw CXFileException(missing ? CXFileException::kFileNotFound : CXFileException::kGeneric);
}

void NativeFile::Open(const std::string& path)
{
    Close();
    m_handle = Checked(open(path.c_str(), O_RDONLY));
}

void NativeFile::Create(const std::string& path)
{
    Close();
    m_handle = Checked(creat(path.c_str(), 0666));
}

void NativeFile::Close() noexcept
{
    if (IsOpen())
        close(std::exchange(m_handle, kNone));
}

size_t NativeFile::Read(std::span<uint8_t> buffer)
{
    return Checked(read(m_handle, buffer.data(), buffer.size()));
}

void NativeFile::Write(std::span<const uint8_t> bytes)
{
    while (!bytes.empty())
        bytes = bytes.subspan(Checked(write(m_handle, bytes.data(), bytes.size())));
}

void NativeFile::Skip(uint32_t count)
{
    Checked(lseek(m_handle, count, SEEK_CUR));
}

FileStatus ReadFileStatus(const std::string& path)
{
    struct stat status;
    Checked(stat(path.c_str(), &status));
    return {static_cast<uint32_t>(status.st_mtime), static_cast<uint32_t>(status.st_size)};
}

void WriteFileStatus(const std::string& path, const FileStatus& status)
{
    const utimbuf times{status.modifyTime, status.modifyTime};
    Checked(utime(path.c_str(), &times));
}

} // namespace installer
