// How a remote procedure runs on a directory session.
#pragma once

#include "lib/api/directory/caller_text.h"
#include "lib/wire/outcome.h"
#include "lib/wire/rpc.h"

namespace api {

constexpr rpc::Interface kDirectory{15};

/// A new session cannot go on with what the lost one began, so only the first request of a sequence may be repeated.
enum class Retry : bool {
    Never,
    Once,
};

constexpr Retry RetryIf(bool firstRequest)
{
    return firstRequest ? Retry::Once : Retry::Never;
}

/// The process's implicit session. A thread with task variables may act for another user, and has one of its own.
VEV_DV_SESS& ImplicitSession();

// Threads share a session, so a request works on a copy, whose port and id stay together.

/// Opens the session unless it is open, and copies it.
Status EnsureOpen(VEV_DV_SESS& session, VEV_DV_SESS* copy = nullptr);
/// Ends the session from which `copy` was made, unless another thread has ended or replaced it since.
Status EndUnlessReplaced(VEV_DV_SESS& session, const VEV_DV_SESS& copy);
bool MeansLostSession(Status status);

/// Runs `stub(const VEV_DV_SESS&)` on the open session, and once more on a new one when the first turns out lost. When
/// an outage stops the repetition, the first status is what tells whether the request may have been carried out.
template <typename Stub>
Status VevDvCall(Retry retry, VEV_DV_SESS* session, const Stub& stub)
{
    if (!session)
        return VEV_DV_NO_SESSION;
    for (Status first = VEV_OK;;) {
        VEV_DV_SESS open;
        if (const Status status = EnsureOpen(*session, &open))
            return wire::MayBeDone(first) ? first : status;
        const Status status = stub(open);
        if (MeansLostSession(status))
            EndUnlessReplaced(*session, open);
        if (first)
            return wire::MayBeDone(first) && wire::IsOutage(status) ? first : status;
        if (!MeansLostSession(status))
            return status;
        if (retry == Retry::Never)
            return VEV_DV_SESSION_LOST;
        first = status;
    }
}

/// rpc::Call through VevDvCall, with the session id in front of the request's fields.
template <typename Request, typename Answer = decltype(rpc::Out())>
Status CallDirectory(VEV_DV_SESS* session, const rpc::Procedure& procedure, const Request& in,
                     const Answer& out = rpc::Out(), Retry retry = Retry::Once)
{
    return VevDvCall(retry, session, [&](const VEV_DV_SESS& open) {
        return rpc::Call(open.port, procedure, rpc::In(open.id, in), out);
    });
}

/// CallDirectory for a change that the directory refuses to make twice. Only a request that went unanswered may have
/// made it all the same; `isMade(status)` then says whether the repeated one's failure means so.
template <typename Request, typename Check, typename Answer = decltype(rpc::Out())>
Status ChangeDirectory(VEV_DV_SESS* session, const rpc::Procedure& procedure, const Request& in, const Check& isMade,
                       const Answer& out = rpc::Out())
{
    bool unanswered = false;
    const Status status = VevDvCall(Retry::Once, session, [&](const VEV_DV_SESS& open) {
        const Status result = rpc::Call(open.port, procedure, rpc::In(open.id, in), out);
        unanswered |= wire::MayBeDone(result);
        return result;
    });
    return status && unanswered && isMade(status) ? VEV_OK : status;
}

/// The check for a change after which the directory can only give this one refusal.
constexpr auto MadeIf(Status refusal)
{
    return [refusal](Status status) { return status == refusal; };
}

/// Calls an export's twin on the implicit session: OnImplicitSession(VevDeleteSDvUser, name).
template <typename Function, typename... Argument>
Status OnImplicitSession(Function function, Argument... arguments)
{
    VEV_DV_SESS* session = nullptr;
    if (const Status status = VevGetImplicitDvSession(&session))
        return status;
    return function(session, arguments...);
}

/// A session that ends with its scope. Unless it is started, the first call opens it.
class TemporarySession {
public:
    explicit TemporarySession(uint16_t option = VEV_CHARSET_LATIN1) { VevInitDvSession(option, nullptr, &m_session); }
    TemporarySession(const TemporarySession&) = delete;
    TemporarySession& operator=(const TemporarySession&) = delete;
    ~TemporarySession();

    /// A call that loses the session opens it there again, and not where another directory would answer.
    Status StartAt(VEV_PORT port);
    VEV_DV_SESS* Get() { return &m_session; }

private:
    VEV_DV_SESS m_session;
};

/// Asks a directory service for its revision, which needs no session.
Status ProbeDirectoryRevision(const VEV_PORT& port, uint32_t& revision);

} // namespace api
