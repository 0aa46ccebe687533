#include "lib/api/directory/attribute_store.h"

#include <windows.h>

namespace api {
namespace {

constexpr rpc::Interface kAttributes{9004};
constexpr rpc::Procedure kRead{kAttributes, 41, 75_ticks};
constexpr rpc::Procedure kWrite{kAttributes, 42, 75_ticks};
constexpr rpc::Procedure kDelete{kAttributes, 43, 75_ticks};
constexpr rpc::Procedure kDescribe{kAttributes, 45, 75_ticks};
constexpr rpc::Procedure kScan{kAttributes, 46, 75_ticks};
constexpr rpc::Procedure kDescribeFully{kAttributes, 60, 75_ticks};

constexpr size_t kMostIdsPerPage = 30;
constexpr int kMostAttempts = 5;
constexpr int kLongestPause = 200;

uint32_t ChunkCount(uint32_t type, uint32_t remaining)
{
    constexpr uint32_t kMostWords = 1000;
    constexpr uint32_t kMostBytes = 4096;
    return std::min(remaining, type == VEV_ATTR_INTEGER ? kMostWords : kMostBytes);
}

/// Whether it travels in several requests.
bool IsLong(uint32_t type, uint32_t count)
{
    return ChunkCount(type, count) < count;
}

/// Whether somebody else stored another value between two pieces of this one.
bool IsCutOff(Status status)
{
    return status == VEV_ATTR_BAD_OFFSET || status == VEV_ATTR_WRONG_TYPE;
}

} // namespace

template <typename Request, typename Answer>
Status AttributeService::Call(const rpc::Procedure& procedure, const Request& in, const Answer& out, Retry retry)
{
    const Status status =
        CallDirectory(m_owner.session, procedure, rpc::In(m_owner.name, m_owner.objectClass, in, kNoOptions),
                      rpc::Out(out, kReplyTrailer), retry);
    m_answered |= !status;
    return status;
}

Status AttributeService::ReadStored(const VEV_ATTR_ID& id, Transfer& transfer, char* buffer)
{
    const uint64_t capacity = uint64_t{transfer.count} * ElementSize(transfer.type);
    size_t filled = 0;
    uint32_t received = 0;
    Transfer reply = transfer;
    do {
        const uint32_t wanted = ChunkCount(transfer.type, transfer.count - received);
        const uint32_t flags = m_answered ? 0 : transfer.flags;
        TypedValue value;
        if (const Status status =
                Call(kRead, rpc::In(id, transfer.type, reply.offset, wanted, flags),
                     rpc::Out(reply.type, reply.offset, reply.count, reply.flags, value), RetryIf(received == 0)))
            return status;
        if (reply.count > wanted || reply.count > value.Count())
            return VEV_BAD_MESSAGE;
        // A caller who expects bytes may be sent as many words.
        const size_t size = reply.count * ElementSize(value.type);
        if (filled + size > capacity)
            return VEV_ATTR_WRONG_TYPE;
        std::copy_n(value.data.begin(), size, buffer + filled);
        filled += size;
        received += reply.count;
    } while (reply.count > 0 && received < transfer.count && (reply.flags & VEV_ATTR_MORE));

    transfer = {reply.type, reply.offset, received, reply.flags};
    return VEV_OK;
}

Status AttributeService::WriteStored(const VEV_ATTR_ID& id, Transfer& transfer, const char* buffer)
{
    Transfer progress = transfer;
    uint32_t written = 0;
    do {
        const uint32_t count = ChunkCount(transfer.type, transfer.count - written);
        char* const chunk = const_cast<char*>(buffer) + written * ElementSize(transfer.type);
        const VEV_ATTR_VALUE value{static_cast<uint16_t>(transfer.type), static_cast<uint16_t>(count), chunk};
        if (const Status status =
                Call(kWrite, rpc::In(id, transfer.type, count, value, progress.offset, progress.flags),
                     rpc::Out(progress.offset, progress.flags), RetryIf(written == 0)))
            return status;
        written += count;
    } while (written < transfer.count);
    transfer = progress;
    return VEV_OK;
}

Status AttributeService::Read(const VEV_ATTR_ID& id, Transfer& transfer, char* buffer)
{
    const Status status = ReadStored(id, transfer, buffer);
    if (!status && transfer.type == VEV_ATTR_STRING)
        ConvertStrings(m_owner.session, Conversion::FromLatin1, {buffer, transfer.count});
    return status;
}

Status AttributeService::Write(const VEV_ATTR_ID& id, Transfer& transfer, const char* buffer)
{
    if (transfer.type != VEV_ATTR_STRING)
        return WriteStored(id, transfer, buffer);
    std::string text(buffer, transfer.count);
    ConvertStrings(m_owner.session, Conversion::ToLatin1, text);
    return WriteStored(id, transfer, text.data());
}

Status AttributeService::Load(const VEV_ATTR_ID& id, StoredValue& value)
{
    for (int attempts = kMostAttempts;; --attempts) {
        VEV_ATTR_INFO info{};
        if (const Status status = Describe(id, info))
            return status;
        value = {info.type, std::string(info.size, 0)};
        Transfer transfer{.type = info.type, .count = info.size / ElementSize(info.type)};
        const Status status = transfer.count ? ReadStored(id, transfer, value.bytes.data()) : VEV_OK;
        value.bytes.resize(transfer.count * ElementSize(info.type));
        if (!IsCutOff(status) || attempts == 1)
            return status;
    }
}

Status AttributeService::Store(const VEV_ATTR_ID& id, const StoredValue& value, int attempts)
{
    const uint32_t count = value.bytes.size() / ElementSize(value.type);
    for (;; --attempts) {
        Transfer transfer{value.type, 0, count, VEV_ATTR_TRUNCATE};
        const Status status = WriteStored(id, transfer, value.bytes.data());
        if (!IsLong(value.type, count) || (status && !IsCutOff(status)) || attempts == 1)
            return status;
        // Another value that is stored at the same time may have cut this one off, come between its pieces or removed
        // it. Whoever is the last to look then stores his again.
        StoredValue stored;
        const Status found = status ? status : Load(id, stored);
        if ((found && !IsCutOff(found) && found != VEV_ATTR_NOT_FOUND) || stored == value)
            return VEV_OK;
        // The other client sees the same, and they must not go on in step.
        LARGE_INTEGER now;
        QueryPerformanceCounter(&now);
        Sleep(now.QuadPart % kLongestPause);
    }
}

Status AttributeService::Replace(const VEV_ATTR_ID& id, Transfer& transfer, const char* buffer)
{
    StoredValue value{transfer.type, {buffer, transfer.count * ElementSize(transfer.type)}}, former, left;
    if (transfer.type == VEV_ATTR_STRING)
        ConvertStrings(m_owner.session, Conversion::ToLatin1, value.bytes);

    Status found = Load(id, former);
    if (found && found != VEV_ATTR_NOT_FOUND)
        return found;
    const bool isNew = found == VEV_ATTR_NOT_FOUND;
    Status status = isNew ? VEV_OK : Delete(id);
    if (status && status != VEV_ATTR_NOT_FOUND && !wire::MayBeDone(status))
        return status;
    const bool mayRemain = wire::MayBeDone(status);
    status = Store(id, value, kMostAttempts);
    if (status)
        found = Load(id, left);
    // After a refusal, a copy of the directory that lags behind may still show the former value. Where it may really
    // remain, it is left alone: storing it again could break off in the middle.
    const bool isFormer = !found && left == former && !mayRemain && !wire::MayBeDone(status);
    if (!status || (!found && left == value && !isFormer)) {
        transfer.offset += transfer.count;
        return VEV_OK;
    }

    // Unless it is the first pieces of a long value, anything else that is there now is somebody else's.
    const bool isPart = !found && IsLong(transfer.type, transfer.count) && value.bytes.starts_with(left.bytes);
    if (isNew && isPart)
        Delete(id);
    if (isNew || (!found && !isPart && !isFormer))
        return status;
    return (!found || found == VEV_ATTR_NOT_FOUND) && !Store(id, former, 1) ? status : VEV_ATTR_GONE;
}

Status AttributeService::Delete(const VEV_ATTR_ID& id)
{
    return ChangeDirectory(m_owner.session, kDelete, rpc::In(m_owner.name, m_owner.objectClass, id, kNoOptions),
                           MadeIf(VEV_ATTR_NOT_FOUND), rpc::Out(kReplyTrailer));
}

Status AttributeService::Describe(const VEV_ATTR_ID& id, VEV_ATTR_INFO& info)
{
    return Call(kDescribe, id, rpc::Out(info.type, info.size, info.count));
}

Status AttributeService::DescribeFully(const VEV_ATTR_ID& id, VEV_ATTR_INFO& info, uint32_t& textSize, Name& text)
{
    return Call(kDescribeFully, rpc::In(id, textSize),
                rpc::Out(info.reserved, info.type, info.size, info.count, info.created, info.modified, info.accessed,
                         info.more, textSize, text));
}

Status AttributeService::List(Scan& scan)
{
    size_t found = 0;
    do {
        const auto wanted = static_cast<uint16_t>(scan.ids.size() - found);
        uint16_t count = 0;
        std::vector<VEV_ATTR_ID> page;
        if (const Status status =
                Call(kScan, rpc::In(scan.lowest, scan.highest, wanted, scan.cursor),
                     rpc::Out(count, scan.cursor, wire::List(page, kMostIdsPerPage)), RetryIf(!m_answered)))
            return status;
        if (count != page.size() || count > wanted)
            return VEV_ATTR_BAD_SCAN;
        std::ranges::copy(page, scan.ids.begin() + found);
        found += count;
    } while (scan.cursor != VEV_ATTR_ID{} && found < scan.ids.size());
    scan.ids = scan.ids.first(found);
    return VEV_OK;
}

} // namespace api
