// Dies in the middle of its first message, as the receiver "Doomed", or with an argument as the workstation's server.
#include "orvex/workstation_service.h"

#include <windows.h>

namespace {

template <typename Result, typename Message>
Result WINAPI Die(Message*)
{
    return TerminateProcess(GetCurrentProcess(), 0);
}

} // namespace

int main(int count, char**)
{
    if (count == 1)
        return VevPopmsgConnect("Doomed", Die);
    VEV_IP_SERVER server;
    if (StartIpServer(VEV_WS_PORT_NAME, &server, 1, Die) == 0)
        Sleep(INFINITE);
    return 1;
}
