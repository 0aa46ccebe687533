#include "lib/mail/envelope/legacy_parts.h"

#include "platform/base/strings.h"

#include <algorithm>

namespace mail {
namespace {

/// Among the attributes: the next byte counts a row of zeros, or when negative a row of this byte.
constexpr char kRowMark = '\xFF';

/// Positions in a run, which starts with its length.
constexpr size_t kNumberAt = 1;
constexpr size_t kFirstValueAt = 2;
constexpr size_t kSecondValueAt = 4;
constexpr size_t kAttributesAt = 6;

std::span<const VEV_MAIL_BODY_PART> Attachments(std::span<const VEV_MAIL_BODY_PART> parts)
{
    return parts.empty() ? parts : parts.subspan(1);
}

std::string LowByteFirst(uint16_t value)
{
    return {static_cast<char>(value), static_cast<char>(value >> 8)};
}

std::string EncodeRunValue(uint16_t value)
{
    std::string bytes = LowByteFirst(value);
    std::ranges::replace(bytes, '\0', kZeroInText);
    return bytes;
}

uint16_t DecodeRunValue(std::string_view bytes)
{
    const auto byte = [](char c) { return c == kZeroInText ? 0 : static_cast<uint8_t>(c); };
    return static_cast<uint16_t>(byte(bytes[0]) | byte(bytes[1]) << 8);
}

std::string EncodeAttributes(const VEV_MAIL_BODY_PART& part)
{
    std::string coded;
    const std::string attributes(std::begin(part.attributes), std::end(part.attributes));
    for (size_t at = 0; at < attributes.size();) {
        const char byte = attributes[at];
        if (byte != '\0' && byte != kRowMark) {
            coded += attributes[at++];
            continue;
        }
        const auto row = static_cast<int>(std::min(attributes.find_first_not_of(byte, at), attributes.size()) - at);
        coded += {kRowMark, static_cast<char>(byte == '\0' ? row : -row)};
        at += row;
    }
    return coded;
}

void DecodeAttributes(std::string_view coded, VEV_MAIL_BODY_PART& part)
{
    std::string attributes;
    for (size_t at = 0; at < coded.size(); ++at) {
        if (coded[at] != kRowMark) {
            attributes += coded[at];
        } else if (++at < coded.size()) {
            const auto row = static_cast<int8_t>(coded[at]);
            attributes.append(std::abs(row), row < 0 ? kRowMark : '\0');
        }
    }
    attributes.resize(sizeof part.attributes);
    std::ranges::copy(attributes, part.attributes);
}

void AppendNamedParts(std::string_view names, std::vector<VEV_MAIL_BODY_PART>& parts)
{
    while (parts.size() < VEV_MAIL_MAX_PARTS) {
        const size_t start = names.find_first_not_of(" ,\r\n");
        if (start == names.npos)
            return;
        const size_t end = std::min(names.find_first_of(",\r\n", start), names.size());
        VEV_MAIL_BODY_PART part{.inUse = 1, .number = static_cast<uint8_t>(parts.size())};
        base::CopyText(part.name, names.substr(start, end - start));
        parts.push_back(part);
        names.remove_prefix(end);
    }
}

void ApplyRuns(std::string_view runs, std::span<VEV_MAIL_BODY_PART> parts)
{
    while (runs.size() >= kAttributesAt) {
        const std::string_view run = runs.substr(0, static_cast<uint8_t>(runs.front()));
        if (run.size() < kAttributesAt)
            return;
        runs.remove_prefix(run.size());
        const size_t number = static_cast<uint8_t>(run[kNumberAt]);
        if (number >= parts.size())
            continue;
        parts[number].first = DecodeRunValue(run.substr(kFirstValueAt));
        parts[number].second = DecodeRunValue(run.substr(kSecondValueAt));
        DecodeAttributes(run.substr(kAttributesAt), parts[number]);
    }
}

} // namespace

std::string EncodePartNames(std::span<const VEV_MAIL_BODY_PART> parts)
{
    std::vector<std::string> names;
    for (const VEV_MAIL_BODY_PART& part : Attachments(parts))
        names.emplace_back(base::TextIn(part.name));
    return base::Join(names, ",");
}

std::string EncodePartRuns(std::span<const VEV_MAIL_BODY_PART> parts)
{
    std::string runs;
    for (const VEV_MAIL_BODY_PART& part : Attachments(parts)) {
        const std::string attributes = EncodeAttributes(part);
        runs += {static_cast<char>(kAttributesAt + attributes.size()), static_cast<char>(part.number)};
        runs += EncodeRunValue(part.first) + EncodeRunValue(part.second) + attributes;
    }
    return runs;
}

std::string EncodeTextPartValue(std::span<const VEV_MAIL_BODY_PART> parts)
{
    return parts.empty() ? "" : std::string(base::TextIn(LowByteFirst(parts.front().first)));
}

std::vector<VEV_MAIL_BODY_PART> DecodeParts(std::string_view textPartValue, std::string_view names,
                                            std::string_view runs)
{
    std::vector<VEV_MAIL_BODY_PART> parts{{.inUse = 1, .number = VEV_MAIL_TEXT_PART}};
    if (!textPartValue.empty())
        parts.front().first = static_cast<uint8_t>(textPartValue.front());
    AppendNamedParts(names, parts);
    ApplyRuns(runs, parts);
    return parts;
}

} // namespace mail
