#include "modules/list/sheet/name_entry.h"

#include "modules/framework/dirvale_browser.h"

namespace list {
namespace {

constexpr uint32_t kBrowsedCategories = 0x23;

} // namespace

void MakeDefaultButton(const appfw::CPropertyPage& page, UINT button)
{
    const appfw::CPropertySheet& sheet = page.Sheet();
    const UINT former = LOWORD(sheet.Send(DM_GETDEFID));
    if (former == button)
        return;
    sheet.Send(DM_SETDEFID, button);
    // The sheet moves the frame only among its own buttons.
    page.Item(former).Send(BM_SETSTYLE, BS_PUSHBUTTON, TRUE);
    page.Item(button).Send(BM_SETSTYLE, BS_DEFPUSHBUTTON, TRUE);
}

void BrowseInto(const appfw::CPropertyPage& page, UINT edit)
{
    modules::CDirvaleBrowser browser(kBrowsedCategories);
    if (browser.BrowseSingle() != IDOK || browser.SelectedName().empty())
        return;
    page.SetItemText(edit, browser.SelectedName());
    page.Item(edit).Focus();
}

} // namespace list
