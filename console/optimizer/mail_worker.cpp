// Finds the mailboxes whose owners no longer exist.
#include "console/optimizer/former_names.h"
#include "console/optimizer/resource.h"
#include "console/optimizer/worker.h"
#include "orvex/mail.h"
#include "orvex/rpc.h"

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
    using Mailboxes = std::vector<std::string>;

    void Check(const char* service) override;
    void CheckService(const char* service);
    VEV_STATUS CheckMailboxes(VEV_MAIL_SESSION* mail, Mailboxes& ownerless);
    void HandleOwnerless(VEV_MAIL_SESSION* mail, const Mailboxes& mailboxes);
    void Empty(VEV_MAIL_SESSION* mail, const char* mailbox);

    const SVCCFGSTRUCT& m_settings = m_run.settings.services;
    decltype(Counters::mail)& m_count = m_run.counters.mail;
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
    Name answering = service;
    int16_t revision = 0;
    base::Handle<VEV_MAIL_SESSION*, VevEndMailSession> mail;
    VEV_STATUS status = VevStartMailSession(m_run.groups.user.c_str(), answering.data(), &revision, mail.Receive());
    if (status)
        return NoteNotChecked(service, status);
    Mailboxes ownerless;
    if ((status = CheckMailboxes(mail.Get(), ownerless)))
        NoteBrokenOff(service, appfw::FormatText(IDS_MAILBOXES_FAILED, status));
    if (!ownerless.empty())
        HandleOwnerless(mail.Get(), ownerless);
    ShowStatus(IDC_MAILBOX_STATUS, IDS_COMPLETE);
}

VEV_STATUS MailWorker::CheckMailboxes(VEV_MAIL_SESSION* mail, Mailboxes& ownerless)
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
            if (m_run.cancelled)
                return ERROR_CANCELLED;
            ShowStatus(IDC_MAILBOX_STATUS, IDS_PROCESSING_MAILBOX, mailbox);
            Name owner;
            const VEV_STATUS status = Directory().Resolve(mailbox, owner);
            if (wire::MeansNoObject(status))
                ownerless.emplace_back(mailbox);
            else if (status)
                Print(IDS_OWNER_CHECK_FAILED, mailbox, status);
        }
        done += count;
        wanted = std::min(kMailboxesPerPage, total - done);
    }
    return VEV_OK;
}

void MailWorker::HandleOwnerless(VEV_MAIL_SESSION* mail, const Mailboxes& mailboxes)
{
    // Not before the owners were looked up, or a rename in between would go unnoticed.
    FormerNames formerNames;
    const VEV_STATUS unread = m_settings.CleanMailboxes ? formerNames.Read(Directory(), m_run.cancelled) : VEV_OK;
    for (const std::string& mailbox : mailboxes) {
        if (m_run.cancelled)
            return;
        const std::scoped_lock hold(m_run.repairLock);
        // It may have been a nickname under repair.
        Name owner;
        const VEV_STATUS status = Directory().Resolve(mailbox.c_str(), owner);
        if (!wire::MeansNoObject(status)) {
            if (status)
                Print(IDS_OWNER_CHECK_FAILED, mailbox, status);
            continue;
        }
        ++m_count.orphaned;
        Print(IDS_INVALID_NAME, mailbox);
        const std::string doubt =
            unread ? appfw::FormatText(IDS_FORMER_NAMES_UNREAD, unread) : formerNames.DoubtAbout(mailbox);
        if (!doubt.empty())
            Write(doubt);
        else if (m_settings.CleanMailboxes && m_run.lostNicknames.empty())
            Empty(mail, mailbox.c_str());
    }
}

void MailWorker::Empty(VEV_MAIL_SESSION* mail, const char* mailbox)
{
    VEV_STATUS status = VevEmptyMailbox(mail, mailbox);
    // Perhaps only the answer was lost, and nothing is left to do.
    if (wire::MayBeDone(status))
        status = VevEmptyMailbox(mail, mailbox);
    if (status)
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
