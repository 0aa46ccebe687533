// A mailbox's folders as a flat list.

#include "lib/mail/fields/value_encoding.h"
#include "lib/mail/folders/long_name.h"
#include "lib/mail/messages/listing_lines.h"

#include <functional>

namespace mail {
namespace {

struct VEV_MAIL_FOLDER_ENTRY : VEV_MAIL_FOLDER {
    void ReadFrom(wire::Reader& reader) { reader(name, values, LongNameOf(*this)); }
};

VEV_MAIL_FOLDER_SUMMARY Summarize(const VEV_MAIL_MSG_ENTRY& entry)
{
    // The name fills columns 0 to 12 of the line; the count stands among words in 15 to 35.
    const std::string_view name = entry.Columns(0, 13);
    const std::string counts(entry.Columns(15, 21));
    VEV_MAIL_FOLDER_SUMMARY summary{};
    base::CopyText(summary.name, name.substr(0, name.find_last_not_of(' ') + 1));
    if (const size_t digits = counts.find_first_of("0123456789"); digits != counts.npos)
        summary.messages = static_cast<int16_t>(std::strtol(&counts[digits], nullptr, 10));
    return summary;
}

} // namespace
} // namespace mail

using namespace mail;

VEV_STATUS WINAPI VevCreateMailFolder(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName)
{
    return InFolder(session, mailbox, folderName, [](const Folder& folder) { return folder.Tell(kCreateFolder); });
}

VEV_STATUS WINAPI VevDeleteMailFolder(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName)
{
    return InFolder(session, mailbox, folderName, [](const Folder& folder) { return folder.Tell(kDeleteFolder); });
}

VEV_STATUS WINAPI VevRenameMailFolder(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName,
                                      const char* newName)
{
    FolderName name;
    if (const Status status = TakeFolderName(newName, name))
        return status;
    return InFolder(session, mailbox, folderName,
                    [&](const Folder& folder) { return folder.Tell(kRenameFolder, name); });
}

VEV_STATUS WINAPI VevSetMailFolderName(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName,
                                       const char* longName)
{
    return InFolder(session, mailbox, folderName, [&](const Folder& folder) {
        LongName name;
        if (const Status status = TakeLongName(longName, name))
            return status;
        return folder.Tell(kSetLongName, name);
    });
}

VEV_STATUS WINAPI VevListMailFolders(VEV_MAIL_SESSION* session, const char* mailboxName,
                                     VEV_MAIL_FOLDER_SUMMARY* folders, uint16_t start, uint16_t maximum, int16_t* count,
                                     int16_t* total)
{
    Give(count, 0);
    Give(total, 0);
    const auto list = [&](const Mailbox& mailbox) {
        return ListLines({mailbox, ""}, kSpare, {start, maximum, count}, folders, total, Summarize);
    };
    return InMailbox(session, mailboxName, list, Reach::AnyWithAdminAccess);
}

VEV_STATUS WINAPI VevGetMailFolders(VEV_MAIL_SESSION* session, const char* mailboxName, const char* code,
                                    const VEV_MAIL_VALUE* value, uint16_t start, uint16_t maximum, int16_t* count,
                                    uint16_t* state, VEV_MAIL_FOLDER* folders)
{
    Give(count, 0);
    const auto list = [&](const Mailbox& mailbox) {
        if (!state)
            return VEV_MAIL_BAD_ARGUMENT;
        const FieldCode field = code;
        SearchValue selection;
        if (const Status status = field.empty() ? VEV_OK : EncodeSearchValue(code, value, selection))
            return status;
        const auto fetch = [&](uint16_t position, std::vector<VEV_MAIL_FOLDER_ENTRY>& page) {
            uint16_t next = 0;
            uint16_t newState = 0;
            const Status status = mailbox.Ask(kGetFolders, rpc::In(field, selection, position, *state),
                                              rpc::Out(next, newState, wire::List(page, kUsualPageSize)));
            if (status == VEV_OK)
                *state = newState;
            return status;
        };
        return ReadPages<VEV_MAIL_FOLDER_ENTRY>({start, maximum, count}, folders, fetch, std::identity());
    };
    return InMailbox(session, mailboxName, list, Reach::AnyWithAdminAccess);
}
