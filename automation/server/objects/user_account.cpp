#include "automation/server/objects/user_account.h"

#include "orvex/accounts.h"

namespace ole {
namespace {

constexpr WORD kFirstYear = 1987;
constexpr WORD kCentury = 100;

SYSTEMTIME DayOf(std::string_view mmddccyy)
{
    const auto field = [&](size_t at, size_t width) -> WORD {
        return base::ParseUnsigned(mmddccyy.substr(at, width)).value_or(0);
    };
    return {.wYear = field(4, 4), .wMonth = field(0, 2), .wDay = field(2, 2)};
}

} // namespace

Status UserAccount::Read(const ObjectAddress& user, std::string& description)
{
    base::FixedString<VEV_DESCRIPTION_SIZE> text;
    uint16_t size = text.kSize, disabled = 0, mustChange = 0;
    char date[VEV_LONG_DATE_SIZE] = {};
    readFailure = VevGetSDvUserAttrib2(user.session, user.name, text.data(), &size, date, &disabled, &mustChange,
                                       &lastPasswordChange, &lastLogin);
    if (readFailure)
        return readFailure;
    description = text.View();
    loginDisabled = {disabled != 0, disabled != 0};
    mustChangePassword = {mustChange != 0, mustChange != 0};
    expiration = DayOf({date, sizeof date});
    expires = expiration.wMonth && expiration.wDay;
    return VEV_OK;
}

Status UserAccount::Write(const ObjectAddress& user)
{
    if (!loginDisabled.IsChanged() && !mustChangePassword.IsChanged() && !expirationChanged)
        return VEV_OK;
    if (readFailure)
        return readFailure;
    const SYSTEMTIME day = expires ? expiration : SYSTEMTIME{};
    const std::string date = base::Format("%02u%02u%04u", day.wMonth, day.wDay, day.wYear);
    const uint16_t disabled = loginDisabled.isOn, mustChange = mustChangePassword.isOn;
    const Status status = VevSetSDvUserAttrib2(
        user.session, user.name, nullptr, expirationChanged ? date.c_str() : nullptr,
        loginDisabled.IsChanged() ? &disabled : nullptr, mustChangePassword.IsChanged() ? &mustChange : nullptr);
    for (Switch* flag : {&loginDisabled, &mustChangePassword}) {
        if (flag->IsChanged())
            flag->stored = status ? std::nullopt : std::optional(flag->isOn);
    }
    expirationChanged &= status != VEV_OK;
    return status;
}

bool UserAccount::SetExpiration(const std::string& date)
{
    auto day = ParseDate(date);
    if (day && day->wYear < kFirstYear)
        day->wYear += kCentury;
    if (!day || day->wYear < kFirstYear || day->wYear >= kFirstYear + kCentury)
        return false;
    expiration = *day;
    expires = expirationChanged = true;
    return true;
}

} // namespace ole
