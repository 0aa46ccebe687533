// The Audit and Optimize commands.
#pragma once

namespace console {

class CDirvaleItem;
class ModuleCommands;

enum class OptimizerMode {
    Audit,
    Optimize,
};

/// Runs the optimizer on the groups that the item stands for, until the user closes it.
void RunOptimizer(ModuleCommands& commands, const CDirvaleItem& item, OptimizerMode mode);

} // namespace console
