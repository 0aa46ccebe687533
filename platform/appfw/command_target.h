// Whatever can carry out the commands of menus, toolbars and accelerators.
#pragma once

#include <windows.h>

#include <forward_list>
#include <functional>
#include <optional>
#include <string>
#include <type_traits>

namespace appfw {

/// What a command's menu item, button or status pane is to look like. Whatever is not set stays as it is.
struct CommandState {
    UINT id = 0;
    bool enabled = true;
    std::optional<bool> checked;
    /// Shows `checked` as a dot rather than a tick.
    bool radio = false;
    std::optional<std::string> text;
};

/// Handlers are lambdas or pointers to members of the derived class, and may leave out their parameter.
/// Of two for the same command the later holds, so a derived class overrides its base.
class CommandTarget {
public:
    CommandTarget() = default;
    CommandTarget(const CommandTarget&) = delete;
    CommandTarget& operator=(const CommandTarget&) = delete;
    virtual ~CommandTarget() = default;

    /// False when this target has no handler. A command that is disabled counts as handled and does nothing.
    virtual bool RunCommand(UINT id);
    /// False when this target knows nothing of `state.id`.
    virtual bool QueryCommand(CommandState& state);

    template <typename Handler>
    void OnCommand(UINT id, Handler handler)
    {
        OnCommands(id, id, handler);
    }

    /// The command is enabled while `available` answers true.
    template <typename Handler, typename Predicate>
    void OnCommand(UINT id, Handler handler, Predicate available)
    {
        OnCommand(id, handler);
        OnUpdate(id, [test = Bind<UINT>(available)](CommandState& state) mutable { state.enabled = test(state.id); });
    }

    /// handler(UINT id)
    template <typename Handler>
    void OnCommands(UINT first, UINT last, Handler handler)
    {
        m_commands.push_front({first, last, Bind<UINT>(handler)});
    }

    /// handler(CommandState&)
    template <typename Handler>
    void OnUpdate(UINT id, Handler handler)
    {
        OnUpdates(id, id, handler);
    }

    template <typename Handler>
    void OnUpdates(UINT first, UINT last, Handler handler)
    {
        m_updates.push_front({first, last, Bind<CommandState&>(handler)});
    }

protected:
    /// Turns any form of handler into a function of one `Argument`.
    template <typename Argument, typename Handler>
    auto Bind(Handler handler)
    {
        return [handler](Argument argument) mutable { return Call(handler, std::forward<Argument>(argument)); };
    }

    template <typename Argument, typename Member, typename Class>
    auto Bind(Member Class::*member)
    {
        return [member, object = static_cast<Class*>(this)](Argument argument) {
            return Call(member, std::forward<Argument>(argument), object);
        };
    }

private:
    template <typename Argument>
    struct Range {
        UINT first;
        UINT last;
        std::function<void(Argument)> handler;
    };

    template <typename Handler, typename Argument, typename... Object>
    static auto Call(Handler& handler, Argument&& argument, Object... object)
    {
        if constexpr (std::is_invocable_v<Handler&, Object...>)
            return std::invoke(handler, object...);
        else
            return std::invoke(handler, object..., std::forward<Argument>(argument));
    }

    std::forward_list<Range<UINT>> m_commands;
    std::forward_list<Range<CommandState&>> m_updates;
};

} // namespace appfw
