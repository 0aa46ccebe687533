#include "lib/api/profile/arguments.h"

#include "lib/api/profile/syntax.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace api::profile {
namespace {

using base::EqualsNoCase;
using base::StartsWithNoCase;

constexpr size_t kLongestName = VEV_NAME_SIZE - 1;
constexpr size_t kLongestRoot = 127;
constexpr size_t kLongestSetting = 31;

bool IsDrive(std::string_view word)
{
    const char letter = base::ToUpper(word[0]);
    return letter >= 'A' && letter <= 'Z' && (word.size() == 1 || word.substr(1) == ":");
}

int32_t LeadingNumber(std::string_view text)
{
    return std::strtol(std::string(text).c_str(), nullptr, 10);
}

void TakePrinterOption(std::string_view option, PrinterArguments& arguments)
{
    const size_t colon = option.find(':');
    const std::string_view key = option.substr(0, colon);
    const auto abbreviates = [&](std::string_view name) { return !key.empty() && StartsWithNoCase(name, key); };
    if (colon == option.npos) {
        if (abbreviates("NBANNER"))
            arguments.noBanner = true;
        else if (abbreviates("NDELAY"))
            arguments.noDelay = true;
    } else if (const std::string_view value = option.substr(colon); abbreviates("PRINTQ")) {
        arguments.queue = ValueOf(value, kLongestName);
    } else if (abbreviates("BANNER")) {
        arguments.banner = ValueOf(value, kLongestSetting);
        arguments.noBanner = false;
    } else if (abbreviates("DELAY")) {
        arguments.delay = std::max(LeadingNumber(ValueOf(value, kLongestSetting)), PrinterArguments::kInfiniteDelay);
        arguments.noDelay = false;
    } else if (abbreviates("FORMS")) {
        arguments.form = ValueOf(value, kLongestSetting);
    }
}

} // namespace

std::optional<DriveArguments> ParseDriveArguments(std::string_view text)
{
    DriveArguments arguments;
    bool local = false;
    for (const std::string_view word : SplitWords(text)) {
        if (StartsWithNoCase(word, "/ROOT:") || StartsWithNoCase(word, "/R:")) {
            arguments.root = ValueOf(word.substr(word.find(':')), kLongestRoot);
        } else if (word[0] == '/') {
            arguments.evenInSkipMode |= EqualsNoCase(word, "/C");
            arguments.protect |= EqualsNoCase(word, "/T");
            arguments.remove |= EqualsNoCase(word, "/X");
            local |= EqualsNoCase(word, "/L");
        } else if (!arguments.letter && IsDrive(word)) {
            arguments.letter = base::ToUpper(word[0]);
        } else if (arguments.letter && arguments.path.empty()) {
            arguments.path = ValueOf(word, kLongestName);
        } else {
            return std::nullopt;
        }
    }
    const bool hasPath = !arguments.path.empty();
    if (!arguments.letter || (local && hasPath) || (arguments.remove && (local || hasPath || !arguments.root.empty())))
        return std::nullopt;
    return arguments;
}

std::optional<PrinterArguments> ParsePrinterArguments(std::string_view text)
{
    constexpr std::string_view kPort = "LPT";
    const auto words = SplitWords(text);
    if (words.empty())
        return std::nullopt;
    PrinterArguments arguments;
    bool hasPort = false;
    bool hasPlainQueue = false;
    for (const std::string_view word : words) {
        if (!hasPort && StartsWithNoCase(word, kPort)) {
            hasPort = true;
            arguments.port = word.size() > kPort.size() ? word[kPort.size()] - '0' : 0;
        } else if (EqualsNoCase(word, "ON") || EqualsNoCase(word, "OFF")) {
            arguments.on = EqualsNoCase(word, "ON");
        } else if (word[0] == '/') {
            TakePrinterOption(word.substr(1), arguments);
        } else if (!std::exchange(hasPlainQueue, true)) {
            arguments.queue = ValueOf(word, kLongestName);
        }
    }
    return arguments;
}

Condition ParseCondition(std::string_view text)
{
    constexpr std::string_view kNot = "NOT";
    constexpr size_t kLongestSubject = 40;
    const size_t equals = std::min(text.find('='), text.size());
    std::string_view subject = base::Trim(text.substr(0, equals), kBlanks);
    const bool negated = base::EndsWithNoCase(subject, kNot);
    if (negated)
        subject = base::Trim(subject.substr(0, subject.size() - kNot.size()), kBlanks);
    return {std::string(subject.substr(0, kLongestSubject)),
            std::string(base::Trim(text.substr(std::min(equals + 1, text.size())), kBlanks)), negated};
}

ProgramLine ParseProgramLine(std::string_view text)
{
    ProgramLine line;
    while ((text = base::Trim(text, kBlanks)).starts_with('/')) {
        const std::string_view option = text.substr(0, text.find_first_of(kBlanks));
        text.remove_prefix(option.size());
        if (StartsWithNoCase(option, "/D:"))
            line.waitSeconds = std::max(LeadingNumber(option.substr(3)), 0);
        else if (StartsWithNoCase(option, "/WAIT"))
            line.waitSeconds.reset();
        else if (StartsWithNoCase(option, "/MIN"))
            line.window = ProgramLine::Window::Minimized;
        else if (StartsWithNoCase(option, "/MAX"))
            line.window = ProgramLine::Window::Maximized;
        else if (StartsWithNoCase(option, "/HIDE"))
            line.window = ProgramLine::Window::Hidden;
        else if (StartsWithNoCase(option, "/nt"))
            line.isForThisClient = true;
    }
    line.commandLine = text;
    return line;
}

std::vector<std::string_view> PathPieces(std::string_view path)
{
    constexpr size_t kWidth = 48;
    std::vector<std::string_view> pieces;
    for (; path.size() > kWidth; path.remove_prefix(pieces.back().size())) {
        const std::string_view most = path.substr(0, kWidth);
        const size_t last = most.rfind(';') != most.npos ? most.rfind(';') : most.find_last_of("/\\");
        pieces.push_back(last == most.npos ? most : most.substr(0, last + 1));
    }
    pieces.push_back(path);
    return pieces;
}

} // namespace api::profile
