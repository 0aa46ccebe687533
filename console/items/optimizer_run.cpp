#include "console/items/optimizer_run.h"

#include "console/items/dirvale_item.h"
#include "console/optimizer/dv_opt.h"
#include "console/reading/name_parts.h"
#include "platform/appfw/message_box.h"
#include "platform/base/sync.h"

namespace console {
namespace {

/// Only one ClDvOpt may exist at a time.
base::CriticalSection running;

void Run(const std::string& name, bool isServer, OptimizerMode mode)
{
    const std::scoped_lock hold(running);
    ClDvOpt optimizer;
    if (isServer) {
        optimizer.setServer(name);
    } else {
        // Wildcards in place of parts that could not be had would let it loose on more than was chosen.
        const NameParts parts = SplitName(name);
        if (parts.splitError || parts.organization.empty()) {
            const auto reason = parts.lookUpError ? parts.lookUpError : parts.splitError;
            appfw::ShowMessage(reason.value_or(appfw::LoadText(IDS_INVALID_PATTERN)));
            return;
        }
        optimizer.setPattern(OrAny(parts.item) + '@' + OrAny(parts.group) + '@' + parts.organization);
    }

    if (mode == OptimizerMode::Optimize)
        optimizer.setOptimizeDefaults();
    else
        optimizer.setAuditDefaults();
    optimizer.Go();
}

} // namespace

void RunOptimizer(ModuleCommands& commands, const CDirvaleItem& item, OptimizerMode mode)
{
    const bool isServer = item.Type() == kServerType || item.Type() == kServerPatternType;
    const auto run = [name = item.GetName(), isServer, mode] {
        Run(name, isServer, mode);
        return IDOK;
    };
    commands.Start(item, run, [](int) {});
}

} // namespace console
