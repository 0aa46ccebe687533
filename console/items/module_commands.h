// The commands on an item that ask the directory, and often the user. Each runs on a thread of its own, because a
// silent server can keep it waiting for minutes.
#pragma once

#include "console/items/module_thread.h"

#include <functional>
#include <list>
#include <optional>

namespace console {

class CDirvaleItem;

/// Posted to the main window with a ticket as lParam.
constexpr UINT WM_COMMAND_DONE = WM_APP + 5;

/// For the main thread only.
class ModuleCommands {
public:
    /// Runs on the thread, in an apartment. Its dialogs belong to the window in which the user gave the command.
    using Command = std::function<int()>;
    /// Gets the command's answer on the main thread, or 0 when it threw, unless the item has gone by then.
    using Done = std::function<void(int)>;

    void ReportTo(HWND window) { m_window = window; }

    /// Does nothing while the item has another command. What is answered within `patience` is done on return.
    void Start(const CDirvaleItem& item, Command command, Done done, DWORD patience = 0);
    void Finish(LPARAM ticket);
    bool IsBusy() const { return !m_runs.empty(); }
    /// Closes what the item's command shows.
    void Forget(const CDirvaleItem& item);

private:
    struct Run {
        LPARAM ticket;
        const CDirvaleItem* item;
        Done done;
        std::shared_ptr<int> answer;
        std::optional<ModuleThread> thread;
    };

    HWND m_window = nullptr;
    LPARAM m_lastTicket = 0;
    std::list<Run> m_runs;
};

} // namespace console
