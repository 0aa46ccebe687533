#include "lib/mail/envelope/legacy_texts.h"

#include "lib/mail/caller.h"
#include "lib/mail/envelope/legacy_parts.h"
#include "lib/mail/envelope/server_time.h"
#include "lib/mail/session/session.h"

#include <cinttypes>

namespace mail {
namespace {

enum TextNumber {
    kTo,
    kCc,
    kBcc,
    kOriginator,
    kFrom,
    kSubject,
    kStamps = 7,
    kDate,
    kVersion,
    kShortNote,
    kPartNames,
    kMarker,
    kCertify,
    kLongNote,
    kPriority = 16,
    kTimes,
    kZoneAndParts = 19,
    kTextPartValue,
    kMode,
    kId = 23,
    kTextCount,
};

using Texts = std::array<std::string, kTextCount>;

constexpr size_t kLongest[kTextCount] = {999, 999, 999, 79,  79, 63, 255,  255, 63, 4, 255, 599,
                                         4,   4,   511, 255, 1,  63, 1023, 511, 4,  1, 1,   13};
constexpr TextNumber kFreeTexts[] = {kTo,      kCc,   kBcc,       kOriginator, kFrom,
                                     kSubject, kDate, kShortNote, kPartNames,  kLongNote};

constexpr size_t kOffsetWidth = 5;
constexpr size_t kZoneNameWidth = 3;
constexpr size_t kZoneWidth = kOffsetWidth + kZoneNameWidth;
constexpr size_t kStampCodeWidth = 2;
constexpr size_t kStampWidth = 20;
constexpr int kFirstStampCode = 5;
constexpr int kSecondStampCode = 4;

/// The number that a text starts with; 0 when there is none.
int64_t Decimal(std::string_view text)
{
    return std::strtoll(std::string(text).c_str(), nullptr, 10);
}

std::string EncodeStamp(int code, const VEV_MAIL_TIME_STAMP& stamp)
{
    constexpr int kLowestOffsetThatFits = -9999;
    const int offset = stamp.zoneOffset < kLowestOffsetThatFits ? VEV_MAIL_UNKNOWN_ZONE : stamp.zoneOffset;
    return base::Format("%02d%05d%3.3s%010" PRIu32, code, offset, stamp.zoneName, stamp.time);
}

std::string EncodeStamps(const VEV_MAIL_ENVELOPE& record)
{
    std::string stamps;
    if (record.secondStamp.time != 0)
        stamps += EncodeStamp(kSecondStampCode, record.secondStamp);
    if (record.firstStamp.time != 0)
        stamps += EncodeStamp(kFirstStampCode, record.firstStamp);
    return stamps.empty() ? "" : static_cast<char>(stamps.size() / kStampWidth) + stamps;
}

void DecodeStamps(std::string_view text, VEV_MAIL_ENVELOPE& record)
{
    if (text.empty())
        return;
    size_t count = static_cast<uint8_t>(text.front());
    for (text.remove_prefix(1); count > 0 && text.size() >= kStampWidth; --count, text.remove_prefix(kStampWidth)) {
        const std::string_view fields = text.substr(kStampCodeWidth, kStampWidth - kStampCodeWidth);
        VEV_MAIL_TIME_STAMP stamp{static_cast<uint32_t>(Decimal(fields.substr(kZoneWidth))),
                                  static_cast<int16_t>(Decimal(fields.substr(0, kOffsetWidth)))};
        base::CopyText(stamp.zoneName, base::Trim(fields.substr(kOffsetWidth, kZoneNameWidth)));
        const int64_t code = Decimal(text.substr(0, kStampCodeWidth));
        if (code == kFirstStampCode)
            record.firstStamp = stamp;
        else if (code == kSecondStampCode)
            record.secondStamp = stamp;
    }
}

std::string EncodeZone(const VEV_MAIL_TIME_STAMP& stamp)
{
    constexpr int kMinutesPerDay = 24 * 60;
    const int offset = std::abs(stamp.zoneOffset) > kMinutesPerDay ? VEV_MAIL_UNKNOWN_ZONE : stamp.zoneOffset;
    std::string name(base::TextIn(stamp.zoneName));
    name.resize(kZoneNameWidth, kZeroInText);
    return base::Format("%+05d", offset) + name;
}

void DecodeZone(std::string_view text, VEV_MAIL_TIME_STAMP& stamp)
{
    if (text.size() < kZoneWidth) {
        stamp.zoneOffset = VEV_MAIL_UNKNOWN_ZONE;
        return;
    }
    stamp.zoneOffset = static_cast<int16_t>(Decimal(text.substr(0, kOffsetWidth)));
    const std::string_view name = text.substr(kOffsetWidth, kZoneNameWidth);
    base::CopyText(stamp.zoneName, name.substr(0, name.find(kZeroInText)));
}

void EncodeRecord(const VEV_MAIL_ENVELOPE& record, int16_t revision, Texts& texts)
{
    constexpr char kUsualPriority = '3';
    texts[kOriginator] = base::TextIn(record.originator);
    texts[kFrom] = base::TextIn(record.from);
    texts[kSubject] = base::TextIn(record.subject);
    if (revision >= since::kTimeStamps)
        texts[kStamps] = EncodeStamps(record);
    texts[kDate] = DateText(record.sent.time);
    texts[kVersion] = "1";
    texts[kShortNote] = base::TextIn(record.shortNote);
    texts[kMarker] = kStateComposed;
    texts[kCertify] = record.certify == 'Y' ? 'Y' : 'N';
    texts[kLongNote] = base::TextIn(record.longNote);
    texts[kPriority] = record.priority >= '0' && record.priority <= '9' ? record.priority : kUsualPriority;
    texts[kTimes] = std::to_string(static_cast<int32_t>(record.sent.time));
    texts[kMode] = record.marker == 'S' && record.mode == 'S' ? 'S' : 'M';
    texts[kId] = base::TextIn(record.id);
}

void DecodeRecord(const Texts& texts, int16_t revision, VEV_MAIL_ENVELOPE& record)
{
    record = {};
    base::CopyText(record.originator, texts[kOriginator]);
    base::CopyText(record.from, texts[kFrom]);
    base::CopyText(record.subject, texts[kSubject]);
    base::CopyText(record.shortNote, texts[kShortNote]);
    base::CopyText(record.longNote, texts[kLongNote]);
    // Of an empty text this is the terminator.
    record.marker = texts[kMarker][0];
    record.certify = texts[kCertify][0];
    record.priority = texts[kPriority][0];
    record.mode = texts[kMode][0];

    DecodeZone(texts[kZoneAndParts], record.sent);
    record.received = record.sent;
    record.sent.time = static_cast<uint32_t>(Decimal(texts[kTimes]));
    if (const size_t colon = texts[kTimes].find(':'); colon != std::string::npos)
        record.received.time = static_cast<uint32_t>(Decimal(texts[kTimes].substr(colon + 1)));
    if (revision >= since::kTimeStamps)
        DecodeStamps(texts[kStamps], record);
}

} // namespace

Status EncodeLegacyTexts(const VEV_MAIL_ENVELOPE& record, const Envelope& envelope, int16_t revision,
                         std::string& encoded)
{
    Texts texts;
    for (size_t list = 0; list < kRecipientListCount; ++list) {
        if (const Status status = JoinRecipients(envelope.recipients[list], texts[kTo + list]))
            return status;
    }
    if (texts[kTo].empty())
        return VEV_MAIL_NO_RECIPIENT;

    texts[kPartNames] = EncodePartNames(envelope.parts);
    // Cutting this text would drop attachments from the message.
    if (texts[kPartNames].size() > kLongest[kPartNames])
        return VEV_MAIL_DATA_TOO_LONG;
    if (revision >= since::kPartProperties)
        texts[kZoneAndParts] = EncodeZone(record.sent) + EncodePartRuns(envelope.parts);
    texts[kTextPartValue] = EncodeTextPartValue(envelope.parts);
    EncodeRecord(record, revision, texts);

    for (const TextNumber number : kFreeTexts)
        texts[number] = ToService(texts[number]);
    for (size_t number = 0; number < kTextCount; ++number)
        encoded.append(texts[number], 0, kLongest[number]).push_back('\0');
    return VEV_OK;
}

Status DecodeLegacyTexts(std::string_view encoded, int16_t revision, VEV_MAIL_ENVELOPE& record, Envelope& envelope)
{
    Texts texts;
    const std::vector<std::string_view> received = base::Split(encoded, '\0');
    for (size_t number = 0; number < kTextCount && number < received.size(); ++number)
        texts[number] = received[number].substr(0, kLongest[number]);
    for (const TextNumber number : kFreeTexts)
        texts[number] = ToCaller(texts[number]);

    DecodeRecord(texts, revision, record);
    envelope.dateText = texts[kDate];
    if (envelope.parts.empty()) {
        const std::string_view runs =
            std::string_view(texts[kZoneAndParts]).substr(std::min(kZoneWidth, texts[kZoneAndParts].size()));
        envelope.parts = DecodeParts(texts[kTextPartValue], texts[kPartNames], runs);
    }
    for (size_t list = 0; list < kRecipientListCount; ++list) {
        if (!envelope.recipients[list].empty())
            continue;
        if (const Status status = SplitRecipients(texts[kTo + list], envelope.recipients[list]))
            return status;
    }
    return VEV_OK;
}

} // namespace mail
