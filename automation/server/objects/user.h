// Dirvale.User: one user of the directory.
#pragma once

#include "automation/server/objects/secured_object.h"
#include "automation/server/objects/user_account.h"

#include <list>

namespace ole {

class CDirvaleUser final : public CSecuredObject {
public:
    ~CDirvaleUser() override { ForgetPasswords(); }

private:
    struct Sent {
        appfw::Secret password;
        std::string description;
    };

    const DispatchTable& Members() const override;
    static DispatchMembers AccountMembers();

    void Reset();
    void ForgetPasswords();
    void ForgetSent();
    Status Bind(const std::string& name);
    Status Renew() { return Bind(FullName()); }
    Status ReadAccount();

    Status New(const appfw::Secret& password);
    Status Create();
    Status Add();
    bool IsOwnCreation();
    Status TakeOver();
    Status CommitChanges();
    Status Erase();
    Status Rename(const std::string& oldName, const std::string& newName);
    std::string GetRenameStatus();

    Status SetAccountFlag(UserAccount::Switch UserAccount::*flag, bool value);
    void SetHasExpirationDate(bool expires);
    Status SetExpirationDate(const std::string& date);
    int32_t SetForcePasswordChange(bool force);
    Status VerifyPassword(const appfw::Secret& password);
    Status ChangePassword(const appfw::Secret& oldPassword, const appfw::Secret& newPassword);
    bool GetIsAnOwner();
    bool ForceLogout(int16_t delay, const std::string& message);
    bool ValidateDvName(const std::string& name);

    Status ReadProfileData(int16_t& length, int16_t& position, TextBuffer piece);
    Status WriteProfileData(int16_t& length, int16_t& position, const std::string& text);
    Status GetProfileEntry(const std::string& keyword, bool flag, int16_t first, int16_t second, TextBuffer value,
                           TextBuffer remark);

    UserAccount m_account;
    bool m_loggedIn = false;
    /// Held from New until the user has been created.
    std::optional<appfw::Secret> m_initialPassword;
    /// With one of these the user may have been created. A list never moves what has to be wiped.
    std::list<Sent> m_sent;
};

} // namespace ole
