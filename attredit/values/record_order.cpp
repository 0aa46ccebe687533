#include "attredit/values/record_order.h"

#include "platform/base/strings.h"

#include <algorithm>
#include <cstdio>

namespace attredit {
namespace {

std::pair<unsigned, unsigned> NumbersIn(const std::string& name)
{
    std::pair<unsigned, unsigned> numbers;
    std::sscanf(name.c_str(), "<%u:%u>", &numbers.first, &numbers.second);
    return numbers;
}

std::pair<bool, uint8_t> RankOf(char c)
{
    const uint8_t upper = base::ToUpper(c);
    return {upper < 'A' || upper > 'Z', upper};
}

} // namespace

std::weak_ordering CompareRecordNames(const std::string& left, const std::string& right)
{
    if (const auto unnamed = left.starts_with('<') <=> right.starts_with('<'); unnamed != 0)
        return unnamed;
    if (left.starts_with('<'))
        return NumbersIn(left) <=> NumbersIn(right);
    return std::lexicographical_compare_three_way(left.begin(), left.end(), right.begin(), right.end(),
                                                  [](char a, char b) { return RankOf(a) <=> RankOf(b); });
}

} // namespace attredit
