/*
 * Supplies the Windows 95 build's resource and help names, opens help from the program folder, and
 * passes descriptions and versions through unchanged.
 */
#include "client/support/library/edition.h"

#include "client/shared/settings.h"
#include "platform/base/files.h"
#include "platform/base/system_call.h"

namespace support {

const char kResourceLibrary[] = "ORXSP32R.DLL";
const char kPopupHelpFile[] = "MESSAGES.HLP";

void ShowAssistanceHelp(HWND dialog, AssistanceTopic topic)
{
    // Indexed by the topic's value, so the order must follow the enumeration: Subset is 1 and
    // opens context 8.
    constexpr DWORD kContextOfTopic[] = {7, 8, 100};
    const auto folder = client::ProgramFolder();
    if (!folder)
        return;
    // Bound at the first call that finds the folder, then kept.
    static const auto winHelp = base::BindSystemCall<decltype(WinHelpA)>("user32.dll", "WinHelpA");
    winHelp(dialog, base::JoinPath(*folder, "help\\dvda.hlp").c_str(), HELP_CONTEXT,
            kContextOfTopic[static_cast<int>(topic)]);
}

std::string ShownDescription(std::string description)
{
    return description;
}

std::string ShownVersion(const std::string& fileVersion)
{
    return fileVersion;
}

} // namespace support
