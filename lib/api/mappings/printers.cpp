// Printer mappings, which the printer back end keeps.

#include "lib/api/directory/caller_text.h"
#include "lib/api/mappings/mappings.h"
#include "lib/api/mappings/protection.h"
#include "orvex/mappings.h"
#include "orvex/print_backend.h"
#include "platform/base/late_call.h"

namespace api {
namespace {

/// In the back end's order, and spelled as the redirector is told them.
constexpr const char* kPorts[] = {"LPT1:", "LPT2:", "LPT3:"};

std::optional<uint32_t> PortIndex(const char* port)
{
    for (uint32_t index = 0; port && index < std::size(kPorts); ++index) {
        const std::string_view name = kPorts[index];
        if (base::EqualsNoCase(port, name) || base::EqualsNoCase(port, name.substr(0, name.size() - 1)))
            return index;
    }
    return std::nullopt;
}

/// A signal is delivered only when the print redirector has dealt with the one before, or not at all after ten seconds.
void AwaitPrintRedirector(uint32_t port)
{
    if (const base::LateCall<decltype(PsbSetSignal)> signal(VEV_PSB_LIBRARY, "PsbSetSignal"); signal)
        signal(VEV_PSB_SIGNAL_NONE, port);
}

} // namespace

void DropAllPrinters()
{
    std::vector<uint32_t> givenBack;
    for (const char* port : kPorts) {
        VevSetPrinterMappingProtection(port, false);
        char queue[VEV_NAME_SIZE];
        if (VevGetPrinterMapping(port, queue) == VEV_OK && VevDeletePrinterMapping(port) == VEV_OK)
            givenBack.push_back(*PortIndex(port));
    }
    // Only now, since the ports' last documents go out side by side.
    for (const uint32_t port : givenBack)
        AwaitPrintRedirector(port);
    if (const base::LateCall<decltype(PsbRestoreSettings)> restore(VEV_PSB_LIBRARY, "PsbRestoreSettings"); restore)
        restore();
}

} // namespace api

using namespace api;

VEV_STATUS WINAPI VevSetPrinterMapping(const char* port, const char* queue)
{
    const auto index = PortIndex(port);
    if (!index || !queue)
        return VEV_CLIENT_ERROR;
    Name fullName;
    if (!base::CopyText(fullName.Buffer(), queue))
        return VEV_NAME_TOO_LONG;
    if (const Status status = VevFormatDvName(fullName.data()))
        return status;
    const base::LateCall<decltype(PsbConnectQueue)> connect(VEV_PSB_LIBRARY, "PsbConnectQueue");
    return connect ? connect(*index, fullName.c_str()) : VEV_CLIENT_ERROR;
}

VEV_STATUS WINAPI VevGetPrinterMapping(const char* port, char* queue)
{
    const auto index = PortIndex(port);
    if (!index || !queue)
        return VEV_CLIENT_ERROR;
    const base::LateCall<decltype(PsbGetQueue)> getQueue(VEV_PSB_LIBRARY, "PsbGetQueue");
    if (!getQueue)
        return VEV_CLIENT_ERROR;
    if (getQueue(*index, queue))
        return VEV_OK;
    *queue = '\0';
    return VEV_PRINTER_NOT_MAPPED;
}

VEV_STATUS WINAPI VevDeletePrinterMapping(const char* port)
{
    const auto index = PortIndex(port);
    if (!index)
        return VEV_CLIENT_ERROR;
    const base::LateCall<decltype(PsbDisconnectQueue)> disconnect(VEV_PSB_LIBRARY, "PsbDisconnectQueue");
    return disconnect ? disconnect(*index) : VEV_CLIENT_ERROR;
}

VEV_STATUS WINAPI VevGetPrinterMappingProtection(const char* port, uint32_t* isProtected)
{
    const auto index = PortIndex(port);
    return index ? ReadProtection(MappingKind::Printer, kPorts[*index], isProtected) : VEV_CLIENT_ERROR;
}

VEV_STATUS WINAPI VevSetPrinterMappingProtection(const char* port, uint32_t protect)
{
    const auto index = PortIndex(port);
    return index ? SetProtection(MappingKind::Printer, kPorts[*index], protect) : VEV_CLIENT_ERROR;
}
