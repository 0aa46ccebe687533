#include "console/plugin/browser_library.h"

#include "console/browse/dv_browse.h"
#include "console/plugin/module_interface.h"
#include "console/plugin/settings.h"
#include "platform/base/files.h"
#include "platform/base/wait_cursor.h"

namespace console {

HMODULE LoadBrowserLibrary()
{
    const base::WaitCursor wait;
    // Never from the current directory: file dialogs change it, and anybody may have left a library there.
    const std::string besideProgram = base::JoinPath(base::FolderOf(base::ModulePath()), browse::kLibraryFile);
    if (const HMODULE library = LoadLibraryA(besideProgram.c_str()))
        return library;
    const std::string installed = InstalledText(kBrowserKey, record::kPath);
    return installed.empty() ? nullptr : LoadLibraryA(installed.c_str());
}

} // namespace console
