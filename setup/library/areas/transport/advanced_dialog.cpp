#include "platform/base/strings.h"
#include "setup/library/areas/transport/metric_list.h"
#include "setup/library/areas/transport/settings.h"
#include "setup/library/dialogs/setup_dialog.h"

namespace setup {
namespace {

class WarningDialog : public SetupDialog {
public:
    WarningDialog() : SetupDialog(IDD_ADVANCED_WARNING) {}

private:
    void Load() override { MessageBeep(MB_ICONEXCLAMATION); }
};

class AdvancedDialog : public SetupDialog {
public:
    explicit AdvancedDialog(AdvancedTransportSettings& settings)
        : SetupDialog(IDD_ADVANCED_TRANSPORT), m_settings(settings)
    {
    }

private:
    using Field = std::pair<int, DWORD AdvancedTransportSettings::*>;
    static constexpr Field kCounts[] = {
        {IDC_NDIS_BUFFERS, &AdvancedTransportSettings::ndisBuffers},
        {IDC_NDIS_PACKETS, &AdvancedTransportSettings::ndisPackets},
    };
    static constexpr Field kSwitches[] = {
        {IDC_MAC_RESET, &AdvancedTransportSettings::macReset},
        {IDC_FRAGMENTATION, &AdvancedTransportSettings::fragmentation},
        {IDC_ALL_MULTICASTS, &AdvancedTransportSettings::acceptAllMulticasts},
        {IDC_ALL_FUNCTIONALS, &AdvancedTransportSettings::acceptAllFunctionals},
    };

    void Load() override { Display(m_settings); }

    void OnControl(int id, int) override
    {
        if (id == IDC_ADVANCED_DEFAULTS)
            Display({});
    }

    bool Store() override
    {
        AdvancedTransportSettings typed{.routingMetric = SelectedMetric(Item(IDC_ROUTING_METRIC))};
        for (const auto& [id, count] : kCounts) {
            const std::string text(base::Trim(Text(id)));
            if (!text.empty() && !base::EqualsNoCase(text, kAutomaticText) && !TakeNumber(id, typed.*count))
                return false;
        }
        for (const auto& [id, isOn] : kSwitches)
            typed.*isOn = Checked(id);
        m_settings = typed;
        return true;
    }

    void Display(const AdvancedTransportSettings& settings) const
    {
        ShowMetric(Item(IDC_ROUTING_METRIC), settings.routingMetric);
        for (const auto& [id, count] : kCounts)
            SetText(id, settings.*count == kAutomatic ? kAutomaticText : std::to_string(settings.*count));
        for (const auto& [id, isOn] : kSwitches)
            SetChecked(id, settings.*isOn);
    }

    AdvancedTransportSettings& m_settings;
};

} // namespace

void EditAdvancedTransportSettings(HWND owner, AdvancedTransportSettings& settings)
{
    if (WarningDialog().Run(owner) == IDOK)
        AdvancedDialog(settings).Run(owner);
}

} // namespace setup
