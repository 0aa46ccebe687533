// Prints what programs write to a captured printer port. /CANCEL ends the instance that is running.
#include "client/printcapture/redirector/port.h"
#include "orvex/print_backend.h"
#include "platform/base/guarded.h"
#include "platform/base/strings.h"
#include "platform/base/sync.h"

#include <winspool.h>

namespace capture {
namespace {

bool HasSwitch(std::string_view commandLine, std::string_view wanted)
{
    for (size_t mark; (mark = commandLine.find_first_of("/-")) != commandLine.npos;) {
        commandLine.remove_prefix(mark + 1);
        if (base::EqualsNoCase(commandLine.substr(0, commandLine.find_first_of(" \r\n")), wanted))
            return true;
    }
    return false;
}

void Cancel()
{
    for (uint32_t port = 0; port < VEV_PSB_DOS_PORTS; ++port) {
        // Afterwards nobody would take the signal that gives the port back.
        PsbDisconnectQueue(port);
        PsbSetSignal(VEV_PSB_SIGNAL_EXIT, port);
    }
}

/// The first opening sets up the spooler's interface, which is not made for two ports that begin at the same moment.
void PrepareSpooler()
{
    HANDLE spooler = nullptr;
    if (OpenPrinterA(nullptr, &spooler, nullptr))
        ClosePrinter(spooler);
}

void ServeAllPorts()
{
    PrepareSpooler();
    base::KernelHandle threads[VEV_PSB_DOS_PORTS];
    for (uint32_t port = 0; port < VEV_PSB_DOS_PORTS; ++port)
        threads[port] = base::StartThread([port] { ServePort(port); });
    for (const base::KernelHandle& thread : threads)
        WaitForSingleObject(thread.Get(), INFINITE);
}

} // namespace
} // namespace capture

int WINAPI WinMain(HINSTANCE, HINSTANCE, char*, int)
{
    using namespace capture;
    base::Guarded([] { HasSwitch(GetCommandLineA(), "CANCEL") ? Cancel() : ServeAllPorts(); });
    return 0;
}
