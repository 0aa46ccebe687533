// The messages with which services are found, for the side that asks and the side that answers.
#pragma once

#include "lib/wire/fields.h"
#include "orvex/rpc.h"

namespace api {

constexpr uint16_t kLocationAnswer = 5;
constexpr uint16_t kLocationVersion = 3;
constexpr size_t kSelectorCount = 4;

/// An older service's answer, whose revision has 16 bits.
constexpr size_t kShortAnswerSize = 22;
constexpr size_t kLongAnswerSize = 26;

/// The first service of a type that answers, for callers without selectors.
inline VEV_STATUS FindService(uint16_t type, VEV_PORT& port, uint8_t firstScope, uint8_t secondScope, uint32_t lowest)
{
    return VevFindSvc(type, &port, firstScope, secondScope, lowest, VEV_HIGHEST_REVISION, 0, nullptr, 0, nullptr, 0,
                      nullptr, 0, nullptr);
}

} // namespace api
