// The numbers that members of the directory objects take and return.
#pragma once

#include <cstdint>

namespace dirvale {

/// What a name denotes: ContainerType, ObjectType, ReadMemberType and the type of a member. They are bits, so that
/// a list can be asked for several kinds of member at once.
enum ClassCode : int32_t {
    kUnknownClass = -1,
    kNoClass = 0,
    kUser = 0x1,
    kList = 0x2,
    kNickname = 0x4,
    kService = 0x8,
    kGroup = 0x10,
    kOrganization = 0x20,
    kNextLevelDown = 0x40, ///< as ReadMemberType: whatever the container holds directly
    kFileService = 0x80,   ///< accepted as ReadMemberType; every service is reported as kService
    kPrintService = 0x100,
    kOrganizationPattern = 0x200,
    kGroupPattern = 0x400,
    kItemPattern = 0x800,
    kObjectName = 0x1000, ///< three parts, of a class not known yet
    kTemplate = 0x2000,   ///< a list's member that is a pattern
    kAnyObject = kUser | kList | kNickname | kService | kTemplate,
};

/// TypeOfSecurity.
enum SecurityLevel : int32_t {
    kDefaultSecurity = 0,
    kUserSecurity = 1,
    kGroupSecurity = 2,
};

/// The bits of ClientMask, each of which refuses a kind of workstation.
enum RefusedClient : int16_t {
    kRefuseDos = 0x1,
    kRefuseOs2 = 0x2,
    kRefuseMacintosh = 0x4,
    kRefuseForeignDos = 0x8,
    kRefuseAllClients = 0xF,
};

/// The indexes of LoginTimes.
constexpr int16_t kSunday = 1;
constexpr int16_t kSaturday = 7;

/// Values of ObjectErrorCode that are not the toolkit's.
constexpr int32_t kOutOfRange = -1;      ///< a security value was refused, or there is no further login location
constexpr int32_t kMoreFollows = 1;      ///< ReadAttributeData succeeded and the value goes on
constexpr int32_t kReadOnly = 101;       ///< also a date that ExpirationDate cannot take
constexpr int32_t kNoSuchIndex = 153;    ///< of a server's resource
constexpr int32_t kMoreData = 234;       ///< ReadIntegerAttribute met an array
constexpr int32_t kNotPositioned = 5014; ///< a resource was read before PositionResourcesAtStart

} // namespace dirvale
