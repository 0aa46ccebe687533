#include "modules/objects/object_sheet.h"

namespace modules {

bool CCountedPage::OnSetActive()
{
    TakeCount();
    return true;
}

void CCountedPage::TakeCount()
{
    if (!std::exchange(m_counted, true))
        Sheet<CObjectSheet>().IncrementPendingPages();
}

bool CCountedPage::OnApply()
{
    const appfw::WaitCursor wait;
    if (IsModified() && !Save())
        return false;
    if (std::exchange(m_counted, false) && !Sheet<CObjectSheet>().DecrementPendingPages())
        ShowObjectError();
    return true;
}

void CCountedPage::ShowObjectError() const
{
    appfw::ShowMessage(Sheet<CObjectSheet>().GetErrorString());
}

} // namespace modules
