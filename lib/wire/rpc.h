// The client stub of every remote procedure:
//
//     constexpr rpc::Procedure kTestMembership{kDirectory, 9, 300_ticks};
//     return rpc::Call(port, kTestMembership, rpc::In(session, list, member), rpc::Out(answer));
//
// codec.h and fields.h say what a field can be.
#pragma once

#include "lib/wire/fields.h"
#include "lib/wire/status.h"
#include "platform/base/memory.h"

#include <tuple>

/// A time in the network's ticks of 200 milliseconds.
enum class Ticks : int32_t {
};

consteval Ticks operator""_ticks(unsigned long long count)
{
    return static_cast<Ticks>(count);
}

namespace rpc {

struct Interface {
    uint16_t id;
    uint16_t version = 1;
};

struct Procedure {
    Interface owner;
    uint16_t number;
    Ticks timeout;
};

/// The time-out of a procedure that the service never answers.
constexpr Ticks kNoReply{0};

/// The fields of a request. They are referred to, not copied: use the result within the same expression.
template <typename... Field>
auto In(const Field&... fields)
{
    return [fields = std::tie(fields...)](wire::Writer& writer) { std::apply(writer, fields); };
}

/// The fields of a reply, likewise.
template <typename... Field>
auto Out(Field&&... fields)
{
    return [fields = std::tie(fields...)](wire::Reader& reader) { std::apply(reader, fields); };
}

namespace detail {

struct Reply {
    base::MallocPtr<uint8_t> buffer;
    wire::ByteView data;
};

wire::Writer StartRequest();
Status Exchange(const VEV_PORT& port, const Procedure& procedure, wire::Writer& request, Reply& reply);

} // namespace detail

/// Sends one request and reads its reply. Returns the transport's or the service's status, VEV_NO_MEMORY, or
/// VEV_BAD_MESSAGE when a field cannot be packed or the reply is too short. After a failure the reply fields may be
/// partly filled.
template <typename Request, typename Answer>
Status Call(const VEV_PORT& port, const Procedure& procedure, const Request& in, const Answer& out) noexcept
{
    return Guarded([&] {
        wire::Writer writer = detail::StartRequest();
        in(writer);
        detail::Reply reply;
        if (const Status status = detail::Exchange(port, procedure, writer, reply))
            return status;
        wire::Reader reader(reply.data);
        out(reader);
        return reader.Ok() ? VEV_OK : VEV_BAD_MESSAGE;
    });
}

/// A procedure whose reply is its status alone.
template <typename Request>
Status Call(const VEV_PORT& port, const Procedure& procedure, const Request& in) noexcept
{
    return Call(port, procedure, in, Out());
}

} // namespace rpc
