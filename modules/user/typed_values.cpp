#include "modules/user/typed_values.h"

#include "platform/base/fixed_string.h"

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
