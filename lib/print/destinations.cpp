#include "lib/print/paged_list.h"
#include "orvex/convert.h"

namespace print {
namespace {

constexpr rpc::Procedure kGetDestination = ServiceProcedure(146);
constexpr rpc::Procedure kSetDestination = ServiceProcedure(147);
constexpr rpc::Procedure kListDestinations = ServiceProcedure(148);
constexpr rpc::Procedure kDeleteDestination = ServiceProcedure(149);

/// A destination carries a whole paper format, of which only the name counts.
void PaperFields(auto& io, auto& name)
{
    io(wire::Text(+name, FormatName::kSize), wire::Unused{6});
    if constexpr (std::is_same_v<decltype(io), wire::Reader&>)
        VevConvPcmToLatin1(name);
}

} // namespace
} // namespace print

namespace wire {

void Fields(Reader& reader, Record<VEV_PRINT_DEST_ENTRY> auto& entry)
{
    reader(entry.name, As<uint16_t>(entry.opaque), entry.text);
    print::PaperFields(reader, entry.paperFormat);
}

void Fields(auto& io, Record<VEV_PRINT_DEST_INFO> auto& info)
{
    io(info.name);
    print::PaperFields(io, info.paperFormat);
    for (auto& setting : info.settings)
        io(As<uint16_t>(setting));
    io(Unused{4}, info.shortText, info.text);
}

} // namespace wire

using namespace print;

VEV_STATUS WINAPI VevGetPrintDestList(const VEV_PRINT_SESS* session, uint16_t* cursor,
                                      VEV_PRINT_DEST_ENTRY entries[VEV_PRINT_LIST_PAGE], uint32_t* count)
{
    return ReadPage(session, kListDestinations, rpc::In(), cursor, entries, count);
}

VEV_STATUS WINAPI VevGetPrintDestInfo(const VEV_PRINT_SESS* session, const char* name, uint32_t dataSize,
                                      VEV_PRINT_DEST_INFO* info, uint32_t* dataLength, void* data)
{
    if (!name || !info)
        return VEV_PRINT_BAD_ARGUMENT;
    wire::Bytes sent;
    if (const Status status = Call(session, kGetDestination, rpc::In(wire::Text(name, sizeof info->name)),
                                   rpc::Out(*info, wire::List(sent))))
        return status;
    if (dataLength)
        *dataLength = sent.size();
    if (data)
        std::copy_n(sent.begin(), std::min<size_t>(sent.size(), dataSize), static_cast<uint8_t*>(data));
    return VEV_OK;
}

VEV_STATUS WINAPI VevSetPrintDestInfo(const VEV_PRINT_SESS* session, const VEV_PRINT_DEST_INFO* info,
                                      uint32_t dataLength, const void* data)
{
    if (!info || (!data && dataLength > 0))
        return VEV_PRINT_BAD_ARGUMENT;
    const wire::ByteView bytes(static_cast<const uint8_t*>(data), dataLength);
    VEV_PRINT_DEST_INFO sent = *info;
    base::CopyText(sent.paperFormat, base::TextIn(info->paperFormat));
    VevConvLatin1ToPcm(sent.paperFormat);
    return Call(session, kSetDestination, rpc::In(sent.name, sent, wire::List(bytes, kPieceSize)));
}

VEV_STATUS WINAPI VevDeletePrintDest(const VEV_PRINT_SESS* session, const char* name)
{
    if (!name)
        return VEV_PRINT_BAD_ARGUMENT;
    return Call(session, kDeleteDestination, rpc::In(wire::Text(name, sizeof VEV_PRINT_DEST_INFO::name)));
}
