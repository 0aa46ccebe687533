// The login security of a user or a group: limits, password rules, and when and from where logging in is allowed.
#pragma once

#include "automation/server/directory/lookup.h"
#include "orvex/accounts.h"

#include <array>
#include <vector>

namespace ole {

struct SecurityRules {
    bool forceTermination = false;
    bool canChangeProfile = true;
    bool canChangePassword = true;
    bool forcePasswordChange = true;
    int16_t maximumSessions = 5;
    int16_t clientMask = 0;
    int16_t minimumPasswordLength = 0;
    int16_t passwordLife = 0;
};

struct LoginPlace {
    std::string server;
    uint8_t slot = 0;
    uint8_t line = 0;
    std::string node;

    bool operator==(const LoginPlace&) const = default;
};

/// What returns an int32_t returns a status, which may be kOutOfRange. A value that is refused changes nothing.
class CSecurity {
public:
    /// The slot of the login times that hold while no day has its own.
    static constexpr int16_t kDefaultSlot = 0;

    /// A user who has no record of their own gets the group's.
    Status ReadSecurity(const ObjectAddress& object);
    /// In place of reading: there may be a record, which must not be overwritten unseen. Writing fails with `reason`.
    void LeaveUnread(Status reason) { m_readFailure = reason; }
    /// Writes the record, or deletes it when the level says that the object is to have none. May be repeated.
    Status WriteSecurity(const ObjectAddress& object);
    bool IsChanged() const { return m_changed != 0; }

    int32_t Level() const { return m_level; }
    void SetLevel(int32_t level);

    const SecurityRules& Rules() const { return m_rules; }
    int32_t SetRules(const SecurityRules& rules);

    const std::string& LoginTimes(int16_t slot) const { return m_loginTimes[slot]; }
    Status SetLoginTimes(int16_t slot, const std::string& ranges);

    /// As the directory has them, not counting changes.
    int16_t StoredPlaceCount() const { return m_storedPlaceCount; }
    int16_t MaximumPlaceCount() const { return m_maximumPlaceCount; }
    int32_t AddPlace(int16_t index, const LoginPlace& place);
    void DeletePlace(const LoginPlace& place);
    void PositionBeforePlaces() { m_position = -1; }
    void PositionAfterPlaces() { m_position = m_places.size(); }
    /// Moves to the next place or the one before; null, without moving, when there is none.
    const LoginPlace* StepToPlace(int step);

private:
    /// Only what was changed is written, since somebody else may have changed the rest meanwhile.
    enum Change {
        kLevelOrRules = 1, ///< of the rules, those that differ from a former one
        kLoginTimes = 2,   ///< of the whole week, since an empty day's meaning depends on the others
        kPlaces = 4,
        kEverything = 15 ///< also the rules that are as they were
    };

    Status Read(ObjectAddress object);
    Status ReadRules(const ObjectAddress& object);
    Status ReadPlaces(const ObjectAddress& object);
    Status Write(const ObjectAddress& object);
    Status WriteRecord(const ObjectAddress& object) const;

    Status m_readFailure = VEV_OK;
    int m_changed = 0;
    int32_t m_level = kDefaultSecurity;
    SecurityRules m_rules;
    /// As they were before each change.
    std::vector<SecurityRules> m_formerRules;
    std::array<std::string, VEV_LOGIN_TIME_SLOTS> m_loginTimes;
    std::vector<LoginPlace> m_places;
    uint16_t m_storedPlaceCount = 0;
    uint16_t m_maximumPlaceCount = 0;
    int m_position = -1;
};

} // namespace ole
