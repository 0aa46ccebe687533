// The wrapper of Dirvale.List.
#pragma once

#include "automation/client/object_driver.h"

namespace dirvale {

struct ListMember {
    std::string name;
    int32_t type = kNoClass; ///< a ClassCode; kNoClass when the name could not be looked up
};

class CDirvaleListDriver : public CObjectDriver<kListClass> {
public:
    std::string ListName() const { return GetText("ListName"); }
    /// Binds the object and reads the list. For a name that is free, the status is 1013 and New may follow.
    void SetListName(std::string_view name) { Put("ListName", name); }
    /// The list is created by CommitChanges.
    bool New() { return Call("New"); }
    bool Rename(std::string_view oldName, std::string_view newName) { return Call("Rename", oldName, newName); }
    std::string ListContact() const { return GetText("ListContact"); }
    void SetListContact(std::string_view name) { Put("ListContact", name); }

    bool AllowUserNames() const { return GetBool("AllowUserNames"); }
    void SetAllowUserNames(bool on) { Put("AllowUserNames", on); }
    bool AllowServiceNames() const { return GetBool("AllowServiceNames"); }
    void SetAllowServiceNames(bool on) { Put("AllowServiceNames", on); }
    bool AllowListNames() const { return GetBool("AllowListNames"); }
    void SetAllowListNames(bool on) { Put("AllowListNames", on); }
    bool AllowTemplates() const { return GetBool("AllowTemplates"); }
    void SetAllowTemplates(bool on) { Put("AllowTemplates", on); }
    bool AllowRemNames() const { return GetBool("AllowRemNames"); }
    void SetAllowRemNames(bool on) { Put("AllowRemNames", on); }
    bool ListIsOpen() const { return GetBool("ListIsOpen"); }
    void SetListIsOpen(bool on) { Put("ListIsOpen", on); }
    bool ListIsSelfModifying() const { return GetBool("ListIsSelfModifying"); }
    void SetListIsSelfModifying(bool on) { Put("ListIsSelfModifying", on); }

    /// These two write at once.
    bool AddMember(std::string_view name) { return Call("AddMember", name); }
    bool DeleteMember(std::string_view name) { return Call("DeleteMember", name); }
    bool IsAMember(std::string_view name, bool nested) { return Call("IsAMember", name, nested); }
    /// Whether `list`, or anything that it leads to, holds a user other than `user`.
    bool GetAnyMoreUser(std::string_view user, std::string_view list) { return Call("GetAnyMoreUser", user, list); }

    int32_t ReadMemberType() const { return GetLong("ReadMemberType"); }
    /// The ClassCode bits of the members wanted. Binding sets it to none.
    void SetReadMemberType(int32_t types) { Put("ReadMemberType", types); }
    bool PositionMemberAtStart() { return Call("PositionMemberAtStart"); }
    std::optional<ListMember> ReadNextMember()
    {
        ListMember member;
        const bool read = Call("ReadNextMember", OutName(member.name), &member.type);
        return ValueIf(read, member);
    }
};

} // namespace dirvale
