// The listing that gives a line of text for each message of a folder, or without a folder for each folder.
#pragma once

#include "lib/mail/paging.h"
#include "lib/mail/session/places.h"

namespace mail {

struct VEV_MAIL_MSG_ENTRY {
    MessageId id;
    uint8_t status[3];
    base::FixedString<64> line;

    /// What the line has of these columns.
    std::string_view Columns(size_t first, size_t width) const
    {
        return line.View().substr(std::min(first, line.size()), width);
    }
};

void Fields(auto& io, wire::Record<VEV_MAIL_MSG_ENTRY> auto& entry)
{
    io(entry.id, entry.status, entry.line);
}

template <typename Record>
Status ListLines(const Folder& folder, uint16_t option, const Paging& paging, Record* records, int16_t* total,
                 Record (*convert)(const VEV_MAIL_MSG_ENTRY&))
{
    const auto fetch = [&](uint16_t position, std::vector<VEV_MAIL_MSG_ENTRY>& page) {
        uint16_t reported = 0;
        const Status status =
            folder.Ask(kListFolder, rpc::In(position, option), rpc::Out(wire::List(page, kUsualPageSize), reported));
        Give(total, reported);
        return status;
    };
    return ReadPages<VEV_MAIL_MSG_ENTRY>(paging, records, fetch, convert);
}

} // namespace mail
