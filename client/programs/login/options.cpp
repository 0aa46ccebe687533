/*
 * Turns the command line into an Options value, then lets ORVEX.INI fill the gaps. The parsing
 * helpers share one view of the line: each cuts what it has read off the front, so the parser only
 * moves forward. AddDefaults has to run after ParseCommandLine, since a name or password that is
 * already present wins over the file.
 */
#include "client/programs/login/options.h"

#include "platform/base/profile_file.h"
#include "platform/base/protected_text.h"

namespace login {
namespace {

constexpr char kSwitchMarks[] = "/-";
constexpr char kSwitchEnds[] = " \r\n";
constexpr size_t kLongestLastLogin = 59;

/// Takes the text up to the first of `ends` off `rest`.
std::string_view TakeUntil(std::string_view& rest, const char* ends)
{
    // The end character itself stays in `rest`. When none is found, the whole text is taken.
    const std::string_view taken = rest.substr(0, rest.find_first_of(ends));
    rest.remove_prefix(taken.size());
    return taken;
}

bool TakePrefix(std::string_view& rest, std::string_view prefix)
{
    const bool found = base::StartsWithNoCase(rest, prefix);
    // A miss leaves `rest` as it was, so that prefixes can be tried one after another.
    rest.remove_prefix(found ? prefix.size() : 0);
    return found;
}

std::string_view TakeValue(std::string_view& rest, bool quotedValues)
{
    // A closing quote stays in the line, where the parser's search for the next mark steps over
    // it. Without one the value runs to the end of the line.
    return TakeUntil(rest, quotedValues && TakePrefix(rest, "\"") ? "\"" : kSwitchEnds);
}

void SetFlag(Options& options, std::string_view keyword)
{
    options.changePassword |= base::EqualsNoCase(keyword, "CHANGEPWD");
    options.passwordExpired |= base::EqualsNoCase(keyword, "PWDEXPIRED");
    options.beginAtOnce |= base::EqualsNoCase(keyword, "GO");
}

} // namespace

Options ParseCommandLine(std::string_view line, bool quotedValues)
{
    Options options;
    // Text before a mark is skipped, but values are taken whole: in `/USERNAME:ann-lee /GO` the
    // hyphen starts no switch.
    for (TakeUntil(line, kSwitchMarks); !line.empty(); TakeUntil(line, kSwitchMarks)) {
        line.remove_prefix(1);
        if (TakePrefix(line, "PROCPROF")) {
            options.profileOnly = true;
            // The text holds blanks, so it takes the rest of the line.
            if (TakePrefix(line, ":"))
                options.lastLogin = line.substr(0, kLongestLastLogin);
            break;
        }
        if (TakePrefix(line, "USERNAME:"))
            options.user = TakeValue(line, quotedValues);
        else if (TakePrefix(line, "PASSWORD:"))
            base::CopyText(options.password.Buffer(), TakeValue(line, quotedValues));
        else
            SetFlag(options, TakeUntil(line, kSwitchEnds));
    }
    return options;
}

void AddDefaults(Options& options)
{
    constexpr char kSection[] = "Login";
    const base::ProfileFile ini("ORVEX.INI");
    if (options.user.empty())
        options.user = ini.Text(kSection, "username");
    if (options.password.empty())
        base::RevealText(ini.Text(kSection, "password"), options.password.Buffer());
    // The file can turn this on, but cannot undo a GO switch.
    options.beginAtOnce |= ini.Number(kSection, "BeginLogin", 0) != 0;
}

} // namespace login
