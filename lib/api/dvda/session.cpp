#include "lib/api/dvda/session.h"

#include "lib/api/dvda/greeting.h"
#include "lib/wire/port.h"
#include "orvex/login.h"
#include "orvex/messages.h"
#include "platform/base/handle.h"

namespace api {
namespace {

// The query service numbers character sets in its own way.
constexpr uint8_t kAsciiOption = 3;
constexpr uint8_t kPcOption = 4;
constexpr uint8_t kUnconvertedOption = 5;
/// From this revision on a service keeps its names in Latin-1.
constexpr uint32_t kLatin1Revision = 55028;

struct Reach {
    Ticks timeout;
    uint8_t hops;
};

constexpr Reach kDirectReach{25_ticks, 15};
constexpr Reach kSearchReaches[] = {{5_ticks, 1}, {20_ticks, 2}};

Greeting GreetingWithin(const Reach& reach)
{
    Greeting greeting;
    greeting.timeout = reach.timeout;
    greeting.hops = reach.hops;
    return greeting;
}

/// Never looks for another service: changes must not go to one that the caller did not name.
Status GreetAt(const VEV_PORT& port)
{
    const bool native = PrefersNativeProtocol();
    if (native && !VevIsClientRunning(0))
        return VEV_OK;
    Greeting greeting = GreetingWithin(kDirectReach);
    greeting.port = native ? wire::WithNumber(port, kDvdaGreetingPort) : port;
    return Greet(greeting);
}

Status FindService(VEV_PORT& port)
{
    Status status = VEV_OK;
    for (const Reach& reach : kSearchReaches) {
        Greeting greeting = GreetingWithin(reach);
        greeting.search = true;
        status = Greet(greeting);
        if (status == VEV_OK)
            return VevGetRpcPort(greeting.name.c_str(), &port, nullptr);
    }
    return status;
}

Status Start(const VEV_PORT* service, DvdaSession& session)
{
    if (Name user; const Status status = ReadUserName(user))
        return status;
    if (const Status status = VevGetNonce(&session.nonce))
        return status;

    VEV_PORT port = service ? *service : wire::kNullPort;
    if (const Status status = port == wire::kNullPort ? FindService(port) : GreetAt(port))
        return status;
    session.queryPort = port;
    const bool ownChangePort = PrefersNativeProtocol() && VevIsClientRunning(0);
    session.changePort = ownChangePort ? wire::WithNumber(port, kDvdaChangePort) : port;
    session.option = kUnconvertedOption;
    session.revision = kLatin1Revision;
    return VEV_OK;
}

using LockedMemory = base::Handle<HGLOBAL, GlobalUnlock>;

} // namespace

uint16_t DvdaSession::CharacterSet() const
{
    if (revision >= kLatin1Revision && option == kAsciiOption)
        return VEV_CHARSET_ASCII;
    return revision >= kLatin1Revision && option == kPcOption ? VEV_CHARSET_PC : VEV_CHARSET_RAW;
}

Status ReadDvdaSession(VEV_DVDA_SESSION handle, DvdaSession& session)
{
    const void* block = handle && GlobalSize(handle) >= sizeof session ? GlobalLock(handle) : nullptr;
    if (!block)
        return VEV_NO_MEMORY;
    const LockedMemory locked(handle);
    std::memcpy(&session, block, sizeof session);
    return CheckSameLogin(session.nonce);
}

Status CheckSameLogin(const VEV_NONCE& nonce)
{
    VEV_NONCE current{};
    const Status status = VevGetNonce(&current);
    if (status != VEV_OK && status != VEV_NOT_LOGGED_IN)
        return status;
    return status == VEV_OK && std::memcmp(&current, &nonce, sizeof nonce) == 0 ? VEV_OK : VEV_DVDA_OTHER_LOGIN;
}

Status ReadUserName(Name& user)
{
    return VevGetUserName(user.data()) != VEV_OK || user.empty() ? VEV_NOBODY_TO_LOG_OUT : VEV_OK;
}

Location WorkstationLocation()
{
    Location location;
    return VevGetIntlLoc(location.data()) == VEV_OK ? location : Location("USA");
}

} // namespace api

VEV_STATUS WINAPI VevStartDvdaSession(const VEV_PORT* service, VEV_DVDA_SESSION* session)
{
    if (!session)
        return VEV_BAD_ARGUMENT;
    *session = nullptr;
    base::GlobalMemory memory(GlobalAlloc(GHND, sizeof(api::DvdaSession)));
    auto* block = memory ? static_cast<api::DvdaSession*>(GlobalLock(memory.Get())) : nullptr;
    if (!block)
        return VEV_NO_MEMORY;
    if (const api::LockedMemory locked(memory.Get()); const Status status = api::Start(service, *block))
        return status;
    *session = memory.Release();
    return VEV_OK;
}

VEV_STATUS WINAPI VevEndDvdaSession(VEV_DVDA_SESSION session)
{
    const base::GlobalMemory freed(session);
    return VEV_OK;
}
