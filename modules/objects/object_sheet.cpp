#include "modules/objects/object_sheet.h"

namespace modules {

bool CObjectSheet::DecrementPendingPages()
{
    if (--m_pendingPages > 0 || !m_changed)
        return true;
    m_changed = !CommitChanges();
    return !m_changed;
}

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
    auto& sheet = Sheet<CObjectSheet>();
    if (IsModified()) {
        TakeCount();
        sheet.NoteChange();
        if (!Save())
            return false;
    }
    if (!std::exchange(m_counted, false) || sheet.DecrementPendingPages())
        return true;

    // The commit stays pending, and Apply enabled, even if the changes were another page's.
    TakeCount();
    sheet.Send(PSM_CHANGED, reinterpret_cast<WPARAM>(Handle()));
    return false;
}

void CCountedPage::ShowObjectError() const
{
    appfw::ShowMessage(Sheet<CObjectSheet>().GetErrorString());
}

} // namespace modules
