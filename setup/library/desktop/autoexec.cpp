#include "setup/library/desktop/autoexec.h"

#include "platform/base/files.h"
#include "platform/base/strings.h"
#include "setup/library/machine.h"

#include <windows.h>

#include <algorithm>

namespace setup {
namespace {

constexpr char kRedirectorRemark[] = "REM Install Tolmar redirector";
constexpr char kDpmiRemark[] = "REM Install DPMI support";

/// Cuts off the first line, which ends with CR LF, LF CR or either alone.
std::string_view TakeLine(std::string_view& text)
{
    const std::string_view line = text.substr(0, text.find_first_of("\r\n"));
    text.remove_prefix(line.size());
    text.remove_prefix(text.starts_with("\r\n") || text.starts_with("\n\r") ? 2 : std::min<size_t>(text.size(), 1));
    return line;
}

bool LoadsRedirector(std::string_view line)
{
    return base::EndsWithNoCase(base::Trim(line, "\""), "\\tolsvc");
}

/// `redirector` is the program to start, or empty.
std::string WithRedirector(std::string_view text, std::string redirector)
{
    std::string edited;
    while (!text.empty()) {
        const std::string_view line = TakeLine(text);
        if (base::EqualsNoCase(line, kRedirectorRemark) || LoadsRedirector(line))
            continue;
        if (!redirector.empty() && (base::EqualsNoCase(line, kDpmiRemark) || base::EndsWithNoCase(line, "\\dosx"))) {
            edited += base::Format("%s\r\n%s\r\n", kRedirectorRemark, redirector.c_str());
            redirector.clear();
        }
        edited.append(line).append("\r\n");
    }
    return edited;
}

std::string AutoexecPath()
{
    return base::JoinPath(base::SystemFolder(), "autoexec.nt");
}

} // namespace

bool AutoexecNtHasRedirector()
{
    const std::string text = base::ReadWholeFile(AutoexecPath()).value_or("");
    for (std::string_view rest = text; !rest.empty();) {
        if (LoadsRedirector(TakeLine(rest)))
            return true;
    }
    return false;
}

bool EditAutoexecNt(bool add)
{
    const std::string clientPath = ClientPath();
    const std::string path = AutoexecPath();
    const auto text = base::ReadWholeFile(path);
    if (!text || clientPath.empty())
        return false;

    const std::string backup = base::JoinPath(clientPath, "autoexec.bak");
    if (!CopyFileA(path.c_str(), backup.c_str(), FALSE))
        return false;
    const std::string redirector = QuoteIfBlank(ShortenIfBlank(base::JoinPath(clientPath, "apps\\tolsvc")));
    const bool isWritten = base::WriteWholeFile(path, WithRedirector(*text, add ? redirector : ""));
    DeleteFileA(backup.c_str());
    return isWritten;
}

} // namespace setup
