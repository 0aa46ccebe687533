/*
 * Starts and ends print sessions and gives out what they hold. Starting one takes a nonce, looks
 * up the queue's port in a short directory session, and then asks the queue's server for its
 * revision and time zone. The tag is set last, once all the other fields are filled. The later
 * calls work on the fields stored in the caller's struct.
 */
#include "lib/print/print_service.h"
#include "orvex/directory.h"
#include "orvex/rpc.h"
#include "orvex/servers.h"
#include "orvex/workstation.h"
#include "platform/base/scope_exit.h"

namespace print {
namespace {

/// Its address, not its text, marks a session as valid.
constexpr char kSessionTag[] = "VEV_PRINT_SESSION";

// Each step feeds the next: the queue's port gives the server's name, the name gives the port of
// its server service, and that port gives the time. Only the zone difference is kept, for
// converting job times. The port must already be in the session.
Status DescribeServer(VEV_DV_SESS& directory, VEV_PRINT_SESS& session)
{
    char server[VEV_NAME_SIZE];
    uint16_t size = sizeof server;
    if (const Status status =
            VevGetSvrLRev(&session.port, server, &size, &session.serverRevision, nullptr, nullptr, nullptr))
        return status;
    VEV_PORT serverService;
    if (const Status status = VevCreateSSvrWkp(&directory, server, VEV_SERVICE_SERVER, &serverService))
        return status;
    VEV_TIME time;
    if (const Status status = VevGetLocalTime(&directory, &serverService, &time))
        return status;
    session.zoneMinutes = time.zoneMinutes;
    return VEV_OK;
}

Status Open(const char* queue, VEV_PRINT_SESS& session)
{
    if (const Status status = VevGetNonce(&session.nonce))
        return status;
    VEV_DV_SESS directory;
    if (const Status status = VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, nullptr, &directory))
        return status;
    // Declared after the start has succeeded, so a directory session that never began is not
    // ended, while every later return ends it.
    const base::ScopeExit end([&] { VevEndDvSession(&directory); });

    // Passes in the room in the queue name's buffer.
    uint16_t size = sizeof session.queue;
    if (const Status status = VevGetSRpcPort(&directory, queue, &session.port, session.queue, &size))
        return status;
    return DescribeServer(directory, session);
}

} // namespace

bool IsValid(const VEV_PRINT_SESS* session)
{
    // Compares pointers, so a tag with the same text at another address does not count.
    return session && session->tag == kSessionTag;
}

} // namespace print

VEV_STATUS WINAPI VevStartPrintSession(const char* queue, VEV_PRINT_SESS* session)
{
    // A name of VEV_NAME_SIZE characters or more is refused here, before the fixed string below
    // could cut it and open another queue.
    if (!queue || !session || std::string_view(queue).size() >= VEV_NAME_SIZE)
        return VEV_PRINT_BAD_ARGUMENT;
    // A session that is started again may pass its own name.
    const base::FixedString<VEV_NAME_SIZE> name = queue;
    const Status status = print::Open(name.c_str(), *session);
    // A failed start also clears the tag of a session that was valid before.
    session->tag = status == VEV_OK ? print::kSessionTag : nullptr;
    return print::MapStatus(status);
}

VEV_STATUS WINAPI VevEndPrintSession(VEV_PRINT_SESS* session)
{
    if (!print::IsValid(session))
        return VEV_PRINT_BAD_SESSION;
    // Nothing is sent to the service. Ending the same session twice gives VEV_PRINT_BAD_SESSION
    // the second time.
    session->tag = nullptr;
    return VEV_OK;
}

const char* WINAPI VevGetPrintName(const VEV_PRINT_SESS* session)
{
    // The pointer leads into the caller's session and lasts no longer than that.
    return print::IsValid(session) ? session->queue : nullptr;
}

const VEV_PORT* WINAPI VevGetPrintPort(const VEV_PRINT_SESS* session)
{
    return print::IsValid(session) ? &session->port : nullptr;
}

uint16_t WINAPI VevGetPrintApiVersion(VEV_PRINT_API_VERSION* version)
{
    constexpr VEV_PRINT_API_VERSION kVersion{.major = 5, .minor = 700, .build = 5, .buildTime = 887153933};
    if (version)
        *version = kVersion;
    return kVersion.build;
}

void WINAPI VevPrintDone(void) {}
