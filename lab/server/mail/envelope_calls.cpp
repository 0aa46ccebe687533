// Envelopes as field streams, and the pieces of their legacy form.
#include "lab/server/mail/legacy_form.h"
#include "lab/server/mail/mail_call.h"
#include "platform/base/strings.h"

#include <utility>

namespace lab::mail {
namespace {

constexpr size_t kStreamHeaderSize = 100;
constexpr uint32_t kStreamVersion = 2;

std::string_view TakeFrom(std::string_view& rest, size_t size)
{
    if (size > rest.size())
        Fail(VEV_MAIL_BAD_PARAMETER);
    return std::exchange(rest, rest.substr(size)).substr(0, size);
}

uint32_t TakeHex(std::string_view& rest, size_t digits)
{
    return ParseHex(TakeFrom(rest, digits));
}

void ApplyItem(std::string_view item, Message& message)
{
    TakeHex(item, 2);
    const std::string code(TakeFrom(item, item.find('\0')));
    TakeFrom(item, 1);
    TakeHex(item, 4);
    const uint16_t index = TakeHex(item, 4);
    const uint16_t operation = TakeHex(item, 4);
    const uint16_t type = TakeHex(item, 4);
    if (operation == VEV_MAIL_CLEAR_FIELD)
        message.fields[code].clear();
    else
        message.fields[code][std::max<uint16_t>(index, 1)] = {type, std::string(item)};
}

void ApplyStream(std::string_view stream, Message& message)
{
    std::string_view header = TakeFrom(stream, kStreamHeaderSize);
    if (TakeHex(header, 2) != kStreamVersion)
        Fail(VEV_MAIL_BAD_PARAMETER);
    for (uint32_t count = TakeHex(header, 4); count > 0; --count) {
        const size_t length = TakeHex(stream, 8);
        ApplyItem(TakeFrom(stream, length), message);
    }
    if (!stream.empty())
        Fail(VEV_MAIL_BAD_PARAMETER);
}

void NewId(MailCall& call)
{
    call.out.Text(call.mail.NewId());
}

void StoreFields(MailCall& call)
{
    constexpr uint16_t kChangeStoredMessage = 2;
    Folder& folder = call.TakeFolder();
    const std::string id = call.in.Text();
    const std::string stream = call.TakeCounted();
    const uint16_t continuation = call.in.U16();
    call.in.U32();
    Message& message = call.in.U16() == kChangeStoredMessage ? folder.MessageNamed(id) : folder.Draft(id);
    if (stream.size() > VEV_MAIL_LARGE_PIECE_SIZE)
        Fail(VEV_MAIL_DATA_TOO_LONG);
    ApplyStream(stream, message);
    call.out.Text(id).U16(continuation);
}

/// Index 0 asks for all values. Whatever is missing is answered by one item without a value.
std::map<uint16_t, FieldValue> ValuesAskedFor(const Message& message, const std::string& code, uint16_t index)
{
    std::map<uint16_t, FieldValue> values;
    if (const auto field = message.fields.find(code); field != message.fields.end())
        values = field->second;
    std::erase_if(values, [&](const auto& value) { return index != 0 && value.first != index; });
    if (values.empty())
        values[index] = {VEV_MAIL_TYPE_NONE};
    return values;
}

void ReadFields(MailCall& call)
{
    const Message& message = call.TakeMessage();
    std::string items;
    unsigned count = 0;
    for (uint16_t requests = call.in.U16(); requests > 0; --requests) {
        const std::string code = call.in.Text();
        call.in.Raw(10);
        for (const auto& [index, value] : ValuesAskedFor(message, code, call.in.U16())) {
            const std::string item =
                "00" + code + '\0' + base::Format("0000%04X0000%04X", index, value.type) + value.encoded;
            items += base::Format("%08zX", item.size()) + item;
            ++count;
        }
    }
    std::string header = base::Format("%02X%04X", kStreamVersion, count);
    header.resize(kStreamHeaderSize);
    call.PutPieceOf(header + items, call.in.U16(), VEV_MAIL_LARGE_PIECE_SIZE);
}

void ListFields(MailCall& call)
{
    auto fields = call.TakeMessage().fields;
    std::erase_if(fields, [](const auto& field) { return field.second.empty(); });
    const uint16_t start = call.in.U16();
    const uint16_t count = call.PutPage(fields, start, call.in.U16(), [&](const auto& field) {
        const FieldValue& first = field.second.begin()->second;
        call.out.Text(field.first).U32(first.type).U32(field.second.size()).U32(first.encoded.size());
    });
    call.out.U16(fields.size()).U16(count);
}

void StoreLegacyPiece(MailCall& call)
{
    Folder& folder = call.TakeFolder();
    Message& message = folder.Draft(call.in.Text());
    const std::string piece = call.TakeCounted();
    const uint16_t position = call.in.U16();
    PutPiece(message.incoming, position, VEV_MAIL_PIECE_SIZE, piece);
    call.out.Text(message.id).U16(position + 1);
}

void ReadLegacyPiece(MailCall& call)
{
    const std::string texts = LegacyFormOf(call.TakeMessage());
    call.PutPieceOf(texts, call.in.U16(), VEV_MAIL_PIECE_SIZE);
}

} // namespace

void ServeEnvelopes(Procedures procedures)
{
    procedures.Serve(kOlderInterface, 30, kEver, NewId);
    procedures.Serve(kOlderInterface, 13, kEver, StoreLegacyPiece);
    procedures.Serve(kMailInterface, 7, kEver, ReadLegacyPiece);
    procedures.Serve(kMailInterface, 51, 7, StoreFields);
    procedures.Serve(kMailInterface, 54, 7, ReadFields);
    procedures.Serve(kMailInterface, 68, 7, ListFields);
}

} // namespace lab::mail
