#include "attredit/values/rights.h"

#include <algorithm>
#include <iterator>

namespace attredit {
namespace {

struct RightsEntry {
    uint32_t low;
    uint32_t high;
    uint32_t owner;
    uint32_t administrator;
    uint32_t everyone;
};

/// The first also holds for the numbers that no row covers.
constexpr RightsEntry kRights[] = {
    {200000, 209999, 7, 7, 7}, {210000, 219999, 7, 7, 3}, {220000, 229999, 7, 7, 5}, {230000, 239999, 7, 7, 1},
    {240000, 249999, 7, 7, 4}, {250000, 259999, 7, 7, 0}, {260000, 269999, 7, 3, 3}, {270000, 279999, 7, 3, 1},
    {280000, 289999, 7, 3, 0}, {290000, 299999, 7, 5, 5}, {300000, 309999, 7, 5, 1}, {310000, 319999, 7, 5, 4},
    {320000, 329999, 7, 5, 0}, {330000, 339999, 7, 1, 1}, {340000, 349999, 7, 1, 0}, {350000, 359999, 7, 4, 4},
    {360000, 369999, 7, 4, 0}, {370000, 379999, 7, 0, 0}, {380000, 389999, 3, 7, 3}, {390000, 399999, 3, 7, 1},
    {400000, 409999, 3, 7, 0}, {410000, 419999, 5, 7, 5}, {420000, 429999, 5, 7, 1}, {430000, 439999, 5, 7, 4},
    {440000, 449999, 5, 7, 0}, {450000, 459999, 1, 7, 1}, {460000, 469999, 1, 7, 0}, {470000, 479999, 4, 7, 4},
    {480000, 489999, 4, 7, 0}, {490000, 499999, 0, 7, 0}, {500000, 700000, 0, 0, 0},
};

const RightsEntry& FindRightsEntry(uint32_t attribute)
{
    const auto found = std::ranges::find_if(
        kRights, [attribute](const RightsEntry& entry) { return entry.low <= attribute && attribute <= entry.high; });
    return found == std::end(kRights) ? kRights[0] : *found;
}

} // namespace

uint32_t RightsOn(uint32_t attribute, bool isOwner, bool isAdministrator)
{
    const RightsEntry& entry = FindRightsEntry(attribute);
    return entry.everyone | (isOwner ? entry.owner : 0) | (isAdministrator ? entry.administrator : 0);
}

} // namespace attredit
