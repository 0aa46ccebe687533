#include "setup/common/switches.h"

#include "client/programs/common/switches.h"
#include "platform/base/strings.h"

namespace setup {

Switches::Switches(std::string_view commandLine) : m_words(programs::SwitchesIn(commandLine)) {}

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
