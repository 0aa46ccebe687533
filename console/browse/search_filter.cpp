#include "console/browse/search_filter.h"

#include "console/browse/resource.h"
#include "platform/appfw/texts.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace browse {

void SearchFilter::ResetFilter()
{
    *this = {};
}

void SearchFilter::ResetNamePattern()
{
    ResetFilter();
    namePattern = appfw::LoadText(IDS_ALL_NAMES);
}

std::string SearchFilter::PatternOf(VEV_ATTR_ID attribute) const
{
    const auto found = std::ranges::find_if(m_criteria, [&](const auto& held) { return held.IsFor(attribute); });
    return found == m_criteria.end() ? "" : found->pattern;
}

void SearchFilter::AddCriterion(VEV_ATTR_ID attribute, const std::string& pattern)
{
    std::erase_if(m_criteria, [&](const auto& held) { return held.IsFor(attribute); });
    if (!pattern.empty() && FreeCriterionSlots() > 0)
        m_criteria.push_back({attribute, pattern});
}

VEV_DVDA_ATTR_SEL SearchFilter::Selection() const
{
    VEV_DVDA_ATTR_SEL selection{.match = VEV_DVDA_MATCH_PATTERN, .selector = VEV_DVDA_ANY_SELECTOR};
    base::CopyText(selection.namePattern, namePattern);
    for (const auto& [id, pattern] : m_criteria) {
        const uint16_t match = pattern.find('*') == pattern.npos ? VEV_DVDA_MATCH_EXACT : VEV_DVDA_MATCH_PATTERN;
        const VEV_ATTR_VALUE value{VEV_ATTR_STRING, static_cast<uint16_t>(pattern.size() + 1),
                                   const_cast<char*>(pattern.c_str())};
        selection.criteria[selection.criterionCount++] = {match, id.vendor, id.attribute, value};
    }
    return selection;
}

} // namespace browse
