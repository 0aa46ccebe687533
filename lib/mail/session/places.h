// The mailbox or folder that a call works in: how it is checked, and how requests name it.
#pragma once

#include "lib/mail/caller.h"
#include "lib/mail/session/session.h"

namespace mail {

struct Mailbox {
    Session& session;
    Name name;

    /// Sends the session id and the mailbox's name, followed by `in`.
    template <typename Request, typename Answer>
    Status Ask(const Procedure& procedure, const Request& in, const Answer& out) const
    {
        return Call(session.port, procedure, rpc::In(session.id, name, in), out);
    }

    /// For a procedure whose reply is its status alone.
    Status Tell(const Procedure& procedure, const auto&... fields) const
    {
        return Ask(procedure, rpc::In(fields...), rpc::Out());
    }
};

struct Folder {
    Mailbox mailbox;
    FolderName name;

    /// Sends the session id and the names of mailbox and folder, followed by `in`.
    template <typename Request, typename Answer>
    Status Ask(const Procedure& procedure, const Request& in, const Answer& out) const
    {
        return mailbox.Ask(procedure, rpc::In(name, in), out);
    }

    Status Tell(const Procedure& procedure, const auto&... fields) const
    {
        return mailbox.Tell(procedure, name, fields...);
    }
};

/// Which mailboxes a call accepts.
enum class Reach {
    OwnOrShared,
    AnyWithAdminAccess,
};

bool CanReach(const Session& session, std::string_view mailbox, Reach reach);

/// VEV_MAIL_NAME_TOO_LONG when it does not fit a directory name.
Status CheckNameLength(const char* name);
/// VEV_OK when `user` is, to the letter, the one who is logged in.
Status CheckLoggedInUser(const char* user);

/// Checks a folder's name and drops its trailing blanks. An empty name is refused: to the service it means the whole
/// mailbox.
Status TakeFolderName(const char* given, FolderName& name);
/// The same for a folder in a tree, where the empty name is the root.
Status TakeTreeFolderName(const char* given, ShortFolderName& name);

/// Runs `body(mailbox)`.
template <typename Body>
Status InMailbox(Session* handle, const char* mailbox, const Body& body, Reach reach = Reach::OwnOrShared)
{
    return InSession(handle, [&](Session& session) -> Status {
        if (!CanReach(session, base::OrEmpty(mailbox), reach))
            return VEV_MAIL_BAD_ARGUMENT;
        return body(Mailbox{session, mailbox});
    });
}

/// Runs `body(folder)`. The folder's name is checked first.
template <typename Body>
Status InFolder(Session* handle, const char* mailbox, const char* folder, const Body& body,
                Reach reach = Reach::OwnOrShared)
{
    FolderName name;
    if (const Status status = TakeFolderName(folder, name))
        return status;
    const auto enter = [&](const Mailbox& checked) { return body(Folder{checked, name}); };
    return InMailbox(handle, mailbox, enter, reach);
}

} // namespace mail
