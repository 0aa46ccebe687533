#include "lib/print/paged_list.h"
#include "platform/base/handle.h"

namespace wire {

void Fields(auto& io, Record<VEV_PRINT_FILTER> auto& filter)
{
    constexpr size_t kShortTextSize = 32;
    base::FixedString<64> unusedText;
    io(filter.kind, filter.name, unusedText, filter.opaque, Text(+filter.shortText, kShortTextSize), Unused{4},
       filter.text);
}

} // namespace wire

namespace print {
namespace {

constexpr rpc::Procedure kListFilters = ServiceProcedure(236);
constexpr rpc::Procedure kTransferFilter = ServiceProcedure(237);
constexpr rpc::Procedure kDeleteFilter = ServiceProcedure(238);

/// Tells the service that a request is about filters; its other bits make the steps of a transfer.
constexpr uint16_t kFilterObject = 8;

enum class Step : uint16_t {
    Start = 9,
    Data = 10,
    End = 12,
    Abort = 16392,
};

class Transfer {
public:
    Transfer(const VEV_PRINT_SESS* session, const VEV_PRINT_FILTER& filter) : m_session(session), m_filter(filter)
    {
        std::ranges::fill(m_filter.opaque, 0);
    }

    Status Run(HANDLE file)
    {
        Status status = Send(Step::Start);
        if (status == VEV_OK)
            status = SendContent(file);
        if (status == VEV_OK)
            return Send(Step::End);
        Send(Step::Abort);
        return status;
    }

private:
    /// The closing step carries the last piece once more, as the service expects.
    Status Send(Step step) const
    {
        const wire::ByteView piece(m_piece, m_pieceSize);
        return Call(m_session, kTransferFilter, rpc::In(m_filter, step, wire::List(piece)));
    }

    Status SendContent(HANDLE file)
    {
        for (;;) {
            DWORD size = 0;
            if (!ReadFile(file, m_piece, sizeof m_piece, &size, nullptr))
                return VEV_PRINT_NO_FILTER_FILE;
            if (size == 0)
                return VEV_OK;
            m_pieceSize = size;
            if (const Status status = Send(Step::Data))
                return status;
        }
    }

    const VEV_PRINT_SESS* m_session;
    VEV_PRINT_FILTER m_filter;
    uint8_t m_piece[kPieceSize] = {};
    size_t m_pieceSize = 0;
};

} // namespace
} // namespace print

using namespace print;

VEV_STATUS WINAPI VevGetPrintFilters(const VEV_PRINT_SESS* session, uint16_t* cursor,
                                     VEV_PRINT_FILTER filters[VEV_PRINT_LIST_PAGE], uint32_t* count)
{
    return ReadPage(session, kListFilters, kFilterObject, cursor, filters, count);
}

VEV_STATUS WINAPI VevAddPrintFilter(const VEV_PRINT_SESS* session, const VEV_PRINT_FILTER* filter, const char* path)
{
    if (!path)
        return VEV_PRINT_NO_FILTER_FILE;
    const base::FileHandle file(
        CreateFileA(path, GENERIC_READ, FILE_SHARE_READ | FILE_SHARE_WRITE, nullptr, OPEN_EXISTING, 0, nullptr));
    if (!file)
        return VEV_PRINT_NO_FILTER_FILE;
    return filter ? Transfer(session, *filter).Run(file.Get()) : VEV_PRINT_BAD_ARGUMENT;
}

VEV_STATUS WINAPI VevDeletePrintFilter(const VEV_PRINT_SESS* session, const VEV_PRINT_FILTER* filter)
{
    if (!filter)
        return VEV_PRINT_BAD_ARGUMENT;
    VEV_PRINT_FILTER identity{.kind = filter->kind};
    base::CopyText(identity.name, base::TextIn(filter->name));
    return Call(session, kDeleteFilter, rpc::In(identity, kFilterObject));
}
