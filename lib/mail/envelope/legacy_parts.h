// Body part descriptors in the legacy texts, which cannot hold a zero byte.
#pragma once

#include "orvex/mail.h"

#include <span>
#include <string>
#include <vector>

namespace mail {

/// Stands for a zero byte, and so reads back as one even where it was meant as 255.
constexpr char kZeroInText = '\xFF';

/// The names of the attachments, separated by commas.
std::string EncodePartNames(std::span<const VEV_MAIL_BODY_PART> parts);
/// For each attachment a run of its length, its number, its two values and its attributes.
std::string EncodePartRuns(std::span<const VEV_MAIL_BODY_PART> parts);
/// The text part's first value, low byte first, up to its first zero byte.
std::string EncodeTextPartValue(std::span<const VEV_MAIL_BODY_PART> parts);

/// The text part and one attachment for each name.
std::vector<VEV_MAIL_BODY_PART> DecodeParts(std::string_view textPartValue, std::string_view names,
                                            std::string_view runs);

} // namespace mail
