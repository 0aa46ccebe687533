/*
 * Runs each command on its own thread and brings the answer back by ticket. Start records a run,
 * the thread posts WM_COMMAND_DONE, and Finish looks up the ticket and calls done. A ticket whose
 * run is gone is ignored, which covers forgotten items and answers already taken.
 */
#include "console/items/module_commands.h"

#include "console/resources/resource.h"
#include "platform/appfw/automation/com_ptr.h"
#include "platform/appfw/message_box.h"
#include "platform/appfw/modal_window.h"
#include "platform/base/scope_exit.h"

#include <algorithm>

namespace console {
namespace {

class CommandThread : public appfw::MessageThread {
public:
    explicit CommandThread(std::function<void()> work) : m_work(std::move(work))
    {
        // Still on the thread that calls Start, where the user's current window can be found.
        SetMainWindow(appfw::CurrentOwner());
    }

private:
    bool InitInstance() override
    {
        const appfw::OleApartment apartment;
        m_work();
        return false;
    }

    std::function<void()> m_work;
};

} // namespace

void ModuleCommands::Start(const CDirvaleItem& item, Command command, Done done, DWORD patience)
{
    if (std::ranges::find(m_runs, &item, &Run::item) != m_runs.end())
        return;
    const LPARAM ticket = ++m_lastTicket;
    // Starts as 0, which stays the answer if the command throws.
    const auto answer = std::make_shared<int>();
    const auto thread =
        std::make_shared<CommandThread>([command = std::move(command), answer, ticket, window = m_window] {
            // Also when it throws.
            const base::ScopeExit report([=] { PostMessageA(window, WM_COMMAND_DONE, 0, ticket); });
            *answer = command();
        });
    if (!thread->Start()) {
        appfw::ShowMessage(IDS_WORKER_NOT_STARTED);
        return;
    }
    m_runs.emplace_back(ticket, &item, std::move(done), answer).thread.emplace(*thread);
    // The message posted for this ticket still arrives later and finds no run.
    if (patience && thread->Wait(patience))
        Finish(ticket);
}

void ModuleCommands::Finish(LPARAM ticket)
{
    const auto run = std::ranges::find(m_runs, ticket, &Run::ticket);
    if (run == m_runs.end())
        return;
    const Done done = std::move(run->done);
    const int answer = *run->answer;
    // Erased before the call, so that done can start another command for the item or destroy it.
    m_runs.erase(run);
    done(answer);
}

void ModuleCommands::Forget(const CDirvaleItem& item)
{
    m_runs.remove_if([&item](const Run& run) { return run.item == &item; });
}

} // namespace console
