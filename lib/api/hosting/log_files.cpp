/*
 * Writes a service's log to a set of files that take turns, or to standard output, and enters the
 * log in an index. UseFiles continues the file written last, and Write moves on to the next one
 * when the size limit is reached, emptying it first. `m_file`, `m_current` and `m_written`
 * describe the same file and have to change together, as they do in UseFiles and StartAfresh.
 */
#include "lib/api/hosting/log_files.h"

#include "platform/base/files.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <cerrno>
#include <io.h>
#include <sys/stat.h>

namespace api {
namespace {

using File = base::Handle<FILE*, std::fclose>;

bool Lists(std::string_view line, std::string_view service, const std::string& basePath)
{
    line = base::Trim(line);
    if (line.starts_with('"'))
        line.remove_prefix(1);
    // The space belongs to the comparison: without it, "logs/a" would also match a line that ends
    // in "oldlogs/a".
    return line.starts_with(service) && line.ends_with(' ' + basePath);
}

bool IsMoreRecent(const WIN32_FILE_ATTRIBUTE_DATA& file, const WIN32_FILE_ATTRIBUTE_DATA& other)
{
    const LONG order = CompareFileTime(&file.ftLastWriteTime, &other.ftLastWriteTime);
    // Files take turns within one tick of the clock; the one just started is the smaller.
    return order > 0 || (order == 0 && file.nFileSizeLow < other.nFileSizeLow);
}

} // namespace

int ListInLogIndex(const std::string& indexFolder, const std::string& service, const std::string& basePath)
{
    const std::string path = base::Format("%s/SvcLogs", indexFolder.c_str());
    const auto content = base::ReadWholeFile(path);
    const auto listsThisLog = [&](std::string_view line) { return Lists(line, service, basePath); };
    if (content && std::ranges::any_of(base::Split(*content, '\n'), listsThisLog))
        return 0;

    if (const File index{std::fopen(path.c_str(), "a")})
        std::fprintf(index.Get(), "\"%s\" %s\n", service.c_str(), basePath.c_str());
    // Only an index that could not be read before has its mode set. If fopen could not create it
    // either, _chmod fails as well and its errno is the result.
    return content || _chmod(path.c_str(), _S_IREAD | _S_IWRITE) == 0 ? 0 : errno;
}

bool LogFiles::UseFiles(const std::string& basePath)
{
    Discard();
    std::optional<WIN32_FILE_ATTRIBUTE_DATA> latest;
    m_current = 0;
    for (size_t index = 0; index < m_paths.size(); ++index) {
        m_paths[index] = base::Format("%s%d.log", basePath.c_str(), static_cast<int>(index));
        WIN32_FILE_ATTRIBUTE_DATA file{};
        if (!GetFileAttributesExA(m_paths[index].c_str(), GetFileExInfoStandard, &file)) {
            // Creates the missing file and closes it at once. It does not compete for `latest`, so
            // an older file with content is continued; if none existed, file 0 is used.
            if (!File(std::fopen(m_paths[index].c_str(), "a")))
                return false;
        } else if (!latest || IsMoreRecent(file, *latest)) {
            latest = file;
            m_current = index;
        }
    }
    // Starts from the file's present size, so that the limit includes what earlier runs wrote.
    m_written = latest ? latest->nFileSizeLow : 0;
    m_file.Reset(std::fopen(m_paths[m_current].c_str(), "a"));
    return true;
}

void LogFiles::UseStandardOutput()
{
    m_file.Reset();
    m_toStandardOutput = true;
}

void LogFiles::Discard()
{
    m_file.Reset();
    m_toStandardOutput = false;
}

void LogFiles::Write(const std::string& lines)
{
    if (Discards())
        return;
    // This runtime has no line buffering of its own.
    const bool written = std::fputs(lines.c_str(), Stream()) >= 0 && std::fflush(Stream()) == 0;
    if (!HasFile())
        return;
    // The limit is tested after writing, so lines are never split between files: with a limit of
    // 1000 and 950 written, 80 more still go here, and the next write starts the next file. A
    // limit of 0 means none. After a failed write the same file is emptied and used again.
    m_written += lines.size();
    if (!written)
        StartAfresh(m_current);
    else if (m_sizeLimit != 0 && m_written >= m_sizeLimit)
        StartAfresh((m_current + 1) % m_paths.size());
}

void LogFiles::Flush()
{
    if (!Discards())
        std::fflush(Stream());
}

void LogFiles::StartAfresh(size_t index)
{
    // Closed before it is opened again, because `index` may be the current file. Mode "w" then
    // discards its old content.
    m_file.Reset();
    m_current = index;
    m_written = 0;
    m_file.Reset(std::fopen(m_paths[index].c_str(), "w"));
}

} // namespace api
