// One socket request of a DOS process, translated for the driver.
#include "client/hooks/dos_device/sockets/control_blocks.h"
#include "client/hooks/dos_device/sockets/notifications.h"
#include "client/hooks/dos_device/sockets/processes.h"
#include "client/hooks/dos_device/sockets/relay.h"
#include "client/hooks/dos_device/sockets/stack_device.h"

#include <algorithm>
#include <cstring>

namespace dos {
namespace {

constexpr Result kBadRequest = 153;
constexpr Result kNoBlock = 162;
constexpr Result kNotOffered = 164;

/// In the first group a DS up to this is no segment, but says that the request has the short form.
constexpr uint16_t kLastShortFormMark = 4;
/// With one up to this, DX may be the segment of the record and its buffers.
constexpr uint16_t kLastSegmentMark = 2;

Result Complain(const char* text, Result result)
{
    Tell(text);
    return result;
}

class Request {
public:
    explicit Request(uint8_t group)
        : m_isLong(group == kSocketGroup && getDS() > kLastShortFormMark),
          m_segment(m_isLong                                               ? getDS()
                    : group == kSocketGroup && getDS() <= kLastSegmentMark ? getDX()
                                                                           : 0),
          m_block(Record<RequestBlock>(At(m_isLong ? getDS() : getCX(), getBX())))
    {
    }

    Result Perform()
    {
        try {
            return m_block.result = Dispatch();
        } catch (const BadAddress&) {
            return m_block.result = kBadRequest;
        } catch (const std::bad_alloc&) {
            return m_block.result = kNoBlock;
        }
    }

private:
    Result Dispatch()
    {
        // clang-format off
        switch (m_block.opcode) {
        case VEV_OP_OPEN_SESSION: return Register();
        case VEV_OP_OPEN_SOCKET:  return ForProcess(&Request::Open);
        case VEV_OP_SEND:
        case VEV_OP_RECEIVE:      return ForProcess(&Request::Transfer);
        case VEV_OP_CLOSE_SOCKET: return ForProcess(&Request::Close);
        case VEV_OP_WAIT:         return ForProcess(&Request::TakeCompleted);
        case VEV_OP_NOTIFY:       return ForProcess(&Request::Notify);
        case VEV_OP_IS_DIALIN:    return ForProcess(&Request::QueryStatus);
        case VEV_OP_CANCEL:       return ForProcess(&Request::Cancel);
        case VEV_OP_NIC_ADDRESS:  return ForProcess(&Request::DescribeAdapter);
        case 9:
        case 10:                  return kNotOffered;
        case 21:                  return VEV_OK;
        default:                  return kBadRequest;
        }
        // clang-format on
    }

    static uint16_t DataSegment() { return getDS() > kLastShortFormMark ? getDS() : getDX(); }
    bool CarriesProcess() const { return m_block.mode == RequestBlock::kCarriesProcess; }

    /// In the request's segment when it has one.
    FarPointer Locate(uint16_t longForm, FarPointer shortForm) const
    {
        return At(m_segment ? m_segment : shortForm.segment, m_isLong ? longForm : shortForm.offset);
    }
    FarPointer RecordAddress() const { return Locate(m_block.mode, m_block.record); }
    uint32_t Key() const { return FarPointer(m_block.record).Packed(); }

    Result ForProcess(Result (Request::*perform)())
    {
        m_process = CarriesProcess() ? m_block.process : ProcessWithData(DataSegment());
        return IsRegistered(m_process) ? (this->*perform)() : kNoBlock;
    }

    Result Register()
    {
        const Result result = RegisterProcess(getFS(), DataSegment(), m_process);
        if (CarriesProcess())
            m_block.process = m_process;
        return result;
    }

    Result Open()
    {
        const auto& record = Record<OpenRecord>(RecordAddress());
        auto& number = Record<uint16_t>(m_isLong ? At(m_segment, record.longFormSocket) : record.shortFormSocket);
        auto& address = Record<VEV_PORT>(m_isLong ? At(m_segment, record.longFormAddress) : record.shortFormAddress);
        // The driver writes 32 bits.
        uint32_t socket = 0;
        VEV_SOCKET_OPEN block{0, record.family, record.type, record.protocol, 0, record.portWord, &socket, &address};
        const Result result = CallStack(VEV_OP_OPEN_SOCKET, m_process, &block);
        if (result == VEV_OK)
            number = socket;
        return result;
    }

    Result Close()
    {
        uint16_t socket = Record<uint16_t>(RecordAddress());
        return CallStack(VEV_OP_CLOSE_SOCKET, m_process, &socket);
    }

    SocketBuffer Translate(const BufferEntry& entry) const
    {
        const uint16_t segment = entry.address[m_isLong ? 0 : 1];
        const uint16_t offset = entry.address[m_isLong ? 1 : 0];
        return {Bytes(At(segment ? segment : m_segment, offset), entry.length).data(), entry.length};
    }

    ControlBlock Prepare(SocketRecord& record) const
    {
        const bool isReceive = m_block.opcode == VEV_OP_RECEIVE;
        ControlBlock block{.request = {.socket = record.socket,
                                       .length = record.length,
                                       .flags = record.flags,
                                       .peer = isReceive ? VEV_PORT{} : record.peer,
                                       .timeout = record.Ticks(),
                                       .hops = record.hops,
                                       .kind = record.kind},
                           .record = &record,
                           .key = Key(),
                           .process = m_process,
                           .isReceive = isReceive};
        const FarPointer buffer = Locate(record.longFormBuffer, record.shortFormBuffer);
        if (record.flags & kVectored) {
            const auto* list =
                reinterpret_cast<BufferEntry*>(Bytes(buffer, record.length * sizeof(BufferEntry)).data());
            for (size_t i = 0; i < block.request.length; ++i)
                block.buffers[i] = Translate(list[i]);
        } else {
            block.request.data = Bytes(buffer, record.length).data();
        }
        return block;
    }

    Result Transfer()
    {
        auto& record = Record<SocketRecord>(RecordAddress());
        if (record.flags & kVectored && record.length > ControlBlock::kMostBuffers)
            return Complain("Received invalid vectored I/O buffer count.", kBadRequest);
        const ControlBlock prepared = Prepare(record);
        const bool returnsAtOnce = record.flags & kLeavePending;

        auto lock = LockRelay();
        ControlBlock* block = Activate(prepared);
        // A request that stays pending may complete at any moment, and its notice must wait until it is set up.
        if (!block || !returnsAtOnce)
            lock.unlock();
        if (!block)
            return Complain("Out of Sockreq Control Blocks.", kNoBlock);
        const Result result = CallStack(m_block.opcode, m_process, &block->request);

        if (!lock)
            lock.lock();
        block->CopyResults();
        if (result != VEV_OK || block->request.status != VEV_OK || !returnsAtOnce)
            Free(*block);
        return result;
    }

    Result TakeCompleted()
    {
        const std::span<char> place = Bytes(RecordAddress(), m_isLong ? sizeof(uint16_t) : sizeof(uint32_t));
        VEV_SOCKET_WAIT completed{};
        if (const Result result = CallStack(VEV_OP_WAIT, m_process, &completed))
            return result;
        const auto lock = LockRelay();
        ControlBlock* block = BlockNamedByDriver(m_process, completed.first);
        if (!block)
            return kBadRequest;
        block->CopyResults();
        std::memcpy(place.data(), &block->key, place.size());
        Free(*block);
        return VEV_OK;
    }

    Result Cancel()
    {
        auto lock = LockRelay();
        ControlBlock* block = BlockWithKey(m_process, Key());
        if (!block) {
            lock.unlock();
            return Complain("FreeSockreqCB failed to locate CB.", kBadRequest);
        }
        // A request that the driver keeps will still complete into its block.
        const Result result = CallStack(VEV_OP_CANCEL, m_process, &block->request);
        if (result == VEV_OK)
            Free(*block);
        return result;
    }

    Result Notify()
    {
        NotifyRecord record{};
        const auto given = Bytes(RecordAddress(), m_isLong ? offsetof(NotifyRecord, shortFormRoutine) : sizeof record);
        std::memcpy(&record, given.data(), given.size());
        const NotificationRecord recipient{
            .process = m_process,
            .context = m_isLong ? At(m_segment, record.longFormContext) : record.shortFormContext,
            .routine = m_isLong ? At(m_block.routineSegment, record.longFormRoutine) : record.shortFormRoutine,
            .segment = m_segment};
        if (recipient.routine.Packed() != 0)
            return StartNotifications(recipient, record.value);
        StopNotifications(m_process);
        return kUnsupported;
    }

    Result QueryStatus()
    {
        auto& answer = Record<uint16_t>(RecordAddress());
        uint16_t values[kDriverRoom] = {};
        const Result result = CallStack(VEV_OP_IS_DIALIN, m_process, values);
        answer = values[0];
        return result;
    }

    Result DescribeAdapter()
    {
        constexpr uint16_t kRoomInDos = 20;
        struct {
            uint16_t length = kRoomInDos;
            uint8_t bytes[kDriverRoom] = {};
        } adapter;
        if (const Result result = CallStack(VEV_OP_NIC_ADDRESS, m_process, &adapter))
            return result;
        const bool isCut = adapter.length > kRoomInDos;
        adapter.length = std::min(adapter.length, kRoomInDos);
        const std::span<char> target = Bytes(RecordAddress(), sizeof adapter.length + adapter.length);
        std::memcpy(target.data(), &adapter, target.size());
        return isCut ? kBadRequest : VEV_OK;
    }

    /// For answers whose size is the driver's business.
    static constexpr size_t kDriverRoom = 256;

    const bool m_isLong;
    /// 0 when the request's addresses name their own.
    const uint16_t m_segment;
    RequestBlock& m_block;
    uint16_t m_process = 0;
};

} // namespace

Result SocketCall(uint8_t group)
{
    try {
        return Request(group).Perform();
    } catch (const BadAddress&) {
        return kBadRequest;
    }
}

} // namespace dos
