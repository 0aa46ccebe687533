#include "lab/server/mail/mailbox.h"

#include "lab/server/message.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <ctime>

namespace lab::mail {

Message& Folder::MessageNamed(const std::string& id)
{
    const auto found = std::ranges::find(messages, id, &Message::id);
    if (found == messages.end())
        Fail(VEV_MAIL_NO_MESSAGE);
    return *found;
}

Message& Folder::Draft(const std::string& id)
{
    const auto found = std::ranges::find(messages, id, &Message::id);
    return found == messages.end() ? messages.emplace_back(Message{id}) : *found;
}

uint16_t Folder::UnreadCount() const
{
    return std::ranges::count(messages, true, &Message::unread);
}

Folder* Mailbox::FindFolder(const std::string& folder)
{
    const auto found = std::ranges::find_if(folders, [&](Folder& f) { return base::EqualsNoCase(f.name, folder); });
    return found == folders.end() ? nullptr : &*found;
}

Folder& Mailbox::FolderNamed(const std::string& folder)
{
    Folder* found = FindFolder(folder);
    if (!found)
        Fail(VEV_MAIL_BAD_ARGUMENT);
    return *found;
}

Folder& Mailbox::AddFolder(const std::string& folder)
{
    if (folder.empty() || FindFolder(folder))
        Fail(VEV_MAIL_BAD_ARGUMENT);
    return folders.emplace_back(Folder{folder});
}

void Mailbox::RemoveFolder(std::string folder)
{
    folder = FolderNamed(folder).name;
    if (folder == VEV_MAIL_GENERAL_FOLDER || folder == VEV_MAIL_WASTEBASKET)
        Fail(VEV_MAIL_RESERVED_FOLDER);
    folders.remove_if([&](const Folder& candidate) { return candidate.name == folder; });
    for (auto child = folders.begin(); (child = std::ranges::find(folders, folder, &Folder::parent)) != folders.end();)
        RemoveFolder(child->name);
}

void Mailbox::Add(Folder& folder, Message message)
{
    changes.push_back({message.id, folder.name, ChangeKind::Added, static_cast<uint32_t>(std::time(nullptr))});
    folder.messages.push_back(std::move(message));
}

Message Mailbox::Remove(Folder& folder, const std::string& id)
{
    Message removed = folder.MessageNamed(id);
    folder.messages.remove_if([&](const Message& message) { return message.id == removed.id; });
    changes.push_back({removed.id, folder.name, ChangeKind::Removed, static_cast<uint32_t>(std::time(nullptr))});
    return removed;
}

} // namespace lab::mail
