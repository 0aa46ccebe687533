// Where a service's log goes: two files that take turns, the standard output, or nowhere.
#pragma once

#include "lib/wire/status.h"
#include "platform/base/handle.h"

#include <array>
#include <cstdio>
#include <string>

namespace api {

/// Adds a line for a service's log to the file SvcLogs of a folder, unless it has one. Returns 0 or an errno.
int ListInLogIndex(const std::string& indexFolder, const std::string& service, const std::string& basePath);

/// Discards what it is given until it is told otherwise.
class LogFiles {
public:
    /// Goes on in the file that was written last. False when the files can be neither examined nor created.
    bool UseFiles(const std::string& basePath);
    void UseStandardOutput();
    void Discard();
    bool HasFile() const { return static_cast<bool>(m_file); }
    bool Discards() const { return !Stream(); }

    /// 0 for none.
    void SetSizeLimit(uint32_t bytes) { m_sizeLimit = bytes; }
    /// Writes whole lines through to the system.
    void Write(const std::string& lines);
    void Flush();

private:
    FILE* Stream() const { return m_toStandardOutput ? stdout : m_file.Get(); }
    void StartAfresh(size_t index);

    std::array<std::string, 2> m_paths;
    size_t m_current = 0;
    base::Handle<FILE*, std::fclose> m_file;
    bool m_toStandardOutput = false;
    uint32_t m_sizeLimit = 0;
    uint64_t m_written = 0;
};

} // namespace api
