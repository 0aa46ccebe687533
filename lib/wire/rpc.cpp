#include "lib/wire/rpc.h"

#include "orvex/rpc.h"

namespace rpc::detail {

wire::Writer StartRequest()
{
    constexpr size_t kUsualRequestSize = 1500;
    wire::Writer request(kUsualRequestSize);
    request(wire::Unused{VEV_RPC_CALL_HEADER_SIZE});
    return request;
}

Status Exchange(const VEV_PORT& port, const Procedure& procedure, wire::Writer& request, Reply& reply)
{
    wire::Bytes& message = request.Written();
    const base::WipeOnExit mayHoldPassword(message.data(), message.size());
    if (!request.Ok() || message.size() > UINT16_MAX)
        return VEV_BAD_MESSAGE;
    auto copy = base::Allocate<uint8_t>(message.size());
    if (!copy)
        return VEV_NO_MEMORY;
    std::ranges::copy(message, copy.get());

    VEV_RPC_CONTEXT context{procedure.owner.id};
    uint8_t* buffer = copy.release();
    const Status status = _CallRemoteDg(&port, procedure.number, &buffer, &context, message.size(),
                                        static_cast<int32_t>(procedure.timeout), procedure.owner.version, 0);
    reply.buffer.reset(buffer);
    if (buffer)
        reply.data = wire::ByteView(buffer, context.replyLength).subspan(context.dataOffset);
    return status;
}

} // namespace rpc::detail
