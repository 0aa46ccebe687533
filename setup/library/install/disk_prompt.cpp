#include "orvex/setup.h"
#include "platform/base/files.h"
#include "platform/base/guarded.h"
#include "platform/base/scope_exit.h"
#include "platform/base/strings.h"
#include "setup/library/dialogs/setup_dialog.h"
#include "setup/library/install/install_set.h"

namespace setup {
namespace {

class InsertDiskDialog : public SetupDialog {
public:
    InsertDiskDialog(const std::string& tag, const std::string& drive)
        : SetupDialog(IDD_INSERT_DISK), m_tag(tag), m_drive(drive)
    {
    }

private:
    void Load() override
    {
        SetText(IDC_DISK_PROMPT, LoadText(IDS_INSERT_DISK) + '"' + m_tag + '"' + LoadText(IDS_INTO_DRIVE) + m_drive +
                                     LoadText(IDS_THEN_CONTINUE));
        SetText(IDC_DISK_LABEL, SetupDescriptions().Text("install", m_tag));
        MessageBeep(MB_ICONEXCLAMATION);
    }

    const std::string& m_tag;
    const std::string& m_drive;
};

bool AwaitDisk(HWND owner, int disk)
{
    // An empty drive is what is expected here, and nothing for Windows to show a box about.
    const base::ScopeExit restoreMode([mode = SetErrorMode(SEM_FAILCRITICALERRORS)] { SetErrorMode(mode); });
    // Each disk is known by a file in its root.
    const std::string tag = base::Format("Disk%d", disk);
    const std::string drive = SetupValue("SourcePath").substr(0, 2);
    while (!base::FileExists(drive + "\\" + tag)) {
        if (InsertDiskDialog(tag, drive).Run(owner) != IDOK)
            return false;
    }
    return true;
}

} // namespace
} // namespace setup

BOOL WINAPI VevSetupInsertDisk(HWND owner, int disk)
{
    return base::Guarded(false, [&] { return setup::AwaitDisk(owner, disk); });
}
