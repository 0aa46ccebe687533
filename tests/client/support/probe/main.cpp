// A program that links ORXSUP, for what takes a process of its own. Its argument says what to do.
#include "client/support/resources/resource_ids.h"
#include "orvex/client_support.h"
#include "orvex/dvda_dialogs.h"
#include "orvex/workstation.h"

#include <string_view>

namespace {

/// One byte each, from the lowest: the time-out, the message flags and the pop-up options.
int PopupVariables()
{
    uint32_t seconds = 0;
    uint8_t flags = 0;
    uint32_t options = 0;
    VevGetMsgTimeout(&seconds);
    VevGetMsgFlags(&flags);
    VevGetGlobalVar(VEV_VAR_POPUP_OPTIONS, &options, sizeof options);
    return seconds | flags << 8 | options << 16;
}

} // namespace

int main(int count, char** arguments)
{
    const std::string_view action = count > 1 ? arguments[1] : "";
    if (action == "day")
        IDMessageBox(GetModuleHandleA("ORXSUPR.DLL"), nullptr, IDS_FIRST_DAY, IDS_FIRST_DAY, MB_OK);
    else if (action == "about")
        AboutBox(nullptr, nullptr, nullptr, LoadIconA(nullptr, IDI_INFORMATION));
    else if (action == "search")
        ConfigureDVDASearch(nullptr, "Subsets");
    else if (action == "variables")
        return PopupVariables();
    return 0;
}
