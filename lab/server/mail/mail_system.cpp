#include "lab/server/mail/mail_system.h"

#include "lab/server/mail/mail_call.h"
#include "orvex/rpc.h"
#include "platform/base/strings.h"

#include <cinttypes>
#include <ctime>

namespace lab::mail {
namespace {

using Words = Network::Words;

const ServiceRegistration<MailSystem> kRegistration;

void LoadService(MailSystem& mail, const std::string& service, Config settings)
{
    const std::string users = settings["users"].Text();
    for (const auto& [key, object] : mail.directory.All()) {
        if (object.objectClass == VEV_CLASS_USER && MatchesPattern(users, object.name))
            mail.AddMailbox(object.name, service);
    }
    for (const std::string& name : settings["otherMailboxes"].Texts())
        mail.AddMailbox(name, service);
}

void Post(MailSystem& mail, const std::string& from, const std::string& to, const std::string& subject,
          const std::string& text, bool read = false)
{
    Mailbox* mailbox = mail.FindMailbox(to);
    if (!mailbox)
        throw std::invalid_argument("no mailbox named " + to);
    mail.Deliver(mail.Compose(Latin1ToPc(from), Latin1ToPc(to), Latin1ToPc(subject), Latin1ToPc(text)), *mailbox);
    mailbox->FolderNamed(VEV_MAIL_GENERAL_FOLDER).messages.back().unread = !read;
}

void AddCommands(MailSystem& mail)
{
    const auto add = [&](const char* name, auto change) {
        mail.network.OnCommand(name, [=](const Words& words) { return change(words), ""; });
    };
    add("mail.revision", [&mail](const Words& w) { mail.revision = ToNumber(w.at(0)); });
    add("mail.capabilities", [&mail](const Words& w) { mail.capabilities = ToNumber(w.at(0)); });
    add("mail.add-mailbox", [&mail](const Words& w) { mail.AddMailbox(w.at(1), w.at(0)); });
    add("mail.post", [&mail](const Words& w) { Post(mail, w.at(0), w.at(1), w.at(2), w.at(3)); });
    mail.network.OnCommand("mail.sessions", [&mail](const Words&) { return std::to_string(mail.sessions.size()); });
}

} // namespace

MailSystem::MailSystem(Network& network)
    : network(network), directory(network.Service<Directory>()), revision(network.Section("mail")["revision"].Number()),
      capabilities(network.Section("mail")["capabilities"].Number())
{
    const Config settings = network.Section("mail");
    for (const auto& [service, section] : settings["services"].Members())
        LoadService(*this, service, section);
    for (const Config& message : settings["messages"].Items())
        Post(*this, message["from"].Text(), message["to"].Text(), message["subject"].Text(), message["text"].Text(),
             message["read"].Flag());

    network.Advertise(VEV_SERVICE_MAIL);
    network.OnSessionLoss([this] { sessions.clear(); });
    AddCommands(*this);
    for (const auto serve : {ServeSessions, ServeEnvelopes, ServeContent, ServeMessages, ServeListings, ServeQueries,
                             ServeFolders, ServeMailboxes})
        serve(Procedures{*this});
}

Mailbox* MailSystem::FindMailbox(const std::string& name)
{
    const auto found = mailboxes.find(FoldName(name));
    return found == mailboxes.end() ? nullptr : &found->second;
}

Mailbox& MailSystem::AddMailbox(const std::string& name, const std::string& service)
{
    return mailboxes.try_emplace(FoldName(name), Mailbox{name, service}).first->second;
}

std::string MailSystem::NewId()
{
    return base::Format("M%011" PRIu32, ++lastMessage);
}

Message MailSystem::Compose(const std::string& from, const std::string& to, const std::string& subject,
                            const std::string& text)
{
    const std::time_t now = std::time(nullptr);
    char date[VEV_MAIL_DATE_SIZE];
    std::strftime(date, sizeof date, "%A, %m/%d/%y at %H:%M GMT", std::gmtime(&now));

    Message message{NewId()};
    message.SetText(kOriginatorField, from);
    message.SetText(kFromField, from);
    message.SetText(kSubjectField, subject);
    message.SetText(kTimeField, base::Format("%08" PRIX32 "0000GMT", static_cast<uint32_t>(now)));
    message.SetText(kDateField, date);
    message.SetRecipients(kTo, to);
    message.parts[kTextPart] = text;
    return message;
}

std::vector<Mailbox*> MailSystem::MailboxesOf(const std::string& recipient)
{
    const std::string name = PcToLatin1(std::string(base::Trim(recipient.substr(0, recipient.find('[')), " \"")));
    const DirectoryObject* object = directory.Resolve(name);
    std::vector<Mailbox*> found;
    if (object && object->objectClass == VEV_CLASS_LIST) {
        for (auto& [key, mailbox] : mailboxes) {
            if (directory.IsMember(mailbox.name, object->name))
                found.push_back(&mailbox);
        }
    } else if (Mailbox* mailbox = FindMailbox(object ? object->name : name)) {
        found.push_back(mailbox);
    }
    return found;
}

void MailSystem::Deliver(Message message, Mailbox& mailbox)
{
    message.id = NewId();
    message.unread = true;
    message.SetRecipients(kBcc, "");
    mailbox.Add(mailbox.FolderNamed(VEV_MAIL_GENERAL_FOLDER), std::move(message));
}

void MailSystem::Send(const Message& message, Mailbox& sender)
{
    for (const RecipientKind kind : kRecipientKinds) {
        for (const std::string& recipient : message.Recipients(kind)) {
            const std::vector<Mailbox*> targets = MailboxesOf(recipient);
            for (Mailbox* target : targets)
                Deliver(message, *target);
            if (targets.empty()) {
                Message notice = Compose(sender.service, Latin1ToPc(sender.name), "Undeliverable message", recipient);
                notice.returned = std::make_shared<Message>(message);
                Deliver(std::move(notice), sender);
            }
        }
    }
}

} // namespace lab::mail
