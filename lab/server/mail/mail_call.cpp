#include "lab/server/mail/mail_call.h"

#include "lab/server/server_service/hosted_services.h"
#include "orvex/rpc.h"

#include <algorithm>

namespace lab::mail {
namespace {

std::string ServiceCalled(Network& network, const Call& call)
{
    const HostedService* service = network.Service<HostedServices>().At(call.server, call.port);
    if (!service || service->type != VEV_SERVICE_MAIL)
        Reject(VEV_NO_SUCH_PROCEDURE);
    if (!service->IsRunning())
        Reject(VEV_NO_SUCH_PORT);
    return service->name;
}

} // namespace

void Procedures::Serve(uint16_t interfaceId, uint16_t procedure, uint32_t since, void (*handler)(MailCall&)) const
{
    mail.network.Serve(kAnyPort, interfaceId, procedure, [&mail = mail, since, handler](Call& call) {
        if (mail.revision < since)
            Reject(VEV_NO_SUCH_PROCEDURE);
        MailCall mailCall{mail, ServiceCalled(mail.network, call), call.in, call.out};
        handler(mailCall);
        // A request with fields left over was laid out differently from what the handler read.
        if (call.in.Remaining() > 0)
            Reject(VEV_BAD_MESSAGE);
    });
}

Session& MailCall::TakeSession()
{
    constexpr uint32_t kSessionBits = 0x00FFFFFF;
    const auto found = mail.sessions.find(in.U32() & kSessionBits);
    if (found == mail.sessions.end())
        Fail(VEV_MAIL_NO_SESSION);
    return *(session = &found->second);
}

Mailbox& MailCall::TakeMailbox()
{
    TakeSession();
    mailbox = &MailboxNamed(in.Text());
    if (!SameName(mailbox->name, session->user) && !SameName(mailbox->name, session->sharedMailbox))
        RequireAdministrator();
    return *mailbox;
}

Folder& MailCall::TakeFolder()
{
    TakeMailbox();
    return *(folder = &mailbox->FolderNamed(in.Text()));
}

Message& MailCall::TakeMessage()
{
    TakeFolder();
    return folder->MessageNamed(in.Text());
}

Mailbox& MailCall::MailboxNamed(const std::string& name)
{
    // A user who is new to the network gets a mailbox where it is first asked for.
    const DirectoryObject* user = mail.directory.Resolve(name, VEV_CLASS_USER);
    Mailbox* found = mail.FindMailbox(name);
    if (!found && user)
        found = &mail.AddMailbox(user->name, service);
    if (!found || !SameName(found->service, service))
        Fail(VEV_MAIL_BAD_ARGUMENT);
    return *found;
}

void MailCall::RequireAdministrator() const
{
    if (!mail.directory.IsMember(session->user, "AdminList@" + ParentOf(service)))
        Fail(VEV_MAIL_NOT_ADMINISTRATOR);
}

std::string MailCall::TakeCounted()
{
    const Bytes bytes = in.Raw(in.U16());
    return {bytes.begin(), bytes.end()};
}

void MailCall::PutPieceOf(std::string_view whole, uint16_t position, size_t pieceSize)
{
    const std::string_view rest = whole.substr(std::min(position * pieceSize, whole.size()));
    PutCounted(rest.substr(0, pieceSize));
    out.U16(rest.size() > pieceSize ? position + 1 : 0);
}

} // namespace lab::mail
