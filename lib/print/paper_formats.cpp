/*
 * Pages through the paper formats of the print service, and adds, changes or deletes one of them.
 * A listing fetches the whole list on each call and copies out one page, so the caller's position
 * is the only state between calls. The three changing calls share one path that differs only in
 * the procedure number. Names are Latin-1 for callers and in the PC code page on the wire.
 */
#include "lib/print/print_service.h"
#include "orvex/convert.h"
#include "orvex/print_queues.h"

namespace print {
namespace {

constexpr rpc::Procedure kListFormats = ServiceProcedure(166);
constexpr rpc::Procedure kAddFormat = ServiceProcedure(167);
constexpr rpc::Procedure kDeleteFormat = ServiceProcedure(168);
constexpr rpc::Procedure kChangeFormat = ServiceProcedure(169);

struct PaperRecord {
    FormatName name;
    uint16_t lines;
    uint16_t width;
};

void Fields(auto& io, wire::Record<PaperRecord> auto& paper)
{
    // On the wire the width comes before the lines, the reverse of the struct. Reading and sending
    // both go through here, so the two cannot drift apart.
    io(paper.name, paper.width, paper.lines, wire::Unused{2});
}

void Give(const PaperRecord& paper, char (&name)[64])
{
    base::CopyText(name, paper.name);
    // Converts in place, so the copy has to come first.
    VevConvPcmToLatin1(name);
}

void Give(const PaperRecord& paper, VEV_PAPER_FORMAT& format)
{
    // This assignment clears the whole entry, name included, so the name must be filled in after
    // it.
    format = {.lines = paper.lines, .width = paper.width};
    Give(paper, format.name);
}

/// The service always sends the whole list; the pages are made here.
template <typename Entry>
Status GivePage(const VEV_PRINT_SESS* session, uint32_t* position, Entry* page, uint32_t* count)
{
    if (!position || !page || !count)
        return VEV_PRINT_BAD_ARGUMENT;
    *count = 0;
    std::vector<PaperRecord> papers;
    if (const Status status = Call(session, kListFormats, rpc::In(), rpc::Out(wire::List(papers))))
        return status;
    // If a page held 2 entries and the service sent 5, the position would go 0, 2, 4 and back to
    // 0, which tells the caller that the list is done. A position past the end gives a count of 0
    // and also goes back to 0.
    size_t next = *position;
    while (next < papers.size() && *count < VEV_PAPER_FORMAT_PAGE)
        Give(papers[next++], page[(*count)++]);
    *position = next < papers.size() ? next : 0;
    return VEV_OK;
}

Status SendFormat(const VEV_PRINT_SESS* session, const rpc::Procedure& procedure, const VEV_PAPER_FORMAT* format)
{
    const auto name = format ? FormatNameOnWire(base::TextIn(format->name)) : std::nullopt;
    if (!name)
        return VEV_PRINT_BAD_ARGUMENT;
    // The initialiser follows the order of the struct, lines before width, not the order on the
    // wire.
    return Call(session, procedure, rpc::In(PaperRecord{*name, format->lines, format->width}));
}

} // namespace
} // namespace print

VEV_STATUS WINAPI VevGetPaperFormats(const VEV_PRINT_SESS* session, uint32_t* position,
                                     char names[VEV_PAPER_FORMAT_PAGE][64], uint32_t* count)
{
    return print::IsValid(session) ? print::GivePage(session, position, names, count) : VEV_PRINT_BAD_SESSION;
}

VEV_STATUS WINAPI VevGetPaperFormatsEx(const VEV_PRINT_SESS* session, uint32_t* position,
                                       VEV_PAPER_FORMAT formats[VEV_PAPER_FORMAT_PAGE], uint32_t* count)
{
    return print::GivePage(session, position, formats, count);
}

VEV_STATUS WINAPI VevAddPaperFormat(const VEV_PRINT_SESS* session, const VEV_PAPER_FORMAT* format)
{
    return print::SendFormat(session, print::kAddFormat, format);
}

VEV_STATUS WINAPI VevChangePaperFormat(const VEV_PRINT_SESS* session, const VEV_PAPER_FORMAT* format)
{
    return print::SendFormat(session, print::kChangeFormat, format);
}

VEV_STATUS WINAPI VevDeletePaperFormat(const VEV_PRINT_SESS* session, const VEV_PAPER_FORMAT* format)
{
    return print::SendFormat(session, print::kDeleteFormat, format);
}
