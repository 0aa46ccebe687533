// Finds the mailboxes whose owners no longer exist.
#include "console/optimizer/former_names.h"
#include "console/optimizer/resource.h"
#include "console/optimizer/worker.h"
#include "orvex/mail.h"
#include "orvex/rpc.h"
#include "orvex/workstation.h"

#include <algorithm>

namespace optimizer {
namespace {

constexpr Worker::Plan kPlan{"services.out",    VEV_CLASS_SERVICE,  VEV_CHARSET_LATIN1,
                             VEV_CHARSET_ASCII, IDC_SERVICE_STATUS, IDC_MAILBOX_STATUS};

constexpr int kMailboxesPerPage = 100;

class MailWorker : public Worker {
public:
    explicit MailWorker(Run& run) : Worker(run, kPlan) {}

private:
    void Check(const char* service) override;
    void CheckService(const char* service);
    VEV_STATUS CheckMailboxes(VEV_MAIL_SESSION* mail);
    void CheckMailbox(VEV_MAIL_SESSION* mail, const char* mailbox);
    /// Says so in the report.
    bool MayBelongToRenamedUser(const char* mailbox);
    void Empty(VEV_MAIL_SESSION* mail, const char* mailbox);

    const SVCCFGSTRUCT& m_settings = m_run.settings.services;
    decltype(Counters::mail)& m_count = m_run.counters.mail;
    FormerNames m_formerNames{m_run.cancelled};
};

void MailWorker::Check(const char* service)
{
    uint16_t type = 0;
    if (const VEV_STATUS status = VevGetSDvSvc(Directory(), service, nullptr, nullptr, nullptr, nullptr, &type))
        return NoteNotChecked(service, status);
    if (type != VEV_SERVICE_MAIL)
        return;
    ++m_count.seen;
    ShowStatus(IDC_SERVICE_STATUS, IDS_PROCESSING_SERVICE, service);
    if (m_settings.ValidateMailboxes)
        CheckService(service);
}

void MailWorker::CheckService(const char* service)
{
    SetHead(service, true);
    Name user;
    Name answering = service;
    int16_t revision = 0;
    base::Handle<VEV_MAIL_SESSION*, VevEndMailSession> mail;
    VEV_STATUS status = VevGetUserName(user.data());
    if (status || (status = VevStartMailSession(user.c_str(), answering.data(), &revision, mail.Receive())))
        NoteNotChecked(service, status);
    else if ((status = CheckMailboxes(mail.Get())))
        NoteBrokenOff(service, appfw::FormatText(IDS_MAILBOXES_FAILED, status));
}

VEV_STATUS MailWorker::CheckMailboxes(VEV_MAIL_SESSION* mail)
{
    char mailboxes[kMailboxesPerPage][VEV_NAME_SIZE];
    for (int done = 0, wanted = kMailboxesPerPage; wanted > 0;) {
        int16_t count = 0;
        int16_t total = 0;
        if (const VEV_STATUS status = VevListMailboxes(mail, mailboxes, done, wanted, &count, &total))
            return status;
        if (count <= 0)
            break;
        for (const char* mailbox : std::span(mailboxes, count)) {
            ShowStatus(IDC_MAILBOX_STATUS, IDS_PROCESSING_MAILBOX, mailbox);
            CheckMailbox(mail, mailbox);
        }
        done += count;
        wanted = std::min(kMailboxesPerPage, total - done);
    }
    ShowStatus(IDC_MAILBOX_STATUS, IDS_COMPLETE);
    return VEV_OK;
}

void MailWorker::CheckMailbox(VEV_MAIL_SESSION* mail, const char* mailbox)
{
    const std::scoped_lock hold(m_run.repairLock);
    Name owner;
    const VEV_STATUS status = Directory().Resolve(mailbox, owner);
    if (IsMissing(status)) {
        ++m_count.orphaned;
        Print(IDS_INVALID_NAME, mailbox);
        if (!MayBelongToRenamedUser(mailbox) && m_settings.CleanMailboxes && m_run.lostNicknames.empty())
            Empty(mail, mailbox);
    } else if (status) {
        Print(IDS_OWNER_CHECK_FAILED, mailbox, status);
    }
}

bool MailWorker::MayBelongToRenamedUser(const char* mailbox)
{
    std::string user;
    const VEV_STATUS status = m_formerNames.FindUser(Directory(), m_run.groups.toProcess, mailbox, user);
    if (status)
        Print(IDS_FORMER_NAMES_UNREAD, status);
    else if (!user.empty())
        Print(IDS_FORMER_NAME, user.c_str());
    return status || !user.empty();
}

void MailWorker::Empty(VEV_MAIL_SESSION* mail, const char* mailbox)
{
    if (const VEV_STATUS status = VevEmptyMailbox(mail, mailbox))
        return Print(IDS_EMPTYING_FAILED, status, mailbox);
    ++m_count.emptied;
    Print(IDS_MAILBOX_EMPTIED, mailbox);
}

} // namespace

std::unique_ptr<Worker> MakeMailWorker(Run& run)
{
    return std::make_unique<MailWorker>(run);
}

} // namespace optimizer
