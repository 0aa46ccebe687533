#include "modules/user/typed_values.h"

#include "platform/base/fixed_string.h"

#include <algorithm>

namespace user {
namespace {

std::string LastDayOfThisYear()
{
    SYSTEMTIME today;
    GetLocalTime(&today);
    const SYSTEMTIME last{.wYear = today.wYear, .wMonth = 12, .wDay = 31};
    base::FixedString<80> text;
    GetDateFormatA(LOCALE_USER_DEFAULT, DATE_SHORTDATE, &last, nullptr, text.data(), text.kSize);
    return text.c_str();
}

} // namespace

HomeGroup HomeGroup::Of(std::string_view name)
{
    const auto parts = base::Split(name, '@');
    if (parts.size() < 2)
        return {};
    return {std::string(parts[parts.size() - 2]), std::string(parts.back())};
}

std::string HomeGroup::CompleteName(const std::string& typed) const
{
    const auto separators = std::ranges::count(typed, '@');
    if (typed.empty() || separators > 1)
        return typed;
    return typed + '@' + (separators == 0 ? FullName() : organization);
}

void OfferExpirationDate(const appfw::CDialog& dialog, UINT checkBox, UINT edit)
{
    const bool expires = dialog.IsChecked(checkBox);
    dialog.SetItemText(edit, expires ? LastDayOfThisYear() : "");
    dialog.EnableItem(edit, expires);
}

bool SetExpiration(dirvale::CDirvaleUserDriver& user, const std::string& date)
{
    if (!user.ValidateExpirationDate(date))
        return false;
    user.SetExpirationDate(date);
    if (user.ObjectErrorCode())
        return false;
    user.SetHasExpirationDate(true);
    return true;
}

} // namespace user
