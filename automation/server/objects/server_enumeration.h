// Dirvale.ServerEnumeration: a collection of the names of all servers, to be walked with "For Each".
#pragma once

#include "platform/appfw/automation/automation_object.h"

namespace ole {

class CDvServerEnumeration final : public appfw::CAutomationObject {
private:
    const appfw::DispatchTable& Members() const override;
};

} // namespace ole
