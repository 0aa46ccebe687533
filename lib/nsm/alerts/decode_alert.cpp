#include "lib/nsm/alerts/alert_service.h"
#include "lib/nsm/alerts/alert_text.h"
#include "lib/nsm/answer.h"
#include "lib/nsm/message_file.h"

namespace nsm {
namespace {

constexpr rpc::Procedure kGetMessage{kAlertService, 4, 75_ticks};
constexpr size_t kMessageSize = 256;

size_t ParameterCount(const VEV_ALERT_KEY& key)
{
    return key.second >> 28 & 0x7;
}

uint16_t ParameterType(const VEV_ALERT_KEY& key, size_t index)
{
    return key.second >> (22 - 2 * index) & 0x3;
}

/// Unlike the rest of the alert, the parameters are in the sender's byte order.
size_t TakeSize(wire::Reader& block, uint16_t type)
{
    if (type == VEV_ALERT_U16)
        return sizeof(uint16_t);
    if (type == VEV_ALERT_U32)
        return sizeof(uint32_t);
    return __builtin_bswap32(block.Read<uint32_t>());
}

bool Unpack(wire::ByteView alert, VEV_DECODED_ALERT& record, std::vector<AlertParameter>& parameters)
{
    wire::Reader reader(alert);
    reader(record.key, record.opaque);
    wire::Reader block(reader.TakeBytes(reader.Read<uint16_t>()));
    for (size_t i = 0; i < ParameterCount(record.key); ++i) {
        const uint16_t type = ParameterType(record.key, i);
        parameters.push_back({type, block.TakeBytes(TakeSize(block, type))});
    }
    return reader.Ok() && reader.Remaining() == 0 && block.Ok();
}

Status FetchMessage(const VEV_PORT& server, const VEV_ALERT_KEY& key, std::string& message)
{
    Wording wording;
    if (const Status status = CallAgent(
            server, kGetMessage, rpc::In(kFirstProtocol, key, WorkstationLocation()),
            rpc::Out(wire::Unused{4}, wording.locale, wording.messageFile, wire::Text(message, kMessageSize))))
        return status;
    if (!wording.locale.empty())
        return VEV_OK;
    const Lookup result = TranslateKey(wording.messageFile, message, kMessageSize);
    if (result == Lookup::NoFile)
        return VEV_ALERT_NO_MESSAGE_FILE;
    return result == Lookup::Found ? VEV_OK : VEV_ALERT_NO_TEXT;
}

Status GiveAlert(const Answer& answer, VEV_DECODED_ALERT& record, std::span<const AlertParameter> parameters)
{
    size_t end = sizeof record;
    for (const auto& [type, content] : parameters) {
        record.parameters[record.parameterCount++] = {type, answer.At(end)};
        if (type == VEV_ALERT_TEXT) {
            answer.Write(end, static_cast<uint32_t>(content.size()));
            end += sizeof(uint32_t);
        }
        answer.WriteBytes(end, content.data(), content.size());
        end += Aligned(content.size());
    }
    if (const Status status = answer.Need(end))
        return status;
    answer.Write(0, record);
    return VEV_OK;
}

Status DecodeAlert(const VEV_NSM_SERVER* server, wire::ByteView alert, bool formatText, const Answer& answer)
{
    VEV_PORT agent;
    if (const Status status = FindAgent(server, agent))
        return status;
    VEV_DECODED_ALERT record{};
    std::vector<AlertParameter> parameters;
    if (!Unpack(alert, record, parameters))
        return VEV_ALERT_BAD_LENGTH;

    if (formatText) {
        std::string message;
        if (const Status status = FetchMessage(agent, record.key, message))
            return status;
        base::CopyText(record.text, FormatAlertText(message, parameters));
        record.textLength = base::TextIn(record.text).size();
    }
    return GiveAlert(answer, record, parameters);
}

} // namespace
} // namespace nsm

VEV_STATUS WINAPI VevDecodeAlert(const uint32_t* level, const VEV_NSM_SERVER* server, const void* alert,
                                 uint16_t alertLength, void* buffer, uint16_t size, uint16_t* needed,
                                 uint16_t formatText)
{
    if (!nsm::IsOnlyLevel(level))
        return VEV_NSM_BAD_LEVEL;
    if (!alert || !needed)
        return VEV_BAD_ARGUMENT;
    return Guarded([&] {
        // A copy, because the answer may be written over the alert.
        const auto* bytes = static_cast<const uint8_t*>(alert);
        return nsm::DecodeAlert(server, wire::Bytes(bytes, bytes + alertLength), formatText,
                                nsm::Answer(buffer, size, *needed));
    });
}
