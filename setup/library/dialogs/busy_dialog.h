// A notice with a turning picture, for work that takes a while and cannot be cancelled.
#pragma once

#include <windows.h>

#include <functional>

namespace setup {

/// Runs `work` on a thread of its own, while this one shows the notice and handles messages. Returns its result.
bool WorkBehindNotice(int templateId, HWND owner, const std::function<bool()>& work);

} // namespace setup
