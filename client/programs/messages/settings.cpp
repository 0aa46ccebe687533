/*
 * Moves the sound choice and the window's place between the program and its section of the INI
 * file, and carries out the command line's switches. BEEP goes into the same file, while the
 * pop-up and waiting switches go to the client through its own calls.
 */
#include "client/programs/messages/settings.h"

#include "client/programs/common/receiving.h"
#include "client/programs/common/switches.h"
#include "orvex/client_support.h"
#include "orvex/workstation.h"
#include "platform/base/profile_file.h"
#include "platform/base/strings.h"

#include <cstdio>

namespace messages {
namespace {

using programs::kClientIni;
using programs::kMessagesSection;

constexpr char kLocalSoundKey[] = "localbeep";
constexpr char kPositionKey[] = "position";

} // namespace

bool ReadLocalSound()
{
    return GetPrivateProfileBool(kMessagesSection, kLocalSoundKey, FALSE, kClientIni);
}

void WriteLocalSound(bool on)
{
    WritePrivateProfileBool(kMessagesSection, kLocalSoundKey, on, kClientIni);
}

std::optional<RECT> ReadPosition()
{
    const std::string text = base::ProfileFile(kClientIni).Text(kMessagesSection, kPositionKey);
    short left, top, width, height;
    // All four numbers must be there; a missing or incomplete entry counts as none.
    if (std::sscanf(text.c_str(), "%hi,%hi,%hi,%hi", &left, &top, &width, &height) != 4)
        return std::nullopt;
    const RECT window{left, top, left + width, top + height};
    // An empty rectangle or one that touches no monitor is refused, so a window last used on a
    // screen since removed is not opened out of sight.
    return !IsRectEmpty(&window) && MonitorFromRect(&window, MONITOR_DEFAULTTONULL) ? std::optional(window)
                                                                                    : std::nullopt;
}

void WritePosition(const RECT& window)
{
    // Stored as place and size, not as corners: 10, 20, 650, 420 becomes "10,20,640,400".
    const auto [left, top, right, bottom] = window;
    base::ProfileFile(kClientIni)
        .Write(kMessagesSection, kPositionKey, base::Format("%li,%li,%li,%li", left, top, right - left, bottom - top));
}

void ApplySwitches(std::string_view commandLine)
{
    constexpr std::string_view kWaitFor = "WAIT:";
    for (const std::string& word : programs::SwitchesIn(commandLine)) {
        if (word == "ON")
            VevSetMsgFlags(programs::MessageFlags() | VEV_MESSAGES_POP_UP);
        else if (word == "OFF")
            VevSetMsgFlags(programs::MessageFlags() & ~VEV_MESSAGES_POP_UP);
        else if (word == "BEEP")
            WriteLocalSound(true);
        else if (word == "WAIT")
            VevSetMsgTimeout(0);
        else if (word.starts_with(kWaitFor))
            VevSetMsgTimeout(base::ParseUnsigned(word.substr(kWaitFor.size())).value_or(0));
    }
}

} // namespace messages
