#include "client/hooks/dos_device/sockets/notifications.h"

#include "client/hooks/dos_device/sockets/control_blocks.h"
#include "client/hooks/dos_device/sockets/relay.h"
#include "client/hooks/dos_device/sockets/stack_device.h"
#include "platform/base/immortal.h"

#include <map>
#include <memory>

namespace dos {
namespace {

/// What the driver hears of a notice that no DOS routine got.
constexpr uint16_t kNotDelivered = 10;

using Recipient = std::shared_ptr<const NotificationRecord>;

base::Immortal<std::map<uint16_t, Recipient>> g_recipients;

/// All processes share one record. Its lock is taken before the relay's.
base::Immortal<base::CriticalSection> g_recordLock;
NotificationRecord* g_record;

bool IsCurrent(const Recipient& recipient)
{
    const auto lock = LockRelay();
    const auto found = g_recipients->find(recipient->process);
    return found != g_recipients->end() && found->second == recipient;
}

/// Completes the request that a notice names, and fills the record. False when there is nothing to deliver.
bool Prepare(uint16_t process, uint32_t notice)
{
    const auto lock = LockRelay();
    const auto recipient = g_recipients->find(process);
    ControlBlock* block = BlockNamedByDriver(process, notice);
    if (block) {
        block->CopyResults();
        // Before the interrupt, whose routine may well make the next request.
        Free(*block);
    }
    if ((notice && !block) || recipient == g_recipients->end() || !g_record)
        return false;
    *g_record = *recipient->second;
    g_record->key = block ? block->key : 0;
    return true;
}

/// Returns the DOS routine's answer.
uint16_t Deliver(uint16_t process, uint32_t notice)
{
    constexpr int kSlaveController = 1;
    constexpr uint8_t kLine = 2;
    const std::scoped_lock lock(*g_recordLock);
    if (!Prepare(process, notice))
        return kNotDelivered;
    call_ica_hw_interrupt(kSlaveController, kLine, 1);
    return g_record->answer;
}

void AwaitNotices(const Recipient& recipient, VEV_SOCKET_NOTIFY block)
{
    for (block.state = VEV_NOTIFY_FIRST_WAIT; IsCurrent(recipient); block.state = VEV_NOTIFY_NEXT_WAIT) {
        block.notice = 0;
        const VEV_STATUS status = CallStack(VEV_OP_NOTIFY, recipient->process, &block);
        if (status != VEV_OK && status != VEV_TIMED_OUT)
            return;
        block.value = status == VEV_OK ? Deliver(recipient->process, block.notice) : kNotDelivered;
    }
}

} // namespace

void SetNotificationAddress(FarPointer address)
{
    auto* record = &Record<NotificationRecord>(address);
    const std::scoped_lock lock(*g_recordLock);
    g_record = record;
}

Result StartNotifications(const NotificationRecord& record, uint16_t firstValue)
{
    // To the driver the routine only says that this is a registration and not its removal.
    VEV_SOCKET_NOTIFY block{.value = firstValue,
                            .callback = reinterpret_cast<VEV_NOTIFY_CALLBACK>(record.routine.Packed()),
                            .context = record.context.Packed(),
                            .state = VEV_NOTIFY_REGISTER};
    const Recipient recipient = std::make_shared<NotificationRecord>(record);
    const auto lock = LockRelay();
    if (const VEV_STATUS status = CallStack(VEV_OP_NOTIFY, record.process, &block))
        return status;
    (*g_recipients)[record.process] = recipient;
    if (base::StartThread([recipient, block] { AwaitNotices(recipient, block); }))
        return VEV_OK;
    StopNotifications(record.process);
    return VEV_NO_BUFFERS;
}

void StopNotifications(uint16_t process)
{
    const auto lock = LockRelay();
    if (VEV_SOCKET_NOTIFY removal{.state = VEV_NOTIFY_REGISTER}; g_recipients->erase(process))
        CallStack(VEV_OP_NOTIFY, process, &removal);
}

void ForgetNotifications()
{
    const auto lock = LockRelay();
    g_recipients->clear();
}

} // namespace dos
