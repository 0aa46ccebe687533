// Opening and ending sessions, and sharing mailboxes.
#include "lab/server/credentials.h"
#include "lab/server/mail/mail_call.h"

#include <algorithm>

namespace lab::mail {
namespace {

// Opens and ends mail sessions and decides whose mailbox a session works in. OpenOlder finds the
// user behind a login, stores a new session and leaves it in the call, which Open relies on when
// it adds the mailbox counters. Share lets a session into another mailbox if its user is on that
// mailbox's list, which SetShareAccess replaces, while ChangeMailbox sets the shared mailbox to
// the one TakeMailbox gives.
void OpenOlder(MailCall& call)
{
    constexpr uint32_t kHasRevision = 0x80;
    MailSystem& mail = call.mail;
    const std::string* user = mail.network.Service<Credentials>().UserOf(call.in.Nonce());
    if (!user)
        Fail(VEV_MAIL_NOT_LOGGED_IN);
    call.session = &(mail.sessions[++mail.lastSession] = {*user});
    // The top byte holds the revision with its high bit set, the rest the session's number:
    // revision 5 and session 3 give 0x85000003. Without a revision the number goes alone.
    call.out.U32((mail.revision ? kHasRevision | mail.revision : 0) << 24 | mail.lastSession);
}

void PutCounters(MailCall& call, Mailbox* mailbox)
{
    // A null mailbox is counted as an empty folder, so both numbers are 0.
    const Folder none;
    const Folder& general = mailbox ? mailbox->FolderNamed(VEV_MAIL_GENERAL_FOLDER) : none;
    call.out.U32(general.messages.size()).U32(general.UnreadCount());
}

void Open(MailCall& call)
{
    OpenOlder(call);
    PutCounters(call, call.mail.FindMailbox(call.session->user));
}

void End(MailCall& call)
{
    const Session* ended = &call.TakeSession();
    // The entry is found by address, since TakeSession gives the session and not its key.
    std::erase_if(call.mail.sessions, [&](const auto& entry) { return &entry.second == ended; });
}

void GetCapabilities(MailCall& call)
{
    call.out.U32(call.mail.capabilities).U32(0).U32(0);
}

void GrantAdminAccess(MailCall& call)
{
    call.TakeSession();
    call.RequireAdministrator();
}

void ChangeMailbox(MailCall& call)
{
    const std::string name = call.TakeMailbox().name;
    call.session->sharedMailbox = name;
}

/// A refusal is a result here, not an error.
void Share(MailCall& call)
{
    Session& session = call.TakeSession();
    Mailbox& mailbox = call.MailboxNamed(call.in.Text());
    call.in.U16();
    const bool allowed =
        std::ranges::any_of(mailbox.sharedWith, [&](const std::string& name) { return SameName(name, session.user); });
    if (allowed)
        session.sharedMailbox = mailbox.name;
    // The name goes back even on refusal, and the session then keeps the shared mailbox it had.
    call.out.U32(allowed ? VEV_OK : VEV_MAIL_NOT_ADMINISTRATOR).Text(mailbox.name);
    PutCounters(call, allowed ? &mailbox : nullptr);
}

void GetShareAccess(MailCall& call)
{
    call.PutPage(call.TakeMailbox().sharedWith, 0, VEV_MAIL_MAX_SHARE_NAMES,
                 [&](const std::string& name) { call.out.Text(name).U16(0); });
}

void SetShareAccess(MailCall& call)
{
    Mailbox& mailbox = call.TakeMailbox();
    std::vector<std::string> names(call.in.U16());
    for (std::string& name : names) {
        name = call.in.Text();
        // Nothing uses this value, but the next name starts after it.
        call.TakeCounted();
    }
    // The list is replaced whole, so a count of 0 leaves nobody on it.
    mailbox.sharedWith = names;
}

} // namespace

void ServeSessions(Procedures procedures)
{
    procedures.Serve(kOlderInterface, 25, kEver, OpenOlder);
    procedures.Serve(kOlderInterface, 2, kEver, End);
    procedures.Serve(kMailInterface, 75, 7, Open);
    procedures.Serve(kMailInterface, 83, 12, Open);
    procedures.Serve(kMailInterface, 91, 12, GetCapabilities);
    procedures.Serve(kMailInterface, 38, 6, GrantAdminAccess);
    procedures.Serve(kMailInterface, 50, 6, ChangeMailbox);
    procedures.Serve(kMailInterface, 60, 7, Share);
    procedures.Serve(kMailInterface, 84, 12, Share);
    procedures.Serve(kMailInterface, 61, 7, GetShareAccess);
    procedures.Serve(kMailInterface, 62, 7, SetShareAccess);
}

} // namespace lab::mail
