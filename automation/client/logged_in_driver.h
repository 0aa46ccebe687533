// The wrapper of Dirvale.LoggedIn.
#pragma once

#include "automation/client/object_driver.h"

namespace dirvale {

class CLoggedInDriver : public CStatusDriver<kLoggedInClass> {
public:
    /// Empty when nobody is logged in.
    std::string UserName() const { return GetText("UserName"); }
    std::string Location() const { return GetText("Location"); }
    bool Login(std::string_view user, std::string_view password) { return Call("Login", user, password); }
    bool Logout() { return Call("Logout"); }
    bool ValidateLogin() { return Call("ValidateLogin"); }
};

} // namespace dirvale
