#include "modules/framework/item_sheet.h"

#include "modules/framework/control_help.h"

namespace modules {

const DWORD* CItemSheet::GetHelpIds() const
{
    const appfw::CPropertyPage* const page = ActivePage();
    return page ? ControlHelpIds(*page) : nullptr;
}

int16_t CItemSheet::RunPages(appfw::CPropertyPage* start)
{
    AddPages();
    if (start)
        SetActivePage(*start);
    const int result = DoModal();
    RemovePages();
    return static_cast<int16_t>(result);
}

void CItemSheet::OnInitDialog()
{
    ChangeExtendedStyle(0, WS_EX_CONTEXTHELP);
}

} // namespace modules
