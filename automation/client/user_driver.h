// The wrapper of Dirvale.User.
#pragma once

#include "automation/client/security_driver.h"

namespace dirvale {

struct ProfileEntry {
    std::string value;
    std::string text;
};

class CDirvaleUserDriver : public CSecurityDriver<kUserClass> {
public:
    std::string UserName() const { return GetText("UserName"); }
    /// Binds the object and reads the user. For a name that is free, the status is 1013 and New may follow.
    void SetUserName(std::string_view name) { Put("UserName", name); }
    /// The user is created by CommitChanges.
    bool New(std::string_view password) { return Call("New", password); }
    bool Rename(std::string_view oldName, std::string_view newName) { return Call("Rename", oldName, newName); }
    std::string GetRenameStatus() { return Call<std::string>("GetRenameStatus"); }
    bool ValidateDvName(std::string_view name) { return Call("ValidateDvName", name); }
    bool GetIsAnOwner() { return Call("GetIsAnOwner"); }

    bool LoginDisabled() const { return GetBool("LoginDisabled"); }
    void SetLoginDisabled(bool on) { Put("LoginDisabled", on); }
    bool UserIsLoggedIn() const { return GetBool("UserIsLoggedIn"); }
    std::string LastLogin() const { return GetText("LastLogin"); }
    std::string DefaultLogin() const { return GetText("DefaultLogin"); }
    void SetDefaultLogin(std::string_view ranges) { Put("DefaultLogin", ranges); }
    /// A failure leaves a status but no ErrorString.
    bool ForceLogout(int16_t mode = 0, std::string_view text = {}) { return Call("ForceLogout", mode, text); }

    bool HasExpirationDate() const { return GetBool("HasExpirationDate"); }
    void SetHasExpirationDate(bool has) { Put("HasExpirationDate", has); }
    /// A date as the user's locale writes it.
    std::string ExpirationDate() const { return GetText("ExpirationDate"); }
    void SetExpirationDate(std::string_view date) { Put("ExpirationDate", date); }
    bool ValidateExpirationDate(std::string_view date) { return Call("ValidateExpirationDate", date); }

    bool MustChangePassword() const { return GetBool("MustChangePassword"); }
    void SetMustChangePassword(bool on) { Put("MustChangePassword", on); }
    std::string LastPasswordChange() const { return GetText("LastPasswordChange"); }
    bool VerifyPassword(std::string_view password) { return Call("VerifyPassword", password); }
    /// An administrator of the user's group need not know the old password.
    bool ChangePassword(std::string_view old, std::string_view fresh) { return Call("ChangePassword", old, fresh); }

    /// The piece of the login profile at `position`, with lines ending in "\r\n". After the last, `position` is 0.
    std::optional<std::string> ReadProfileData(int16_t& position, int capacity);
    /// Writes at once, and advances `position`. At position 0 the text replaces the profile.
    bool WriteProfileData(int16_t& position, std::string_view text);
    std::optional<ProfileEntry> GetProfileEntry(std::string_view entry, bool flag, int16_t first, int16_t second);
};

} // namespace dirvale
