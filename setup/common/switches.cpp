#include "setup/common/switches.h"

#include "platform/base/strings.h"

namespace setup {
namespace {

constexpr std::string_view kMarks = "/-";
constexpr std::string_view kBlanks = " \t\r\n";

} // namespace

std::string_view ArgumentsOf(std::string_view commandLine)
{
    std::string_view rest = base::Trim(commandLine);
    if (rest.find_first_of(kMarks) == 0)
        return rest;
    for (bool isQuoted = false; !rest.empty() && (isQuoted || rest.find_first_of(kBlanks) != 0); rest.remove_prefix(1))
        isQuoted ^= rest.front() == '"';
    return base::Trim(rest);
}

Switches::Switches(std::string_view commandLine)
{
    std::string_view rest = ArgumentsOf(commandLine);
    for (size_t mark; (mark = rest.find_first_of(kMarks)) != rest.npos;) {
        rest.remove_prefix(mark + 1);
        rest.remove_prefix(m_words.emplace_back(rest.substr(0, rest.find_first_of(kBlanks))).size());
    }
}

std::string_view Switches::LastOf(std::initializer_list<std::string_view> words) const
{
    std::string_view last;
    for (const std::string& given : m_words) {
        for (const std::string_view word : words) {
            if (base::EqualsNoCase(given, word))
                last = word;
        }
    }
    return last;
}

} // namespace setup
