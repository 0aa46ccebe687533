#include "automation/server/security/security.h"

#include "automation/server/directory/dates.h"
#include "lib/api/directory/security_record.h"
#include "orvex/convert.h"
#include "orvex/login.h"

#include <algorithm>

namespace ole {
namespace {

constexpr int16_t kMostSessions = 9;
constexpr int16_t kLongestPasswordLife = 52;
constexpr size_t kRangesPerDay = 3;

/// An object without a record answers "not found", after delivering the defaults.
Status AcceptNoRecord(Status status)
{
    return status == VEV_DV_NOT_FOUND ? VEV_OK : status;
}

bool IsBetween(int value, int lowest, int highest)
{
    return value >= lowest && value <= highest;
}

std::optional<std::string> NormalRange(std::string_view range)
{
    const size_t hyphen = range.find('-');
    if (hyphen == range.npos)
        return std::nullopt;
    const auto start = ParseTimeOfDay(range.substr(0, hyphen)), end = ParseTimeOfDay(range.substr(hyphen + 1));
    // As in the directory, a range may end in the first hour after midnight. "00:00-00:00" stands for never.
    if (!start || !end || (*start >= *end && *end >= 60))
        return std::nullopt;
    return base::Format("%02d:%02d-%02d:%02d", *start / 60, *start % 60, *end / 60, *end % 60);
}

/// Clients may write times as their locale does; the directory takes only its own form.
std::optional<std::string> NormalLoginTimes(std::string_view text)
{
    if (text.empty())
        return "";
    std::vector<std::string> ranges;
    for (const std::string_view range : base::Split(text, ',')) {
        const auto normal = NormalRange(range);
        if (!normal || ranges.size() == kRangesPerDay)
            return std::nullopt;
        ranges.push_back(*normal);
    }
    return base::Join(ranges, ",");
}

Status ReadLoginTimes(const ObjectAddress& object, uint16_t slot, std::string& ranges)
{
    base::FixedString<VEV_LOGIN_TIMES_SIZE> text;
    uint16_t size = text.kSize;
    const Status status = VevGetSDvWhenLogin(object.session, object.name, object.type, slot, text.data(), &size);
    ranges = text.View();
    return AcceptNoRecord(status);
}

/// A group's record always counts, a user's only when the user's main record says so.
Status ReadIsInForce(const ObjectAddress& object, bool& isInForce)
{
    VEV_ASSOC_RECORD record{};
    std::string fullName;
    const Status status = object.type == VEV_CLASS_USER ? ReadMainRecord(object, record, fullName) : VEV_OK;
    isInForce = object.type != VEV_CLASS_USER || record.user.hasSecurity == 1;
    return status;
}

} // namespace

Status CSecurity::ReadSecurity(const ObjectAddress& object)
{
    *this = {};
    return m_readFailure = Read(object);
}

Status CSecurity::Read(ObjectAddress object)
{
    std::string group;
    if (object.type == VEV_CLASS_USER) {
        VEV_ASSOC_RECORD record{};
        std::string fullName;
        if (const Status status = ReadMainRecord(object, record, fullName))
            return status;
        if (record.user.hasSecurity == 1) {
            m_level = kUserSecurity;
        } else {
            group = fullName.substr(fullName.find('@') + 1);
            object = {object.session, group.c_str(), VEV_CLASS_GROUP};
        }
    }

    if (const Status status = ReadRules(object))
        return status;
    for (uint16_t slot = 0; slot < m_loginTimes.size(); ++slot) {
        if (const Status status = ReadLoginTimes(object, slot, m_loginTimes[slot]))
            return status;
    }
    return ReadPlaces(object);
}

Status CSecurity::ReadRules(const ObjectAddress& object)
{
    uint8_t sessions = 0, clientMask = 0, passwordLength = 0, passwordLife = 0;
    uint16_t terminate = 0, changeProfile = 0, changePassword = 0, forceChange = 0;
    const Status status =
        VevGetSDvSecurity(object.session, object.name, object.type, &sessions, &clientMask, &terminate, &changeProfile,
                          &changePassword, &forceChange, &passwordLength, &passwordLife);
    if (AcceptNoRecord(status))
        return status;
    m_rules = {terminate != 0, changeProfile != 0, changePassword != 0, forceChange != 0,
               sessions,       clientMask,         passwordLength,      passwordLife};
    if (!status && m_level != kUserSecurity)
        m_level = kGroupSecurity;
    return VEV_OK;
}

Status CSecurity::ReadPlaces(const ObjectAddress& object)
{
    Status status = AcceptNoRecord(
        VevGetSDvWhereLoginCnt(object.session, object.name, object.type, &m_storedPlaceCount, &m_maximumPlaceCount));
    for (uint16_t index = 0; !status && index < m_storedPlaceCount; ++index) {
        base::FixedString<VEV_LOGIN_LOCATION_SIZE> server, node;
        uint16_t serverSize = server.kSize, nodeSize = node.kSize;
        uint8_t slot = 0, line = 0;
        status = AcceptNoRecord(VevGetSDvWhereLogin(object.session, object.name, object.type, index, server.data(),
                                                    &serverSize, &slot, &line, node.data(), &nodeSize));
        if (!status && !server.empty())
            m_places.push_back({server.c_str(), slot, line, node.c_str()});
    }
    return status;
}

Status CSecurity::WriteSecurity(const ObjectAddress& object)
{
    // What could not be read would be overwritten with the defaults.
    const Status status = m_readFailure ? m_readFailure : Write(object);
    if (!status) {
        m_changed = 0;
        m_formerRules.clear();
    }
    return status;
}

Status CSecurity::Write(const ObjectAddress& object)
{
    if (m_level == kDefaultSecurity || (object.type == VEV_CLASS_USER && m_level == kGroupSecurity))
        return AcceptNoRecord(VevDeleteSDvSecurity(object.session, object.name, object.type));

    bool isInForce = false;
    if (const Status status = ReadIsInForce(object, isInForce))
        return status;
    if (const Status status = WriteRecord(object))
        return status;
    m_storedPlaceCount = m_places.size();
    m_maximumPlaceCount = VEV_MAX_LOGIN_LOCATIONS;
    if (isInForce) {
        VevResetCaps(nullptr, object.name, 0);
        return VEV_OK;
    }
    // Changes nothing but that the record, which is complete now, takes the place of the group's.
    return VevSetSDvSecurity(object.session, object.name, object.type, nullptr, nullptr, nullptr, nullptr, nullptr,
                             nullptr, nullptr, nullptr);
}

/// Writes everything at once, since half of a change could let a user log in at hours that both rules forbid.
Status CSecurity::WriteRecord(const ObjectAddress& object) const
{
    api::SecurityRecord record;
    uint16_t size = sizeof record;
    const Status stored = VevGetSDvAssocRecord(object.session, VEV_RECORD_SECURITY, object.name, object.type, nullptr,
                                               nullptr, nullptr, &record, &size);
    if (AcceptNoRecord(stored))
        return stored;

    const int changed = stored ? kEverything : m_changed;
    const auto update = [&](auto SecurityRules::*rule, auto& field) {
        const auto differs = [&](const SecurityRules& former) { return former.*rule != m_rules.*rule; };
        if (changed == kEverything || std::ranges::any_of(m_formerRules, differs))
            field = m_rules.*rule;
    };
    const auto updateFlag = [&](bool SecurityRules::*rule, uint8_t flag) {
        bool isSet = record.flags & flag;
        update(rule, isSet);
        record.flags = isSet ? record.flags | flag : record.flags & ~flag;
    };
    update(&SecurityRules::maximumSessions, record.maxSessions);
    update(&SecurityRules::clientMask, record.clientMask);
    update(&SecurityRules::forceTermination, record.forceTermination);
    update(&SecurityRules::forcePasswordChange, record.forcePasswordChange);
    update(&SecurityRules::minimumPasswordLength, record.minPasswordLength);
    update(&SecurityRules::passwordLife, record.passwordLife);
    updateFlag(&SecurityRules::canChangePassword, api::kCanChangePassword);
    updateFlag(&SecurityRules::canChangeProfile, api::kCanChangeProfile);

    for (size_t slot = 0; changed & kLoginTimes && slot < m_loginTimes.size(); ++slot) {
        std::ranges::fill(record.loginTimes[slot], '\0');
        base::CopyText(record.loginTimes[slot], m_loginTimes[slot]);
    }
    if (changed & kPlaces) {
        record.locations = {};
        for (auto location = record.locations.begin(); const LoginPlace& place : m_places) {
            base::CopyText(location->server, Converted(place.server, VevConvLatin1ToAscii));
            base::CopyText(location->node, Converted(place.node, VevConvLatin1ToAscii));
            location->firstLink = place.slot;
            location++->secondLink = place.line;
        }
    }
    const auto write = stored ? VevAddSDvAssocRecord : VevSetSDvAssocRecord;
    return write(object.session, VEV_RECORD_SECURITY, object.name, object.type, &record, sizeof record);
}

void CSecurity::SetLevel(int32_t level)
{
    // What was read with another level is not what this one's record holds.
    m_changed |= std::exchange(m_level, level) == level ? kLevelOrRules : kEverything;
}

int32_t CSecurity::SetRules(const SecurityRules& rules)
{
    // A value that the directory already holds is not the client's fault, whatever it is.
    const auto isAllowed = [&](int16_t SecurityRules::*field, int16_t highest) {
        return rules.*field == m_rules.*field || IsBetween(rules.*field, 0, highest);
    };
    if (!isAllowed(&SecurityRules::maximumSessions, kMostSessions) ||
        !isAllowed(&SecurityRules::clientMask, kRefuseAllClients) ||
        !isAllowed(&SecurityRules::minimumPasswordLength, VEV_PASSWORD_SIZE - 1) ||
        !isAllowed(&SecurityRules::passwordLife, kLongestPasswordLife))
        return kOutOfRange;
    m_formerRules.push_back(std::exchange(m_rules, rules));
    m_changed |= kLevelOrRules;
    return VEV_OK;
}

Status CSecurity::SetLoginTimes(int16_t slot, const std::string& ranges)
{
    const auto normal = NormalLoginTimes(ranges);
    if (!normal || ranges.size() >= VEV_LOGIN_TIMES_SIZE)
        return VEV_DV_BAD_LOGIN_TIMES;
    m_loginTimes[slot] = *normal;
    m_changed |= kLoginTimes;
    return VEV_OK;
}

int32_t CSecurity::AddPlace(int16_t index, const LoginPlace& place)
{
    if (!IsBetween(index, 0, VEV_MAX_LOGIN_LOCATIONS - 1))
        return kOutOfRange;
    if (place.server.size() >= VEV_LOGIN_LOCATION_SIZE)
        return VEV_DV_GROUP_TOO_LONG;
    if (place.node.size() >= VEV_LOGIN_LOCATION_SIZE)
        return VEV_DV_BAD_LOGIN_LOCATION;

    if (static_cast<size_t>(index) < m_places.size())
        m_places[index] = place;
    else
        m_places.push_back(place);
    // To the directory, a place without a server is no place.
    std::erase_if(m_places, [](const LoginPlace& entry) { return entry.server.empty(); });
    m_changed |= kPlaces;
    return VEV_OK;
}

void CSecurity::DeletePlace(const LoginPlace& place)
{
    m_changed |= kPlaces;
    if (const auto found = std::ranges::find(m_places, place); found != m_places.end()) {
        m_places.erase(found);
        m_position = std::max(m_position - 1, -1);
    }
}

const LoginPlace* CSecurity::StepToPlace(int step)
{
    if (!IsBetween(m_position + step, 0, std::ssize(m_places) - 1))
        return nullptr;
    m_position += step;
    return &m_places[m_position];
}

} // namespace ole
