// The lab's mail: every service of type 4 in the directory, their sessions, and all mailboxes.
#pragma once

#include "lab/server/directory/directory.h"
#include "lab/server/mail/mailbox.h"
#include "lab/server/network.h"

namespace lab::mail {

struct Session {
    std::string user;
    std::string sharedMailbox;
    /// Of the mailboxes that it has renamed or moved.
    uint16_t moves = 0;
    /// The ids that each query found, by handle.
    std::map<uint16_t, std::vector<std::string>> queries;
    uint16_t lastQuery = 0;
};

struct MailSystem {
    explicit MailSystem(Network& network);

    Mailbox* FindMailbox(const std::string& name);
    Mailbox& AddMailbox(const std::string& name, const std::string& service);
    /// Twelve characters, which leaves room for the suffix of a part.
    std::string NewId();

    /// A message with its header and text.
    Message Compose(const std::string& from, const std::string& to, const std::string& subject,
                    const std::string& text);
    /// The mailboxes behind a user's name, a nickname or a list; none for an unknown name.
    std::vector<Mailbox*> MailboxesOf(const std::string& recipient);
    /// Puts an unread copy into the mailbox.
    void Deliver(Message message, Mailbox& mailbox);
    /// Delivers to every recipient; the sender gets a notice for each one that is unknown.
    void Send(const Message& message, Mailbox& sender);

    Network& network;
    Directory& directory;
    /// Of all mail services; 0 for services that tell none.
    uint32_t revision;
    uint32_t capabilities;
    /// By the low 24 bits of their ids.
    std::map<uint32_t, Session> sessions;
    uint32_t lastSession = 0;
    /// By FoldName.
    std::map<std::string, Mailbox> mailboxes;
    uint32_t lastMessage = 0;
};

} // namespace lab::mail
