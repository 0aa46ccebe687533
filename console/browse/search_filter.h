// Which names a search is to find.
#pragma once

#include "orvex/dvda.h"

#include <string>
#include <vector>

namespace browse {

constexpr VEV_ATTR_ID kDescription{0, 1};

/// A name pattern, and at most one pattern for each of a few attributes.
class SearchFilter {
public:
    /// Empty stands for every name.
    std::string namePattern;

    /// Both drop all criteria; the first leaves the name pattern empty, the second spells it out.
    void ResetFilter();
    void ResetNamePattern();

    size_t FreeCriterionSlots() const { return VEV_DVDA_MAX_CRITERIA - m_criteria.size(); }
    /// Empty when the attribute has no criterion.
    std::string PatternOf(VEV_ATTR_ID attribute) const;
    /// Whether the attribute has a criterion already, or a slot is free for one.
    bool HasRoomFor(VEV_ATTR_ID attribute) const { return FreeCriterionSlots() > 0 || !PatternOf(attribute).empty(); }
    /// Replaces the attribute's earlier pattern; an empty one removes it. Does nothing without room.
    void AddCriterion(VEV_ATTR_ID attribute, const std::string& pattern);

    /// For the toolkit. It points into this object.
    VEV_DVDA_ATTR_SEL Selection() const;

private:
    struct CAttrCriterion {
        VEV_ATTR_ID id;
        std::string pattern;

        bool IsFor(VEV_ATTR_ID other) const { return id.vendor == other.vendor && id.attribute == other.attribute; }
    };

    std::vector<CAttrCriterion> m_criteria;
};

} // namespace browse
