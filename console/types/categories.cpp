#include "console/types/categories.h"

#include "console/plugin/module_interface.h"
#include "platform/base/strings.h"

#include <charconv>

namespace console {

std::optional<int32_t> LeadingNumber(std::string_view text)
{
    text = base::Trim(text);
    if (text.starts_with('+'))
        text.remove_prefix(1);
    int32_t number = 0;
    if (std::from_chars(text.data(), text.data() + text.size(), number).ec != std::errc())
        return std::nullopt;
    return number;
}

CServiceCategoryArray ParseCategories(std::string_view text)
{
    if (text.ends_with(','))
        text.remove_suffix(1);
    CServiceCategoryArray categories;
    int32_t category = kAnyCategory;
    for (const std::string_view piece : base::Split(text, ',')) {
        category = LeadingNumber(piece).value_or(category);
        categories.push_back(category);
    }
    return categories;
}

} // namespace console
