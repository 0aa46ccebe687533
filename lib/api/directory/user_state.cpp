// What a user's main record says about the account: description, expiration and the two switches.
#include "lib/api/directory/records.h"
#include "orvex/accounts.h"
#include "orvex/login.h"

#include <cstring>

using namespace api;

namespace {

/// MMDDYY and MMDDCCYY.
using ShortDate = std::array<char, VEV_SHORT_DATE_SIZE>;
using LongDate = std::array<char, VEV_LONG_DATE_SIZE>;

constexpr size_t kYearOffset = 4;
constexpr std::string_view kNoDate = "000000";
/// What servers that know only the 1900s see in place of any later date.
constexpr std::string_view kLastOldDate = "123199";

std::string_view View(const auto& date)
{
    return {std::data(date), std::size(date)};
}

LongDate WithCentury(std::string_view date, std::string_view century)
{
    return {date[0], date[1], date[2], date[3], century[0], century[1], date[4], date[5]};
}

ShortDate WithoutCentury(const LongDate& date)
{
    return {date[0], date[1], date[2], date[3], date[6], date[7]};
}

std::string_view CenturyOf(const LongDate& date)
{
    return View(date).substr(kYearOffset, 2);
}

LongDate ExpirationOf(const VEV_USER_RECORD& user)
{
    const std::string_view first = View(user.expiration);
    const std::string_view later = View(user.laterExpiration);
    if (first == kLastOldDate && later[0] && later != kNoDate)
        return WithCentury(later, "20");
    return WithCentury(first, first == kNoDate ? "00" : "19");
}

void SetExpiration(VEV_USER_RECORD& user, const LongDate& date)
{
    const ShortDate digits = WithoutCentury(date);
    const bool later = CenturyOf(date) == "20";
    std::ranges::copy(later ? kLastOldDate : View(digits), user.expiration);
    std::ranges::copy(later ? View(digits) : kNoDate, user.laterExpiration);
}

Status TakeDate(const char* text, LongDate& date)
{
    if (strnlen(text, date.size()) < date.size())
        return VEV_DV_BAD_DATE;
    std::copy_n(text, date.size(), date.begin());
    const bool valid = CenturyOf(date) == "19" || CenturyOf(date) == "20" || date == WithCentury(kNoDate, "00");
    return valid ? VEV_OK : VEV_DV_BAD_DATE;
}

Status SetLoginDisabled(VEV_DV_SESS* session, const char* user, uint16_t disabled)
{
    return VevSetSDvUserAttrib(session, user, nullptr, nullptr, &disabled, nullptr);
}

} // namespace

VEV_STATUS WINAPI VevGetSDvUserAttrib2(VEV_DV_SESS* session, const char* user, char* description,
                                       uint16_t* descriptionSize, char* expiration, uint16_t* loginDisabled,
                                       uint16_t* mustChangePassword, VEV_TIME_T* lastPasswordChange,
                                       VEV_TIME_T* lastLogin)
{
    Name name;
    if (const Status status = TakeName(session, user, name))
        return status;
    VEV_ASSOC_RECORD record;
    if (const Status status = ReadMainRecord(session, VEV_CLASS_USER, name, record))
        return status;
    if (expiration)
        std::ranges::copy(ExpirationOf(record.user), expiration);
    GiveValue(record.user.loginDisabled, loginDisabled);
    GiveValue(record.user.mustChangePassword, mustChangePassword);
    GiveValue(record.user.lastPasswordChange, lastPasswordChange);
    GiveValue(record.user.lastLogin, lastLogin);
    return GiveDescription(session, record.user.description, description, descriptionSize);
}

VEV_STATUS WINAPI VevGetSDvUserAttrib(VEV_DV_SESS* session, const char* user, char* description,
                                      uint16_t* descriptionSize, char* expiration, uint16_t* loginDisabled,
                                      uint16_t* mustChangePassword, VEV_TIME_T* lastPasswordChange,
                                      VEV_TIME_T* lastLogin)
{
    LongDate date{};
    const Status status = VevGetSDvUserAttrib2(session, user, description, descriptionSize, date.data(), loginDisabled,
                                               mustChangePassword, lastPasswordChange, lastLogin);
    if (expiration && (!status || status == VEV_DV_VALUE_CUT))
        std::ranges::copy(WithoutCentury(date), expiration);
    return status;
}

VEV_STATUS WINAPI VevSetSDvUserAttrib2(VEV_DV_SESS* session, const char* user, const char* description,
                                       const char* expiration, const uint16_t* loginDisabled,
                                       const uint16_t* mustChangePassword)
{
    LongDate date{};
    if (const Status status = expiration ? TakeDate(expiration, date) : VEV_OK)
        return status;
    RecordKey key{VEV_CLASS_USER, VEV_RECORD_MAIN};
    if (const Status status = TakeName(session, user, key.name))
        return status;
    VEV_ASSOC_RECORD record;
    if (const Status status = ReadMainRecord(session, key.objectClass, key.name, record))
        return status;

    if (description) {
        Description text;
        if (const Status status = TakeDescription(session, description, text))
            return status;
        base::CopyText(record.user.description, text);
    }
    if (expiration)
        SetExpiration(record.user, date);
    if (loginDisabled)
        record.user.loginDisabled = *loginDisabled;
    if (mustChangePassword)
        record.user.mustChangePassword = *mustChangePassword;
    if (const Status status = ReplaceRecord(session, key, record))
        return status;

    constexpr uint16_t kAccountChanged = 4;
    VevResetCaps(nullptr, user, kAccountChanged);
    return VEV_OK;
}

VEV_STATUS WINAPI VevSetSDvUserAttrib(VEV_DV_SESS* session, const char* user, const char* description,
                                      const char* expiration, const uint16_t* loginDisabled,
                                      const uint16_t* mustChangePassword)
{
    LongDate date{};
    if (expiration) {
        const std::string_view digits(expiration, strnlen(expiration, VEV_SHORT_DATE_SIZE));
        if (digits.size() < VEV_SHORT_DATE_SIZE)
            return VEV_DV_BAD_DATE;
        date = WithCentury(digits, digits == kNoDate ? "00" : digits[kYearOffset] >= '7' ? "19" : "20");
    }
    return VevSetSDvUserAttrib2(session, user, description, expiration ? date.data() : nullptr, loginDisabled,
                                mustChangePassword);
}

VEV_STATUS WINAPI VevDisableSLogin(VEV_DV_SESS* session, const char* user)
{
    return SetLoginDisabled(session, user, 1);
}

VEV_STATUS WINAPI VevEnableSLogin(VEV_DV_SESS* session, const char* user)
{
    return SetLoginDisabled(session, user, 0);
}
