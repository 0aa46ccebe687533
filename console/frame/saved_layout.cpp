#include "console/frame/saved_layout.h"

#include "console/plugin/settings.h"
#include "console/types/categories.h"
#include "platform/base/strings.h"

#include <array>

namespace console {
namespace {

using base::RegistryKey;

constexpr char kPlacementValue[] = "FramePos";
constexpr char kSplitterValue[] = "SplitterPos";

std::string BarsKey()
{
    return std::string(kConsoleKey) + "FrameWnd";
}

template <size_t kCount>
std::optional<std::array<int32_t, kCount>> ReadNumbers(const RegistryKey& key, const char* value)
{
    const std::string text = key.ReadString(value).value_or("");
    const auto fields = base::Split(text, ',');
    std::array<int32_t, kCount> numbers{};
    for (size_t i = 0; i < kCount; ++i) {
        const auto number = i < fields.size() ? LeadingNumber(fields[i]) : std::nullopt;
        if (!number)
            return std::nullopt;
        numbers[i] = *number;
    }
    return numbers;
}

std::string PlacementText(const WINDOWPLACEMENT& placement)
{
    // The console never starts minimised.
    const bool minimised = placement.showCmd == SW_SHOWMINIMIZED;
    const RECT& bounds = placement.rcNormalPosition;
    return base::Format("%u,%u,%ld,%ld,%ld,%ld,%ld,%ld,%ld,%ld", minimised ? WPF_SETMINPOSITION : 0,
                        minimised ? SW_RESTORE : placement.showCmd, placement.ptMinPosition.x,
                        placement.ptMinPosition.y, placement.ptMaxPosition.x, placement.ptMaxPosition.y, bounds.left,
                        bounds.top, bounds.right, bounds.bottom);
}

} // namespace

void SaveLayout(const appfw::Frame& frame, const appfw::Splitter& splitter)
{
    frame.SaveBarState(RegistryKey::Create(HKEY_CURRENT_USER, BarsKey()));

    const auto settings = RegistryKey::Create(HKEY_CURRENT_USER, kSettingsKey);
    if (WINDOWPLACEMENT placement{sizeof placement}; GetWindowPlacement(frame, &placement))
        settings.WriteString(kPlacementValue, PlacementText(placement));
    const auto left = splitter.GetColumn(0);
    const auto right = splitter.GetColumn(1);
    settings.WriteString(kSplitterValue,
                         base::Format("%d,%d,%d,%d", left.width, left.minimum, right.width, right.minimum));
}

void RestoreLayout(appfw::Frame& frame, appfw::Splitter& splitter)
{
    const auto settings = RegistryKey::Open(HKEY_CURRENT_USER, kSettingsKey);
    if (const auto saved = ReadNumbers<10>(settings, kPlacementValue)) {
        const auto [flags, show, minX, minY, maxX, maxY, left, top, right, bottom] = *saved;
        frame.SetStartPlacement({sizeof(WINDOWPLACEMENT),
                                 static_cast<UINT>(flags),
                                 static_cast<UINT>(show == SW_HIDE ? SW_SHOWNORMAL : show),
                                 {minX, minY},
                                 {maxX, maxY},
                                 {left, top, right, bottom}});
    }
    if (const auto saved = ReadNumbers<4>(settings, kSplitterValue)) {
        const auto [leftWidth, leftMinimum, rightWidth, rightMinimum] = *saved;
        splitter.SetColumn(0, {leftWidth, leftMinimum});
        splitter.SetColumn(1, {rightWidth, rightMinimum});
    }
    frame.LoadBarState(RegistryKey::Open(HKEY_CURRENT_USER, BarsKey()));
}

} // namespace console
