// A mailbox with its folders. Whatever is looked up and missing refuses the call.
#pragma once

#include "lab/server/mail/message.h"
#include "orvex/mail.h"

#include <list>

namespace lab::mail {

struct Folder {
    std::string name;
    std::string longName;
    std::string parent;
    std::list<Message> messages;
    /// By field code.
    std::map<std::string, VEV_MAIL_INDEX_ENTRY> indexes;

    Message& MessageNamed(const std::string& id);
    /// Content and envelope may arrive in either order, so whichever is first makes the message.
    Message& Draft(const std::string& id);
    uint16_t UnreadCount() const;
};

enum class ChangeKind : uint16_t {
    Added = 1,
    Removed = 2,
};

struct Change {
    std::string id;
    std::string folder;
    ChangeKind kind;
    uint32_t time;
};

struct Mailbox {
    std::string name;
    /// The name of the mail service that keeps it.
    std::string service;
    std::list<Folder> folders{{VEV_MAIL_GENERAL_FOLDER}, {VEV_MAIL_WASTEBASKET}};
    std::vector<std::string> sharedWith;
    std::vector<Change> changes;
    uint16_t notification = 0;

    Folder* FindFolder(const std::string& folder);
    Folder& FolderNamed(const std::string& folder);
    /// Refuses a name that is taken.
    Folder& AddFolder(const std::string& folder);
    /// With the folders in it. Refuses the service's own.
    void RemoveFolder(std::string folder);

    /// Both note the change.
    void Add(Folder& folder, Message message);
    Message Remove(Folder& folder, const std::string& id);
};

} // namespace lab::mail
