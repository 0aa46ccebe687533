#include "orvex/setup.h"
#include "platform/base/strings.h"
#include "setup/library/areas/area.h"
#include "setup/library/dialogs/setup_dialog.h"
#include "setup/library/install/install_list.h"
#include "setup/library/install/install_set.h"
#include "setup/library/registry/keys.h"
#include "setup/library/registry/shared_lists.h"

namespace setup {
namespace {

constexpr char kLocationsSection[] = "locations";

/// Chooses the locations to install. It starts with those that are installed, and setup's own.
class LanguagesDialog : public SetupDialog {
public:
    explicit LanguagesDialog(bool setupMode) : SetupDialog(IDD_LANGUAGES, setupMode, {103}) {}

private:
    void Load() override
    {
        AddToList(IDC_AVAILABLE, LanguageIni().Keys(kLocationsSection));
        for (const std::string& installed : OpenMachineKey(kLocationsKey).ValueNames()) {
            if (!Choose(installed) &&
                !AskYesNo(Window(), installed + LoadText(IDS_LANGUAGE_GONE), IDS_LANGUAGE_CAPTION, MB_ICONSTOP))
                return End(IDCANCEL);
        }
        if (!Choose(SetupLocation()))
            ShowMessage(Window(), "Default location is suddenly missing", "FATAL", MB_ICONERROR);
        EnableButtons();

        if (IsServerMachine() || (ListTexts(IDC_AVAILABLE).empty() && ListTexts(IDC_CHOSEN).size() <= 1)) {
            Store();
            End(IDOK);
        }
    }

    void OnControl(int id, int notification) override
    {
        if (id == IDC_ADD_LANGUAGE || (id == IDC_AVAILABLE && notification == LBN_DBLCLK))
            Move(ListSelection(IDC_AVAILABLE), IDC_AVAILABLE, IDC_CHOSEN);
        else if (id == IDC_REMOVE_LANGUAGE || (id == IDC_CHOSEN && notification == LBN_DBLCLK))
            Move(RemovableSelection(), IDC_CHOSEN, IDC_AVAILABLE);
        else if (notification != LBN_SELCHANGE)
            return;
        EnableButtons();
    }

    bool Store() override
    {
        TheInstallList().locations = ListTexts(IDC_CHOSEN);
        return true;
    }

    /// False when the install set does not offer it.
    bool Choose(const std::string& location) const
    {
        return Move(location, IDC_AVAILABLE, IDC_CHOSEN) || FindInList(IDC_CHOSEN, location) != LB_ERR;
    }

    bool Move(const std::string& location, int from, int to) const
    {
        const int index = FindInList(from, location);
        if (index == LB_ERR)
            return false;
        AddToList(to, {ListTexts(from)[index]});
        Send(from, LB_DELETESTRING, index);
        return true;
    }

    void EnableButtons() const
    {
        Enable({IDC_ADD_LANGUAGE}, !ListSelection(IDC_AVAILABLE).empty());
        Enable({IDC_REMOVE_LANGUAGE}, !RemovableSelection().empty());
    }

    /// Without setup's own location, to which the client will be set, it would lack its texts and not start.
    std::string RemovableSelection() const
    {
        const std::string location = ListSelection(IDC_CHOSEN);
        return base::EqualsNoCase(location, SetupLocation()) ? "" : location;
    }
};

/// What the dialog would propose. An update that installed no location would leave the client without its texts.
Strings ProposedLocations()
{
    Strings wanted = OpenMachineKey(kLocationsKey).ValueNames();
    wanted.push_back(SetupLocation());
    Strings offered = LanguageIni().Keys(kLocationsSection);
    std::erase_if(offered, [&](const std::string& location) { return !Contains(wanted, location); });
    return offered;
}

} // namespace
} // namespace setup

using namespace setup;

int WINAPI VevSetupLocGetConfig(HWND owner, BOOL showDialogs, BOOL setupMode, BOOL, BOOL*)
{
    return base::Guarded(IDCANCEL, [&] {
        if (showDialogs)
            return LanguagesDialog(setupMode).Run(owner);
        TheInstallList().locations = ProposedLocations();
        return IDOK;
    });
}

int WINAPI VevSetupLocSetConfig(BOOL)
{
    return Perform([] {
        CreateMachineKey(kProductKey).WriteString("Location", SetupLocation());
        VevSetUserLocation(SetupLocation().c_str());
        for (const std::string& location : TheInstallList().locations)
            CreateMachineKey(kLocationsKey)
                .WriteString(location.c_str(), LanguageIni().Text(kLocationsSection, location));
    });
}

int WINAPI VevSetupLocUnload(BOOL)
{
    return Perform([] { DeleteMachineKey(kLocationsKey); });
}
