#include "modules/framework/dirvale_browser.h"

#include "console/plugin/module_interface.h"
#include "console/plugin/settings.h"
#include "platform/appfw/window.h"
#include "platform/base/files.h"
#include "platform/base/strings.h"
#include "platform/base/sync.h"

namespace modules {
namespace {

constexpr size_t kTitleSize = 255;
constexpr uint32_t kNameBufferSize = 100;

using SingleSelect = decltype(VevDlgBrowseDvdaSingleSelect1);

HMODULE LoadBrowserLibrary()
{
    const appfw::WaitCursor wait;
    // Never from the current directory: file dialogs change it, and anybody may have left a library there.
    const std::string besideProgram = base::JoinPath(base::FolderOf(base::ModulePath()), browse::kLibraryFile);
    if (const HMODULE library = LoadLibraryA(besideProgram.c_str()))
        return library;
    const std::string installed = console::InstalledText(console::kBrowserKey, console::record::kPath);
    return installed.empty() ? nullptr : LoadLibraryA(installed.c_str());
}

/// The library is never freed, since another sheet's thread may be inside its dialog.
SingleSelect* BindEntryPoints()
{
    static base::CriticalSection lock;
    static HMODULE library = nullptr;

    const std::scoped_lock hold(lock);
    if (!library)
        library = LoadBrowserLibrary();
    return base::FindExport<SingleSelect>(library, "VevDlgBrowseDvdaSingleSelect1");
}

} // namespace

void CDirvaleBrowser::SetTitle(std::string_view title)
{
    if (title.size() < kTitleSize)
        m_title = title;
}

int CDirvaleBrowser::BrowseSingle()
{
    m_selectedName.clear();
    SingleSelect* const select = m_enabled ? BindEntryPoints() : nullptr;
    if (!select)
        return kBrowserUnavailable;

    const std::string viewFile = console::InstalledText(console::kAttributesKey, console::kViewFileValue);
    int dialogResult = kBrowserUnavailable;
    char name[kNameBufferSize] = {};
    uint32_t size = sizeof name;
    m_resultCode = select(m_categories, m_flags, m_title.empty() ? nullptr : m_title.c_str(), &dialogResult, name,
                          &size, viewFile.c_str());
    m_selectedName = base::TextIn(name);
    return dialogResult;
}

} // namespace modules
