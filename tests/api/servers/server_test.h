// The fixture of the tests that talk to a server service.
#pragma once

#include "lib/wire/port.h"
#include "orvex/orvex.h"
#include "tests/support/lab_test.h"

namespace test {

constexpr lab::Target ServerProcedure(uint16_t number)
{
    return {VEV_SERVICE_SERVER, number};
}

class ServerTest : public AdminTest {
protected:
    ServerTest() { VevInitDvSession(VEV_CHARSET_LATIN1, nullptr, &session); }

    VEV_DV_SESS session;
    VEV_PORT s1 = lab.PortOf("S1", VEV_SERVICE_SERVER);
    VEV_PORT s2 = lab.PortOf("S2", VEV_SERVICE_SERVER);
};

} // namespace test
