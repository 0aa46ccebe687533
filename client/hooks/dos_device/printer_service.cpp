// The settings and the capture of the printer ports.
#include "client/hooks/dos_device/services.h"
#include "orvex/convert.h"
#include "orvex/mappings.h"
#include "orvex/print_backend.h"
#include "platform/base/fixed_string.h"

#include <algorithm>

namespace dos {
namespace {

using Text = base::FixedString<VEV_PSB_TEXT_SIZE>;

struct [[gnu::packed]] PrinterBlock {
    uint16_t function;
    /// From 1; for the mapping functions a digit, and for those of batch printing the kind of text.
    uint16_t port;
    /// Offsets in DS.
    uint16_t buffer;
    uint16_t secondWord;
};

enum Function {
    kSetBatchText = 0,
    kGetBatchText = 256,
    kMapPort = 536,
    kUnmapPort = 537,
    kEndJob = 551,
};

enum class Kind {
    Number,
    GetText,
    SetText,
};

/// DOS keeps the settings in less room than the back end takes for granted.
const struct Setting {
    Kind kind;
    size_t size;
    std::initializer_list<uint16_t> functions;
} kSettings[] = {
    {Kind::GetText, 16, {VEV_PSB_GET_BANNER, VEV_PSB_GET_FORM}},
    {Kind::SetText, 16, {VEV_PSB_SET_BANNER, VEV_PSB_SET_FORM}},
    {Kind::GetText, 64, {VEV_PSB_GET_PRINTER, VEV_PSB_GET_FORMAT}},
    {Kind::SetText, 64, {VEV_PSB_SET_PRINTER, VEV_PSB_SET_FORMAT}},
    {Kind::Number, 4, {VEV_PSB_GET_NO_BANNER, VEV_PSB_SET_NO_BANNER}},
    {Kind::Number,
     2,
     {VEV_PSB_GET_TIMEOUT, VEV_PSB_SET_TIMEOUT, VEV_PSB_GET_SETTING_A, VEV_PSB_SET_SETTING_A, VEV_PSB_GET_SETTING_B,
      VEV_PSB_SET_SETTING_B, VEV_PSB_GET_SETTING_C, VEV_PSB_SET_SETTING_C, VEV_PSB_GET_SETTING_D,
      VEV_PSB_SET_SETTING_D}},
    // The back end has no such settings, and gives a zero byte for them.
    {Kind::Number, 2, {542, 543, 553, 554}},
    {Kind::Number, 1, {550, 561, 562}},
};

Result ExchangeSetting(uint32_t port, uint16_t function, const Setting& setting, std::span<char> buffer)
{
    Text local;
    if (setting.kind == Kind::Number)
        std::ranges::copy(buffer, local.data());
    else if (setting.kind == Kind::SetText)
        local = base::TextIn(buffer);
    if (function == VEV_PSB_SET_PRINTER)
        VevConvPcmToLatin1(local.data());

    if (const VEV_STATUS status = PsbPsFunction(port, function, local.data()))
        return ToResult(status);

    if (function == VEV_PSB_GET_PRINTER)
        VevConvLatin1ToPcm(local.data());
    if (setting.kind == Kind::Number)
        std::copy_n(local.data(), buffer.size(), buffer.begin());
    else if (setting.kind == Kind::GetText)
        base::CopyText(buffer, local);
    return VEV_OK;
}

Result ChangeCaptureAndEndJob(uint32_t port, uint16_t function)
{
    Text unused;
    const VEV_STATUS status = PsbPsFunction(port, function, unused.data());
    PsbSetCounter(port, 0);
    return status;
}

Result GetCaptured(uint32_t port, FarPointer first, FarPointer second)
{
    uint16_t* words[] = {&Record<uint16_t>(first), &Record<uint16_t>(second)};
    uint32_t values[2] = {};
    const VEV_STATUS status = PsbPsFunction(port, VEV_PSB_GET_CAPTURED, values);
    *words[0] = values[0];
    *words[1] = values[1];
    return status;
}

} // namespace

Result PrinterCall()
{
    const PrinterBlock block = Record<PrinterBlock>(At(getDS(), getDX()));
    const FarPointer buffer = At(getDS(), block.buffer);
    const uint32_t port = block.port - 1;
    const std::string portName = base::Format("LPT%c:", static_cast<char>(block.port));
    for (const Setting& setting : kSettings) {
        if (std::ranges::count(setting.functions, uint16_t{block.function}))
            return ExchangeSetting(port, block.function, setting, Bytes(buffer, setting.size));
    }
    Text text;
    switch (block.function) {
    case kSetBatchText:
        PsbSetEnv(block.port, TextAt(buffer, Text::kSize).c_str());
        return VEV_OK;
    case kGetBatchText:
        PsbGetEnv(block.port, Bytes(buffer, Text::kSize).data());
        return VEV_OK;
    case VEV_PSB_START_CAPTURE:
    case VEV_PSB_END_CAPTURE:
    case kEndJob:
        return ChangeCaptureAndEndJob(port, block.function);
    case VEV_PSB_GET_CAPTURED:
        return GetCaptured(port, buffer, At(getDS(), block.secondWord));
    case kMapPort:
        text = TextAt(buffer, Text::kSize);
        VevConvPcmToLatin1(text.data());
        return ToResult(VevSetPrinterMapping(portName.c_str(), text.c_str()));
    case kUnmapPort:
        return ToResult(VevDeletePrinterMapping(portName.c_str()));
    default:
        return Unsupported("VDDPrinterTolv called with cmd = ", block.function);
    }
}

} // namespace dos
