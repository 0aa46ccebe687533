// What both builds list.
#pragma once

#include "client/providers/names/assistance.h"
#include "client/providers/network/browsing/enumeration.h"
#include "orvex/dvda.h"

namespace provider {

Source ConnectedDrives();
Source ConnectedPrinters();

inline bool IsPattern(std::string_view name)
{
    return name.find('*') != name.npos;
}

/// Shared by the sources of one search; the last of them ends it.
using AssistanceSession = std::shared_ptr<void>;

/// Greets the workstation's directory-assistance service. Null, once the user has been told, when that fails.
AssistanceSession StartAssistance();

/// A file or print service that Windows can connect to.
Resource Share(DWORD type, std::string remote, std::string_view description = "");

} // namespace provider
