// The window class ORVEXMETER, a bar with a percentage. All its windows share one range and one position.
#pragma once

#include <windows.h>

namespace setup {

/// wParam is the value; a non-zero low word of lParam redraws at once.
enum GaugeMessage : UINT {
    kGaugeSetRange = WM_USER, ///< returns the old range
    kGaugeGetRange,
    kGaugeSetPosition,
    kGaugeGetPosition,
    kGaugeStepForward,
    kGaugeStepBack,
};

/// Sent to the parent before painting, with the device context in wParam and kGaugeColorKind in the high word of
/// lParam. The parent may set the context's colours and answer with the brush of the filled part.
constexpr UINT kGaugeColorRequest = 0x0019;
constexpr WORD kGaugeColorKind = 100;

void RegisterGauge();

} // namespace setup
