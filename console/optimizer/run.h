// What the processing dialog and the workers of one run share. Workers never touch a window; the dialog looks here.
#pragma once

#include "console/optimizer/groups.h"
#include "console/optimizer/settings.h"
#include "platform/base/sync.h"

#include <atomic>
#include <map>

namespace optimizer {

using Counter = std::atomic<uint32_t>;

struct Counters {
    struct {
        Counter seen, invalid, nested, nicknames, replaced, removed;
    } lists;
    struct {
        Counter seen, orphaned, nested, deleted, replaced;
    } nicknames;
    struct {
        Counter seen, disabled, oldPassword, oldLogin;
    } users;
    struct {
        Counter seen, orphaned, emptied;
    } mail;
};

/// The texts for the dialog's status lines, by control id.
class StatusLines {
public:
    using Texts = std::map<UINT, std::string>;

    void Set(UINT line, std::string text)
    {
        const std::scoped_lock hold(m_lock);
        m_changes[line] = std::move(text);
    }

    /// What was set since the last call.
    Texts TakeChanges()
    {
        const std::scoped_lock hold(m_lock);
        return std::exchange(m_changes, {});
    }

private:
    base::CriticalSection m_lock;
    Texts m_changes;
};

struct Run {
    /// While workers run, only the user worker writes here: its two cutoffs.
    Settings settings;
    Groups groups;
    Counters counters;
    StatusLines status;
    std::atomic<bool> cancelled = false;

    /// A nickname that is being repaired does not exist for a moment. The repair holds this lock, and so does whoever
    /// would remove something because a name does not exist.
    base::CriticalSection repairLock;
    /// Under that lock: a line for each nickname that a repair could not put back. Once there is one, a missing name
    /// proves nothing.
    std::string lostNicknames;
};

} // namespace optimizer
