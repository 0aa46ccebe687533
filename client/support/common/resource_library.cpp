#include "client/support/common/resource_folder.h"
#include "client/support/common/resource_ids.h"
#include "orvex/client_common.h"
#include "platform/base/files.h"
#include "platform/base/guarded.h"
#include "platform/base/library.h"
#include "platform/base/plain_dialog.h"
#include "platform/base/strings.h"
#include "platform/base/window_placement.h"

namespace common {
namespace {

/// Says which library is missing, and lets the user name the folder in which to try again.
class LoadFailedDialog : public base::PlainDialog {
public:
    LoadFailedDialog(std::string_view fileName, std::string& folder)
        : PlainDialog(base::ThisModule(), IDD_LOAD_FAILED), m_fileName(fileName), m_folder(folder)
    {
    }

private:
    static constexpr size_t kLongestShownName = 31;
    static constexpr size_t kLongestTypedPath = 128;

    void OnInit() override
    {
        base::CenterOnScreen(Window());
        SetText(IDC_FILE_NAME, base::ToUpper(m_fileName.substr(0, kLongestShownName)));
        SetText(IDC_PATH, base::ToUpper(m_folder));
        LimitText(IDC_PATH, kLongestTypedPath);
    }

    void OnCommand(int id, int) override
    {
        if (id == IDC_RETRY) {
            m_folder = Text(IDC_PATH);
            End(IDC_RETRY);
        } else if (id == IDC_FAIL || id == IDCANCEL) {
            End(IDC_FAIL);
        }
    }

    std::string_view m_fileName;
    std::string& m_folder;
};

HMODULE LoadOrAsk(std::string_view fileName)
{
    std::string folder = ResourceFolder();
    do {
        if (const HMODULE library = LoadLibraryA(base::JoinPath(folder, fileName).c_str()))
            return library;
    } while (LoadFailedDialog(fileName, folder).Run(GetFocus()) == IDC_RETRY);
    return nullptr;
}

} // namespace
} // namespace common

HMODULE WINAPI LoadResourceLibrary(const char* fileName)
{
    return base::Guarded<HMODULE>(nullptr, [&] { return common::LoadOrAsk(base::OrEmpty(fileName)); });
}

BOOL WINAPI VevIsLibraryLoadAllowed(const char*)
{
    const base::KernelHandle lock(OpenSemaphoreA(SYNCHRONIZE, FALSE, VEV_LIBRARY_LOAD_LOCK));
    // One that another account's setup has made may be there without being open to this user.
    const bool isLocked = lock || GetLastError() == ERROR_ACCESS_DENIED;
    // Setup itself runs this program, to shut the old client down.
    return !isLocked || base::Guarded(false, [] { return common::ProgramIs("OLDREVRM.EXE"); });
}
