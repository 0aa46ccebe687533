#include "attredit/dialogs/progress_dialog.h"

#include "attredit/dialogs/help_ids.h"
#include "attredit/resources/resource.h"

namespace attredit {

CProgressDlg::CProgressDlg(Direction direction, const std::string& objectName, const AttributeKey& attribute,
                           const std::string& path)
    : CWorkDialog(IDD_PROGRESS)
{
    OnClick(IDC_TRANSFER_CANCEL, &CProgressDlg::OnCancel);
    Open();

    const bool imports = direction == Direction::Import;
    SetText(imports ? IDS_IMPORT_CAPTION : IDS_EXPORT_CAPTION);
    SetItemText(IDC_TRANSFER_SUBJECT, appfw::FormatText(imports ? IDS_IMPORTING : IDS_EXPORTING, objectName,
                                                        attribute.vendor, attribute.number));
    SetItemText(IDC_TRANSFER_FILE, appfw::FormatText(imports ? IDS_FROM_FILE : IDS_TO_FILE, path));
}

const DWORD* CProgressDlg::GetHelpIds() const
{
    return kHelpIds<IDC_TRANSFER_BAR, IDC_TRANSFER_SUBJECT, IDC_TRANSFER_FILE, IDC_TRANSFER_CANCEL>.data();
}

bool CProgressDlg::Advance(uint64_t done, uint64_t total)
{
    Item<appfw::CProgressBar>(IDC_TRANSFER_BAR).SetPosition(total ? 100 * done / total : 100);
    if (!PumpMessages())
        return false;
    if (m_cancelRequested)
        PumpUntil(m_closed);
    return !m_cancelRequested;
}

void CProgressDlg::OnCancel()
{
    m_closed = std::exchange(m_cancelRequested, true);
    SetText(IDS_ABORTED);
    SetItemText(IDC_TRANSFER_CANCEL, IDS_CLOSE_BUTTON);
    // When the button's message was sent, the loop is still waiting for a posted one.
    Post(WM_NULL);
}

} // namespace attredit
