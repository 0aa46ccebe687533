// Folders, flat and as a tree.
#include "lab/server/mail/mail_call.h"

#include <algorithm>

namespace lab::mail {
namespace {

/// The flag with which emptying a folder also empties those in it.
constexpr uint32_t kWithSubfolders = 2;

void Create(MailCall& call)
{
    Mailbox& mailbox = call.TakeMailbox();
    mailbox.AddFolder(call.in.Text());
}

/// Without a folder's name, this empties the mailbox.
void Delete(MailCall& call)
{
    Mailbox& mailbox = call.TakeMailbox();
    if (const std::string name = call.in.Text(); !name.empty())
        return mailbox.RemoveFolder(name);
    call.RequireAdministrator();
    for (Folder& folder : mailbox.folders)
        folder.messages.clear();
}

void Rename(MailCall& call)
{
    Folder& folder = call.TakeFolder();
    const std::string name = call.in.Text();
    if (folder.name == VEV_MAIL_GENERAL_FOLDER || folder.name == VEV_MAIL_WASTEBASKET)
        Fail(VEV_MAIL_RESERVED_FOLDER);
    if (call.mailbox->FindFolder(name))
        Fail(VEV_MAIL_BAD_ARGUMENT);
    for (Folder& child : call.mailbox->folders) {
        if (child.parent == folder.name)
            child.parent = name;
    }
    folder.name = name;
}

void SetLongName(MailCall& call)
{
    Folder& folder = call.TakeFolder();
    folder.longName = call.TakeCounted();
}

void PutFolder(MailCall& call, const Folder& folder)
{
    call.out.Text(folder.name).U16(folder.messages.size()).U16(folder.UnreadCount()).U16(folder.indexes.size());
}

/// With a field's code, the folders that hold a message with that value.
void GetFolders(MailCall& call)
{
    const Mailbox& mailbox = call.TakeMailbox();
    const std::string code = call.in.Text();
    const std::string value = call.TakeCounted();
    const uint16_t start = call.in.U16();
    call.in.U16();
    std::vector<const Folder*> selected;
    for (const Folder& folder : mailbox.folders) {
        if (code.empty() || std::ranges::any_of(folder.messages, [&](auto& m) { return m.Value(code) == value; }))
            selected.push_back(&folder);
    }
    call.out.U16(start).U16(selected.size());
    call.PutPage(selected, start, kPageSize, [&](const Folder* folder) {
        PutFolder(call, *folder);
        call.PutCounted(folder->longName);
    });
}

/// The empty name is the root.
std::string TakeParent(MailCall& call)
{
    const std::string name = call.in.Text();
    return name.empty() ? name : call.mailbox->FolderNamed(name).name;
}

std::vector<Folder*> ChildrenOf(Mailbox& mailbox, const std::string& parent)
{
    std::vector<Folder*> children;
    for (Folder& folder : mailbox.folders) {
        if (folder.parent == parent)
            children.push_back(&folder);
    }
    return children;
}

void GetTreeFolders(MailCall& call)
{
    Mailbox& mailbox = call.TakeMailbox();
    const std::vector<Folder*> children = ChildrenOf(mailbox, TakeParent(call));
    call.in.U16();
    const uint16_t start = call.in.U16();
    call.in.U16();
    call.out.U16(start).U16(children.size());
    call.PutPage(children, start, kPageSize, [&](const Folder* folder) {
        PutFolder(call, *folder);
        call.out.U16(ChildrenOf(mailbox, folder->name).size()).Text(folder->parent);
        call.PutCounted(folder->longName);
    });
}

/// The short name in the request is taken as the parent's; the new folder gets one from the service.
void CreateTreeFolder(MailCall& call)
{
    Mailbox& mailbox = call.TakeMailbox();
    const std::string longName = call.TakeCounted();
    const std::string parent = TakeParent(call);
    call.in.U16();
    Folder& folder = mailbox.AddFolder(call.mail.NewId());
    folder.longName = longName;
    folder.parent = parent;
    call.out.Text(folder.name);
}

void DeleteTreeFolder(MailCall& call)
{
    const Folder& folder = call.TakeFolder();
    call.in.U32();
    call.mailbox->RemoveFolder(folder.name);
}

void MoveTreeFolder(MailCall& call)
{
    Folder& folder = call.TakeFolder();
    const std::string parent = TakeParent(call);
    for (std::string above = parent; !above.empty(); above = call.mailbox->FolderNamed(above).parent) {
        if (above == folder.name)
            Fail(VEV_MAIL_BAD_ARGUMENT);
    }
    folder.parent = parent;
    folder.longName = call.TakeCounted();
}

void Empty(Mailbox& mailbox, const std::string& name, uint32_t flags)
{
    if (!name.empty())
        mailbox.FolderNamed(name).messages.clear();
    if (flags & kWithSubfolders) {
        for (const Folder* child : ChildrenOf(mailbox, name))
            Empty(mailbox, child->name, flags);
    }
}

void EmptyTreeFolder(MailCall& call)
{
    Mailbox& mailbox = call.TakeMailbox();
    const std::string name = TakeParent(call);
    Empty(mailbox, name, call.in.U32());
}

} // namespace

void ServeFolders(Procedures procedures)
{
    procedures.Serve(kMailInterface, 22, kEver, Create);
    procedures.Serve(kMailInterface, 23, kEver, Delete);
    procedures.Serve(kMailInterface, 24, kEver, Rename);
    procedures.Serve(kMailInterface, 71, 7, GetFolders);
    procedures.Serve(kMailInterface, 72, 7, SetLongName);
    procedures.Serve(kMailInterface, 86, 12, GetTreeFolders);
    procedures.Serve(kMailInterface, 87, 12, CreateTreeFolder);
    procedures.Serve(kMailInterface, 88, 12, DeleteTreeFolder);
    procedures.Serve(kMailInterface, 89, 12, MoveTreeFolder);
    procedures.Serve(kMailInterface, 90, 12, EmptyTreeFolder);
}

} // namespace lab::mail
