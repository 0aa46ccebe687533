// The table of profile commands, and those of them that are short.
#include "lib/api/environment/user_environment.h"
#include "lib/api/profile/run.h"
#include "lib/api/variables/variable_store.h"
#include "platform/base/files.h"
#include "platform/base/process.h"
#include "platform/base/strings.h"

#include <direct.h>

#include <algorithm>

namespace api::profile {
namespace {

using base::EqualsNoCase;

/// The last "ON" or "OFF" among the words; on when there is none.
bool IsSwitchedOn(std::span<const std::string_view> words)
{
    bool on = true;
    for (const std::string_view word : words)
        on = EqualsNoCase(word, "ON") || (on && !EqualsNoCase(word, "OFF"));
    return on;
}

Result ChangeDirectory(Run& run, const std::string& path)
{
    if (_chdir(path.c_str()) != 0)
        return run.Complain(VEV_CMD_CD, Text(IDS_PROFILE_INVALID_DIRECTORY, path.c_str()));
    run.Report(VEV_CMD_CD, false, Text(IDS_PROFILE_CD, path.c_str()));
    return Result::Done;
}

Result ChangeDrive(Run& run, const std::string& word)
{
    const char letter = base::ToUpper(word.c_str()[0]);
    if (letter < 'A' || letter > 'Z' || _chdrive(letter - 'A' + 1) != 0)
        return run.Complain(VEV_CMD_CHANGE_DRIVE, Text(IDS_PROFILE_INVALID_DRIVE));
    run.Report(VEV_CMD_CHANGE_DRIVE, false, base::Format("%c:", letter));
    return Result::Done;
}

Result SetPath(Run& run, const std::string& value)
{
    SetUserEnvironmentVariable("Path", value);
    const std::string path = base::ReadEnvironment("Path").value_or("");
    for (const std::string_view piece : PathPieces(path))
        run.Show(VEV_CMD_PATH, piece.data() == path.data() ? "Path" : "    ", std::string(piece));
    return Result::Done;
}

Result TypeFile(Run& run, const std::string& path)
{
    constexpr size_t kLongestPiece = 127;
    const auto content = base::ReadWholeFile(path);
    if (!content)
        return run.Complain(VEV_CMD_TYPE, Text(IDS_PROFILE_FILE_NOT_FOUND, path.c_str()));
    for (std::string_view rest = *content; !rest.empty();) {
        const std::string_view piece = rest.substr(0, std::min(rest.find('\n'), kLongestPiece - 1) + 1);
        run.Report(VEV_CMD_TYPE, false, piece.substr(0, piece.find_first_of("\r\n")));
        rest.remove_prefix(piece.size());
    }
    return Result::Done;
}

Result SetPrompt(Run& run, const std::string& value)
{
    SetUserEnvironmentVariable("Prompt", value);
    return run.Show(VEV_CMD_PROMPT, "Prompt", value);
}

Result SetEnvironment(Run& run, const std::string& assignment)
{
    const size_t equals = assignment.find('=');
    if (equals == assignment.npos || equals == 0)
        return Result::Done;
    SetUserEnvironmentVariable(assignment.substr(0, equals), assignment.substr(equals + 1));
    return run.Show(VEV_CMD_SET, "Set", assignment);
}

Result SetMail(Run& run, const std::string& arguments)
{
    std::string_view text = base::Trim(arguments, " ");
    text.remove_prefix(text.starts_with('"'));
    const std::string setting(text.substr(0, std::min<size_t>(text.find('"'), VEV_NAME_SIZE - 1)));
    VevSetGlobalVar(VEV_VAR_MAIL_SETTING, setting.c_str(), setting.size() + 1);
    return run.Show(VEV_CMD_SETMAIL, Text(IDS_PROFILE_MAIL_SERVICE), arguments);
}

Result SetColors(Run& run, const std::string& arguments)
{
    if (const auto words = SplitWords(arguments); !words.empty()) {
        uint8_t setting[4] = {};
        GetVariable(VEV_VAR_SCREEN_COLORS, setting);
        setting[0] = IsSwitchedOn(words);
        std::vector<uint8_t> colors;
        for (const std::string_view word : words) {
            if (const auto color = base::ParseUnsigned(word, 16); color && colors.size() < 3)
                colors.push_back(*color);
        }
        // The first colour is the optional one, as the other kinds of client read these profiles.
        std::ranges::copy(colors, setting + (colors.size() == 3 ? 1 : 2));
        SetVariable(VEV_VAR_SCREEN_COLORS, setting);
    }
    return run.Show(VEV_CMD_SETCOLOR, Text(IDS_PROFILE_COLORS), arguments);
}

Result SetMessages(Run& run, const std::string& arguments)
{
    constexpr std::string_view kWait = "/WAIT";
    std::string shown;
    if (const auto words = SplitWords(arguments); !words.empty()) {
        const bool on = IsSwitchedOn(words);
        uint32_t seconds = 6;
        for (const std::string_view word : words) {
            if (base::StartsWithNoCase(word, kWait))
                seconds = base::ParseUnsigned(ValueOf(word.substr(kWait.size()), kLongestArguments)).value_or(0);
        }
        shown = !on ? "OFF" : seconds ? base::Format("ON /WAIT:%d", seconds) : "ON";
        VevSetMsgFlags(on ? VEV_MESSAGES_POP_UP : 0);
        VevSetMsgTimeout(seconds);
    }
    return run.Show(VEV_CMD_SETMSGS, Text(IDS_PROFILE_MESSAGES), shown);
}

Result DisplayMessage(Run& run, const std::string& text)
{
    run.Report(VEV_CMD_DISPLAYMSG, false, text);
    return Result::Done;
}

Result SetLoginMode(Run& run, const std::string& arguments)
{
    for (const std::string_view word : SplitWords(arguments)) {
        const bool on = !base::StartsWithNoCase(word, "no");
        const std::string_view mode = word.substr(on ? 0 : 2);
        if (EqualsNoCase(mode, "silent"))
            run.silent = on;
        else if (EqualsNoCase(mode, "abort"))
            run.abortOnError = on;
    }
    return Result::Done;
}

/// For the commands of other kinds of client.
template <uint32_t kCode, UINT kLabel>
Result OnlyReport(Run& run, const std::string& arguments)
{
    return run.Show(kCode, Text(kLabel), arguments);
}

Result DoNothing(Run&, const std::string&)
{
    return Result::Done;
}

enum class InSkipMode {
    Runs,
    Skipped,
};

constexpr struct {
    uint32_t code;
    Result (*handler)(Run&, const std::string& arguments);
    InSkipMode inSkipMode;
} kHandlers[] = {
    {VEV_CMD_SETDRIVE, SetDrive, InSkipMode::Runs}, // which has an option for it
    {VEV_CMD_SETPRINT, SetPrinter, InSkipMode::Skipped},
    {VEV_CMD_OPRINT, SetBatchPrinter, InSkipMode::Skipped},
    {VEV_CMD_CD, ChangeDirectory, InSkipMode::Runs},
    {VEV_CMD_PATH, SetPath, InSkipMode::Skipped},
    {VEV_CMD_TYPE, TypeFile, InSkipMode::Runs},
    {VEV_CMD_PROMPT, SetPrompt, InSkipMode::Skipped},
    {VEV_CMD_CHANGE_DRIVE, ChangeDrive, InSkipMode::Skipped},
    {VEV_CMD_POSTLOGIN, RememberProgram, InSkipMode::Skipped},
    {VEV_CMD_SET, SetEnvironment, InSkipMode::Skipped},
    {VEV_CMD_SETMAIL, SetMail, InSkipMode::Runs},
    {VEV_CMD_SETCOLOR, SetColors, InSkipMode::Skipped},
    {VEV_CMD_SETMSGS, SetMessages, InSkipMode::Skipped},
    {VEV_CMD_SETSEM, OnlyReport<VEV_CMD_SETSEM, IDS_PROFILE_SETSEM>, InSkipMode::Runs},
    {VEV_CMD_SETASYNCH, OnlyReport<VEV_CMD_SETASYNCH, IDS_PROFILE_SETASYNCH>, InSkipMode::Runs},
    {VEV_CMD_SET3270, OnlyReport<VEV_CMD_SET3270, IDS_PROFILE_SET3270>, InSkipMode::Runs},
    {VEV_CMD_SETB3270, OnlyReport<VEV_CMD_SETB3270, IDS_PROFILE_SETB3270>, InSkipMode::Runs},
    {VEV_CMD_SETNETB, OnlyReport<VEV_CMD_SETNETB, IDS_PROFILE_SETNETB>, InSkipMode::Runs},
    {VEV_CMD_DISPLAYMSG, DisplayMessage, InSkipMode::Runs},
    {VEV_CMD_INT2F, OnlyReport<VEV_CMD_INT2F, IDS_PROFILE_INT2F>, InSkipMode::Runs},
    {VEV_CMD_PRINTQ, OnlyReport<VEV_CMD_PRINTQ, IDS_PROFILE_PRINTQ>, InSkipMode::Runs},
    {VEV_CMD_BANNER, DoNothing, InSkipMode::Runs},
    {VEV_CMD_FIND_KEYWORD, OnlyReport<VEV_CMD_FIND_KEYWORD, IDS_PROFILE_FIND_KEYWORD>, InSkipMode::Runs},
    {VEV_CMD_LOGINMODE, SetLoginMode, InSkipMode::Runs},
};

} // namespace

Result Execute(Run& run, const Command& command)
{
    for (const auto& entry : kHandlers) {
        if (entry.code == command.code) {
            return run.skipMode && entry.inSkipMode == InSkipMode::Skipped ? Result::Skipped
                                                                           : entry.handler(run, command.arguments);
        }
    }
    // A login service that streams these has already acted on them.
    if (command.code >= VEV_CMD_USE && command.code <= VEV_CMD_ENDUSE)
        return Result::Done;
    return run.Complain(kLineError, command.arguments);
}

} // namespace api::profile
