// The lists that the service hands out by cursor.
#pragma once

#include "lib/print/print_service.h"
#include "orvex/print_queues.h"

namespace print {

/// `selection` is what the request has before the cursor. A page that fails leaves the caller's entries alone.
template <typename Selection, typename Entry>
Status ReadPage(const VEV_PRINT_SESS* session, const rpc::Procedure& procedure, const Selection& selection,
                uint16_t* cursor, Entry* entries, uint32_t* count)
{
    if (!cursor || !entries || !count)
        return VEV_PRINT_BAD_ARGUMENT;
    *count = 0;
    uint16_t next = 0;
    std::vector<Entry> page;
    if (const Status status = Call(session, procedure, rpc::In(selection, *cursor),
                                   rpc::Out(next, wire::List(page, VEV_PRINT_LIST_PAGE))))
        return status;
    std::ranges::copy(page, entries);
    *count = page.size();
    *cursor = next;
    return VEV_OK;
}

} // namespace print
