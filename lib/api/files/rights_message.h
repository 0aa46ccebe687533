// The messages in which the redirector carries access rights to a drive's file service. They have the layout of a
// server message block and are little-endian, unlike everything else on the network.
#pragma once

#include "lib/wire/codec.h"
#include "lib/wire/status.h"

#include <optional>

namespace api {

enum class RightsOperation : uint8_t {
    ReadOldList = 1,
    WriteOldList = 2,
    ReadList = 3,
    WriteList = 4,
    MatchUser = 6,
    CopyList = 7,
};

struct RightsReply {
    std::vector<uint16_t> words;
    wire::Bytes bytes;

    /// The content of the block item with which the bytes start, if it lies within them.
    std::optional<wire::ByteView> Block() const;
};

class RightsMessage {
public:
    explicit RightsMessage(RightsOperation operation, std::vector<uint16_t> words = {})
        : m_operation(operation), m_words(std::move(words))
    {
    }

    RightsMessage& AddText(std::string_view text);
    RightsMessage& AddBlock(wire::ByteView block);
    /// Two bytes that are no item of their own.
    RightsMessage& AddNumber(uint16_t number);

    /// The reply must have `replyWords` words, and may have up to `replyBytes` bytes.
    Status Send(uint8_t drive, size_t replyWords, size_t replyBytes, RightsReply& reply) const;
    /// For an operation that is answered with a status alone.
    Status Send(uint8_t drive) const;

private:
    wire::Bytes Encode() const;

    RightsOperation m_operation;
    std::vector<uint16_t> m_words;
    wire::Bytes m_bytes;
};

} // namespace api
