#pragma once

#include <utility>

namespace base {

/// Runs an action when the scope ends, for the one-off clean-up that no handle type covers.
template <typename Action>
class [[nodiscard]] ScopeExit {
public:
    explicit ScopeExit(Action action) : m_action(std::move(action)) {}
    ScopeExit(const ScopeExit&) = delete;
    ScopeExit& operator=(const ScopeExit&) = delete;
    ~ScopeExit()
    {
        if (m_armed)
            m_action();
    }

    void Dismiss() { m_armed = false; }

private:
    Action m_action;
    bool m_armed = true;
};

} // namespace base
