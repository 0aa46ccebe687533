// The login security that users and groups have alike. Changes reach the directory with CommitChanges.
#pragma once

#include "automation/client/object_driver.h"

namespace dirvale {

/// A place from which logging in is allowed. The texts hold 15 characters and the numbers a byte.
struct LoginLocation {
    std::string server;
    int16_t slot = 0;
    int16_t line = 0;
    std::string node;

    bool operator==(const LoginLocation&) const = default;
};

/// A LAN card or a serial line of a server.
struct ServerLink {
    int16_t slot = 0;
    int16_t line = 0;
    std::string kind;
};

template <const appfw::AutomationClass& kClass>
class CSecurityDriver : public CObjectDriver<kClass> {
public:
    /// A SecurityLevel.
    int32_t TypeOfSecurity() const { return this->GetLong("TypeOfSecurity"); }
    void SetTypeOfSecurity(int32_t level) { this->Put("TypeOfSecurity", level); }

    bool ForceTermination() const { return this->GetBool("ForceTermination"); }
    void SetForceTermination(bool on) { this->Put("ForceTermination", on); }
    bool CanChangeProfile() const { return this->GetBool("CanChangeProfile"); }
    void SetCanChangeProfile(bool on) { this->Put("CanChangeProfile", on); }
    bool CanChangePassword() const { return this->GetBool("CanChangePassword"); }
    void SetCanChangePassword(bool on) { this->Put("CanChangePassword", on); }
    bool ForcePasswordChange() const { return this->GetBool("ForcePasswordChange"); }
    void SetForcePasswordChange(bool on) { this->Put("ForcePasswordChange", on); }
    int16_t MaximumSessions() const { return this->GetShort("MaximumSessions"); }
    void SetMaximumSessions(int16_t count) { this->Put("MaximumSessions", count); }
    /// RefusedClient bits.
    int16_t ClientMask() const { return this->GetShort("ClientMask"); }
    void SetClientMask(int16_t mask) { this->Put("ClientMask", mask); }
    int16_t MinimumPasswordLength() const { return this->GetShort("MinimumPasswordLength"); }
    void SetMinimumPasswordLength(int16_t length) { this->Put("MinimumPasswordLength", length); }
    int16_t PasswordLife() const { return this->GetShort("PasswordLife"); }
    void SetPasswordLife(int16_t weeks) { this->Put("PasswordLife", weeks); }

    /// For kSunday to kSaturday: up to three ranges such as "08:00-12:00,13:00-17:00".
    std::string LoginTimes(int16_t day) const { return this->GetText("LoginTimes", day); }
    void SetLoginTimes(int16_t day, std::string_view ranges) { this->Put("LoginTimes", day, ranges); }

    int16_t MaximumLoginLocations() const { return this->GetShort("MaximumLoginLocations"); }
    int16_t CurrentLoginLocations() const { return this->GetShort("CurrentLoginLocations"); }
    bool PositionLocRestrictionAtStart() { return this->Call("PositionLocRestrictionAtStart"); }
    bool PositionLocRestrictionAtEnd() { return this->Call("PositionLocRestrictionAtEnd"); }
    std::optional<LoginLocation> ReadNextLocRestriction() { return ReadLocation("ReadNextLocRestriction"); }
    std::optional<LoginLocation> ReadPreviousLocRestriction() { return ReadLocation("ReadPreviousLocRestriction"); }

    /// Replaces the entry at `index`, or else takes the first free place.
    bool AddLocRestriction(int16_t index, const LoginLocation& place)
    {
        return this->Call("AddLocRestriction", place.server, index, place.slot, place.line, place.node);
    }

    bool DeleteLocRestriction(const LoginLocation& place)
    {
        return this->Call("DeleteLocRestriction", place.server, place.slot, place.line, place.node);
    }

    /// The server's next link. The answer is whether more follow: the last link comes with false.
    bool GetLANInfo(std::string_view server, ServerLink& link)
    {
        return this->Call("GetLANInfo", server, &link.slot, &link.line, OutName(link.kind));
    }

private:
    std::optional<LoginLocation> ReadLocation(typename appfw::CConnector<kClass>::Member member)
    {
        LoginLocation place;
        const bool read = this->Call(member, OutName(place.server), &place.slot, &place.line, OutName(place.node));
        return ValueIf(read, place);
    }
};

} // namespace dirvale
