// A mailbox's folders as a tree.

#include "lib/mail/folders/long_name.h"
#include "lib/mail/paging.h"
#include "lib/mail/session/places.h"

#include <functional>

namespace mail {
namespace {

constexpr uint32_t kDeleteFlags = 0x3;
constexpr uint32_t kEmptyFlags = 0x2;

struct VEV_MAIL_HIER_FOLDER_ENTRY : VEV_MAIL_HIER_FOLDER {
    void ReadFrom(wire::Reader& reader) { reader(folder.name, folder.values, fourthValue, parent, LongNameOf(folder)); }
};

/// Runs `body(mailbox, folder)`.
template <typename Body>
Status InTree(Session* session, const char* mailboxName, const char* folderName, const Body& body,
              Reach reach = Reach::OwnOrShared)
{
    const auto enter = [&](const Mailbox& mailbox) -> Status {
        ShortFolderName folder;
        if (const Status status = TakeTreeFolderName(folderName, folder))
            return status;
        return body(mailbox, folder);
    };
    return InMailbox(session, mailboxName, enter, reach);
}

} // namespace
} // namespace mail

using namespace mail;

VEV_STATUS WINAPI VevCreateMailHierFldr(VEV_MAIL_SESSION* session, const char* mailboxName, const char* longName,
                                        const char* shortName, uint16_t value, char* created)
{
    return InTree(session, mailboxName, shortName, [&](const Mailbox& mailbox, const ShortFolderName& folder) {
        if (folder == VEV_MAIL_WASTEBASKET)
            return VEV_MAIL_RESERVED_FOLDER;
        LongName name;
        if (const Status status = TakeLongName(longName, name))
            return status;
        ShortFolderName given;
        const Status status = mailbox.Ask(kCreateTreeFolder, rpc::In(name, folder, value), rpc::Out(given));
        if (status == VEV_OK)
            GiveText(created, VEV_MAIL_FOLDER_SIZE, given);
        return status;
    });
}

VEV_STATUS WINAPI VevDeleteMailHierFldr(VEV_MAIL_SESSION* session, const char* mailboxName, const char* folderName,
                                        uint16_t flags)
{
    return InTree(session, mailboxName, folderName, [&](const Mailbox& mailbox, const ShortFolderName& folder) {
        if (flags & ~kDeleteFlags)
            return VEV_MAIL_BAD_PARAMETER;
        return mailbox.Tell(kDeleteTreeFolder, folder, uint32_t{flags});
    });
}

VEV_STATUS WINAPI VevEmptyMailHierFldr(VEV_MAIL_SESSION* session, const char* mailboxName, const char* folderName,
                                       uint16_t flags)
{
    return InTree(session, mailboxName, folderName, [&](const Mailbox& mailbox, const ShortFolderName& folder) {
        if (folder.empty() && flags == 0)
            return VEV_MAIL_RESERVED_FOLDER;
        if (flags & ~kEmptyFlags)
            return VEV_MAIL_BAD_PARAMETER;
        return mailbox.Tell(kEmptyTreeFolder, folder, uint32_t{flags});
    });
}

VEV_STATUS WINAPI VevMoveMailHierFldr(VEV_MAIL_SESSION* session, const char* mailboxName, const char* folderName,
                                      const char* parentName, const char* longName)
{
    return InTree(session, mailboxName, folderName, [&](const Mailbox& mailbox, const ShortFolderName& folder) {
        ShortFolderName parent;
        if (const Status status = TakeTreeFolderName(parentName, parent))
            return status;
        if (folder.empty() || folder == VEV_MAIL_GENERAL_FOLDER || folder == VEV_MAIL_WASTEBASKET ||
            parent == VEV_MAIL_WASTEBASKET)
            return VEV_MAIL_RESERVED_FOLDER;
        LongName name;
        if (const Status status = TakeLongName(longName, name))
            return status;
        return mailbox.Tell(kMoveTreeFolder, folder, parent, name);
    });
}

VEV_STATUS WINAPI VevGetMailHierFldrs(VEV_MAIL_SESSION* session, const char* mailboxName, const char* parentName,
                                      uint16_t start, uint16_t value, uint16_t maximum, int16_t* count,
                                      VEV_MAIL_HIER_FOLDER* folders)
{
    Give(count, 0);
    const auto list = [&](const Mailbox& mailbox, const ShortFolderName& parent) {
        const auto fetch = [&](uint16_t position, std::vector<VEV_MAIL_HIER_FOLDER_ENTRY>& page) {
            uint16_t paging[2] = {};
            const Status status = mailbox.Ask(kGetTreeFolders, rpc::In(parent, value, position, kSpare),
                                              rpc::Out(paging, wire::List(page, kUsualPageSize)));
            if (status == VEV_OK || IsTransportFailure(status))
                return status;
            // A status of the service's may be its way of saying that no more folders follow.
            page.clear();
            return VEV_OK;
        };
        return ReadPages<VEV_MAIL_HIER_FOLDER_ENTRY>({start, maximum, count}, folders, fetch, std::identity());
    };
    return InTree(session, mailboxName, parentName, list, Reach::AnyWithAdminAccess);
}
