#include "lab/server/mail/legacy_form.h"

#include "lab/server/message.h"
#include "orvex/mail.h"
#include "platform/base/strings.h"

#include <cinttypes>

namespace lab::mail {
namespace {

/// The first three texts are the recipient lists.
enum TextNumber {
    kOriginator = 3,
    kFrom,
    kSubject,
    kStamps = 7,
    kDate,
    kVersion,
    kPartNames = 11,
    kMarker,
    kCertify,
    kPriority = 16,
    kTime,
    kZoneAndParts = 19,
    kTextPartValue,
    kMode,
    kId = 23,
    kTextCount,
};

using Texts = std::vector<std::string>;

constexpr std::pair<TextNumber, const char*> kPlainTexts[] = {
    {kOriginator, kOriginatorField}, {kFrom, kFromField}, {kSubject, kSubjectField}, {kDate, kDateField}};
constexpr char kEscape = '\xFF';

struct Stamp {
    uint32_t time;
    int offset;
    std::string zone;

    explicit Stamp(const std::string& encoded)
        : time(ParseHex(encoded.substr(0, 8))), offset(static_cast<int16_t>(ParseHex(encoded.substr(8, 4)))),
          zone(encoded.substr(12).c_str())
    {
    }
};

/// As many whole names as a text takes.
std::string JoinedRecipients(const Message& message, RecipientKind kind)
{
    constexpr size_t kLongest = 999;
    const std::string text = base::Join(message.Recipients(kind), ",");
    return text.size() > kLongest ? text.substr(0, text.rfind(',', kLongest)) : text;
}

std::string StampList(const Message& message)
{
    std::string stamps;
    char count = 0;
    for (const auto& [code, field] : {std::pair{4, kSecondStampField}, {5, kFirstStampField}}) {
        if (message.Value(field).empty())
            continue;
        const Stamp stamp(message.Value(field));
        stamps += base::Format("%02d%05d%3s%010" PRIu32, code, stamp.offset, stamp.zone.c_str(), stamp.time);
        ++count;
    }
    return count ? count + stamps : "";
}

/// A descriptor is 12 digits of number and values, 10 attribute bytes, and the name.
std::string PartRun(const std::string& descriptor)
{
    std::string run{'?', static_cast<char>(ParseHex(descriptor.substr(0, 4)))};
    for (const size_t digits : {6, 4, 10, 8}) {
        const auto byte = static_cast<char>(ParseHex(descriptor.substr(digits, 2)));
        run += byte ? byte : kEscape;
    }
    // Rows of one are as valid as longer ones.
    for (const char attribute : descriptor.substr(12, 10))
        run += attribute == 0 ? std::string{kEscape, 1} : std::string(attribute == kEscape ? 2 : 1, attribute);
    run[0] = static_cast<char>(run.size());
    return run;
}

void AddParts(const Message& message, Texts& texts)
{
    constexpr size_t kNameAt = 22;
    const auto parts = message.fields.find(kPartsField);
    if (parts == message.fields.end())
        return;
    for (const auto& [index, value] : parts->second) {
        const std::string& descriptor = value.encoded;
        if (index == 1) {
            const char low[] = {static_cast<char>(ParseHex(descriptor.substr(6, 2))), '\0'};
            texts[kTextPartValue] = low;
            continue;
        }
        texts[kPartNames].append(index > 2 ? "," : "").append(descriptor.substr(kNameAt).c_str());
        texts[kZoneAndParts] += PartRun(descriptor);
    }
}

Texts TextsFromFields(const Message& message)
{
    const auto valueOr = [&](const char* field, const char* otherwise) {
        return message.Value(field).empty() ? otherwise : message.Value(field);
    };
    Texts texts(kTextCount);
    for (const RecipientKind kind : kRecipientKinds)
        texts[kind] = JoinedRecipients(message, kind);
    for (const auto& [number, field] : kPlainTexts)
        texts[number] = message.Text(field);
    texts[kStamps] = StampList(message);
    texts[kVersion] = "1";
    texts[kMarker] = valueOr(kStateField, "2");
    texts[kCertify] = valueOr(kCertifyField, "N");
    texts[kPriority] = valueOr(kPriorityField, "3");
    texts[kMode] = valueOr(kModeField, "M");

    Stamp sent(valueOr(kTimeField, "00000000F000"));
    sent.zone.resize(3, kEscape);
    texts[kTime] = std::to_string(sent.time);
    texts[kZoneAndParts] = base::Format("%+05d", sent.offset) + sent.zone;
    AddParts(message, texts);
    return texts;
}

} // namespace

void StoreLegacyForm(Message& message, const std::string& texts)
{
    // Nothing follows the last terminator.
    const std::vector<std::string_view> split = base::Split(texts, '\0');
    if (split.size() != kTextCount + 1 || !split.back().empty())
        Fail(VEV_MAIL_BAD_PARAMETER);
    message.legacyTexts.assign(split.begin(), split.end() - 1);
    for (const RecipientKind kind : kRecipientKinds)
        message.SetRecipients(kind, std::string(split[kind]));
    for (const auto& [number, field] : kPlainTexts)
        message.SetText(field, message.legacyTexts[number]);
}

std::string LegacyFormOf(const Message& message)
{
    Texts texts = message.legacyTexts.empty() ? TextsFromFields(message) : message.legacyTexts;
    texts[kId] = message.id;
    return base::Join(texts, {"", 1}) + '\0';
}

} // namespace lab::mail
