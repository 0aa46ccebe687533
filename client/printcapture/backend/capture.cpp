#include "client/printcapture/backend/capture.h"

#include "client/printcapture/backend/shared_block.h"
#include "orvex/status.h"
#include "platform/base/handle.h"
#include "platform/base/strings.h"

#include <cstdio>

namespace psb {
namespace {

constexpr int kTries = 20;
constexpr DWORD kBusyPause = 500;
constexpr DWORD kAbsentPause = 200;
constexpr DWORD kStartPause = 100;

template <typename Condition>
bool Await(DWORD pause, const Condition& holds)
{
    for (int tries = 0; tries < kTries; ++tries, Sleep(pause)) {
        if (holds())
            return true;
    }
    return false;
}

/// One of the names that are made from a port's number.
class PortName {
public:
    PortName(const char* format, uint32_t port) { std::snprintf(m_text, sizeof m_text, format, port + 1); }
    operator const char*() const { return m_text; }

private:
    char m_text[VEV_PSB_TEXT_SIZE];
};

PortName DeviceName(uint32_t port)
{
    return {"LPT%d", port};
}

bool WakeRedirector(uint32_t port)
{
    const base::KernelHandle event(OpenEventA(EVENT_MODIFY_STATE, FALSE, PortName(VEV_PSB_EVENT_FORMAT, port)));
    return event && SetEvent(event.Get());
}

/// The redirector has dealt with all signals.
bool IsReady(const volatile VEV_PSB_SLOT& slot)
{
    return slot.signal == VEV_PSB_SIGNAL_NONE && !slot.busy;
}

bool Signal(uint32_t port, volatile VEV_PSB_SLOT& slot, uint32_t signal)
{
    if (!Await(kBusyPause, [&] { return IsReady(slot); }))
        return false;
    slot.signal = signal;
    if (Await(kAbsentPause, [&] { return WakeRedirector(port); }))
        return true;
    slot.signal = VEV_PSB_SIGNAL_NONE;
    return false;
}

/// Uncovers what the name meant before the capture.
void RestoreDevice(uint32_t port, VEV_PSB_SLOT& slot)
{
    slot.redirected = false;
    DefineDosDeviceA(DDD_REMOVE_DEFINITION, DeviceName(port), nullptr);
}

} // namespace

VEV_STATUS StartCapture(uint32_t port, VEV_PSB_SLOT& slot, const char* printer)
{
    if (!slot.redirected) {
        if (!DefineDosDeviceA(DDD_RAW_TARGET_PATH, DeviceName(port), PortName("\\Device\\NamedPipe\\VEV_LPT%d", port)))
            return VEV_PSB_BAD_PORT;
        slot.redirected = true;
        if (!Signal(port, slot, VEV_PSB_SIGNAL_START)) {
            RestoreDevice(port, slot);
            return VEV_PSB_NO_REDIRECTOR;
        }
    }
    if (printer)
        base::CopyText(slot.printer, printer);
    // By then the redirector has opened its pipe.
    Await(kStartPause, [&] { return IsReady(slot); });
    return VEV_OK;
}

VEV_STATUS EndCapture(uint32_t port, VEV_PSB_SLOT& slot)
{
    if (!slot.redirected)
        return VEV_OK;
    if (!Signal(port, slot, VEV_PSB_SIGNAL_STOP))
        return VEV_PSB_NO_REDIRECTOR;
    RestoreDevice(port, slot);
    return VEV_OK;
}

} // namespace psb

VEV_STATUS WINAPI PsbConnectQueue(uint32_t port, const char* printer)
{
    VEV_PSB_SLOT* slot = psb::Slot(port);
    return slot ? psb::StartCapture(port, *slot, printer ? printer : "") : VEV_PSB_BAD_PORT;
}

VEV_STATUS WINAPI PsbDisconnectQueue(uint32_t port)
{
    VEV_PSB_SLOT* slot = psb::Slot(port);
    const VEV_STATUS status = slot ? psb::EndCapture(port, *slot) : VEV_PSB_BAD_PORT;
    if (status == VEV_OK)
        base::CopyText(slot->printer, "");
    return status;
}

int WINAPI PsbGetQueue(uint32_t port, char* printer)
{
    const VEV_PSB_SLOT* slot = psb::Slot(port);
    if (!slot || !slot->redirected)
        return FALSE;
    if (printer)
        base::CopyText({printer, VEV_PSB_TEXT_SIZE}, base::TextIn(slot->printer));
    return TRUE;
}

int WINAPI PsbSetSignal(uint32_t signal, uint32_t port)
{
    VEV_PSB_SLOT* slot = psb::Slot(port);
    return !slot || (slot->serving && psb::Signal(port, *slot, signal));
}
