#include "modules/user/login_profile.h"

namespace user {

std::optional<std::string> ReadProfile(dirvale::CDirvaleUserDriver& user)
{
    std::string text;
    int16_t position = 0;
    do {
        const auto piece = user.ReadProfileData(position, kLongestProfile);
        if (!piece)
            return std::nullopt;
        text += *piece;
    } while (position > 0);
    return text;
}

bool WriteProfile(dirvale::CDirvaleUserDriver& user, std::string_view text)
{
    int16_t position = 0;
    return user.WriteProfileData(position, text);
}

} // namespace user
