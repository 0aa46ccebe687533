// Dirvale.Container: a group, an organization, or a pattern over them.
#pragma once

#include "automation/server/objects/secured_object.h"
#include "automation/server/objects/shadows.h"

namespace ole {

class CDirvaleContainer final : public CSecuredObject {
private:
    /// How far the creation of a group has come, so that a repeated commit goes on from there.
    enum class Creation {
        None,
        Requested,
        GroupAdded,
        ListAdded,
        Done,
    };

    /// What belongs to one binding.
    struct State {
        uint16_t level = 0;
        uint16_t memberKind = VEV_CLASS_ANY;
        /// A move is pending while ServerName differs from this.
        std::string storedServer;
        Creation creation = Creation::None;
        std::string administeringGroup;
        CShadows shadows;
    };

    const DispatchTable& Members() const override;

    Status Bind(const std::string& name);
    Status BindGroup();
    Status Renew() { return Bind(FullName()); }
    Status SetContainerType(int32_t classCode);
    /// The class of a container that exists changes too, although the status says that it exists.
    Status SetContainerClass(int32_t classCode);
    Status SetContainerDescription(const std::string& text);
    Status SetServerName(const std::string& server);
    /// What is said of making something that exists already.
    Status ExistsStatus(Status forOtherClasses) const;

    Status SetMemberType(int32_t type);
    std::optional<std::string> SearchPattern() const;
    bool ReadNextMember(TextBuffer name, int32_t& type, int32_t& subtype);

    Status New(const std::string& administeringGroup);
    Status Erase();
    bool Commit();
    Status CommitChanges();
    Status MoveGroup();
    Status UpdateGroup();
    Status Resign();
    Status CreateGroup();
    Status AddGroup();
    bool IsUntouched();
    /// Whether a new group may have stayed without administrators, which lets everybody administer it.
    bool IsLeftToEverybody() const
    {
        const bool mayBeAdded = m_state.creation == Creation::Requested && m_bound.mayBeCreated;
        return mayBeAdded || m_state.creation == Creation::GroupAdded || m_state.creation == Creation::ListAdded;
    }
    void StartCreationAgain();
    Status AddAdministrators();
    std::string FindAdministeringGroup();

    bool ReadNextShadow(TextBuffer server, int32_t& updatesPending, TextBuffer lastUpdate);
    template <uint32_t kOperation>
    Status AdministerShadow(const std::string& server, int32_t position);

    State m_state;
};

} // namespace ole
