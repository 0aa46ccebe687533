// The base of the objects that have login security: users and groups.
#pragma once

#include "automation/server/objects/dirvale_class.h"
#include "automation/server/security/security.h"
#include "automation/server/security/server_links.h"

namespace ole {

class CSecuredObject : public CDirvaleClass {
protected:
    static DispatchMembers SecurityMembers();

    /// Only administrators see the record.
    Status ReadSecurity();
    Status WriteSecurity();
    int32_t SetRules(const SecurityRules& rules);

    CSecurity m_security;

private:
    template <typename Value>
    static appfw::DispatchMember Rule(std::string_view name, Value SecurityRules::*field);
    /// Like Reported, but refuses anybody who is not an administrator.
    template <typename Code, typename... Parameter>
    static auto Restricted(Code (CSecuredObject::*work)(Parameter...));

    int32_t TypeOfSecurity();
    Status SetTypeOfSecurity(int32_t level);
    std::string DefaultLoginTime();
    int32_t SetDefaultLoginTime(const std::string& ranges);
    std::string LoginTimes(int16_t day);
    Status SetLoginTimes(int16_t day, const std::string& ranges);

    int32_t AddLocRestriction(const std::string& server, int16_t index, int16_t slot, int16_t line,
                              const std::string& node);
    Status DeleteLocRestriction(const std::string& server, int16_t slot, int16_t line, const std::string& node);
    Status PositionLocRestrictionAtStart();
    Status PositionLocRestrictionAtEnd();
    template <int kStep>
    int32_t ReadLocRestriction(TextBuffer server, int16_t& slot, int16_t& line, TextBuffer node);
    bool GetLANInfo(const std::string& server, int16_t& slot, int16_t& line, TextBuffer kind);

    CServerLinks m_links;
};

} // namespace ole
