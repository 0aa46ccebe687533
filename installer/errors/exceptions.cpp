#include "installer/errors/exceptions.h"

#include "installer/errors/message_ids.h"

#include <new>

namespace installer {
namespace {

constexpr int32_t kAny = MessageRow::kAnyCode;
constexpr int32_t kForeignException = 1;

constexpr Messages kGeneral{IDS_UNKNOWN_ERROR, IDS_UNKNOWN_ERROR_DETAIL};

constexpr MessageRow kMemory[] = {{kAny, {IDS_NO_MEMORY, IDS_NO_MEMORY_DETAIL}}};
constexpr MessageRow kArchive[] = {{kAny, {IDS_ARCHIVE_ERROR, IDS_ARCHIVE_ERROR_DETAIL}}};
constexpr MessageRow kResource[] = {{kAny, {IDS_RESOURCE_ERROR, IDS_RESOURCE_ERROR_DETAIL}}};
constexpr MessageRow kUser[] = {{kAny, {IDS_CANCELLED, IDS_CANCELLED_DETAIL}}};
constexpr MessageRow kNotSupported[] = {{kAny, {IDS_NOT_SUPPORTED, IDS_NOT_SUPPORTED_DETAIL}}};
constexpr MessageRow kProfile[] = {{kAny, {IDS_BAD_PROFILE, IDS_BAD_PROFILE_DETAIL}}};

constexpr MessageRow kFile[] = {
    {CXFileException::kFileNotFound, {IDS_FILE_NOT_FOUND, IDS_FILE_NOT_FOUND_DETAIL}},
    {CXFileException::kBadPath, {IDS_BAD_PATH, IDS_BAD_PATH_DETAIL}},
    {CXFileException::kTooManyOpenFiles, {IDS_TOO_MANY_FILES, IDS_TOO_MANY_FILES_DETAIL}},
    {CXFileException::kAccessDenied, {IDS_ACCESS_DENIED, IDS_ACCESS_DENIED_DETAIL}},
    {CXFileException::kInvalidFile, {IDS_INVALID_FILE, IDS_FILE_ERROR_DETAIL}},
    {CXFileException::kRemoveCurrentDirectory, {IDS_CURRENT_DIRECTORY, IDS_FILE_ERROR_DETAIL}},
    {CXFileException::kDirectoryFull, {IDS_DIRECTORY_FULL, IDS_DIRECTORY_FULL_DETAIL}},
    {CXFileException::kBadSeek, {IDS_BAD_SEEK, IDS_FILE_ERROR_DETAIL}},
    {CXFileException::kHardwareError, {IDS_HARDWARE_ERROR, IDS_HARDWARE_ERROR_DETAIL}},
    {CXFileException::kSharingViolation, {IDS_SHARING_VIOLATION, IDS_SHARING_VIOLATION_DETAIL}},
    {CXFileException::kLockViolation, {IDS_LOCK_VIOLATION, IDS_LOCK_VIOLATION_DETAIL}},
    {CXFileException::kDiskFull, {IDS_DISK_FULL, IDS_DISK_FULL_DETAIL}},
    {CXFileException::kEndOfFile, {IDS_END_OF_FILE, IDS_FILE_ERROR_DETAIL}},
    {kAny, {IDS_FILE_ERROR, IDS_FILE_ERROR_DETAIL}},
};

constexpr MessageRow kMultiFile[] = {
    {CMultiFileException::kUnknownMethod, {IDS_UNKNOWN_METHOD, IDS_UNKNOWN_METHOD_DETAIL}},
    {CMultiFileException::kNoArchive, {IDS_NO_ARCHIVE, IDS_NO_ARCHIVE_DETAIL}},
    {CMultiFileException::kNoEntryHeader, {IDS_NO_ENTRY_HEADER, IDS_NO_ENTRY_HEADER_DETAIL}},
    {CMultiFileException::kCorruptTable, {IDS_CORRUPT_TABLE, IDS_CORRUPT_TABLE_DETAIL}},
    {CMultiFileException::kChecksumMismatch, {IDS_CHECKSUM_MISMATCH, IDS_CHECKSUM_MISMATCH_DETAIL}},
};

constexpr MessageRow kZLib[] = {
    {CZLibException::kUnknown, {IDS_ZLIB_UNKNOWN, IDS_ZLIB_DETAIL}},
    {CZLibException::kStreamError, {IDS_ZLIB_STREAM, IDS_ZLIB_DETAIL}},
    {CZLibException::kDataError, {IDS_ZLIB_DATA, IDS_ZLIB_DETAIL}},
    {CZLibException::kBufferError, {IDS_ZLIB_BUFFER, IDS_ZLIB_DETAIL}},
};

} // namespace

Messages CXException::LookupMessages() const
{
    for (const MessageRow& row : m_table) {
        if (row.code == kAny || row.code == m_code)
            return row.messages;
    }
    return kGeneral;
}

CXMemoryException::CXMemoryException() : CXException("CXMemoryException", kMemory) {}
CXFileException::CXFileException(Cause cause) : CXException("CXFileException", kFile, cause) {}
CXArchiveException::CXArchiveException(int32_t cause) : CXException("CXArchiveException", kArchive, cause) {}
CXResourceException::CXResourceException() : CXException("CXResourceException", kResource) {}
CXUserException::CXUserException() : CXException("CXUserException", kUser) {}
CXNotSupportedException::CXNotSupportedException() : CXException("CXNotSupportedException", kNotSupported) {}
CMultiFileException::CMultiFileException(Cause cause) : CXException("CMultiFileException", kMultiFile, cause) {}
CZLibException::CZLibException(Cause cause) : CXException("CZLibException", kZLib, cause) {}

CInstallProfileException::CInstallProfileException(Cause cause)
    : CXException("CInstallProfileException", kProfile, cause)
{
}

CXException MakeInstallerException()
{
    try {
        throw;
    } catch (const CXException& failure) {
        return failure;
    } catch (const std::bad_alloc&) {
        return CXMemoryException();
    } catch (...) {
        return CXException(kForeignException);
    }
}

} // namespace installer
