// The fixture of the tests that log in through the toolkit.
#pragma once

#include "orvex/orvex.h"
#include "platform/base/fixed_string.h"
#include "tests/support/lab_test.h"

namespace test {

constexpr char kAnn[] = "Ann@Sales@Acme";
/// His group is on the second server.
constexpr char kSam[] = "Sam Delgado@Support@Acme";

constexpr lab::Target LoginProcedure(uint16_t number)
{
    return {VEV_SERVICE_LOGIN, number};
}

inline std::string LoggedInUser()
{
    char user[VEV_NAME_SIZE] = "";
    VevGetUserName(user);
    return user;
}

class LoginTest : public LabTest {
protected:
    std::string PasswordOf(const char* user) const { return lab.Command("directory.password", user); }

    VEV_STATUS LogIn(const char* typed, const std::string& password)
    {
        name = typed;
        return VevPcLogin(name.data(), password.c_str(), &passwordState, lastLogin);
    }
    VEV_STATUS LogIn(const char* user) { return LogIn(user, PasswordOf(user)); }

    base::FixedString<VEV_NAME_SIZE> name;
    uint16_t passwordState = 0;
    char lastLogin[VEV_LOCAL_LAST_LOGIN_SIZE] = "";
};

} // namespace test
