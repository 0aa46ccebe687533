#include "console/items/optimizer_run.h"

#include "console/items/dirvale_item.h"
#include "console/optimizer/dv_opt.h"
#include "console/reading/name_parts.h"
#include "platform/appfw/message_box.h"

namespace console {

void RunOptimizer(const CDirvaleItem& item, OptimizerMode mode)
{
    ClDvOpt optimizer;
    if (item.Type() == kServerType || item.Type() == kServerPatternType) {
        optimizer.setServer(item.GetName());
    } else {
        // Wildcards in place of parts that could not be had would let it loose on more than was chosen.
        const NameParts parts = SplitName(item.GetName());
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

} // namespace console
