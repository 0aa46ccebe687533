#include "client/service/starter/options.h"

#include "platform/base/strings.h"

#include <algorithm>

namespace starter {
namespace {

constexpr size_t kLongestWord = 63;
constexpr size_t kLongestLoginSwitches = 255;

bool IsForLogin(std::string_view word)
{
    constexpr std::string_view kPrefixes[] = {"GO", "USERNAME", "PASSWORD"};
    return std::ranges::any_of(kPrefixes, [&](auto prefix) { return base::StartsWithNoCase(word, prefix); });
}

void Apply(std::string_view word, Options& options)
{
    constexpr std::string_view kLead = " /";
    if (base::EqualsNoCase(word, "START"))
        options.stop = false;
    else if (base::EqualsNoCase(word, "STOP"))
        options.stop = true;
    else if (base::EqualsNoCase(word, "NM"))
        options.popUpMessages = false;
    else if (IsForLogin(word) && options.loginSwitches.size() + kLead.size() + word.size() <= kLongestLoginSwitches)
        options.loginSwitches.append(kLead).append(word);
}

} // namespace

Options ParseOptions(std::string_view commandLine)
{
    Options options;
    for (size_t mark; (mark = commandLine.find_first_of("/-")) != commandLine.npos;) {
        commandLine.remove_prefix(mark + 1);
        const std::string_view word = commandLine.substr(0, commandLine.find_first_of(" \r\n"));
        commandLine.remove_prefix(word.size());
        Apply(word.substr(0, kLongestWord), options);
    }
    return options;
}

} // namespace starter
