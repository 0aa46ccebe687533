// How the attribute search dialog reaches the attribute query dialog that owns it.
#pragma once

#include "client/support/library/list_box/query.h"

namespace support {

/// The window property of the query dialog that points to its ConditionList.
constexpr char kConditionListProperty[] = "FindDlg";

struct NamedCondition {
    Condition condition;
    std::string attributeName;
};

class ConditionList {
public:
    /// The condition to be edited, or a new one on the selected attribute; nothing when there is neither.
    virtual std::optional<NamedCondition> Edited() const = 0;
    /// Replaces the condition on the same attribute, or adds this one. False when the list is full.
    virtual bool Store(const NamedCondition& edited) = 0;

protected:
    ~ConditionList() = default;
};

} // namespace support
