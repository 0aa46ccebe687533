// What is done to a stored message as a whole, and the service's notifications.

#include "lib/mail/session/places.h"

namespace mail {
namespace {

/// For the procedures that take a message and nothing else.
Status Apply(const Procedure& procedure, Session* session, const char* mailbox, const char* folderName, const char* id,
             Reach reach = Reach::OwnOrShared)
{
    const auto tell = [&](const Folder& folder) { return folder.Tell(procedure, MessageId(id)); };
    return InFolder(session, mailbox, folderName, tell, reach);
}

} // namespace
} // namespace mail

using namespace mail;

VEV_STATUS WINAPI VevSendMailMsg(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder, const char* id)
{
    return Apply(kSendMessage, session, mailbox, folder, id);
}

VEV_STATUS WINAPI VevDeleteMailMsg(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder, const char* id)
{
    return Apply(kDeleteMessage, session, mailbox, folder, id, Reach::AnyWithAdminAccess);
}

VEV_STATUS WINAPI VevShredMailMsg(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder, const char* id)
{
    return Apply(kShredMessage, session, mailbox, folder, id, Reach::AnyWithAdminAccess);
}

VEV_STATUS WINAPI VevDetachMailUndeliv(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                       const char* id)
{
    return Apply(kDetachUndeliverable, session, mailbox, folder, id);
}

VEV_STATUS WINAPI VevRecoverMailUndeliv(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName,
                                        const char* id, char* recoveredId)
{
    return InFolder(session, mailbox, folderName, [&](const Folder& folder) {
        MessageId recovered;
        const Status status = folder.Ask(kRecoverUndeliverable, rpc::In(MessageId(id)), rpc::Out(recovered));
        if (status == VEV_OK)
            GiveText(recoveredId, VEV_MAIL_ID_SIZE, recovered);
        return status;
    });
}

VEV_STATUS WINAPI VevSendMailCertification(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName,
                                           const char* id, int16_t kind)
{
    return InFolder(session, mailbox, folderName, [&](const Folder& folder) {
        if (kind != 1 && kind != 2)
            return VEV_MAIL_BAD_PARAMETER;
        return folder.Tell(kSendCertification, MessageId(id), kind);
    });
}

VEV_STATUS WINAPI VevMoveMailMsg(VEV_MAIL_SESSION* session, const char* mailboxName, const char* folder, const char* id,
                                 const char* destination)
{
    return InMailbox(session, mailboxName, [&](const Mailbox& mailbox) {
        return mailbox.Tell(kMoveMessage, FolderName(folder), MessageId(id), FolderName(destination));
    });
}

VEV_STATUS WINAPI VevCopyMailMsg(VEV_MAIL_SESSION* session, const char* mailboxName, const char* folder, const char* id,
                                 const char* destination, char* copyId)
{
    return InMailbox(session, mailboxName, [&](const Mailbox& mailbox) {
        base::FixedString<VEV_MAIL_COPY_ID_SIZE> copy;
        const Status status = mailbox.Ask(
            kCopyMessage, rpc::In(FolderName(folder), MessageId(id), FolderName(destination)), rpc::Out(copy));
        if (status == VEV_OK)
            GiveText(copyId, VEV_MAIL_COPY_ID_SIZE, copy);
        return status;
    });
}

VEV_STATUS WINAPI VevCopyMailUsrAttachments(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName,
                                            const char* id, const char* destinationFolder, const char* destinationId)
{
    if (base::OrEmpty(id) == base::OrEmpty(destinationId))
        return VEV_MAIL_BAD_PARAMETER;
    FolderName destination;
    if (const Status status = TakeFolderName(destinationFolder, destination))
        return status;
    // The request has no session id.
    const auto copy = [&](const Folder& source) {
        return Call(session->port, kCopyAttachments,
                    rpc::In(source.mailbox.name, source.name, MessageId(id), destination, MessageId(destinationId)),
                    rpc::Out());
    };
    return InFolder(session, mailbox, folderName, copy, Reach::AnyWithAdminAccess);
}

VEV_STATUS WINAPI VevCountNewMailMsgs(VEV_MAIL_SESSION* session, const char* mailboxName, uint16_t* count)
{
    Give(count, 0);
    return InMailbox(session, mailboxName, [&](const Mailbox& mailbox) {
        uint16_t unread = 0;
        // The request has no session id.
        const Status status = Call(session->port, kCountNewMessages, rpc::In(mailbox.name), rpc::Out(unread));
        Give(count, unread);
        return status;
    });
}

VEV_STATUS WINAPI VevGetMailMsgInfo(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName,
                                    const char* id, void* buffer, uint16_t* position, int16_t* length)
{
    Give(length, 0);
    const auto read = [&](const Folder& folder) {
        if (!position)
            return VEV_MAIL_BAD_ARGUMENT;
        Piece piece;
        uint16_t next = 0;
        if (const Status status = folder.Ask(kGetMessageInfo, rpc::In(MessageId(id), *position), rpc::Out(piece, next)))
            return status;
        GivePiece(buffer, length, piece.bytes);
        *position = next;
        return VEV_OK;
    };
    return InFolder(session, mailbox, folderName, read, Reach::AnyWithAdminAccess);
}

VEV_STATUS WINAPI VevGetMailMsgTimeStr(VEV_MAIL_SESSION* session, const char* mailbox, const char* id, char* text)
{
    return InMailbox(session, mailbox, [&](const Mailbox&) {
        return InEnvelope(session, id, [&](const Envelope& envelope) {
            GiveText(text, VEV_MAIL_DATE_SIZE, envelope.dateText);
            return VEV_OK;
        });
    });
}

VEV_STATUS WINAPI VevRedirectMailNotification(VEV_MAIL_SESSION* session, const char* mailboxName, uint16_t value,
                                              uint32_t* result)
{
    return InMailbox(session, mailboxName, [&](const Mailbox& mailbox) {
        uint32_t answer = 0;
        const Status status = mailbox.Ask(kRedirectNotification, rpc::In(value), rpc::Out(answer));
        Give(result, answer);
        return status;
    });
}

VEV_STATUS WINAPI VevSendMailNotification(VEV_MAIL_SESSION* session, const char* mailboxName, const char* text,
                                          uint16_t value)
{
    using NotificationText = base::FixedString<64>;
    return InMailbox(session, mailboxName, [&](const Mailbox& mailbox) {
        return mailbox.Tell(kSendNotification, NotificationText(ToService(base::OrEmpty(text))), value);
    });
}
