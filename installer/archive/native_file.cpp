/*
 * Wraps the Windows file calls used for archives and installed files, and reports their errors as
 * CXFileException. NativeFile holds one handle, which is kNone while nothing is open, and moves
 * forward through the file. The two status functions work on a path instead, and convert between
 * Windows file times and seconds since 1970. ThrowLastFileError sorts the system's error codes
 * into causes.
 */
#include "installer/archive/native_file.h"

#include "installer/errors/exceptions.h"
#include "platform/base/handle.h"

namespace installer {
namespace {

// File times are counted in steps of 100 nanoseconds, from the start of 1601.
constexpr int64_t kTicksPerSecond = 10'000'000;
constexpr int64_t kSecondsFrom1601To1970 = 11'644'473'600;
// All of these lie in the low 8 bits, so they fit FileStatus::attributes.
constexpr DWORD kPackedAttributes =
    FILE_ATTRIBUTE_READONLY | FILE_ATTRIBUTE_HIDDEN | FILE_ATTRIBUTE_SYSTEM | FILE_ATTRIBUTE_ARCHIVE;

// kDiskFull is the cause that lets CInstallFile retry a write, so both disk-full codes must lead
// to it. Codes not listed become kGeneric.
CXFileException::Cause CauseOf(DWORD error)
{
    switch (error) {
    case ERROR_FILE_NOT_FOUND:
        return CXFileException::kFileNotFound;
    case ERROR_PATH_NOT_FOUND:
    case ERROR_INVALID_DRIVE:
    case ERROR_INVALID_NAME:
    case ERROR_BAD_PATHNAME:
    case ERROR_BAD_NETPATH:
    case ERROR_BAD_NET_NAME:
    case ERROR_DIRECTORY:
    case ERROR_FILENAME_EXCED_RANGE:
        return CXFileException::kBadPath;
    case ERROR_TOO_MANY_OPEN_FILES:
        return CXFileException::kTooManyOpenFiles;
    case ERROR_ACCESS_DENIED:
    case ERROR_NETWORK_ACCESS_DENIED:
    case ERROR_WRITE_PROTECT:
    case ERROR_FILE_EXISTS:
    case ERROR_ALREADY_EXISTS:
        return CXFileException::kAccessDenied;
    case ERROR_INVALID_HANDLE:
    case ERROR_FILE_INVALID:
        return CXFileException::kInvalidFile;
    case ERROR_CURRENT_DIRECTORY:
        return CXFileException::kRemoveCurrentDirectory;
    case ERROR_CANNOT_MAKE:
        return CXFileException::kDirectoryFull;
    case ERROR_SEEK:
    case ERROR_NEGATIVE_SEEK:
        return CXFileException::kBadSeek;
    case ERROR_NOT_READY:
    case ERROR_CRC:
    case ERROR_SECTOR_NOT_FOUND:
    case ERROR_READ_FAULT:
    case ERROR_WRITE_FAULT:
    case ERROR_GEN_FAILURE:
    case ERROR_IO_DEVICE:
        return CXFileException::kHardwareError;
    case ERROR_SHARING_VIOLATION:
        return CXFileException::kSharingViolation;
    case ERROR_LOCK_VIOLATION:
        return CXFileException::kLockViolation;
    case ERROR_DISK_FULL:
    case ERROR_HANDLE_DISK_FULL:
        return CXFileException::kDiskFull;
    case ERROR_HANDLE_EOF:
        return CXFileException::kEndOfFile;
    default:
        return CXFileException::kGeneric;
    }
}

HANDLE OpenHandle(const std::string& path, DWORD access, DWORD sharing, DWORD disposition)
{
    const HANDLE file =
        CreateFileA(path.c_str(), access, sharing, nullptr, disposition, FILE_ATTRIBUTE_NORMAL, nullptr);
    if (file == INVALID_HANDLE_VALUE)
        ThrowLastFileError();
    return file;
}

} // namespace

void ThrowLastFileError()
{
    // Fetched before anything else, since another system call could replace it; for the same
    // reason callers come here straight after the failure.
    const DWORD error = GetLastError();
    throw CXFileException(CauseOf(error));
}

void NativeFile::Open(const std::string& path)
{
    Close();
    // If opening throws, the assignment does not happen and the object stays closed.
    m_handle =
        reinterpret_cast<intptr_t>(OpenHandle(path, GENERIC_READ, FILE_SHARE_READ | FILE_SHARE_WRITE, OPEN_EXISTING));
}

void NativeFile::Create(const std::string& path)
{
    Close();
    // Sharing is 0, so nobody else can open the file until it is closed.
    m_handle = reinterpret_cast<intptr_t>(OpenHandle(path, GENERIC_READ | GENERIC_WRITE, 0, CREATE_ALWAYS));
}

void NativeFile::Close() noexcept
{
    if (IsOpen())
        CloseHandle(reinterpret_cast<HANDLE>(std::exchange(m_handle, kNone)));
}

size_t NativeFile::Read(std::span<uint8_t> buffer)
{
    DWORD count = 0;
    if (!ReadFile(reinterpret_cast<HANDLE>(m_handle), buffer.data(), buffer.size(), &count, nullptr))
        ThrowLastFileError();
    return count;
}

void NativeFile::Write(std::span<const uint8_t> bytes)
{
    DWORD count = 0;
    if (!WriteFile(reinterpret_cast<HANDLE>(m_handle), bytes.data(), bytes.size(), &count, nullptr))
        ThrowLastFileError();
    // A write can succeed and still be short; that is reported as a full disk.
    if (count < bytes.size())
        throw CXFileException(CXFileException::kDiskFull);
}

void NativeFile::Skip(uint32_t count)
{
    LONG high = 0;
    // Because high is passed, the low part is taken as unsigned, so counts from 2^31 up still move
    // forward. INVALID_SET_FILE_POINTER can also be the low half of a valid position, so the last
    // error decides.
    if (SetFilePointer(reinterpret_cast<HANDLE>(m_handle), count, &high, FILE_CURRENT) == INVALID_SET_FILE_POINTER &&
        GetLastError() != ERROR_SUCCESS)
        ThrowLastFileError();
}

FileStatus ReadFileStatus(const std::string& path)
{
    WIN32_FIND_DATAA found;
    const base::FindHandle search(FindFirstFileA(path.c_str(), &found));
    if (!search)
        ThrowLastFileError();
    const int64_t ticks = int64_t{found.ftLastWriteTime.dwHighDateTime} << 32 | found.ftLastWriteTime.dwLowDateTime;
    const int64_t seconds = ticks / kTicksPerSecond - kSecondsFrom1601To1970;
    // Times before 1970 come out negative and become 0.
    return {static_cast<uint32_t>(seconds > 0 ? seconds : 0), found.nFileSizeLow,
            static_cast<uint8_t>(found.dwFileAttributes & kPackedAttributes)};
}

void WriteFileStatus(const std::string& path, const FileStatus& status)
{
    // A modifyTime of 0 becomes 116,444,736,000,000,000 ticks. The 64-bit constant makes the whole
    // sum 64 bits wide.
    const int64_t ticks = (status.modifyTime + kSecondsFrom1601To1970) * kTicksPerSecond;
    const FILETIME time{static_cast<DWORD>(ticks), static_cast<DWORD>(ticks >> 32)};
    const DWORD attributes = status.attributes & kPackedAttributes;

    // The time is set before the attributes: once read-only, the file could not be opened for
    // writing.
    base::FileHandle file(OpenHandle(path, GENERIC_WRITE, FILE_SHARE_READ, OPEN_EXISTING));
    if (!SetFileTime(file.Get(), nullptr, nullptr, &time))
        ThrowLastFileError();
    file.Reset();
    if (!SetFileAttributesA(path.c_str(), attributes ? attributes : FILE_ATTRIBUTE_NORMAL))
        ThrowLastFileError();
}

} // namespace installer
