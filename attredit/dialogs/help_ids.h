#pragma once

#include "platform/appfw/modal_window.h"

#include <array>

namespace attredit {

/// The table for GetHelpIds in which each of these controls has a topic of its own.
template <UINT... kControls>
inline constexpr auto kHelpIds = [] {
    std::array<DWORD, 2 * (sizeof...(kControls) + 1)> table{};
    for (auto entry = table.begin(); const UINT control : {kControls...}) {
        *entry++ = control;
        *entry++ = appfw::kHelpContextBase + control;
    }
    return table;
}();

} // namespace attredit
