#include "lab/server/mail/message.h"

#include "lab/server/message.h"
#include "orvex/mail.h"
#include "platform/base/strings.h"

namespace lab::mail {
namespace {

constexpr const char* kRecipientTextFields[] = {"-8S0009", "-8S000A", "$8S000B"};
constexpr const char* kRecipientValueFields[] = {"$=M0011", "$=M0012", "$=M0013"};
/// Two numbers precede the name in a recipient value.
constexpr size_t kRecipientNameAt = 16;

} // namespace

std::string Message::Value(const std::string& code) const
{
    const auto field = fields.find(code);
    return field == fields.end() || field->second.empty() ? "" : field->second.begin()->second.encoded;
}

void Message::SetValue(const std::string& code, std::string encoded)
{
    fields[code] = {{1, {static_cast<uint16_t>(code.at(1)), std::move(encoded)}}};
}

std::vector<std::string> Message::Recipients(RecipientKind kind) const
{
    const auto values = fields.find(kRecipientValueFields[kind]);
    if (values == fields.end())
        return SplitRecipients(Text(kRecipientTextFields[kind]));
    std::vector<std::string> names;
    for (const auto& [index, value] : values->second) {
        if (value.encoded.size() > kRecipientNameAt)
            names.emplace_back(&value.encoded[kRecipientNameAt]);
    }
    return names;
}

void Message::SetRecipients(RecipientKind kind, const std::string& text)
{
    SetText(kRecipientTextFields[kind], text);
    auto& values = fields[kRecipientValueFields[kind]] = {};
    for (const std::string& name : SplitRecipients(text))
        values.emplace(values.size() + 1,
                       FieldValue{VEV_MAIL_TYPE_RECIPIENT, std::string(kRecipientNameAt, '0') + name + '\0'});
    if (!legacyTexts.empty())
        legacyTexts[kind] = text;
}

uint32_t Message::Size() const
{
    size_t size = 0;
    for (const auto& [suffix, bytes] : parts)
        size += bytes.size();
    return size;
}

std::vector<std::string> SplitRecipients(const std::string& text)
{
    std::vector<std::string> names(1);
    bool quoted = false;
    int depth = 0;
    for (const char c : text) {
        quoted ^= c == '"' && depth == 0;
        depth += (c == '[') - (c == ']');
        if (c == ',' && !quoted && depth == 0)
            names.emplace_back();
        else
            names.back() += c;
    }
    std::erase(names, "");
    return names;
}

uint32_t ParseHex(std::string_view digits)
{
    const auto number = base::ParseUnsigned(digits, 16);
    if (!number)
        Fail(VEV_MAIL_BAD_PARAMETER);
    return *number;
}

void PutPiece(std::string& whole, uint16_t position, size_t pieceSize, const std::string& piece)
{
    if (piece.size() > pieceSize || position * pieceSize > whole.size())
        Fail(VEV_MAIL_BAD_PARAMETER);
    whole.resize(position * pieceSize);
    whole += piece;
}

} // namespace lab::mail
