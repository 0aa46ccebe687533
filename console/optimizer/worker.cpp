#include "console/optimizer/worker.h"

#include "console/optimizer/resource.h"
#include "orvex/directory_listing.h"
#include "orvex/sockets.h"
#include "platform/base/files.h"
#include "platform/base/scope_exit.h"

namespace optimizer {
namespace {

constexpr size_t kRuleLength = 70;

} // namespace

void Worker::Start(std::function<void()> finished)
{
    const auto body = [this, finished] {
        const base::ScopeExit done([&] {
            m_sessions.reset();
            VevThreadDoneEx(GetCurrentThreadId());
            ShowOutcome();
            finished();
        });
        Work();
    };
    // It stands until the file has been closed in good order.
    m_fileFailure = appfw::FormatText(IDS_CANNOT_WRITE, FilePath());
    if (m_thread.Start(body, THREAD_PRIORITY_BELOW_NORMAL))
        return;
    m_fileFailure = appfw::FormatText(IDS_CANNOT_START, GetLastError());
    ShowOutcome();
    finished();
}

Worker::~Worker()
{
    DeleteFileA(FilePath().c_str());
}

std::string Worker::FilePath() const
{
    // Another console may be at work in the same folder.
    return base::JoinPath(base::TempFolder(), base::Format("%lu %s", GetCurrentProcessId(), m_plan.fileName));
}

bool Worker::AppendFindings(TextFile& report) const
{
    if (m_fileFailure.empty())
        return report.Append(FilePath());
    report.WriteLine(m_fileFailure);
    return true;
}

void Worker::Work()
{
    if (!m_file.Create(FilePath())) {
        m_fileFailure = appfw::FormatText(IDS_CANNOT_OPEN, FilePath());
        return;
    }
    for (const std::string& group : m_run.groups.toProcess) {
        if (m_run.cancelled)
            break;
        const std::string pattern = m_run.groups.itemPattern + "@" + group;
        const std::string failure = CheckGroup(pattern);
        m_head.clear();
        if (!failure.empty())
            NoteBrokenOff(pattern, failure);
    }
    if (m_file.Close())
        m_fileFailure.clear();
}

/// Returns why it did not get through the group, if it did not.
std::string Worker::CheckGroup(const std::string& pattern)
{
    ShowStatus(m_plan.statusLine, IDS_INITIALIZING);
    if (m_plan.detailLine)
        ShowStatus(m_plan.detailLine, IDS_INITIALIZING);

    Sessions& sessions = m_sessions.emplace();
    VEV_STATUS status = sessions.listing.Start(m_plan.listingCharset);
    if (status || (status = sessions.checking.Start(m_plan.checkingCharset)))
        return appfw::FormatText(IDS_START_SESSION_FAILED, status);
    if (std::string failure = PrepareGroup(); !failure.empty())
        return failure;

    auto names = orvex::DirectoryListing::Names(sessions.listing, pattern, VEV_LEVEL_ITEM, m_plan.objectClass);
    for (const char* name : names) {
        if (m_run.cancelled)
            break;
        m_head.clear();
        Check(name);
    }
    return names.Status() ? appfw::FormatText(IDS_LISTING_FAILED, names.Status()) : "";
}

void Worker::ShowOutcome()
{
    const std::string& failure = m_fileFailure.empty() ? m_lastFailure : m_fileFailure;
    m_run.status.Set(m_plan.statusLine, failure.empty() ? appfw::LoadText(IDS_COMPLETE) : failure);
    if (m_plan.detailLine)
        m_run.status.Set(m_plan.detailLine, failure.empty() ? appfw::LoadText(IDS_COMPLETE) : "");
}

void Worker::SetHead(std::string_view name, bool ruled)
{
    m_head = ruled ? std::string(kRuleLength, '=') + "\n" : "";
    m_head.append(name).append("\n");
}

void Worker::Write(std::string_view text)
{
    WriteHead();
    m_file.Write(text);
}

void Worker::NoteNotChecked(const char* name, VEV_STATUS status)
{
    m_lastFailure = appfw::FormatText(IDS_NOT_CHECKED, name, status);
    Write("\t" + m_lastFailure + "\n");
}

void Worker::NoteBrokenOff(std::string_view subject, std::string_view reason)
{
    m_lastFailure = base::Trim(reason);
    Print(IDS_NOT_ALL_CHECKED, std::string(subject), m_lastFailure);
}

std::vector<Worker*> Workers::All() const
{
    std::vector<Worker*> all{lists.get(), nicknames.get(), users.get(), mail.get()};
    std::erase(all, nullptr);
    return all;
}

} // namespace optimizer
