// Dirvale.List: one list of the directory.
#pragma once

#include "automation/server/objects/dirvale_class.h"
#include "automation/server/objects/list_setting.h"

namespace ole {

// Keeps a list's flags and contact beside the base's binding and gives automation clients the
// methods that work on them. State lasts as long as one binding: Bind and a successful Erase
// replace it, and CommitChanges writes it out. The methods are private, and clients reach them
// through the table that Members returns.
class CDirvaleList final : public CDirvaleClass {
private:
    enum Flag : uint32_t {
        kAllowUserNames = 0x4,
        kAllowServiceNames = 0x8,
        kAllowListNames = 0x10,
        kAllowTemplates = 0x20,
        kSelfModifying = 0x80,
        kOpen = 0x200,
        kAllowRemoteNames = 0x400,
        // The seven flags above combined: 0x3C for the lowest four, then 0x80, 0x200 and 0x400.
        kAllFlags = 0x6BC,
    };

    /// What belongs to one binding.
    struct State {
        // A list that stores no flags counts as having all of them.
        ListSetting<uint32_t> flags{kListFlagsAttribute, kAllFlags};
        ListSetting<std::string> contact{kListContactAttribute, {}};
        // Set by New, and cleared once CommitChanges has created the list.
        bool creationPending = false;
        /// By this object, to which the list counts as existing only once it is bound again.
        bool created = false;
    };

    const DispatchTable& Members() const override;
    static appfw::DispatchMember FlagProperty(std::string_view name, Flag flag);

    Status Bind(const std::string& name);
    // Starts from a fresh State, so changes that were not committed are lost.
    Status Renew() { return Bind(FullName()); }
    Status ReadList();
    Status SetFlag(Flag flag, bool on);
    Status SetContact(const std::string& contact);

    Status New();
    Status CommitChanges();
    Status Add();
    bool IsUntouched();
    Status Erase();
    Status Rename(const std::string& oldName, const std::string& newName);

    Status AddMember(const std::string& member);
    Status DeleteMember(const std::string& member);
    bool IsAMember(const std::string& member, bool indirectly);
    Status SetMemberType(int32_t types);
    bool ReadNextMember(TextBuffer name, int32_t& type);
    bool GetAnyMoreUser(const std::string& user, const std::string& list);

    State m_state;
};

} // namespace ole
