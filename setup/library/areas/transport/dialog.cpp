#include "orvex/setup.h"
#include "platform/base/files.h"
#include "platform/base/guarded.h"
#include "platform/base/strings.h"
#include "setup/library/areas/transport/metric_list.h"
#include "setup/library/areas/transport/settings.h"
#include "setup/library/dialogs/setup_dialog.h"
#include "setup/library/registry/keys.h"

#include <algorithm>

namespace setup {
namespace {

constexpr char kAdaptersKey[] = "SOFTWARE\\Microsoft\\Windows NT\\CurrentVersion\\NetworkCards";
constexpr size_t kLongestAddress = 49;
constexpr int kNoAdapters = -1;

struct Capacity {
    int id;
    DWORD TransportSettings::*field;
    DWORD least;
    DWORD most;
    int complaint;
};

constexpr Capacity kCapacities[] = {
    {IDC_HEAP_SIZE, &TransportSettings::heapSize, 16, 4096, IDS_BAD_HEAP_SIZE},
    {IDC_SOCKETS, &TransportSettings::sockets, 10, 500, IDS_BAD_SOCKETS},
    {IDC_CONNECTIONS, &TransportSettings::connections, 50, 1000, IDS_BAD_CONNECTIONS},
};

struct ServerColumn {
    const char* title;
    IpServers TransportSettings::*field;
    int used;
    std::array<int, 3> addresses;
    int metricLabel;
    int metric;
};

constexpr ServerColumn kServerColumns[] = {
    {"Lan Server",
     &TransportSettings::lan,
     IDC_USE_LAN,
     {IDC_LAN_SERVER_1, IDC_LAN_SERVER_2, IDC_LAN_SERVER_3},
     IDC_LAN_METRIC_LABEL,
     IDC_LAN_METRIC},
    {"Dialup Server",
     &TransportSettings::dialUp,
     IDC_USE_DIAL_UP,
     {IDC_DIAL_UP_SERVER_1, IDC_DIAL_UP_SERVER_2, IDC_DIAL_UP_SERVER_3},
     IDC_DIAL_UP_METRIC_LABEL,
     IDC_DIAL_UP_METRIC},
};

bool IsDottedAddress(std::string_view text)
{
    const auto parts = base::Split(text, '.');
    return parts.size() == 4 && std::ranges::all_of(parts, [](std::string_view part) {
               const auto number = base::ParseUnsigned(part);
               return number && *number <= UINT8_MAX;
           });
}

/// Support staff unlock the advanced settings by placing this file.
bool AdvancedSettingsAreUnlocked()
{
    const auto folder = OpenMachineKey(kTreeKey).ReadString("Dir1");
    return folder && base::FileExists(base::JoinPath(*folder, "orxadv.dll"));
}

class TransportDialog : public SetupDialog {
public:
    TransportDialog(bool setupMode, const TransportSettings& settings)
        : SetupDialog(IDD_TRANSPORT, setupMode, {5}), m_settings(settings)
    {
    }

    const TransportSettings& Settings() const { return m_settings; }

private:
    void Load() override
    {
        if (const int complaint = base::Guarded(IDS_NO_MEMORY, [&] { return ListAdapters(); })) {
            ShowMessage(Window(), LoadText(complaint), LoadText(IDS_TRANSPORT_CAPTION), MB_ICONERROR);
            return End(kNoAdapters);
        }
        Enable({IDC_ENCAPSULATE}, HasTcpip());
        Display(m_settings);
        if (!IsUserWorkstationAdministrator())
            DisableSettings();
    }

    void OnControl(int id, int) override
    {
        if (id == IDC_ENCAPSULATE)
            ShowMode();
        else if (id == IDC_TRANSPORT_DEFAULTS)
            Display({});
        else if (id == IDC_ADVANCED)
            EditAdvancedTransportSettings(Window(), m_settings.advanced);
    }

    bool Store() override
    {
        const auto takeCapacity = [&](const Capacity& capacity) { return TakeCapacity(capacity); };
        const auto takeServers = [&](const ServerColumn& column) { return TakeServers(column); };
        if (!std::ranges::all_of(kCapacities, takeCapacity) || !std::ranges::all_of(kServerColumns, takeServers))
            return false;
        m_settings.sourceRouting = Checked(IDC_SOURCE_ROUTING);
        m_settings.encapsulate = Checked(IDC_ENCAPSULATE);
        m_settings.adapter = m_settings.encapsulate ? "" : m_adapters.at(Send(IDC_ADAPTER, LB_GETCURSEL));
        return true;
    }

    /// Returns the id of a complaint, or 0.
    int ListAdapters()
    {
        const auto adapters = OpenMachineKey(kAdaptersKey);
        for (const std::string& number : adapters.SubkeyNames()) {
            const auto adapter = base::RegistryKey::Open(adapters.Get(), number);
            const auto service = adapter.ReadString("ServiceName");
            if (!service)
                continue;
            AddToList(IDC_ADAPTER, {adapter.ReadString("Title").value_or("Service(" + *service + ")")});
            if (m_adapters.empty() || base::EqualsNoCase(*service, m_settings.adapter))
                Send(IDC_ADAPTER, LB_SETCURSEL, m_adapters.size());
            m_adapters.push_back(*service);
        }
        if (!adapters)
            return IDS_NO_ADAPTER_LIST;
        return m_adapters.empty() ? IDS_NO_ADAPTERS : 0;
    }

    void Display(const TransportSettings& settings) const
    {
        for (const Capacity& capacity : kCapacities)
            SetNumber(capacity.id, settings.*capacity.field);
        SetChecked(IDC_SOURCE_ROUTING, settings.sourceRouting);
        SetChecked(IDC_ENCAPSULATE, settings.InIpMode());
        for (const ServerColumn& column : kServerColumns) {
            const IpServers& servers = settings.*column.field;
            SetChecked(column.used, servers.used);
            ShowMetric(Item(column.metric), servers.routingMetric);
            for (size_t index = 0; index < column.addresses.size(); ++index) {
                LimitText(column.addresses[index], kLongestAddress);
                SetText(column.addresses[index], servers.addresses[index]);
            }
        }
        ShowMode();
    }

    void ShowMode() const
    {
        const bool inIpMode = Checked(IDC_ENCAPSULATE);
        SetVisible({IDC_ADAPTER_LABEL, IDC_ADAPTER}, !inIpMode);
        for (const ServerColumn& column : kServerColumns) {
            const auto [first, second, third] = column.addresses;
            SetVisible({column.used, first, second, third, column.metricLabel, column.metric}, inIpMode);
        }
        Enable({IDC_ADVANCED}, !inIpMode && AdvancedSettingsAreUnlocked());
    }

    void DisableSettings() const
    {
        for (HWND control = GetTopWindow(Window()); control; control = GetNextWindow(control, GW_HWNDNEXT)) {
            const int id = GetDlgCtrlID(control);
            if (id > 0 && id != IDOK && id != IDCANCEL && id != IDC_SETUP_HELP)
                Enable({id}, false);
        }
        Focus(IDCANCEL);
    }

    bool TakeCapacity(const Capacity& capacity)
    {
        const DWORD number = Number(capacity.id).value_or(0);
        if (number < capacity.least || number > capacity.most)
            return Refuse(capacity.id,
                          LoadText(capacity.complaint) + base::Format("%ld - %ld.", capacity.least, capacity.most));
        m_settings.*capacity.field = number;
        return true;
    }

    bool TakeServers(const ServerColumn& column)
    {
        IpServers& servers = m_settings.*column.field;
        servers.used = Checked(column.used);
        servers.routingMetric = SelectedMetric(Item(column.metric));
        for (int index = 0; index < std::ssize(column.addresses); ++index) {
            const std::string address(base::Trim(Text(column.addresses[index])));
            if (address.empty() || IsDottedAddress(address))
                servers.addresses[index] = address;
            else if (Checked(IDC_ENCAPSULATE))
                return Refuse(column.addresses[index],
                              LoadText(IDS_BAD_SERVER_ADDRESS) + base::Format("%s %d", column.title, index + 1));
        }
        return true;
    }

    TransportSettings m_settings;
    /// The services of the listed adapters.
    Strings m_adapters;
};

} // namespace

int EditTransportSettings(HWND owner, bool setupMode, TransportSettings& settings)
{
    TransportDialog dialog(setupMode, settings);
    const int result = dialog.Run(owner);
    if (result == IDOK)
        settings = dialog.Settings();
    return result;
}

} // namespace setup
