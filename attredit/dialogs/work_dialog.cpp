#include "attredit/dialogs/work_dialog.h"

#include "platform/appfw/threads.h"

namespace attredit {

CWorkDialog::~CWorkDialog()
{
    // Before the window goes, or Windows would activate another program.
    EnableWindow(m_owner, TRUE);
}

void CWorkDialog::Open()
{
    m_owner = appfw::CurrentOwner();
    EnableWindow(m_owner, FALSE);
    if (!ShowModeless(m_owner))
        throw std::bad_alloc();
}

bool CWorkDialog::PumpMessages() const
{
    return appfw::PumpPendingMessages() && Handle();
}

bool CWorkDialog::PumpUntil(const bool& flag) const
{
    while (!flag && Handle() && appfw::PumpMessage()) {
    }
    return flag;
}

} // namespace attredit
