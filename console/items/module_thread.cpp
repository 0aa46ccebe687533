#include "console/items/module_thread.h"

#include "platform/appfw/modal_window.h"

namespace console {
namespace {

constexpr DWORD kStopTimeout = 10'000;
constexpr DWORD kForcedExitCode = 128;

} // namespace

ModuleThread::ModuleThread(appfw::MessageThread* thread) : m_thread(thread ? thread->weak_from_this().lock() : nullptr)
{
}

ModuleThread::~ModuleThread()
{
    while (!AskToStop() && !m_thread->Terminate(kForcedExitCode)) {
    }
}

bool ModuleThread::IsShowing() const
{
    return m_thread && IsWindow(m_thread->MainWindow());
}

void ModuleThread::Raise() const
{
    SetForegroundWindow(appfw::FindModalWindow(m_thread->MainWindow()));
}

bool ModuleThread::AskToStop() const
{
    const appfw::WaitCursor waiting;
    return !m_thread || m_thread->Stop(kStopTimeout);
}

} // namespace console
