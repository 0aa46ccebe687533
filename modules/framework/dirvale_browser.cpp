/*
 * Runs the browse library's dialog for a single name and keeps the outcome. BrowseSingle binds the
 * library on first use, passes on the categories, flags and title, and returns the button pressed.
 * The selected name and the library's own status are left for the caller to fetch.
 */
#include "modules/framework/dirvale_browser.h"

#include "console/plugin/browser_library.h"
#include "console/plugin/settings.h"
#include "platform/base/strings.h"
#include "platform/base/sync.h"

namespace modules {
namespace {

// The limit counts the terminating null: a title of 254 characters is taken, one of 255 is not.
constexpr size_t kTitleSize = 255;
constexpr uint32_t kNameBufferSize = 100;

using SingleSelect = decltype(VevDlgBrowseDvdaSingleSelect1);

/// The library is never freed, since another sheet's thread may be inside its dialog.
SingleSelect* BindEntryPoints()
{
    static base::CriticalSection lock;
    static HMODULE library = nullptr;

    // Several sheets may browse at once from their own threads, and the lock has the library
    // loaded by one of them.
    const std::scoped_lock hold(lock);
    // After a failed load the handle is still null, so the next call tries again.
    if (!library)
        library = console::LoadBrowserLibrary();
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
    // Cleared first, so that an early return cannot leave the name of an earlier call.
    m_selectedName.clear();
    SingleSelect* const select = m_enabled ? BindEntryPoints() : nullptr;
    if (!select)
        return kBrowserUnavailable;

    const std::string viewFile = console::InstalledText(console::kAttributesKey, console::kViewFileValue);
    // This is the answer if the library returns without setting a result.
    int dialogResult = kBrowserUnavailable;
    char name[kNameBufferSize] = {};
    // Tells the library how much room the buffer has.
    uint32_t size = sizeof name;
    m_resultCode = select(m_categories, m_flags, m_title.empty() ? nullptr : m_title.c_str(), &dialogResult, name,
                          &size, viewFile.c_str());
    m_selectedName = base::TextIn(name);
    return dialogResult;
}

} // namespace modules
