#include "setup/common/program_window.h"

#include "platform/base/sync.h"
#include "setup/common/waiting.h"
#include "setup/common/window_class.h"

namespace setup {

int WorkBehind(const ProgramWindow& window, int failure, const std::function<int()>& work)
{
    const WindowClass windowClass({.lpfnWndProc = window.procedure,
                                   .hIcon = LoadIconA(GetModuleHandleA(nullptr), window.icon),
                                   .lpszClassName = window.className});
    const OwnedWindow handle = windowClass.Create(window.title, WS_OVERLAPPEDWINDOW);
    if (window.isShown)
        ShowWindow(handle.Get(), SW_SHOWMINNOACTIVE);

    int result = failure;
    if (const base::KernelHandle worker = base::StartThread([&] { result = work(); }))
        AwaitPumping(worker.Get());
    return result;
}

void ShowDebugNote(const std::string& text, const char* caption)
{
    MessageBoxA(nullptr, text.c_str(), caption, MB_SETFOREGROUND);
}

} // namespace setup
