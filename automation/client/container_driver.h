// The wrapper of Dirvale.Container: a group, an organization, or a pattern over them.
#pragma once

#include "automation/client/security_driver.h"

namespace dirvale {

struct ContainerMember {
    std::string name;
    int32_t type = kNoClass; ///< a ClassCode
    int32_t subtype = 0;     ///< means something for services and lists only
};

/// A copy of a group on a server.
struct Shadow {
    std::string server;
    int32_t updatesPending = 0;
    std::string lastUpdate;
};

class CDirvaleContainerDriver : public CSecurityDriver<kContainerClass> {
public:
    std::string ContainerName() const { return GetText("ContainerName"); }
    /// Binds the object. For a group that does not exist yet, the status is 1012 and New may follow.
    void SetContainerName(std::string_view name) { Put("ContainerName", name); }
    int32_t ContainerType() const { return GetLong("ContainerType"); }
    void SetContainerType(int32_t type) { Put("ContainerType", type); }
    std::string ContainerDescription() const { return GetText("ContainerDescription"); }
    void SetContainerDescription(std::string_view text) { Put("ContainerDescription", text); }
    /// Where CommitChanges is to create or move the group.
    void SetServerName(std::string_view server) { Put("ServerName", server); }
    /// The group is created by CommitChanges. Without an administering group, one of the caller's is chosen.
    bool New(std::string_view administeringGroup = {}) { return Call("New", administeringGroup); }
    std::string DefaultLoginTime() const { return GetText("DefaultLoginTime"); }
    void SetDefaultLoginTime(std::string_view ranges) { Put("DefaultLoginTime", ranges); }

    std::string MatchString() const { return GetText("MatchString"); }
    void SetMatchString(std::string_view pattern) { Put("MatchString", pattern); }
    int32_t ReadMemberType() const { return GetLong("ReadMemberType"); }
    void SetReadMemberType(int32_t type) { Put("ReadMemberType", type); }
    bool PositionMemberAtStart() { return Call("PositionMemberAtStart"); }
    /// At the end of the listing the status is 1041, or 1042 when some server did not answer.
    std::optional<ContainerMember> ReadNextMember();

    /// The master first, then the shadows of precedence 1 and 2.
    std::optional<Shadow> ReadNextShadow();
    /// These two take effect with CommitChanges.
    bool AddShadow(std::string_view server, int32_t precedence) { return Call("AddShadow", server, precedence); }
    bool DeleteShadow(std::string_view server, int32_t precedence) { return Call("DeleteShadow", server, precedence); }
    bool UpdateShadow(std::string_view server, int32_t precedence) { return Call("UpdateShadow", server, precedence); }
    bool PromoteShadow(std::string_view server, int32_t precedence)
    {
        return Call("PromoteShadow", server, precedence);
    }
};

} // namespace dirvale
