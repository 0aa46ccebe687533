// The exceptions by which every error reaches the user. Free of windows.h.
#pragma once

#include <cstdint>
#include <exception>
#include <span>

namespace installer {

/// The ids of the texts that describe an error.
struct Messages {
    unsigned caption = 0;
    unsigned detail = 0;
    uint32_t helpContext = 0;
};

struct MessageRow {
    static constexpr int32_t kAnyCode = -1;

    int32_t code;
    Messages messages;
};

/// A member of the family adds nothing but its name and its table, so a copy as the base class loses nothing.
class CXException : public std::exception {
public:
    explicit CXException(int32_t code = 0) : CXException("CXException", {}, code) {}

    int32_t Code() const { return m_code; }
    /// The name of the class.
    const char* what() const noexcept override { return m_className; }
    /// Those of the class's own table, or else the family's general ones.
    Messages LookupMessages() const;

protected:
    CXException(const char* className, std::span<const MessageRow> table, int32_t code = 0)
        : m_className(className), m_table(table), m_code(code)
    {
    }

private:
    const char* m_className;
    std::span<const MessageRow> m_table;
    int32_t m_code;
};

struct CXMemoryException : CXException {
    CXMemoryException();
};

struct CXFileException : CXException {
    enum Cause {
        kGeneric = 1,
        kFileNotFound,
        kBadPath,
        kTooManyOpenFiles,
        kAccessDenied,
        kInvalidFile,
        kRemoveCurrentDirectory,
        kDirectoryFull,
        kBadSeek,
        kHardwareError,
        kSharingViolation,
        kLockViolation,
        kDiskFull,
        kEndOfFile,
    };

    explicit CXFileException(Cause cause);
};

struct CXArchiveException : CXException {
    explicit CXArchiveException(int32_t cause);
};

struct CXResourceException : CXException {
    CXResourceException();
};

/// The user gave up, and needs no report of it.
struct CXUserException : CXException {
    CXUserException();
};

struct CXNotSupportedException : CXException {
    CXNotSupportedException();
};

struct CMultiFileException : CXException {
    enum Cause {
        kUnknownMethod = 1,
        kNoArchive,
        kNoEntryHeader,
        kCorruptTable,
        kChecksumMismatch,
    };

    explicit CMultiFileException(Cause cause);
};

struct CZLibException : CXException {
    enum Cause {
        kUnknown = 1,
        kStreamError,
        kDataError,
        kBufferError,
    };

    explicit CZLibException(Cause cause);
};

struct CInstallProfileException : CXException {
    enum Cause {
        kNoDestinations,
        kUnresolvedDestination,
    };

    explicit CInstallProfileException(Cause cause);
};

/// The exception that is being handled, whatever it is, as a member of the family.
CXException MakeInstallerException();

} // namespace installer
