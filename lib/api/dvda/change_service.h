// What the calls of a directory-assistance service's change service share.
#pragma once

#include "lib/api/dvda/session.h"
#include "orvex/dvda_changes.h"

namespace api {

constexpr rpc::Procedure ChangeProcedure(uint16_t number)
{
    return {rpc::Interface{23}, number, 75_ticks};
}

/// Calls until one try succeeds; returns the status of the last.
template <typename Call>
Status TryUpTo(int tries, const Call& call)
{
    Status status = call();
    while (status != VEV_OK && --tries > 0)
        status = call();
    return status;
}

/// Calls `send(piece, number)` for each piece. They count from 1, but the last is numbered 0; it is the first that is
/// shorter than `pieceSize`, and so may be empty.
template <typename Element, typename Send>
Status SendInPieces(const std::vector<Element>& content, size_t pieceSize, const Send& send)
{
    std::span rest(content);
    for (uint32_t number = 1; rest.size() >= pieceSize; ++number, rest = rest.subspan(pieceSize)) {
        if (const Status status = send(rest.first(pieceSize), number))
            return status;
    }
    return send(rest, 0);
}

} // namespace api
