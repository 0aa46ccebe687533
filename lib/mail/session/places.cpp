#include "lib/mail/session/places.h"

namespace mail {

bool CanReach(const Session& session, std::string_view mailbox, Reach reach)
{
    if (reach == Reach::AnyWithAdminAccess && session.hasAdminAccess)
        return true;
    return !mailbox.empty() && (session.ownMailbox == mailbox || session.sharedMailbox == mailbox);
}

Status CheckNameLength(const char* name)
{
    return base::OrEmpty(name).size() < VEV_NAME_SIZE ? VEV_OK : VEV_MAIL_NAME_TOO_LONG;
}

Status CheckLoggedInUser(const char* user)
{
    Name loggedIn;
    if (VevGetUserName(loggedIn.data()) != VEV_OK || loggedIn.empty())
        return VEV_MAIL_NOT_LOGGED_IN;
    return loggedIn == base::OrEmpty(user) ? VEV_OK : VEV_MAIL_BAD_ARGUMENT;
}

Status TakeFolderName(const char* given, FolderName& name)
{
    const std::string_view text = base::OrEmpty(given);
    if (text.size() >= VEV_MAIL_FOLDER_SIZE)
        return VEV_MAIL_FOLDER_TOO_LONG;
    if (text.find_first_of("\t\n\f\r/") != text.npos)
        return VEV_MAIL_BAD_ARGUMENT;
    name = text.substr(0, text.find_last_not_of(' ') + 1);
    return name.empty() ? VEV_MAIL_BAD_ARGUMENT : VEV_OK;
}

Status TakeTreeFolderName(const char* given, ShortFolderName& name)
{
    FolderName checked;
    if (!given || (*given && TakeFolderName(given, checked) != VEV_OK))
        return VEV_MAIL_BAD_ARGUMENT;
    name = checked.View();
    return VEV_OK;
}

} // namespace mail
