// Sending, forwarding and filing messages.
#include "lab/server/mail/mail_call.h"

#include <utility>

namespace lab::mail {
namespace {

void Send(MailCall& call)
{
    const Message& message = call.TakeMessage();
    if (message.Recipients(kTo).empty())
        Fail(VEV_MAIL_NO_RECIPIENT);
    call.mail.Send(message, *call.mailbox);
}

void Certify(MailCall& call)
{
    const Message& message = call.TakeMessage();
    const std::string verb = call.in.U16() == 1 ? "Read: " : "Deleted: ";
    call.mail.Send(call.mail.Compose(Latin1ToPc(call.mailbox->name), message.Text(kOriginatorField),
                                     verb + message.Text(kSubjectField), ""),
                   *call.mailbox);
}

void StoreComments(MailCall& call)
{
    Message& message = call.TakeMessage();
    const std::string piece = call.TakeCounted();
    const uint16_t position = call.in.U16();
    message.comments.resize(position);
    message.comments.push_back(piece);
    call.out.U16(position + 1);
}

/// The comments go in front of the text.
void SendOn(MailCall& call, Message& source)
{
    const auto lists = std::exchange(source.forwardLists, {});
    const auto comments = std::exchange(source.comments, {});
    Message forward = source;
    for (const RecipientKind kind : kRecipientKinds)
        forward.SetRecipients(kind, kind < lists.size() ? lists[kind] : "");
    for (auto piece = comments.rbegin(); piece != comments.rend(); ++piece)
        forward.parts[kTextPart].insert(0, *piece);
    call.mail.Send(forward, *call.mailbox);
}

/// Unlike a send, a forward refuses a recipient who is unknown.
void TakeForwardList(MailCall& call, Message& source)
{
    const std::string list = call.in.Text();
    for (const std::string& recipient : SplitRecipients(list)) {
        if (call.mail.MailboxesOf(recipient).empty()) {
            source.forwardLists.clear();
            Fail(VEV_MAIL_NO_RECIPIENT);
        }
    }
    source.forwardLists.push_back(list);
}

void Forward(MailCall& call)
{
    Message& source = call.TakeMessage();
    call.in.U16();
    TakeForwardList(call, source);
    const uint16_t position = call.in.U16();
    call.in.U16();
    if (position == kLastPosition) {
        // Any lists before these are from a forward that broke off.
        auto& lists = source.forwardLists;
        lists.erase(lists.begin(), lists.end() - std::min(lists.size(), std::size(kRecipientKinds)));
        SendOn(call, source);
    }
    call.out.Text(call.mail.NewId()).U16(position);
}

void ForwardOlder(MailCall& call)
{
    Message& source = call.TakeMessage();
    source.forwardLists.clear();
    TakeForwardList(call, source);
    source.comments = {call.TakeCounted()};
    call.in.U16();
    SendOn(call, source);
}

void Shred(MailCall& call)
{
    const Message& message = call.TakeMessage();
    call.mailbox->Remove(*call.folder, message.id);
}

void Delete(MailCall& call)
{
    const Message& message = call.TakeMessage();
    Message deleted = call.mailbox->Remove(*call.folder, message.id);
    deleted.unread = false;
    if (call.folder->name != VEV_MAIL_WASTEBASKET)
        call.mailbox->Add(call.mailbox->FolderNamed(VEV_MAIL_WASTEBASKET), std::move(deleted));
}

void Move(MailCall& call)
{
    const Message& message = call.TakeMessage();
    Folder& destination = call.mailbox->FolderNamed(call.in.Text());
    call.mailbox->Add(destination, call.mailbox->Remove(*call.folder, message.id));
}

void AddUnderNewId(MailCall& call, Folder& folder, Message message)
{
    message.id = call.mail.NewId();
    call.out.Text(message.id);
    call.mailbox->Add(folder, std::move(message));
}

void Copy(MailCall& call)
{
    const Message& message = call.TakeMessage();
    AddUnderNewId(call, call.mailbox->FolderNamed(call.in.Text()), message);
}

Message& TakeNotice(MailCall& call)
{
    Message& notice = call.TakeMessage();
    if (!notice.returned)
        Fail(VEV_MAIL_NO_MESSAGE);
    return notice;
}

void Detach(MailCall& call)
{
    TakeNotice(call).returned.reset();
}

void Recover(MailCall& call)
{
    const Message& notice = TakeNotice(call);
    AddUnderNewId(call, *call.folder, *notice.returned);
}

/// The request has no session id.
void CountNew(MailCall& call)
{
    uint16_t count = 0;
    for (const Folder& folder : call.MailboxNamed(call.in.Text()).folders)
        count += folder.UnreadCount();
    call.out.U16(count);
}

void RedirectNotification(MailCall& call)
{
    Mailbox& mailbox = call.TakeMailbox();
    call.out.U32(std::exchange(mailbox.notification, call.in.U16()));
}

/// Nobody listens in the lab; a test finds the text among the requests.
void SendNotification(MailCall& call)
{
    call.TakeMailbox();
    call.in.Text();
    call.in.U16();
}

} // namespace

void ServeMessages(Procedures procedures)
{
    procedures.Serve(kMailInterface, 12, kEver, Send);
    procedures.Serve(kMailInterface, 69, 7, Certify);
    procedures.Serve(kMailInterface, 45, 5, StoreComments);
    procedures.Serve(kMailInterface, 46, 5, Forward);
    procedures.Serve(kMailInterface, 10, kEver, ForwardOlder);
    procedures.Serve(kMailInterface, 9, kEver, Delete);
    procedures.Serve(kMailInterface, 81, 12, Shred);
    procedures.Serve(kMailInterface, 17, kEver, Move);
    procedures.Serve(kMailInterface, 82, 12, Copy);
    procedures.Serve(kMailInterface, 18, kEver, Detach);
    procedures.Serve(kMailInterface, 74, 7, Recover);
    procedures.Serve(kMailInterface, 3, kEver, CountNew);
    procedures.Serve(kMailInterface, 78, 7, RedirectNotification);
    procedures.Serve(kMailInterface, 79, 7, SendNotification);
}

} // namespace lab::mail
