// What the alert calls share.
#pragma once

#include "lib/nsm/agents.h"
#include "orvex/alerts.h"

namespace wire {

void Fields(auto& io, Record<VEV_ALERT_KEY> auto& key)
{
    io(key.name, key.first, key.second);
}

} // namespace wire
