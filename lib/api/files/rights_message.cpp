/*
 * Builds the messages about access rights, sends them through the redirector and takes the answers
 * apart. The Add methods append to `m_bytes` in the order of the calls, and Encode later puts the
 * header, the words and the byte count before them. Send provides a buffer for the longest answer
 * allowed, and Decode checks that answer and splits it into words and bytes. Numbers of two bytes
 * go through PutWord and TakeWord, low byte first.
 */
#include "lib/api/files/rights_message.h"

#include "lib/api/transport/redirector.h"
#include "orvex/files.h"

#include <algorithm>

namespace api {
namespace {

/// The protocol's mark and the one command under which every operation travels.
constexpr uint8_t kPreamble[] = {0xFF, 'S', 'M', 'B', 0xFF};
constexpr size_t kOperationAt = 6;
constexpr size_t kHeaderSize = 32;
/// With the word count and the byte count.
constexpr size_t kEmptyMessageSize = kHeaderSize + 3;

constexpr uint8_t kBlockItem = 0x01;
constexpr uint8_t kTextItem = 0x04;

void PutWord(wire::Bytes& bytes, uint16_t word)
{
    bytes.insert(bytes.end(), {static_cast<uint8_t>(word), static_cast<uint8_t>(word >> 8)});
}

uint16_t TakeWord(wire::Reader& reader)
{
    // Read in a statement of its own, because the operands of | may be evaluated in either order
    // and the bytes would then change places.
    const auto low = reader.Read<uint8_t>();
    return low | reader.Read<uint8_t>() << 8;
}

// `message` must hold at least kEmptyMessageSize bytes, as Send's buffer does. An error in the
// header ends the decoding before the words are looked at.
Status Decode(wire::ByteView message, size_t expectedWords, RightsReply& reply)
{
    wire::Reader header(message.first(kHeaderSize));
    if (!std::ranges::equal(header.TakeBytes(sizeof kPreamble), kPreamble))
        return VEV_RIGHTS_BAD_REPLY;
    TakeWord(header); // the error's class, and a reserved byte
    if (const Status error = TakeWord(header))
        return error;

    wire::Reader body(message.subspan(kHeaderSize));
    if (body.Read<uint8_t>() != expectedWords)
        return VEV_RIGHTS_BAD_REPLY;
    reply.words.resize(expectedWords);
    std::ranges::generate(reply.words, [&] { return TakeWord(body); });
    const size_t announced = TakeWord(body);
    // A count larger than the buffer is cut to what is there, so `reply.bytes` never exceeds the
    // `replyBytes` given to Send.
    const wire::ByteView bytes = body.TakeBytes(std::min(announced, body.Remaining()));
    reply.bytes.assign(bytes.begin(), bytes.end());
    return VEV_OK;
}

} // namespace

// The view points into `bytes` and is valid only while the reply lives unchanged.
std::optional<wire::ByteView> RightsReply::Block() const
{
    wire::Reader reader(bytes);
    if (reader.Read<uint8_t>() != kBlockItem)
        return std::nullopt;
    const wire::ByteView block = reader.TakeBytes(TakeWord(reader));
    return reader.Ok() ? std::optional(block) : std::nullopt;
}

RightsMessage& RightsMessage::AddText(std::string_view text)
{
    // The mark, the characters and a zero: "AB" becomes 04 41 42 00.
    m_bytes.push_back(kTextItem);
    m_bytes.insert(m_bytes.end(), text.begin(), text.end());
    m_bytes.push_back(0);
    return *this;
}

RightsMessage& RightsMessage::AddBlock(wire::ByteView block)
{
    m_bytes.push_back(kBlockItem);
    // The length has 16 bits, so a block must stay below 65536 bytes.
    PutWord(m_bytes, block.size());
    m_bytes.insert(m_bytes.end(), block.begin(), block.end());
    return *this;
}

RightsMessage& RightsMessage::AddNumber(uint16_t number)
{
    PutWord(m_bytes, number);
    return *this;
}

Status RightsMessage::Send(uint8_t drive, size_t replyWords, size_t replyBytes, RightsReply& reply) const
{
    const wire::Bytes message = Encode();
    // Filled with zeros, so an answer that the redirector did not write fails on the protocol's
    // mark. A list reply of up to 538 bytes gets 35 + 538 = 573.
    wire::Bytes answer(kEmptyMessageSize + replyWords * sizeof(uint16_t) + replyBytes);
    VEV_RDR_REQUEST request{};
    request.TolCmd = VEV_RDR_ACCESS_RIGHTS;
    request.rights.drive = drive;
    request.rights.request = message.data();
    request.rights.requestLength = message.size();
    request.rights.reply = answer.data();
    request.rights.replySize = answer.size();
    if (const Status status = CallRedirector(request))
        return status;
    if (request.rights.status != VEV_OK)
        return request.rights.status;
    return Decode(answer, replyWords, reply);
}

Status RightsMessage::Send(uint8_t drive) const
{
    RightsReply reply;
    return Send(drive, 0, 0, reply);
}

wire::Bytes RightsMessage::Encode() const
{
    wire::Bytes message(kHeaderSize);
    std::ranges::copy(kPreamble, message.begin());
    message[kOperationAt] = static_cast<uint8_t>(m_operation);
    // Counts words, not bytes. A message with one word and the text "\A" has 32 + 1 + 2 + 2 + 4 =
    // 41 bytes.
    message.push_back(m_words.size());
    for (const uint16_t word : m_words)
        PutWord(message, word);
    PutWord(message, m_bytes.size());
    message.insert(message.end(), m_bytes.begin(), m_bytes.end());
    return message;
}

} // namespace api
