// usage: lablogin [USER]
//
// Logs a user, by default the administrator, in to the lab's workstation with the password of the network file.
#include "lab/control/lab.h"
#include "orvex/login.h"
#include "orvex/profile.h"
#include "orvex/texts.h"
#include "platform/base/fixed_string.h"

#include <cstdio>
#include <stdexcept>

namespace {

void LogIn(base::FixedString<VEV_NAME_SIZE> user)
{
    const std::string password = lab::Lab().Command("directory.password", user.View());
    uint16_t passwordState;
    if (const VEV_STATUS status = VevPcLogin(user.data(), password.c_str(), &passwordState, nullptr)) {
        char text[VEV_ERROR_TEXT_SIZE] = "";
        VevGetErrorText(nullptr, status, text);
        throw std::runtime_error(base::Format("%s (status %u)", text, status));
    }
    if (VevProcessProfile(user.c_str(), nullptr, nullptr, false) != VEV_OK)
        throw std::runtime_error("the login profile failed");
}

} // namespace

int main(int count, char** arguments)
{
    try {
        LogIn(count > 1 ? arguments[1] : lab::kAdministrator);
        return 0;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "lablogin: %s\n", failure.what());
        return 1;
    }
}
