#include "client/printcapture/backend/capture.h"
#include "client/printcapture/backend/shared_block.h"
#include "orvex/status.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <cstring>

namespace psb {
namespace {

void GetText(std::span<const char> field, void* buffer)
{
    base::CopyText({static_cast<char*>(buffer), field.size()}, base::TextIn(field));
}

void SetText(std::span<char> field, const void* buffer)
{
    const char* text = static_cast<const char*>(buffer);
    if (const size_t length = strnlen(text, field.size()); length < field.size())
        base::CopyText(field, {text, length});
}

// A DOS program's buffer may lie at any address.
template <typename T>
T Take(const void* buffer)
{
    T value;
    std::memcpy(&value, buffer, sizeof value);
    return value;
}

void Give(uint32_t number, void* buffer)
{
    std::memcpy(buffer, &number, sizeof number);
}

int32_t MinuteOfDay(uint16_t minutes)
{
    constexpr uint16_t kNone = 0xFFFF;
    constexpr int kMinutesPerDay = 24 * 60;
    return minutes == kNone ? -1 : minutes % kMinutesPerDay;
}

void GetCaptured(void* buffer)
{
    uint32_t numbers[2] = {};
    for (uint32_t port = 0; port < VEV_PSB_DOS_PORTS; ++port)
        numbers[1] |= (Slot(port)->redirected != 0) << port;
    std::memcpy(buffer, numbers, sizeof numbers);
}

void ExchangeSetting(VEV_PSB_SLOT& slot, uint32_t function, void* buffer)
{
    // clang-format off
    switch (function) {
    case VEV_PSB_GET_CAPTURED:  GetCaptured(buffer); break;
    case VEV_PSB_GET_BANNER:    GetText(slot.banner, buffer); break;
    case VEV_PSB_SET_BANNER:    SetText(slot.banner, buffer); break;
    case VEV_PSB_GET_PRINTER:   GetText(slot.printer, buffer); break;
    case VEV_PSB_SET_PRINTER:   SetText(slot.printer, buffer); break;
    case VEV_PSB_GET_FORM:      GetText(slot.form, buffer); break;
    case VEV_PSB_SET_FORM:      SetText(slot.form, buffer); break;
    case VEV_PSB_GET_FORMAT:    GetText(slot.format, buffer); break;
    case VEV_PSB_SET_FORMAT:    SetText(slot.format, buffer); break;
    case VEV_PSB_GET_TIMEOUT:   Give(slot.timeout, buffer); break;
    case VEV_PSB_SET_TIMEOUT:   slot.timeout = Take<uint16_t>(buffer); break;
    case VEV_PSB_GET_NO_BANNER: Give(slot.noBanner, buffer); break;
    case VEV_PSB_SET_NO_BANNER: slot.noBanner = Take<uint16_t>(buffer); break;
    case VEV_PSB_GET_SETTING_A: Give(slot.settingA, buffer); break;
    case VEV_PSB_SET_SETTING_A: slot.settingA = Take<uint32_t>(buffer); break;
    case VEV_PSB_GET_SETTING_B: Give(slot.settingB, buffer); break;
    case VEV_PSB_SET_SETTING_B: slot.settingB = Take<uint16_t>(buffer); break;
    case VEV_PSB_GET_SETTING_C: Give(slot.settingC, buffer); break;
    case VEV_PSB_SET_SETTING_C: slot.settingC = MinuteOfDay(Take<uint16_t>(buffer)); break;
    case VEV_PSB_GET_SETTING_D: Give(slot.settingD, buffer); break;
    case VEV_PSB_SET_SETTING_D: slot.settingD = Take<uint16_t>(buffer); break;
    default:                    *static_cast<char*>(buffer) = '\0'; break;
    }
    // clang-format on
}

/// All but the count between the settings: 0 would end a document that is still being printed.
void RestoreSettings(VEV_PSB_SLOT& slot)
{
    std::memcpy(slot.printer, kInitialSlot.printer,
                offsetof(VEV_PSB_SLOT, countDown) - offsetof(VEV_PSB_SLOT, printer));
    std::memcpy(&slot.settingA, &kInitialSlot.settingA, sizeof slot - offsetof(VEV_PSB_SLOT, settingA));
}

/// Empty for an unknown kind.
std::span<char> BatchText(uint32_t kind)
{
    SharedBlock* block = Block();
    if (block && kind == VEV_PSB_ENV_DESTINATION)
        return block->batchDestination;
    if (block && kind == VEV_PSB_ENV_BANNER)
        return block->batchBanner;
    return {};
}

} // namespace
} // namespace psb

VEV_STATUS WINAPI PsbPsFunction(uint32_t port, uint32_t function, void* buffer)
{
    VEV_PSB_SLOT* slot = psb::Slot(port);
    if (!slot)
        return VEV_PSB_BAD_PORT;
    if (function == VEV_PSB_START_CAPTURE)
        return port < VEV_PSB_DOS_PORTS ? psb::StartCapture(port, *slot) : VEV_OK;
    if (function == VEV_PSB_END_CAPTURE)
        return port < VEV_PSB_DOS_PORTS ? psb::EndCapture(port, *slot) : VEV_OK;
    if (!buffer)
        return VEV_BAD_ARGUMENT;
    psb::ExchangeSetting(*slot, function, buffer);
    return VEV_OK;
}

void WINAPI PsbGetEnv(uint32_t kind, char* buffer)
{
    if (buffer)
        psb::GetText(psb::BatchText(kind), buffer);
}

void WINAPI PsbSetEnv(uint32_t kind, const char* text)
{
    if (text)
        psb::SetText(psb::BatchText(kind), text);
}

void WINAPI PsbRestoreSettings()
{
    if (psb::SharedBlock* block = psb::Block())
        std::ranges::for_each(block->slots, psb::RestoreSettings);
    PsbSetEnv(VEV_PSB_ENV_DESTINATION, "");
    PsbSetEnv(VEV_PSB_ENV_BANNER, "");
}
