// Listing, measuring, emptying and moving whole mailboxes.

#include "lib/mail/mailboxes/administrators.h"
#include "lib/mail/paging.h"
#include "lib/mail/session/places.h"
#include "orvex/convert.h"
#include "orvex/rpc.h"
#include "orvex/servers.h"

void Fields(auto& io, wire::Record<VEV_MAIL_MAILBOX_INFO> auto& info)
{
    io(info.folders, info.messages, info.unread, info.otherCounts, info.size);
}

namespace mail {
namespace {

struct VEV_MAIL_MAILBOX_ENTRY {
    VEV_MAIL_MAILBOX_INFO info;
    Name name;

    void ReadFrom(wire::Reader& reader) { reader(info, name); }
};

struct VEV_MAIL_MAILBOX_STATS : VEV_MAIL_MAILBOX_INFO2 {
    void ReadFrom(wire::Reader& reader) { reader(info.messages, info.unread, info.otherCounts, measuredSize); }
};

/// Runs `body(folder)` in any mailbox; an empty folder name stands for all of it.
template <typename Body>
Status Measure(Session* handle, const char* mailbox, const char* folder, const Body& body)
{
    FolderName name;
    if (const Status status = base::OrEmpty(folder).empty() ? VEV_OK : TakeFolderName(folder, name))
        return status;
    if (const Status status = CheckNameLength(mailbox))
        return status;
    return InSession(handle, [&](Session& session) { return body(Folder{{session, mailbox}, name}); });
}

/// Runs `body(session)` for an administrator. `other` is the call's second name, if it has one.
template <typename Body>
Status Administer(Session* handle, const char* mailbox, const char* other, const Body& body)
{
    if (CheckNameLength(mailbox) || CheckNameLength(other))
        return VEV_MAIL_NAME_TOO_LONG;
    return InSession(handle, [&](Session& session) -> Status {
        if (const Status status = CheckMayAdminister(session, mailbox))
            return status;
        return base::OrEmpty(mailbox).empty() ? VEV_MAIL_BAD_ARGUMENT : body(session);
    });
}

Status ReadServerRevision(VEV_DV_SESS* directory, const char* service, uint32_t& revision)
{
    VEV_ASSOC_RECORD record{};
    uint16_t noValue = 0;
    if (const Status status = VevGetSDvAssocRecord(directory, VEV_RECORD_MAIN, service, VEV_CLASS_SERVICE, &record,
                                                   nullptr, nullptr, nullptr, &noValue))
        return status;
    VEV_PORT server;
    if (const Status status = VevCreateSSvrWkp(directory, record.service.server, VEV_SERVICE_SERVER, &server))
        return status;
    return VevGetSvrLRev(&server, nullptr, nullptr, &revision, nullptr, nullptr, nullptr);
}

/// Older servers cannot take a mailbox whose name is not plainly its owner's.
Status CheckDestination(const Session& session, const char* mailbox, const char* service)
{
    constexpr uint32_t kLowestRevision = 40000;
    Name fullName;
    uint16_t size = Name::kSize;
    if (const Status status = VevFormatSDvName(session.directory.Get(), mailbox, fullName.data(), &size))
        return FromDirectory(status);
    VevConvPcmToAscii(fullName.data());
    if (fullName == mailbox)
        return VEV_OK;

    uint32_t revision = 0;
    if (const Status status = ReadServerRevision(session.directory.Get(), service, revision))
        return status;
    return revision < kLowestRevision ? VEV_MAIL_OLD_DESTINATION : VEV_OK;
}

} // namespace
} // namespace mail

using namespace mail;

VEV_STATUS WINAPI VevListMailboxes(VEV_MAIL_SESSION* handle, char (*names)[VEV_NAME_SIZE], uint16_t start,
                                   uint16_t maximum, int16_t* count, int16_t* total)
{
    // The service expects these bits in every position.
    constexpr uint16_t kPositionMark = 0xC000;
    Give(count, 0);
    Give(total, 0);
    return InSession(handle, [&](Session& session) {
        std::optional<uint16_t> knownTotal;
        const auto fetch = [&](uint16_t position, std::vector<VEV_MAIL_MAILBOX_ENTRY>& page) {
            page.clear();
            if (knownTotal && position >= *knownTotal)
                return VEV_OK;
            const Status status =
                Mailbox{session, ""}.Ask(kListMailboxes, rpc::In(static_cast<uint16_t>(position | kPositionMark)),
                                         rpc::Out(wire::List(page, kUsualPageSize), knownTotal.emplace()));
            Give(total, *knownTotal);
            return status;
        };
        return ReadPages<VEV_MAIL_MAILBOX_ENTRY>({start, maximum, count}, reinterpret_cast<Name*>(names), fetch,
                                                 [](const VEV_MAIL_MAILBOX_ENTRY& entry) { return entry.name; });
    });
}

VEV_STATUS WINAPI VevGetMailboxStats(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName,
                                     VEV_MAIL_MAILBOX_INFO* statistics)
{
    return Measure(session, mailbox, folderName, [&](const Folder& folder) {
        return statistics ? folder.Ask(kGetMailboxInfo, rpc::In(), rpc::Out(*statistics)) : VEV_MAIL_BAD_ARGUMENT;
    });
}

VEV_STATUS WINAPI VevGetMailboxStats2(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName,
                                      VEV_MAIL_MAILBOX_INFO2* statistics)
{
    return Measure(session, mailbox, folderName, [&](const Folder& folder) {
        VEV_MAIL_MAILBOX_STATS measured{};
        const Status status = session->revision < since::kAdministration
                                  ? folder.Ask(kGetMailboxInfo, rpc::In(), rpc::Out(measured.info))
                                  : folder.Ask(kGetMailboxStats, rpc::In(kSpare), rpc::Out(measured));
        Give(statistics, measured);
        return status;
    });
}

VEV_STATUS WINAPI VevEmptyMailbox(VEV_MAIL_SESSION* handle, const char* mailbox)
{
    // Deleting the folder without a name deletes the messages of all folders.
    return Administer(handle, mailbox, nullptr, [&](Session& session) {
        return Folder{{session, mailbox}, ""}.Tell(kDeleteFolder);
    });
}

VEV_STATUS WINAPI VevRenameMailbox(VEV_MAIL_SESSION* handle, const char* mailbox, const char* newName)
{
    return Administer(handle, mailbox, newName, [&](Session& session) {
        if (base::OrEmpty(newName).empty())
            return VEV_MAIL_BAD_ARGUMENT;
        const Mailbox renamed{session, ToUpperAscii(mailbox)};
        return renamed.Tell(kMoveMailbox, Name(ToUpperAscii(newName)), session.service);
    });
}

VEV_STATUS WINAPI VevMoveMailbox(VEV_MAIL_SESSION* handle, const char* mailbox, const char* service)
{
    return Administer(handle, mailbox, service, [&](Session& session) {
        if (base::OrEmpty(service).empty())
            return VEV_MAIL_BAD_ARGUMENT;
        if (const Status status = CheckDestination(session, mailbox, service))
            return status;
        const Mailbox moved{session, ToUpperAscii(mailbox)};
        const Status status = moved.Tell(kMoveMailbox, moved.name, Name(service));
        return status == VEV_NO_SUCH_PROCEDURE ? moved.Tell(kMoveMailboxOlder, Name(service)) : status;
    });
}

VEV_STATUS WINAPI VevVerifyMailboxMove(VEV_MAIL_SESSION* handle, const char*, uint16_t* a, uint16_t* b, uint16_t* c)
{
    return InSession(handle, [&](const Session& session) {
        uint16_t values[3] = {};
        const Status status = Call(session.port, kVerifyMailboxMove, rpc::In(session.id), rpc::Out(values));
        Give(a, values[0]);
        Give(b, values[1]);
        Give(c, values[2]);
        return status;
    });
}
