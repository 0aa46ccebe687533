// Working in another user's mailbox, and who may do so.

#include "lib/mail/session/places.h"

namespace mail {
namespace {

struct VEV_MAIL_SHARE_ENTRY {
    Name name;
    Counted<> rights;
};

void Fields(auto& io, wire::Record<VEV_MAIL_SHARE_ENTRY> auto& entry)
{
    io(entry.name, entry.rights);
}

void RecordAsShared(const Mailbox& mailbox)
{
    if (!mailbox.name.empty())
        mailbox.session.sharedMailbox = mailbox.name;
}

Status Share(Session* handle, const Procedure& procedure, const char* mailboxName, uint16_t access, char* name,
             uint32_t* first, uint32_t* second)
{
    return InSession(handle, [&](Session& session) {
        const Mailbox mailbox{session, mailboxName};
        uint32_t result = 0;
        Name reportedName;
        uint32_t values[2] = {};
        if (const Status status = mailbox.Ask(procedure, rpc::In(access), rpc::Out(result, reportedName, values)))
            return status;
        GiveText(name, VEV_NAME_SIZE, reportedName);
        Give(first, values[0]);
        Give(second, values[1]);
        const auto verdict = static_cast<Status>(result);
        if (verdict == VEV_OK)
            RecordAsShared(mailbox);
        return verdict;
    });
}

} // namespace
} // namespace mail

using namespace mail;

VEV_STATUS WINAPI VevChangeMailboxSession(VEV_MAIL_SESSION* handle, const char* user, const char* mailboxName)
{
    if (const Status status = CheckLoggedInUser(user))
        return status;
    if (!handle)
        return VEV_MAIL_NO_HANDLE;
    return InSession(handle, [&](Session& session) {
        if (session.revision < since::kAdministration)
            return VEV_MAIL_OLD_SERVICE;
        if (session.service == base::OrEmpty(mailboxName))
            return VEV_MAIL_BAD_ARGUMENT;
        const Mailbox mailbox{session, mailboxName};
        const Status status = mailbox.Tell(kChangeMailbox);
        if (status == VEV_OK)
            RecordAsShared(mailbox);
        return status;
    });
}

VEV_STATUS WINAPI VevShareMailSession(VEV_MAIL_SESSION* session, const char* mailbox, uint16_t access, char* name,
                                      uint32_t* first, uint32_t* second)
{
    return Share(session, kShareMailbox, mailbox, access, name, first, second);
}

VEV_STATUS WINAPI VevShareMailSession2(VEV_MAIL_SESSION* session, const char* mailbox, uint16_t access, char* name,
                                       uint32_t* first, uint32_t* second)
{
    const Status status = Share(session, kShareMailbox2, mailbox, access, name, first, second);
    return status == VEV_NO_SUCH_PROCEDURE ? VEV_MAIL_OLD_SERVICE : status;
}

VEV_STATUS WINAPI VevGetShareMailboxAccess(VEV_MAIL_SESSION* handle, const char* mailbox, VEV_MAIL_ACCESS_LIST* list)
{
    return InSession(handle, [&](Session& session) {
        if (!list || !list->names)
            return VEV_MAIL_BAD_ARGUMENT;
        list->count = 0;
        std::vector<VEV_MAIL_SHARE_ENTRY> entries;
        if (const Status status = Mailbox{session, mailbox}.Ask(
                kGetShareAccess, rpc::In(), rpc::Out(wire::List(entries, VEV_MAIL_MAX_SHARE_NAMES))))
            return status;
        for (const VEV_MAIL_SHARE_ENTRY& entry : entries)
            GiveText(list->names[list->count++], VEV_NAME_SIZE, entry.name);
        return VEV_OK;
    });
}

VEV_STATUS WINAPI VevSetShareMailboxAccess(VEV_MAIL_SESSION* handle, const char* mailbox,
                                           const VEV_MAIL_ACCESS_LIST* list)
{
    return InSession(handle, [&](Session& session) {
        if (!list || (list->count > 0 && !list->names))
            return VEV_MAIL_BAD_ARGUMENT;
        if (list->count > VEV_MAIL_MAX_SHARE_NAMES)
            return VEV_MAIL_BAD_PARAMETER;
        std::vector<VEV_MAIL_SHARE_ENTRY> entries;
        for (const char* name : std::span(list->names, list->count))
            entries.push_back({name});
        return Mailbox{session, mailbox}.Tell(kSetShareAccess, wire::List(entries));
    });
}
