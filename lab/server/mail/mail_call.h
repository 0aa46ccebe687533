// One call to a mail service, and the fields that most calls start with.
#pragma once

#include "lab/server/mail/mail_system.h"

namespace lab::mail {

constexpr uint16_t kMailInterface = 4;
constexpr uint16_t kOlderInterface = 36;

constexpr size_t kPageSize = 10;
constexpr uint16_t kLastPosition = 0xFFFF;

/// Each Take reads on from the session id, the mailbox's name or the folder's, and refuses the call unless the
/// session may use what is named.
struct MailCall {
    MailSystem& mail;
    /// The name of the service that was called.
    std::string service;
    Decoder& in;
    Encoder& out;
    Session* session = nullptr;
    Mailbox* mailbox = nullptr;
    Folder* folder = nullptr;

    Session& TakeSession();
    Mailbox& TakeMailbox();
    Folder& TakeFolder();
    Message& TakeMessage();

    /// One that this service keeps, whoever asks.
    Mailbox& MailboxNamed(const std::string& name);
    void RequireAdministrator() const;

    /// Bytes after their count, without a pad byte.
    std::string TakeCounted();
    void PutCounted(std::string_view bytes) { out.U16(bytes.size()).Raw(bytes); }
    /// Piece number `position`, then the number of the next, or 0 after the last.
    void PutPieceOf(std::string_view whole, uint16_t position, size_t pieceSize);

    /// The count, then `put(entry)` for each of up to `most` entries from `start`. Returns the count.
    template <typename Entries, typename Put>
    uint16_t PutPage(const Entries& entries, size_t start, size_t most, const Put& put)
    {
        start = std::min(start, entries.size());
        const size_t count = std::min(most, entries.size() - start);
        out.U16(count);
        auto entry = std::next(entries.begin(), start);
        for (size_t i = 0; i < count; ++i)
            put(*entry++);
        return count;
    }
};

struct Procedures {
    MailSystem& mail;

    /// Answers a procedure; below revision `since` the service does not know it.
    void Serve(uint16_t interfaceId, uint16_t procedure, uint32_t since, void (*handler)(MailCall&)) const;
};

/// In place of a revision.
constexpr uint32_t kEver = 0;

void ServeSessions(Procedures procedures);
void ServeEnvelopes(Procedures procedures);
void ServeContent(Procedures procedures);
void ServeMessages(Procedures procedures);
void ServeListings(Procedures procedures);
void ServeQueries(Procedures procedures);
void ServeFolders(Procedures procedures);
void ServeMailboxes(Procedures procedures);

} // namespace lab::mail
