#include "lib/mail/fields/field_stream.h"

#include "lib/mail/fields/hex_reader.h"
#include "orvex/mail.h"

namespace mail {
namespace {

constexpr unsigned kStreamVersion = 2;
constexpr size_t kHeaderSize = 100;
constexpr size_t kRoomForItems = VEV_MAIL_LARGE_PIECE_SIZE - kHeaderSize;

std::string Encode(const FieldItem& item)
{
    const std::string body =
        "00" + item.code + '\0' + base::Format("0000%04X%04X%04X", item.index, item.operation, item.type) + item.value;
    return base::Format("%08zX", body.size()) + body;
}

bool Parse(HexReader body, FieldItem& item)
{
    body.Number<uint8_t>();
    item.code = body.TakeText();
    body.Number<uint16_t>();
    item.index = body.Number<uint16_t>();
    item.operation = body.Number<uint16_t>();
    item.type = body.Number<uint16_t>();
    item.value = body.TakeRest();
    return body.Ok();
}

} // namespace

bool FieldStream::CanCarry(const FieldItem& item)
{
    return FieldStream().TryAdd(item);
}

bool FieldStream::TryAdd(const FieldItem& item)
{
    const std::string encoded = Encode(item);
    if (m_items.size() + encoded.size() > kRoomForItems)
        return false;
    m_items += encoded;
    ++m_count;
    return true;
}

std::string FieldStream::Encoded() const
{
    std::string header = base::Format("%02X%04X", kStreamVersion, m_count);
    header.resize(kHeaderSize);
    return header + m_items;
}

Status ParseFieldStream(std::string_view stream, FieldItems& items)
{
    HexReader reader(stream);
    HexReader header(reader.Take(kHeaderSize));
    header.Number<uint8_t>();
    for (auto count = header.Number<uint16_t>(); count > 0; --count) {
        if (!Parse(HexReader(reader.Take(reader.Number<uint32_t>())), items.emplace_back()))
            return VEV_BAD_MESSAGE;
    }
    return header.Ok() ? VEV_OK : VEV_BAD_MESSAGE;
}

} // namespace mail
