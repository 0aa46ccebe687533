#include "modules/framework/control_help.h"

#include "modules/framework/module_description.h"

#include <algorithm>
#include <array>

namespace modules {
namespace {

/// Far more than fit on a page.
constexpr size_t kMostControls = 255;
constexpr WORD kUnnamedControl = 0xFFFF;

UINT TopicOf(UINT id)
{
    const auto shared = std::ranges::find(kModule.sharedHelp, id, &SharedHelp::label);
    return shared == kModule.sharedHelp.end() ? id : shared->control;
}

} // namespace

const DWORD* ControlHelpIds(HWND dialog)
{
    // It must have no destructor, since the console's main thread outlives the module.
    thread_local std::array<DWORD, 2 * (kMostControls + 1)> table;
    table = {};
    size_t used = 0;
    for (HWND control = GetWindow(dialog, GW_CHILD); control && used < 2 * kMostControls;
         control = GetWindow(control, GW_HWNDNEXT)) {
        const WORD id = GetDlgCtrlID(control);
        if (id == 0 || id == kUnnamedControl)
            continue;
        table[used++] = id;
        table[used++] = appfw::kHelpContextBase + TopicOf(id);
    }
    return table.data();
}

} // namespace modules
