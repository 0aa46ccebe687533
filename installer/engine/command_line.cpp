#include "installer/engine/command_line.h"

#include "platform/base/strings.h"

namespace installer {

std::map<std::string, std::string> ParseCommandLine(std::string_view arguments)
{
    std::map<std::string, std::string> words;
    int position = 0;
    for (const std::string_view word : base::Split(arguments, ' ')) {
        if (word.empty() || word == "/")
            continue;
        if (!word.starts_with('/'))
            words[base::Format("#%d", position++)] = word;
        else if (const size_t colon = word.find(':'); colon != word.npos)
            words[std::string(word.substr(1, colon - 1))] = word.substr(colon + 1);
        else
            words[std::string(word.substr(1, 1))] = word.substr(2);
    }
    return words;
}

} // namespace installer
