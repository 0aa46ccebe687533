#include "orvex/setup.h"
#include "platform/base/files.h"
#include "platform/base/guarded.h"
#include "platform/base/handle.h"
#include "platform/base/plain_dialog.h"
#include "platform/base/strings.h"
#include "platform/base/trace.h"
#include "platform/base/window_placement.h"
#include "setup/library/dialogs/gauge.h"
#include "setup/library/dialogs/texts.h"
#include "setup/library/install/install_list.h"
#include "setup/library/install/install_set.h"
#include "setup/library/registry/keys.h"

#include <algorithm>

namespace setup {
namespace {

class ProgressDialog : public base::PlainDialog {
public:
    explicit ProgressDialog(size_t files) : PlainDialog(Resources(), IDD_COPY_PROGRESS), m_files(files) {}

    /// Lets the user have their say; false once they have quit.
    bool MayGoOn()
    {
        base::PumpMessages(Window());
        return !m_hasQuit;
    }

    void Announce(const VEV_INSTALL_ITEM& file) const
    {
        SetText(IDC_COPY_SOURCE, base::ToUpper(file.source));
        SetText(IDC_COPY_DESTINATION, base::FolderOf(file.destination));
    }

    void Step() const { Send(IDC_GAUGE, kGaugeStepForward, 1, TRUE); }

private:
    static constexpr COLORREF kGaugeColor = RGB(0, 0, 255);

    void OnInit() override
    {
        base::CenterOnScreen(Window());
        Send(IDC_GAUGE, kGaugeSetRange, m_files);
        Send(IDC_GAUGE, kGaugeSetPosition, 0);
    }

    void OnCommand(int id, int) override
    {
        if (id == IDCANCEL && !m_hasQuit && ConfirmQuit(Window())) {
            m_hasQuit = true;
            Enable({IDCANCEL}, false);
        }
    }

    std::optional<LRESULT> OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message != kGaugeColorRequest || HIWORD(lParam) != kGaugeColorKind)
            return std::nullopt;
        SetTextColor(reinterpret_cast<HDC>(wParam), kGaugeColor);
        return reinterpret_cast<LRESULT>(m_gaugeBrush.Get());
    }

    size_t m_files;
    bool m_hasQuit = false;
    base::GdiObject<HBRUSH> m_gaugeBrush{CreateSolidBrush(kGaugeColor)};
};

bool CopyToTemporary(HWND owner, const VEV_INSTALL_ITEM& file)
{
    if (!CopyFileA(file.source.c_str(), file.temporary.c_str(), FALSE)) {
        const DWORD error = GetLastError();
        // Neither half a copy nor one from an earlier attempt may be taken for the new file.
        DeleteFileA(file.temporary.c_str());
        ShowMessage(owner, base::Format("Error copying file %s, error = %ld", file.destination.c_str(), error),
                    "Copy Error", MB_ICONERROR);
        return false;
    }
    // Files from a CD arrive read-only.
    if (!SetFileAttributesA(file.temporary.c_str(), FILE_ATTRIBUTE_ARCHIVE))
        base::Trace("[CPYFILES] SetFileAttribute error %d, %s\r\n", static_cast<int>(GetLastError()),
                    file.temporary.c_str());
    return true;
}

bool CopyFiles(HWND owner)
{
    if (ClientPath().empty())
        return false;
    std::vector<VEV_INSTALL_ITEM> files = TheInstallList().files;
    const bool hasSeveralDisks = DiskCount(SetupIni()) > 1;
    if (hasSeveralDisks)
        std::ranges::stable_sort(files, {}, &VEV_INSTALL_ITEM::disk);

    ProgressDialog progress(files.size());
    progress.Show(owner);
    TheInstallList().CreateFolders();

    bool allCopied = !files.empty() || !TheInstallList().folders.empty();
    // Setup starts from the first disk, but an earlier attempt may have left another in the drive.
    int diskInDrive = !files.empty() && base::FileExists(files.front().source) ? 1 : 0;
    for (const VEV_INSTALL_ITEM& file : files) {
        if (!progress.MayGoOn())
            return false;
        if (hasSeveralDisks && std::exchange(diskInDrive, file.disk) != file.disk &&
            !VevSetupInsertDisk(progress.Window(), file.disk))
            return false;
        progress.Announce(file);
        allCopied &= CopyToTemporary(progress.Window(), file);
        progress.Step();
    }
    return allCopied;
}

void RemoveTemporaries()
{
    const InstallList& list = TheInstallList();
    for (const VEV_INSTALL_ITEM& file : list.files)
        DeleteFileA(file.temporary.c_str());
    if (ClientPath().empty())
        return;

    Strings folders = list.folders;
    for (const std::string& location : list.locations)
        folders.push_back(ResourcePath(location));
    folders.insert(folders.end(), {ResourcePath(SetupLocation()), ResourcePath(), ClientPath()});
    // An installed client keeps its folders, also the empty ones.
    const auto tree = OpenMachineKey(kTreeKey);
    for (const std::string& name : tree.ValueNames()) {
        const std::string installed = tree.ReadString(name.c_str()).value_or("");
        std::erase_if(folders, [&](const std::string& folder) { return base::EqualsNoCase(folder, installed); });
    }
    for (const std::string& folder : DeepestFirst(folders))
        RemoveDirectoryA(folder.c_str());
}

} // namespace
} // namespace setup

BOOL WINAPI VevSetupCopyFiles(HWND owner)
{
    return base::Guarded(false, [&] { return setup::CopyFiles(owner); });
}

BOOL WINAPI VevSetupRemoveTempFiles()
{
    base::Guarded(setup::RemoveTemporaries);
    return TRUE;
}
