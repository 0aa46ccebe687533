// The indexes that the service keeps over a folder's fields.

#include "lib/mail/fields/value_types.h"
#include "lib/mail/mailboxes/administrators.h"
#include "lib/mail/session/places.h"

void Fields(auto& io, wire::Record<VEV_MAIL_INDEX_ENTRY> auto& entry)
{
    io(entry.code, entry.type, entry.width, entry.key, entry.state);
}

namespace mail {
namespace {

/// Runs `body(folder)` in any mailbox.
template <typename Body>
Status InIndexedFolder(Session* handle, const char* mailbox, const char* folder, const Body& body)
{
    if (const Status status = CheckNameLength(mailbox))
        return status;
    return InSession(handle, [&](Session& session) {
        return body(Folder{{session, ToUpperAscii(base::OrEmpty(mailbox))}, folder});
    });
}

Status CheckMayChange(const Mailbox& mailbox)
{
    const bool isOwn = mailbox.name.View() == ToUpperAscii(mailbox.session.ownMailbox);
    return isOwn ? VEV_OK : CheckAdministrator(mailbox.session);
}

Status Add(const Folder& folder, const VEV_MAIL_INDEX_FIELD& field, uint16_t width, VEV_MAIL_INDEX_KEY& key)
{
    constexpr uint16_t kWidest = 80;
    const std::string_view code = base::TextIn(field.code);
    const char typeInCode = TypeInCode(code);
    if (code.size() >= VEV_MAIL_FIELD_CODE_SIZE || (!typeInCode && (field.type < '0' || field.type > 'J')))
        return VEV_MAIL_BAD_PARAMETER;
    if (key.flags != 0 || key.reserved != 0 || (key.kind != 1 && key.kind != 2) || base::TextIn(key.locale) != "USA")
        return VEV_MAIL_BAD_PARAMETER;

    key.locale[0] = '\0';
    const uint32_t type = static_cast<uint8_t>(typeInCode ? typeInCode : field.type);
    return folder.Tell(kAddIndex, FieldCode(code), type, width == 0 ? kWidest : std::min(width, kWidest), key);
}

} // namespace
} // namespace mail

using namespace mail;

VEV_STATUS WINAPI VevAddMailFieldIndex(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName,
                                       const VEV_MAIL_INDEX_FIELD* field, uint16_t width, VEV_MAIL_INDEX_KEY* key)
{
    return InIndexedFolder(session, mailbox, folderName, [&](const Folder& folder) {
        if (const Status status = CheckMayChange(folder.mailbox))
            return status;
        return field && key ? Add(folder, *field, width, *key) : VEV_MAIL_BAD_PARAMETER;
    });
}

VEV_STATUS WINAPI VevRemoveMailFieldIndex(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName,
                                          const char* code)
{
    return InIndexedFolder(session, mailbox, folderName, [&](const Folder& folder) {
        if (const Status status = CheckMayChange(folder.mailbox))
            return status;
        return IsFieldCode(code) ? folder.Tell(kRemoveIndex, FieldCode(code)) : VEV_MAIL_BAD_PARAMETER;
    });
}

VEV_STATUS WINAPI VevResetMailFieldIndex(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName)
{
    return InIndexedFolder(session, mailbox, folderName, [](const Folder& folder) {
        if (const Status status = CheckMayChange(folder.mailbox))
            return status;
        return folder.Tell(kResetIndexes);
    });
}

VEV_STATUS WINAPI VevListMailFieldIndex(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName,
                                        VEV_MAIL_INDEX_ENTRY* indexes, uint16_t* count)
{
    Give(count, 0);
    return InIndexedFolder(session, mailbox, folderName, [&](const Folder& folder) {
        std::vector<VEV_MAIL_INDEX_ENTRY> entries;
        if (const Status status =
                folder.Ask(kListIndexes, rpc::In(), rpc::Out(wire::List(entries, VEV_MAIL_MAX_INDEXES))))
            return status;
        if (indexes)
            std::ranges::copy(entries, indexes);
        Give(count, entries.size());
        return VEV_OK;
    });
}
