#include "platform/appfw/command_target.h"

#include <algorithm>

namespace appfw {
namespace {

auto* Covering(const auto& ranges, UINT id)
{
    const auto found =
        std::ranges::find_if(ranges, [id](const auto& range) { return range.first <= id && id <= range.last; });
    return found == ranges.end() ? nullptr : &*found;
}

} // namespace

bool CommandTarget::RunCommand(UINT id)
{
    const auto* command = Covering(m_commands, id);
    if (!command)
        return false;

    // An accelerator reaches commands whose menu item is greyed.
    CommandState state{id};
    QueryCommand(state);
    if (state.enabled)
        command->handler(id);
    return true;
}

bool CommandTarget::QueryCommand(CommandState& state)
{
    const auto* update = Covering(m_updates, state.id);
    if (update)
        update->handler(state);
    return update || Covering(m_commands, state.id);
}

} // namespace appfw
