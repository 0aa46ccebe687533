// Whether mail has arrived, which the workstation service notes in two variables, and what has changed in a mailbox.

#include "lib/mail/session/places.h"

#include <bit>

void Fields(auto& io, wire::Record<VEV_MAIL_CHANGE_RECORD> auto& record)
{
    io(record.sequence, record.id, record.folder, record.kind, record.time);
}

namespace mail {
namespace {

constexpr uint32_t kSlotCount = 32;

/// A bit for each slot.
struct Watchers {
    uint32_t changed;
    uint32_t registered;

    Status Store() const { return VevSetGlobalVar(VEV_VAR_MAIL_CHANGES, this, sizeof *this); }
};

/// Runs `body(watchers)`.
template <typename Body>
Status WithWatchers(Session* session, const char* mailbox, const Body& body)
{
    return InMailbox(session, mailbox, [&](const Mailbox&) -> Status {
        Watchers watchers{};
        if (VevGetGlobalVar(VEV_VAR_MAIL_CHANGES, &watchers, sizeof watchers) != VEV_OK)
            return VEV_MAIL_OLD_SERVICE;
        return body(watchers);
    });
}

Status TakeSlot(Watchers& watchers, uint32_t& slot)
{
    const uint32_t lowestFree = std::countr_one(watchers.registered);
    if (lowestFree == kSlotCount)
        return VEV_MAIL_NO_HANDLE;
    slot = lowestFree;
    watchers.registered |= 1u << slot;
    return watchers.Store();
}

Status FreeSlot(Watchers& watchers, uint32_t slot)
{
    if (slot >= kSlotCount)
        return VEV_MAIL_BAD_PARAMETER;
    watchers.registered &= ~(1u << slot);
    return watchers.Store();
}

} // namespace
} // namespace mail

using namespace mail;

VEV_STATUS WINAPI VevIsAnyMailChanges(VEV_MAIL_SESSION* session, const char* mailbox, int16_t* changed)
{
    Give(changed, 0);
    return InMailbox(session, mailbox, [&](const Mailbox&) {
        uint8_t flag = 0;
        if (VevGetGlobalVar(VEV_VAR_NEW_MAIL, &flag, sizeof flag) != VEV_OK || flag == 0)
            return VEV_OK;
        flag = 0;
        VevSetGlobalVar(VEV_VAR_NEW_MAIL, &flag, sizeof flag);
        Give(changed, 1);
        return VEV_OK;
    });
}

VEV_STATUS WINAPI VevRegisterAnyMailChanges2(VEV_MAIL_SESSION* session, const char* mailbox, int16_t take,
                                             uint32_t* slot)
{
    return WithWatchers(session, mailbox, [&](Watchers& watchers) {
        if (!slot)
            return VEV_MAIL_BAD_ARGUMENT;
        return take ? TakeSlot(watchers, *slot) : FreeSlot(watchers, *slot);
    });
}

VEV_STATUS WINAPI VevIsAnyMailChanges2(VEV_MAIL_SESSION* session, const char* mailbox, uint32_t slot, int16_t* changed)
{
    Give(changed, 0);
    return WithWatchers(session, mailbox, [&](Watchers& watchers) {
        if (slot >= kSlotCount)
            return VEV_MAIL_BAD_PARAMETER;
        if (!(watchers.changed & 1u << slot))
            return VEV_OK;
        watchers.changed &= ~(1u << slot);
        Give(changed, 1);
        return watchers.Store();
    });
}

VEV_STATUS WINAPI VevGetMailChangeRecords(VEV_MAIL_SESSION* session, const char* mailboxName, uint32_t* position,
                                          VEV_MAIL_CHANGE_RECORD* records, int16_t* count)
{
    Give(count, 0);
    if (const Status status = CheckNameLength(mailboxName))
        return status;
    return InMailbox(session, mailboxName, [&](const Mailbox& mailbox) {
        if (!position || !records)
            return VEV_MAIL_BAD_ARGUMENT;
        std::array<VEV_MAIL_CHANGE_RECORD, VEV_MAIL_CHANGES_PER_CALL> received{};
        uint32_t otherPosition = 0;
        uint16_t used = 0;
        if (const Status status =
                mailbox.Ask(kGetChangeRecords, rpc::In(*position), rpc::Out(received, otherPosition, used)))
            return status;
        if (otherPosition != 0)
            *position = otherPosition;
        else if (used > received.size())
            return VEV_BAD_MESSAGE;
        else
            std::ranges::copy(received, records);
        Give(count, used);
        return VEV_OK;
    });
}
