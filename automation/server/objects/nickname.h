// Dirvale.NickName: another name for an object, or for another nickname.
#pragma once

#include "automation/server/objects/dirvale_class.h"

namespace ole {

class CDirvaleNickName final : public CDirvaleClass {
private:
    struct Target {
        std::string name;
        int32_t classCode = kUnknownClass;
        bool exists = false;
        /// Where it leads, when it is a nickname itself.
        std::string next;
    };

    /// What belongs to one binding.
    struct State {
        Target resolved;
        Target real;
        /// The target with which the nickname was added, while its description is still to be written.
        std::string undescribed;
        /// By this object, whose ObjectExists does not change with that.
        bool created = false;
    };

    const DispatchTable& Members() const override;

    Status Bind(const std::string& name);
    Status Renew() { return Bind(FullName()); }
    Status ReadTargets();
    /// A name that is gone is no failure, or a nickname for it could never be erased.
    Status LookUp(const std::string& name, Target& target);

    Status New(const std::string& target);
    Status CommitChanges();
    bool IsUntouched();
    Status Erase();

    State m_state;
};

} // namespace ole
