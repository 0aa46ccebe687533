// How the print service is called, and how its statuses reach the caller.
#pragma once

#include "lib/wire/rpc.h"
#include "lib/wire/session_owner.h"
#include "orvex/print.h"

namespace print {

constexpr rpc::Procedure ServiceProcedure(uint16_t number)
{
    constexpr rpc::Interface kPrintService{5007};
    return {kPrintService, number, 900_ticks};
}

/// The most data that one request carries.
constexpr size_t kPieceSize = 1400;

/// A status of the service as callers know it. Mapping a status twice would change it again, so only what calls the
/// service and the start of a session do this, and what they return is passed on as it is.
constexpr Status MapStatus(Status status)
{
    switch (status) {
    case 518:
        return 522;
    case 522:
    case 606:
    case 610:
        return VEV_PRINT_BAD_ARGUMENT;
    case 602:
        return VEV_PRINT_ACCESS_DENIED;
    case 604:
        return 553;
    case 608:
    case 618:
    case 620:
    case 624:
        return 512;
    case 614:
        return 506;
    case 616:
        return VEV_PRINT_NO_SUCH_JOB;
    case 622:
        return 517;
    default:
        return status;
    }
}

bool IsValid(const VEV_PRINT_SESS* session);

/// Calls the queue of a session in the name of its user, who must still be logged in.
template <typename Request, typename Reply>
Status Call(const VEV_PRINT_SESS* session, const rpc::Procedure& procedure, const Request& in, const Reply& out)
{
    if (!session || !wire::OwnsSessionOf(session->nonce))
        return VEV_PRINT_BAD_SESSION;
    return MapStatus(rpc::Call(session->port, procedure, rpc::In(session->nonce, in), out));
}

template <typename Request>
Status Call(const VEV_PRINT_SESS* session, const rpc::Procedure& procedure, const Request& in)
{
    return Call(session, procedure, in, rpc::Out());
}

/// The name of a paper format as it travels: in the PC code page.
using FormatName = base::FixedString<32>;

/// Nothing when the name is too long to travel.
std::optional<FormatName> FormatNameOnWire(std::string_view latin1);

} // namespace print
