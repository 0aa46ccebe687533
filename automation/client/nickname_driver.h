// The wrapper of Dirvale.NickName.
#pragma once

#include "automation/client/object_driver.h"

namespace dirvale {

class CDirvaleNickNameDriver : public CObjectDriver<kNickNameClass> {
public:
    std::string NickName() const { return GetText("NickName"); }
    /// Binds the object and reads the nickname. For a name that is free, the status is 1013 and New may follow.
    void SetNickName(std::string_view name) { Put("NickName", name); }
    /// The nickname is created by CommitChanges.
    bool New(std::string_view target) { return Call("New", target); }

    /// What the nickname points to directly.
    std::string ResolvedName() const { return GetText("ResolvedName"); }
    bool ResolvedObjectExists() const { return GetBool("ResolvedObjectExists"); }
    int32_t ResolvedObjectType() const { return GetLong("ResolvedObjectType"); }

    /// The end of the chain of nicknames.
    std::string RealName() const { return GetText("RealName"); }
    bool RealObjectExists() const { return GetBool("RealObjectExists"); }
    int32_t RealObjectType() const { return GetLong("RealObjectType"); }
};

} // namespace dirvale
