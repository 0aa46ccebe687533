// Whole mailboxes: their list, statistics, moves and change records.
#include "lab/server/mail/mail_call.h"

namespace lab::mail {
namespace {

struct Statistics {
    uint16_t folders = 0;
    uint16_t messages = 0;
    uint16_t unread = 0;
    uint32_t size = 0;

    /// Of all folders, when none is named.
    Statistics(Mailbox& mailbox, const std::string& folderName)
    {
        const Folder* only = folderName.empty() ? nullptr : &mailbox.FolderNamed(folderName);
        for (const Folder& folder : mailbox.folders) {
            if (only && only != &folder)
                continue;
            ++folders;
            messages += folder.messages.size();
            unread += folder.UnreadCount();
            for (const Message& message : folder.messages)
                size += message.Size();
        }
    }

    void PutSecondForm(Encoder& out) const { out.U16(messages).U16(unread).Zeros(6 * sizeof(uint16_t)).U32(size); }
    void Put(Encoder& out) const { PutSecondForm(out.U16(folders)); }
};

Statistics TakeStatistics(MailCall& call)
{
    call.TakeSession();
    return {call.MailboxNamed(call.in.Text()), call.in.Text()};
}

void GetInfo(MailCall& call)
{
    TakeStatistics(call).Put(call.out);
}

void GetStats(MailCall& call)
{
    TakeStatistics(call).PutSecondForm(call.out);
    call.in.U16();
}

void List(MailCall& call)
{
    constexpr uint16_t kPositionMark = 0xC000;
    call.TakeSession();
    call.in.Text();
    const uint16_t position = call.in.U16();
    if ((position & kPositionMark) != kPositionMark)
        Fail(VEV_MAIL_BAD_PARAMETER);
    std::vector<Mailbox*> kept;
    for (auto& [key, mailbox] : call.mail.mailboxes) {
        if (SameName(mailbox.service, call.service))
            kept.push_back(&mailbox);
    }
    call.PutPage(kept, position & ~kPositionMark, kPageSize, [&](Mailbox* mailbox) {
        Statistics(*mailbox, "").Put(call.out);
        call.out.Text(mailbox->name);
    });
    call.out.U16(kept.size());
}

void Relocate(MailCall& call, const std::string& name, const std::string& service)
{
    call.RequireAdministrator();
    const DirectoryObject* destination = call.mail.directory.Resolve(service, VEV_CLASS_SERVICE);
    const bool renamed = !SameName(name, call.mailbox->name);
    if (!destination || (renamed && call.mail.FindMailbox(name)))
        Fail(VEV_MAIL_BAD_ARGUMENT);
    auto entry = call.mail.mailboxes.extract(FoldName(call.mailbox->name));
    entry.key() = FoldName(name);
    entry.mapped().service = destination->name;
    if (renamed)
        entry.mapped().name = name;
    call.mail.mailboxes.insert(std::move(entry));
    ++call.session->moves;
}

void Move(MailCall& call)
{
    call.TakeMailbox();
    const std::string name = call.in.Text();
    Relocate(call, name, call.in.Text());
}

void MoveOlder(MailCall& call)
{
    const std::string name = call.TakeMailbox().name;
    Relocate(call, name, call.in.Text());
}

/// Moves done, under way and failed; the lab's are done at once.
void VerifyMove(MailCall& call)
{
    call.out.U16(call.TakeSession().moves).U16(0).U16(0);
}

/// A position past the last change is answered with the position at which the next will be.
void GetChangeRecords(MailCall& call)
{
    const std::vector<Change>& changes = call.TakeMailbox().changes;
    const uint32_t position = call.in.U32();
    uint16_t count = 0;
    for (size_t slot = 0; slot < VEV_MAIL_CHANGES_PER_CALL; ++slot) {
        const bool used = position < changes.size() && slot < changes.size() - position;
        const Change change = used ? changes[position + count++] : Change{};
        call.out.U32(used ? position + slot : 0).Text(change.id).Text(change.folder);
        call.out.U16(static_cast<uint16_t>(change.kind)).U32(change.time);
    }
    call.out.U32(position > changes.size() ? changes.size() : 0).U16(count);
}

} // namespace

void ServeMailboxes(Procedures procedures)
{
    procedures.Serve(kMailInterface, 5, kEver, GetInfo);
    procedures.Serve(kMailInterface, 34, 6, GetStats);
    procedures.Serve(kMailInterface, 27, kEver, List);
    procedures.Serve(kMailInterface, 33, 6, Move);
    procedures.Serve(kMailInterface, 26, kEver, MoveOlder);
    procedures.Serve(kMailInterface, 29, kEver, VerifyMove);
    procedures.Serve(kMailInterface, 59, 7, GetChangeRecords);
}

} // namespace lab::mail
