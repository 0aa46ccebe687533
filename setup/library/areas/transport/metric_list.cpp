#include "setup/library/areas/transport/metric_list.h"

#include "setup/library/areas/transport/settings.h"

#include <set>

namespace setup {

void ShowMetric(HWND list, DWORD metric)
{
    SendMessageA(list, CB_RESETCONTENT, 0, 0);
    for (const DWORD offered : std::set<DWORD>{kAutomatic, 2, 4, 5, 6, 10, 20, 28, 36, 45, 90, 120, metric}) {
        const std::string text = offered == kAutomatic ? kAutomaticText : std::to_string(offered);
        const LRESULT index = SendMessageA(list, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(text.c_str()));
        SendMessageA(list, CB_SETITEMDATA, index, offered);
        if (offered == metric)
            SendMessageA(list, CB_SETCURSEL, index, 0);
    }
}

DWORD SelectedMetric(HWND list)
{
    return SendMessageA(list, CB_GETITEMDATA, SendMessageA(list, CB_GETCURSEL, 0, 0), 0);
}

} // namespace setup
