#include "lib/nsm/query.h"

#include "orvex/workstation.h"

namespace nsm {

void Query::AdoptSpokenLevel()
{
    if (spokenProtocol == kFirstProtocol)
        level = VEV_NSM_LEVEL_CURRENT;
}

Status RunQuery(const QueryArguments& arguments, uint32_t highestLevel, Reading read)
{
    if (!arguments.level || *arguments.level < VEV_NSM_LEVEL_OLDER || *arguments.level > highestLevel)
        return VEV_NSM_BAD_LEVEL;
    if (!arguments.selector || !arguments.needed)
        return VEV_BAD_ARGUMENT;

    uint32_t unwantedCursor = 0;
    Query query{*arguments.level, Answer(arguments.buffer, arguments.size, *arguments.needed),
                arguments.cursor ? *arguments.cursor : unwantedCursor};
    const Status status = Guarded([&] { return read(query); });
    if (status == VEV_OK)
        query.cursor = query.nextCursor;
    return status;
}

Status RunServerQuery(const QueryArguments& arguments, uint32_t highestLevel, Reading read)
{
    const auto findAndRead = [&](Query& query) {
        if (const Status status = FindAgent(arguments.server, query.server))
            return status;
        if (const Status status = VevGetNonce(&query.nonce))
            return status;
        return read(query);
    };
    return RunQuery(arguments, highestLevel, findAndRead);
}

Status ReadAtEitherLevel(Query& query, Reading current, Reading older, Status absent)
{
    if (query.level != VEV_NSM_LEVEL_OLDER) {
        if (const Status status = current(query); status != absent)
            return status;
        query.level = VEV_NSM_LEVEL_OLDER;
        // One agent's cursor means nothing to the other.
        query.cursor = query.nextCursor = 0;
    }
    return older(query);
}

Status NoOlderForm(Query&)
{
    return VEV_NSM_NOT_AT_THIS_LEVEL;
}

} // namespace nsm
