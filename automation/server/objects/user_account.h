// The state of a user's account, as the user's main record has it.
#pragma once

#include "automation/server/directory/dates.h"
#include "automation/server/directory/lookup.h"

namespace ole {

struct UserAccount {
    struct Switch {
        bool isOn = false;
        /// What the directory has. After a write that failed, that may be either.
        std::optional<bool> stored = false;

        bool IsChanged() const { return stored != isOn; }
    };

    /// Also delivers the description, which is in the same record.
    Status Read(const ObjectAddress& user, std::string& description);
    /// Sends only what was changed: somebody else may have changed the rest meanwhile. What could not be read is never
    /// written.
    Status Write(const ObjectAddress& user);

    /// False, changing nothing, for a text that is no date between 1987 and 2086. A year before 1987 means the one a
    /// century later.
    bool SetExpiration(const std::string& date);

    Status readFailure = VEV_OK;

    Switch loginDisabled;
    Switch mustChangePassword;
    bool expires = false;
    SYSTEMTIME expiration{};
    bool expirationChanged = false;
    VEV_TIME_T lastLogin = 0;
    VEV_TIME_T lastPasswordChange = 0;
};

} // namespace ole
