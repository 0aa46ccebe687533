// The stored form of a user's or a group's security record. The mail library keeps its settings in it too.
#pragma once

#include "orvex/accounts.h"

#include <algorithm>
#include <array>
#include <cstddef>

namespace api {

struct LoginLocation {
    char server[48];
    uint8_t firstLink;
    uint8_t secondLink;
    char node[VEV_LOGIN_LOCATION_SIZE];
};

constexpr uint8_t kCanChangePassword = 0x01;
constexpr uint8_t kCanChangeProfile = 0x02;

/// As it is stored; the defaults are those of an object without one.
struct SecurityRecord {
    uint8_t unused0 = 0;
    uint8_t maxSessions = 0;
    char loginTimes[VEV_LOGIN_TIME_SLOTS][VEV_LOGIN_TIMES_SIZE] = {};
    uint8_t forceTermination = 0;
    uint8_t unused291 = 0;
    uint8_t clientMask = 0;
    uint8_t unused293 = 0;
    std::array<LoginLocation, VEV_MAX_LOGIN_LOCATIONS> locations = {}; ///< the used ones first
    uint8_t minPasswordLength = 0;
    uint8_t passwordLife = 0;
    uint8_t forcePasswordChange = 0;
    uint8_t unused957 = 0;
    uint8_t flags = kCanChangePassword | kCanChangeProfile;
    std::array<uint8_t, 3> unused959;
    std::array<uint8_t, 8> mailSettings;
    std::array<uint8_t, 20> unused970;

    SecurityRecord()
    {
        unused959.fill(0xFF);
        mailSettings.fill(0xFF);
        unused970.fill(0xFF);
    }

    uint16_t LocationCount() const
    {
        return std::ranges::find_if(locations, [](const auto& place) { return !place.server[0]; }) - locations.begin();
    }
};
static_assert(sizeof(SecurityRecord) == 990 && offsetof(SecurityRecord, mailSettings) == 962);

} // namespace api
