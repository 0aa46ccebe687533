// Dirvale.LoggedIn: who is logged in at this workstation. Each member asks the workstation afresh.
#pragma once

#include "automation/server/objects/dirvale_class.h"

namespace ole {

class CLoggedIn final : public CDirvaleClass {
private:
    const DispatchTable& Members() const override;

    std::string Location();
    std::string UserName();
    Status Login(const std::string& user, const appfw::Secret& password);
    bool Logout();
    bool ValidateLogin();
    bool RequireUser();
};

} // namespace ole
