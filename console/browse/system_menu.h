// Commands of a dialog's own in its system menu.
#pragma once

#include "platform/appfw/menu.h"
#include "platform/appfw/window.h"

namespace browse {

/// `command` is a multiple of 16. A language that leaves the text empty does without the item.
inline void AddSystemCommand(appfw::CWnd& window, UINT command, UINT text, std::function<void()> handler)
{
    if (appfw::LoadText(text).empty())
        return;
    const appfw::CMenu menu(GetSystemMenu(window, FALSE));
    menu.AddSeparator();
    menu.Add(command, text);
    window.OnMessage(WM_SYSCOMMAND, [=](const appfw::Message& message) -> appfw::Reply {
        constexpr WPARAM kUsedByWindows = 0xF;
        if ((message.wParam & ~kUsedByWindows) != command)
            return std::nullopt;
        handler();
        return 0;
    });
}

} // namespace browse
