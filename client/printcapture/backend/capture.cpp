#include "client/printcapture/backend/capture.h"

#include "client/printcapture/backend/shared_block.h"
#include "orvex/status.h"
#include "platform/base/handle.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <cstdio>
#include <utility>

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

PortName PipeDevice(uint32_t port)
{
    return {"\\Device\\NamedPipe\\VEV_LPT%d", port};
}

base::KernelHandle RedirectorEvent(uint32_t port)
{
    return base::KernelHandle(OpenEventA(EVENT_MODIFY_STATE, FALSE, PortName(VEV_PSB_EVENT_FORMAT, port)));
}

/// A redirector that was killed has left its marks in the slot, but its event has gone with it.
bool IsServed(uint32_t port)
{
    return static_cast<bool>(RedirectorEvent(port));
}

bool WakeRedirector(uint32_t port)
{
    const base::KernelHandle event = RedirectorEvent(port);
    return event && SetEvent(event.Get());
}

/// The redirector has dealt with all signals.
bool IsReady(uint32_t port, const volatile VEV_PSB_SLOT& slot)
{
    return (slot.signal == VEV_PSB_SIGNAL_NONE && !slot.busy) || !IsServed(port);
}

bool Signal(uint32_t port, volatile VEV_PSB_SLOT& slot, uint32_t signal)
{
    if (!Await(kBusyPause, [&] { return IsReady(port, slot); }))
        return false;
    slot.signal = signal;
    if (Await(kAbsentPause, [&] { return WakeRedirector(port); }))
        return true;
    slot.signal = VEV_PSB_SIGNAL_NONE;
    return false;
}

/// Whether the pipe is what the name means, or what it will mean once a newer definition has gone.
bool LeadsToPipe(uint32_t port)
{
    char targets[1024];
    const DWORD length = QueryDosDeviceA(DeviceName(port), targets, sizeof targets);
    return std::ranges::count(base::Split({targets, length}, '\0'), std::string_view(PipeDevice(port))) != 0;
}

void RestoreDevice(uint32_t port, VEV_PSB_SLOT& slot)
{
    slot.redirected = false;
    UncoverDevice(port);
}

} // namespace

void UncoverDevice(uint32_t port)
{
    constexpr DWORD kOnlyThePipe = DDD_REMOVE_DEFINITION | DDD_RAW_TARGET_PATH | DDD_EXACT_MATCH_ON_REMOVE;
    while (LeadsToPipe(port) && DefineDosDeviceA(kOnlyThePipe, DeviceName(port), PipeDevice(port))) {
    }
}

VEV_STATUS StartCapture(uint32_t port, VEV_PSB_SLOT& slot, const char* printer)
{
    if (slot.redirected && !IsServed(port))
        RestoreDevice(port, slot);
    // The last document of an earlier capture may still be on its way to the printer of that time.
    if (!slot.redirected && !Await(kBusyPause, [&] { return IsReady(port, slot); }))
        return VEV_PSB_NO_REDIRECTOR;
    // Somebody may have removed the definition of a port that is captured.
    const bool isDefined = slot.redirected && LeadsToPipe(port);
    if (!isDefined && !DefineDosDeviceA(DDD_RAW_TARGET_PATH, DeviceName(port), PipeDevice(port)))
        return VEV_PSB_BAD_PORT;
    const std::string former(base::TextIn(slot.printer));
    base::CopyText(slot.printer, printer ? printer : former);
    if (!std::exchange(slot.redirected, true) && !Signal(port, slot, VEV_PSB_SIGNAL_START)) {
        RestoreDevice(port, slot);
        base::CopyText(slot.printer, former);
        return VEV_PSB_NO_REDIRECTOR;
    }
    // By then the redirector has opened its pipe.
    Await(kStartPause, [&] { return IsReady(port, slot); });
    return VEV_OK;
}

VEV_STATUS EndCapture(uint32_t port, VEV_PSB_SLOT& slot)
{
    if (!slot.redirected)
        return VEV_OK;
    // One that ends meanwhile, as at the end of a Windows session, takes no signal either.
    if (IsServed(port) && !Signal(port, slot, VEV_PSB_SIGNAL_STOP) && IsServed(port))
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
    return !slot || (slot->serving && psb::IsServed(port) && psb::Signal(port, *slot, signal));
}
