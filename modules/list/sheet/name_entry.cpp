#include "modules/list/sheet/name_entry.h"

#include "modules/framework/dirvale_browser.h"

namespace list {
namespace {

constexpr uint32_t kBrowsedCategories = 0x23;

} // namespace

void BrowseInto(const appfw::CPropertyPage& page, UINT edit)
{
    modules::CDirvaleBrowser browser(kBrowsedCategories);
    if (browser.BrowseSingle() != IDOK || browser.SelectedName().empty())
        return;
    page.SetItemText(edit, browser.SelectedName());
    page.Item(edit).Focus();
}

} // namespace list
