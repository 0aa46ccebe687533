#include "orvex/setup.h"
#include "setup/library/areas/area.h"
#include "setup/library/dialogs/setup_dialog.h"
#include "setup/library/registry/keys.h"
#include "setup/library/registry/settings_key.h"

namespace setup {
namespace {

/// The revisions by which the login chooses the file service of drive Z.
struct RevisionRanges {
    DWORD preferredMax = 89999;
    DWORD preferredMin = 70000;
    DWORD alternateMax = 89999;
    DWORD alternateMin = 53000;

    SettingsKey InRegistry()
    {
        return {kLoginKey,
                {{"PreferredOrvexFilesMax", &preferredMax},
                 {"PreferredOrvexFilesMin", &preferredMin},
                 {"AlternateOrvexFilesMax", &alternateMax},
                 {"AlternateOrvexFilesMin", &alternateMin}}};
    }
};

RevisionRanges g_ranges;

class FileServiceDialog : public SetupDialog {
public:
    explicit FileServiceDialog(bool setupMode) : SetupDialog(IDD_FILE_SERVICE, setupMode, {99}) {}

private:
    static constexpr std::pair<int, DWORD RevisionRanges::*> kFields[] = {
        {IDC_PREFERRED_MAX, &RevisionRanges::preferredMax},
        {IDC_PREFERRED_MIN, &RevisionRanges::preferredMin},
        {IDC_ALTERNATE_MAX, &RevisionRanges::alternateMax},
        {IDC_ALTERNATE_MIN, &RevisionRanges::alternateMin},
    };

    void Load() override { Display(g_ranges); }

    void OnControl(int id, int) override
    {
        if (id == IDC_FILE_SERVICE_DEFAULTS)
            Display({});
    }

    bool Store() override
    {
        RevisionRanges typed;
        for (const auto& [id, field] : kFields) {
            if (!TakeNumber(id, typed.*field))
                return false;
        }
        g_ranges = typed;
        return true;
    }

    void Display(const RevisionRanges& ranges) const
    {
        for (const auto& [id, field] : kFields)
            SetNumber(id, ranges.*field);
    }
};

} // namespace
} // namespace setup

using namespace setup;

int WINAPI VevSetupFileServiceGetConfig(HWND owner, BOOL showDialogs, BOOL setupMode, BOOL, BOOL*)
{
    return base::Guarded(IDCANCEL, [&] {
        g_ranges.InRegistry().Read();
        return showDialogs ? FileServiceDialog(setupMode).Run(owner) : IDOK;
    });
}

int WINAPI VevSetupFileServiceSetConfig(BOOL)
{
    return Perform([] { g_ranges.InRegistry().Write(); });
}
