#include "automation/server/objects/secured_object.h"

namespace ole {
namespace {

using Self = CSecuredObject;

bool IsDay(int16_t day)
{
    return day >= kSunday && day <= kSaturday;
}

LoginPlace MakePlace(const std::string& server, int16_t slot, int16_t line, const std::string& node)
{
    return {server, static_cast<uint8_t>(slot), static_cast<uint8_t>(line), node};
}

} // namespace

template <typename Value>
appfw::DispatchMember CSecuredObject::Rule(std::string_view name, Value SecurityRules::*field)
{
    const auto read = [field](Self& self) {
        self.ClearStatus();
        return self.m_security.Rules().*field;
    };
    const auto write = [field](Self& self, Value value) {
        SecurityRules rules = self.m_security.Rules();
        rules.*field = value;
        self.FinishStatus(self.SetRules(rules));
    };
    return Property(name, read, write);
}

template <typename Code, typename... Parameter>
auto CSecuredObject::Restricted(Code (Self::*work)(Parameter...))
{
    return [work](Self& self, Parameter... arguments) {
        return self.FinishStatus(self.m_bound.isAdministrator ? (self.*work)(arguments...) : VEV_DV_ACCESS_DENIED);
    };
}

DispatchMembers CSecuredObject::SecurityMembers()
{
    const auto count = [](int16_t (CSecurity::*read)() const) {
        return [read](Self& self) {
            self.ClearStatus();
            return (self.m_security.*read)();
        };
    };
    return {
        Property("TypeOfSecurity", &Self::TypeOfSecurity, Reported(&Self::SetTypeOfSecurity)),
        Rule("ForceTermination", &SecurityRules::forceTermination),
        Rule("CanChangeProfile", &SecurityRules::canChangeProfile),
        Rule("CanChangePassword", &SecurityRules::canChangePassword),
        Rule("ForcePasswordChange", &SecurityRules::forcePasswordChange),
        Rule("MaximumSessions", &SecurityRules::maximumSessions),
        Rule("ClientMask", &SecurityRules::clientMask),
        Rule("MinimumPasswordLength", &SecurityRules::minimumPasswordLength),
        Rule("PasswordLife", &SecurityRules::passwordLife),

        // One property: users have it under the first name and groups under the second.
        Property("DefaultLogin", &Self::DefaultLoginTime, Restricted(&Self::SetDefaultLoginTime)),
        Property("DefaultLoginTime", &Self::DefaultLoginTime, Restricted(&Self::SetDefaultLoginTime)),
        Property("LoginTimes", &Self::LoginTimes, Restricted(&Self::SetLoginTimes)),

        ReadOnly("MaximumLoginLocations", count(&CSecurity::MaximumPlaceCount)),
        ReadOnly("CurrentLoginLocations", count(&CSecurity::StoredPlaceCount)),
        Method("AddLocRestriction", Restricted(&Self::AddLocRestriction)),
        Method("DeleteLocRestriction", Restricted(&Self::DeleteLocRestriction)),
        Method("PositionLocRestrictionAtStart", Restricted(&Self::PositionLocRestrictionAtStart)),
        Method("PositionLocRestrictionAtEnd", Restricted(&Self::PositionLocRestrictionAtEnd)),
        Method("ReadNextLocRestriction", Restricted(&Self::ReadLocRestriction<+1>)),
        Method("ReadPreviousLocRestriction", Restricted(&Self::ReadLocRestriction<-1>)),
        Method("GetLANInfo", &Self::GetLANInfo),
    };
}

Status CSecuredObject::ReadSecurity()
{
    if (!m_bound.exists)
        return VEV_OK;
    if (m_bound.isAdministrator)
        return m_security.ReadSecurity(Address());
    m_security.LeaveUnread(VEV_DV_ACCESS_DENIED);
    return VEV_OK;
}

Status CSecuredObject::WriteSecurity()
{
    return m_security.IsChanged() ? m_security.WriteSecurity(Address()) : VEV_OK;
}

int32_t CSecuredObject::SetRules(const SecurityRules& rules)
{
    return m_bound.isAdministrator ? m_security.SetRules(rules) : VEV_DV_ACCESS_DENIED;
}

int32_t CSecuredObject::TypeOfSecurity()
{
    ClearStatus();
    return m_security.Level();
}

Status CSecuredObject::SetTypeOfSecurity(int32_t level)
{
    m_security.SetLevel(level);
    return VEV_OK;
}

std::string CSecuredObject::DefaultLoginTime()
{
    ClearStatus();
    return m_security.LoginTimes(CSecurity::kDefaultSlot);
}

int32_t CSecuredObject::SetDefaultLoginTime(const std::string& ranges)
{
    return ranges.size() >= VEV_LOGIN_TIMES_SIZE ? kOutOfRange
                                                 : m_security.SetLoginTimes(CSecurity::kDefaultSlot, ranges);
}

std::string CSecuredObject::LoginTimes(int16_t day)
{
    return FinishStatus(IsDay(day) ? VEV_OK : VEV_DV_BAD_LOGIN_TIMES) ? m_security.LoginTimes(day) : "";
}

Status CSecuredObject::SetLoginTimes(int16_t day, const std::string& ranges)
{
    return IsDay(day) ? m_security.SetLoginTimes(day, ranges) : VEV_DV_BAD_LOGIN_TIMES;
}

int32_t CSecuredObject::AddLocRestriction(const std::string& server, int16_t index, int16_t slot, int16_t line,
                                          const std::string& node)
{
    return m_security.AddPlace(index, MakePlace(server, slot, line, node));
}

Status CSecuredObject::DeleteLocRestriction(const std::string& server, int16_t slot, int16_t line,
                                            const std::string& node)
{
    m_security.DeletePlace(MakePlace(server, slot, line, node));
    return VEV_OK;
}

Status CSecuredObject::PositionLocRestrictionAtStart()
{
    m_security.PositionBeforePlaces();
    return VEV_OK;
}

Status CSecuredObject::PositionLocRestrictionAtEnd()
{
    m_security.PositionAfterPlaces();
    return VEV_OK;
}

template <int kStep>
int32_t CSecuredObject::ReadLocRestriction(TextBuffer server, int16_t& slot, int16_t& line, TextBuffer node)
{
    const LoginPlace* place = m_security.StepToPlace(kStep);
    if (!place)
        return kOutOfRange;
    slot = place->slot;
    line = place->line;
    return FirstFailure({DeliverName(server, place->server), DeliverName(node, place->node)});
}

bool CSecuredObject::GetLANInfo(const std::string& server, int16_t& slot, int16_t& line, TextBuffer kind)
{
    Link link;
    const Status status = m_links.TakeNext(server, link);
    slot = link.slot;
    line = link.line;
    return FinishStatus(FirstFailure({status, DeliverName(kind, link.kind)})) && m_links.HasMore();
}

} // namespace ole
