// Lists that come in pages, and byte strings that come in pieces.
#pragma once

#include "lib/mail/caller.h"
#include "lib/wire/status.h"
#include "orvex/mail.h"

#include <vector>

namespace mail {

constexpr size_t kUsualPageSize = 10;

struct Paging {
    uint16_t start;
    uint16_t maximum;
    int16_t* count;
    size_t pageSize = kUsualPageSize;
};

/// Fills the caller's `records` with `convert(entry)` until the maximum is reached or a page is not full; with a
/// maximum of 0 it still asks once, for the total. `fetch(position, entries)` reads one page.
template <typename Entry, typename Record, typename Fetch, typename Convert>
Status ReadPages(const Paging& paging, Record* records, const Fetch& fetch, const Convert& convert)
{
    if (!records && paging.maximum > 0)
        return VEV_MAIL_BAD_ARGUMENT;
    size_t taken = 0;
    std::vector<Entry> page;
    do {
        if (const Status status = fetch(static_cast<uint16_t>(paging.start + taken), page))
            return status;
        for (size_t i = 0; i < page.size() && taken < paging.maximum; ++i)
            records[taken++] = convert(page[i]);
        Give(paging.count, taken);
    } while (page.size() >= paging.pageSize && taken < paging.maximum);
    return VEV_OK;
}

/// Joins the pieces that `fetch(continuation, piece, next)` reads, until the service sends the continuation 0.
template <typename PieceType, typename Fetch>
Status ReadPieces(std::string& whole, const Fetch& fetch)
{
    // Far more than any envelope takes; a service that gets here is going round in circles.
    constexpr int kMostPieces = 1024;
    uint16_t continuation = 0;
    for (int count = 0; count < kMostPieces; ++count) {
        PieceType piece;
        uint16_t next = 0;
        if (const Status status = fetch(continuation, piece, next))
            return status;
        whole += piece.bytes;
        if (whole.empty())
            return VEV_MAIL_NO_MESSAGE;
        if (next == 0)
            return VEV_OK;
        continuation = next;
    }
    return VEV_BAD_MESSAGE;
}

} // namespace mail
