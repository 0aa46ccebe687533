#include "lab/shared/host_calls.h"

#include "lab/shared/workstation.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace lab {
namespace {

struct Journal {
    static constexpr size_t kLines = 64;

    size_t count;
    char lines[kLines][384];
};

Journal& TheJournal()
{
    return SharedBlock<Journal>("host calls");
}

} // namespace

void RecordHostCall(std::string_view line)
{
    if (!FindWorkstation())
        return;
    const WorkstationLock lock;
    Journal& journal = TheJournal();
    base::CopyText(journal.lines[journal.count++ % Journal::kLines], line);
}

std::vector<std::string> HostCalls(std::string_view prefix)
{
    const WorkstationLock lock;
    const Journal& journal = TheJournal();
    std::vector<std::string> calls;
    for (size_t index = journal.count - std::min(journal.count, Journal::kLines); index < journal.count; ++index) {
        if (const std::string_view line = journal.lines[index % Journal::kLines]; line.starts_with(prefix))
            calls.emplace_back(line);
    }
    return calls;
}

} // namespace lab
