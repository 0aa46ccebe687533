/*
 * Reads and writes a login profile in pieces on top of calls that transfer it whole. Each piece
 * read fetches the entire profile, and a write past position 0 reads, patches and stores it.
 * Nothing is kept between calls, so the caller carries the position on. Reading counts carriage
 * returns and writing does not, so a position from one does not serve the other.
 */
#include "automation/server/objects/login_profile.h"

#include "orvex/accounts.h"
#include "platform/base/line_ends.h"

namespace ole {

Status ReadProfile(const ObjectAddress& user, std::string& profile)
{
    // The extra byte lets a text of VEV_PROFILE_SIZE characters show up as too long below.
    base::FixedString<VEV_PROFILE_SIZE + 1> buffer;
    NameBuffer fullName;
    uint16_t size = buffer.kSize, nameSize = fullName.kSize;
    const Status status = VevGetSDvProfile(user.session, user.name, buffer.data(), &size, fullName.data(), &nameSize);
    profile = buffer.View();
    // A creation that broke off can leave a user without a profile. Without the user there is no full name either.
    const bool isMissing = status == VEV_DV_NOT_FOUND && !fullName.empty();
    // Another program may have stored more than fits. To write a part back would lose the rest.
    const bool isPart = status == VEV_DV_VALUE_CUT || profile.size() >= VEV_PROFILE_SIZE;
    return isPart ? VEV_DV_PROFILE_TOO_LONG : isMissing ? VEV_OK : status;
}

Status ReadProfilePiece(const ObjectAddress& user, int16_t& length, int16_t& position, appfw::TextBuffer piece)
{
    if (piece.Capacity() == 0 || position < 0)
        return VEV_DV_BAD_ARGUMENT;
    std::string profile;
    if (const Status status = ReadProfile(user, profile))
        return status;

    const std::string whole = base::WithCarriageReturns(profile);
    // With a capacity of 4, ten characters come as 4, 4 and 2, and the position goes 4, 8, 0. If
    // the last piece fills the buffer exactly, one more call gives length 0 and position 0.
    const std::string text = whole.substr(std::min<size_t>(position, whole.size()), piece.Capacity());
    piece.Assign(text);
    length = text.size();
    position = text.size() < piece.Capacity() ? 0 : position + length;
    return VEV_OK;
}

Status WriteProfilePiece(const ObjectAddress& user, int16_t& length, int16_t& position, const std::string& text)
{
    if (length <= 0 || text.empty() || position < 0)
        return VEV_DV_BAD_ARGUMENT;
    std::string piece = text.substr(0, length);
    std::erase(piece, '\r');
    // ReadProfile would refuse a profile of this size.
    if (position + piece.size() >= VEV_PROFILE_SIZE)
        return VEV_DV_PROFILE_TOO_LONG;

    std::string profile;
    if (const Status status = position > 0 ? ReadProfile(user, profile) : VEV_OK)
        return status;
    // A write may not leave a gap, and replace would throw here.
    if (static_cast<size_t>(position) > profile.size())
        return VEV_DV_BAD_ARGUMENT;
    // Writing "XY" at 2 turns "abcdef" into "abXYef"; at the end of the profile it appends.
    profile.replace(position, piece.size(), piece);
    if (const Status status = VevSetSDvProfile(user.session, user.name, profile.c_str()))
        return status;
    length = piece.size();
    position += length;
    return VEV_OK;
}

} // namespace ole
