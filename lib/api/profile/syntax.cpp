#include "lib/api/profile/syntax.h"

#include "platform/base/strings.h"

#include <algorithm>
#include <cctype>

namespace api::profile {
namespace {

constexpr const char* kNames[] = {
    "SETDRIVE",   "SETPRINT", "OPRINT",   "CD",      "PATH",   "TYPE",          "PROMPT",  " ",        "POSTLOGIN",
    "SET",        "SETMAIL",  "SETCOLOR", "SETMSGS", "SETSEM", "SETASYNCH",     "SET3270", "SETB3270", "SETNETB",
    "DISPLAYMSG", "INT2F",    "PRINTQ",   "BANNER",  " ",      "LOGINMODE",     " ",       " ",        " ",
    " ",          " ",        "USE",      "IF",      "ENDIF",  "SETCLIENTTYPE", "ENDUSE",  "UNKNOWN"};
static_assert(std::size(kNames) == VEV_CMD_UNKNOWN + 1);

constexpr std::string_view kDefaultPrefix = "!*!";
constexpr size_t kLongestPrefix = 7;
constexpr std::string_view kComment = "--";

/// Where `wanted` first stands outside double quotes; the text's size when it does not.
size_t FindUnquoted(std::string_view text, std::string_view wanted)
{
    bool quoted = false;
    for (size_t i = 0; i < text.size(); ++i) {
        quoted ^= text[i] == '"';
        if (!quoted && text.substr(i).starts_with(wanted))
            return i;
    }
    return text.size();
}

} // namespace

const char* NameOf(uint32_t code)
{
    return kNames[std::min<uint32_t>(code, VEV_CMD_UNKNOWN)];
}

std::string_view TakeLine(std::string_view& text)
{
    while (!text.empty()) {
        std::string_view line = text.substr(0, text.find_first_of("\r\n"));
        text.remove_prefix(std::min(line.size() + 1, text.size()));
        line = base::Trim(line.substr(0, FindUnquoted(line, kComment)), kBlanks);
        if (!line.empty())
            return line;
    }
    return {};
}

std::string UsablePrefix(std::string_view configured)
{
    const auto isReserved = [](unsigned char c) { return std::isalnum(c) || std::isspace(c) || c == '"'; };
    const bool usable = !configured.empty() && configured.size() <= kLongestPrefix &&
                        std::ranges::none_of(configured, isReserved) && configured.find(kComment) == configured.npos;
    return std::string(usable ? configured : kDefaultPrefix);
}

std::optional<Command> ParseCommand(std::string_view line, std::string_view prefix)
{
    Command command{.prefixed = line.starts_with(prefix)};
    if (command.prefixed)
        line = base::Trim(line.substr(prefix.size()), kBlanks);
    const std::string word = base::ToUpper(line.substr(0, line.find_first_of(kBlanks)));

    std::string_view arguments = line;
    if (const auto name = std::find(kNames, kNames + VEV_CMD_UNKNOWN, word); name != kNames + VEV_CMD_UNKNOWN) {
        command.code = name - kNames;
        arguments = base::Trim(line.substr(word.size()), kBlanks);
    } else if (word.size() == 2 && word[1] == ':') {
        command.code = VEV_CMD_CHANGE_DRIVE;
        arguments = word;
    } else if (line.starts_with('!') || (command.prefixed && prefix == "!")) {
        return std::nullopt;
    }
    command.arguments = arguments.substr(0, kLongestArguments);
    return command;
}

std::vector<std::string_view> SplitWords(std::string_view text, size_t most)
{
    std::vector<std::string_view> words;
    text = text.substr(0, text.find_first_of("\r\n"));
    while (words.size() < most && !(text = base::Trim(text, " ")).empty()) {
        words.push_back(text.substr(0, FindUnquoted(text, " ")));
        text.remove_prefix(words.back().size());
    }
    return words;
}

std::string ValueOf(std::string_view word, size_t longest)
{
    std::string value(word.substr(std::min(word.find_first_not_of(" \t:"), word.size())));
    std::erase(value, '"');
    return value.substr(0, longest);
}

} // namespace api::profile
