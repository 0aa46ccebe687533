#include "console/optimizer/report.h"

#include "console/optimizer/resource.h"
#include "platform/appfw/message_box.h"
#include "platform/base/files.h"
#include "platform/base/process.h"

#include <shellapi.h>

namespace optimizer {
namespace {

/// The shell's results up to this one are errors.
constexpr INT_PTR kLastShellError = 32;

std::string SummaryPath()
{
    return base::JoinPath(base::TempFolder(), "summary.out");
}

bool Expect(bool succeeded, UINT complaint, const std::string& path)
{
    if (!succeeded)
        appfw::ShowMessage(appfw::FormatText(complaint, path));
    return succeeded;
}

struct Figure {
    UINT text;
    const Counter& count;
};

void WriteFigures(TextFile& file, bool examined, std::initializer_list<Figure> figures)
{
    if (!examined)
        return;
    for (const Figure& figure : figures)
        file.Print(figure.text, figure.count.load());
    file.WriteLine();
}

void WriteGroups(TextFile& report, UINT heading, const std::vector<std::string>& groups)
{
    if (groups.empty())
        return;
    report.Print(heading);
    for (const std::string& group : groups)
        report.WriteLine("\t" + group);
    report.WriteLine();
}

void WriteHeading(TextFile& report, UINT heading)
{
    // The lists come first, and the groups end with an empty line already.
    if (heading != IDS_LIST_RESULTS)
        report.WriteLine();
    report.Print(heading);
    report.WriteLine();
}

void WriteSection(TextFile& report, UINT heading, const Worker* worker)
{
    if (!worker)
        return;
    WriteHeading(report, heading);
    Expect(worker->AppendFindings(report), IDS_CANNOT_OPEN, worker->FilePath());
}

} // namespace

bool WriteSummary(const Run& run)
{
    TextFile file;
    if (!Expect(file.Create(SummaryPath()), IDS_CANNOT_OPEN, SummaryPath()))
        return false;
    const GENCFGSTRUCT& examined = run.settings.general;
    const auto& [lists, nicknames, users, mail] = run.counters;
    file.Print(IDS_SUMMARY);
    file.Print(IDS_SUMMARY_RULE);
    WriteFigures(file, examined.Lists,
                 {{IDS_LISTS_COUNT, lists.seen},
                  {IDS_INVALID_COUNT, lists.invalid},
                  {IDS_DELETED_COUNT, lists.removed},
                  {IDS_NESTED_COUNT, lists.nested},
                  {IDS_NICKNAME_MEMBERS_COUNT, lists.nicknames},
                  {IDS_REPLACED_COUNT, lists.replaced}});
    WriteFigures(file, examined.Nicks,
                 {{IDS_NICKNAMES_COUNT, nicknames.seen},
                  {IDS_ORPHANED_COUNT, nicknames.orphaned},
                  {IDS_DELETED_COUNT, nicknames.deleted},
                  {IDS_NESTED_COUNT, nicknames.nested},
                  {IDS_REPLACED_COUNT, nicknames.replaced}});
    WriteFigures(file, examined.Users,
                 {{IDS_USERS_COUNT, users.seen},
                  {IDS_USERS_DISABLED, users.disabled},
                  {IDS_OLD_PASSWORDS_COUNT, users.oldPassword},
                  {IDS_OLD_LOGINS_COUNT, users.oldLogin}});
    WriteFigures(
        file, examined.Services,
        {{IDS_MAIL_SERVICES_COUNT, mail.seen}, {IDS_ORPHANED_COUNT, mail.orphaned}, {IDS_EMPTIED_COUNT, mail.emptied}});
    return Expect(file.Close(), IDS_CANNOT_WRITE, SummaryPath());
}

bool WriteReport(const Run& run, const Workers& workers, const std::string& path)
{
    const bool hasSummary = WriteSummary(run);
    TextFile report;
    if (!Expect(report.Create(path), IDS_CANNOT_OPEN, path))
        return false;

    const std::string& target = run.settings.general.Target;
    report.Print(IDS_REPORT_TITLE, target);
    report.WriteLine();
    if (!run.groups.failure.empty()) {
        report.Print(IDS_NOT_ALL_CHECKED, target, run.groups.failure);
        report.WriteLine();
    }
    WriteGroups(report, IDS_GROUPS_PROCESSED, run.groups.toProcess);
    WriteGroups(report, IDS_GROUPS_NOT_PROCESSED, run.groups.notProcessed);
    WriteSection(report, IDS_LIST_RESULTS, workers.lists.get());
    WriteSection(report, IDS_USER_RESULTS, workers.users.get());
    WriteSection(report, IDS_NICKNAME_RESULTS, workers.nicknames.get());
    WriteSection(report, IDS_MAIL_RESULTS, workers.mail.get());
    WriteHeading(report, IDS_SUMMARY_RESULTS);
    if (hasSummary)
        Expect(report.Append(SummaryPath()), IDS_CANNOT_OPEN, SummaryPath());
    return Expect(report.Close(), IDS_CANNOT_WRITE, path);
}

void ViewReport(HWND owner, const std::string& path)
{
    const HINSTANCE result =
        ShellExecuteA(owner, "open", path.c_str(), nullptr, base::TempFolder().c_str(), SW_SHOWNORMAL);
    if (reinterpret_cast<INT_PTR>(result) > kLastShellError)
        return;
    // Without its path, one that lies in the current folder would be started.
    const std::string editor = base::QuoteArgument(base::JoinPath(base::SystemFolder(), "notepad.exe"));
    Expect(static_cast<bool>(base::StartProcess(editor + ' ' + base::QuoteArgument(path))), IDS_CANNOT_OPEN, path);
}

} // namespace optimizer
