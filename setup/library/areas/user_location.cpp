#include "orvex/setup.h"
#include "platform/base/guarded.h"
#include "platform/base/profile_file.h"
#include "platform/base/strings.h"
#include "setup/library/dialogs/setup_dialog.h"
#include "setup/library/machine.h"
#include "setup/library/registry/keys.h"

namespace setup {
namespace {

constexpr int kNothingToChoose = 0;

/// Chooses the language of setup, or of the installed client. Beside the list each location has a badge to click.
class LocationDialog : public SetupDialog {
public:
    explicit LocationDialog(bool setupMode) : SetupDialog(IDD_LOCATION), m_forSetup(setupMode) {}

private:
    void Load() override
    {
        m_locations = m_forSetup ? base::ProfileFile(".\\language.ini").Keys("locations")
                                 : OpenMachineKey(kLocationsKey).ValueNames();
        if (m_forSetup && (IsServerMachine() || m_locations.size() < 2))
            return End(kNothingToChoose);

        SetText(IDC_LOCATION_PROMPT, LoadText(m_forSetup ? IDS_CHOOSE_SETUP_LOCATION : IDS_CHOOSE_USER_LOCATION));
        AddToList(IDC_LOCATIONS, m_locations);
        for (int id = IDC_FIRST_LOCATION_PICTURE + m_locations.size(); id <= IDC_LAST_LOCATION_PICTURE; ++id)
            SetVisible({id}, false);

        char userLocation[VEV_LOCATION_NAME_SIZE];
        VevGetUserLocation(userLocation);
        if (Send(IDC_LOCATIONS, LB_SETCURSEL, FindInList(IDC_LOCATIONS, m_forSetup ? SetupLocation() : userLocation)) ==
            LB_ERR)
            ShowMessage(Window(), "Language Initialization is BAD!", "SETUP ERROR", MB_ICONERROR);
    }

    void OnControl(int id, int) override
    {
        if (id >= IDC_FIRST_LOCATION_PICTURE && id <= IDC_LAST_LOCATION_PICTURE)
            Send(IDC_LOCATIONS, LB_SETCURSEL, id - IDC_FIRST_LOCATION_PICTURE);
    }

    std::optional<LRESULT> OnMessage(UINT message, WPARAM, LPARAM lParam) override
    {
        if (message != WM_DRAWITEM)
            return std::nullopt;
        DrawBadge(*reinterpret_cast<DRAWITEMSTRUCT*>(lParam));
        return TRUE;
    }

    bool Store() override
    {
        const std::string location = ListSelection(IDC_LOCATIONS);
        if (location.empty())
            return false;
        if (m_forSetup) {
            SetSetupValue("Location", location);
        } else {
            VevSetUserLocation(location.c_str());
            CreateMachineKey(kProductKey).WriteString("Location", location);
        }
        return true;
    }

    void DrawBadge(DRAWITEMSTRUCT& badge) const
    {
        constexpr size_t kLetters = 3;
        const std::string letters = m_locations.at(badge.CtlID - IDC_FIRST_LOCATION_PICTURE).substr(0, kLetters);
        FillRect(badge.hDC, &badge.rcItem, GetSysColorBrush(COLOR_HIGHLIGHT));
        SetTextColor(badge.hDC, GetSysColor(COLOR_HIGHLIGHTTEXT));
        SetBkMode(badge.hDC, TRANSPARENT);
        DrawTextA(badge.hDC, letters.c_str(), -1, &badge.rcItem, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
    }

    bool m_forSetup;
    Strings m_locations;
};

} // namespace
} // namespace setup

using namespace setup;

int WINAPI VevSetupChooseUserLocation(HWND owner, BOOL setupMode, BOOL* chosen)
{
    const int result = base::Guarded(IDCANCEL, [&] { return LocationDialog(setupMode).Run(owner); });
    if (chosen)
        *chosen = result == IDOK;
    return result == IDOK ? 0 : result;
}

LONG WINAPI VevGetUserLocation(char* location)
{
    if (!location)
        return ERROR_INVALID_PARAMETER;
    const std::span<char> buffer(location, VEV_LOCATION_NAME_SIZE);
    base::CopyText(buffer, kDefaultLocation);
    return base::Guarded<LONG>(ERROR_NOT_ENOUGH_MEMORY, [&]() -> LONG {
        base::RegistryKey::Value value;
        if (const LSTATUS error = base::RegistryKey::Open(HKEY_CURRENT_USER, kProductKey).Read("Location", value))
            return error;
        const std::string text(value.data.begin(), value.data.end());
        if (base::TextIn(text).size() >= buffer.size())
            return ERROR_MORE_DATA;
        base::CopyText(buffer, base::TextIn(text));
        return ERROR_SUCCESS;
    });
}

LONG WINAPI VevSetUserLocation(const char* location)
{
    if (!location)
        return ERROR_INVALID_PARAMETER;
    return base::Guarded<LONG>(ERROR_NOT_ENOUGH_MEMORY, [&] {
        return base::RegistryKey::Create(HKEY_CURRENT_USER, kProductKey)
            .Write("Location", REG_SZ, location, lstrlenA(location));
    });
}
