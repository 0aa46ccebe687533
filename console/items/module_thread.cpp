#include "console/items/module_thread.h"

#include "platform/appfw/modal_window.h"

#include <algorithm>

namespace console {
namespace {

/// Enough for a sheet to finish what it is storing.
constexpr ULONGLONG kEndTimeout = 10'000;

std::vector<std::shared_ptr<appfw::MessageThread>> closed;

} // namespace

ModuleThread::~ModuleThread()
{
    std::erase_if(closed, [](const auto& thread) { return !thread->IsRunning(); });
    if (!m_thread)
        return;
    m_thread->Post(WM_QUIT);
    closed.push_back(std::move(m_thread));
}

bool ModuleThread::IsShowing() const
{
    return m_thread && (m_thread->IsOpening() || IsWindow(m_thread->MainWindow()));
}

void ModuleThread::Raise() const
{
    const HWND window = appfw::FindModalWindow(m_thread->MainWindow());
    SetForegroundWindow(window);
    // That alone may leave it behind the others. Its thread may be waiting for a server.
    SetWindowPos(window, HWND_TOP, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_ASYNCWINDOWPOS);
}

bool ModuleThread::AwaitClosed()
{
    const ULONGLONG start = GetTickCount64();
    std::erase_if(closed, [start](const auto& thread) {
        return thread->Stop(kEndTimeout - std::min(GetTickCount64() - start, kEndTimeout));
    });
    return closed.empty();
}

} // namespace console
