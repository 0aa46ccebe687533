/*
 * Finds users, reads lists of names and writes locations for the parts of the login service, which
 * inherit these helpers from a common base.
 */
#include "lab/server/login/login_service.h"

#include "orvex/login.h"

namespace lab {

DirectoryObject& LoginServicePart::UserNamed(std::string_view name)
{
    if (DirectoryObject* user = m_directory.Resolve(name, VEV_CLASS_USER))
        return *user;
    Fail(VEV_LOGIN_NO_SUCH_USER);
}

std::vector<std::string> LoginServicePart::ReadNames(Call& call)
{
    constexpr uint16_t kMostNames = 3;
    const uint16_t count = call.in.U16();
    // Checked before the count sizes the vector; zero gives an empty list.
    if (count > kMostNames)
        Reject(VEV_BAD_MESSAGE);
    std::vector<std::string> names(count);
    for (std::string& name : names)
        name = call.in.Text();
    return names;
}

void LoginServicePart::SendLocation(Call& call, const Address& machine)
{
    call.out.Text(call.server.name).Text("Ethernet").U8(1).U8(0).Port(machine.Record());
}

} // namespace lab
