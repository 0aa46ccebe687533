/*
 * Extends the wizard's drive page for Windows NT servers, where a path is chosen instead of a
 * drive. FillDriveList asks the document for the drives, and the same list later feeds the browse
 * dialog. The path picked there goes into the drive box of the page, as if it had been typed.
 */
#include "modules/fileservice/drive_page.h"

#include "modules/fileservice/resource.h"
#include "modules/framework/control_help.h"

namespace fileservice {
namespace {

// Starts from the path it is given and offers the known drives. A click on a drive replaces the
// whole path with its root, which the user can then extend by hand.
class CBrowseDirectoryDlg : public modules::CModuleDialog {
public:
    CBrowseDirectoryDlg(const CZelFSDoc& document, std::string path)
        : CModuleDialog(IDD_BROWSE_DIRECTORY), m_document(document), m_path(std::move(path))
    {
        OnSelect(IDC_DRIVES, [this] { SetItemText(IDC_PATH, Item<appfw::CListBox>(IDC_DRIVES).SelectedText()); });
    }

    const std::string& GetPath() const { return m_path; }

private:
    void DoDataExchange(appfw::DataExchange& data) override { data.Text(IDC_PATH, m_path); }
    void OnInitDialog() override { Item<appfw::CListBox>(IDC_DRIVES).SetLines(m_document.GetDrives()); }

    // Only referred to, so the document must outlive the dialog. The page runs it modally, which
    // ensures that.
    const CZelFSDoc& m_document;
    std::string m_path;
};

} // namespace

CZelSelectDrivePage::CZelSelectDrivePage(CZelFSDoc& document)
    : CDrivePage(document, {IDC_NEW_DRIVE, IDS_DRIVE_LINE, IDS_NO_DRIVE_LIST, IDS_NO_DRIVE, IDS_NO_DRIVE_LETTER}),
      m_files(document)
{
    OnClick(IDC_BROWSE_DRIVE, &CZelSelectDrivePage::OnBrowse);
}

bool CZelSelectDrivePage::OnSetActive()
{
    // Decided on each visit, because the user may have gone back and chosen another server.
    Item(IDC_BROWSE_DRIVE).Show(m_files.GetIsANTServer());
    return CDrivePage::OnSetActive();
}

bool CZelSelectDrivePage::FillDriveList()
{
    // Without a path to take, the drives are listed in the way common to all services.
    if (!TakesPath())
        return CDrivePage::FillDriveList();
    if (m_files.RequestDriveList() != VEV_OK) {
        appfw::ShowMessage(appfw::FormatText(IDS_NO_NT_DRIVE_LIST, m_files.GetErrorString()), MB_ICONSTOP);
        return false;
    }
    // The root serves both as the entry's text and as its value.
    for (const std::string& root : m_files.GetDrives())
        AddDrive(root, root);
    return true;
}

void CZelSelectDrivePage::OnBrowse()
{
    // After a cancel the box keeps its text, even if a drive was clicked in the dialog.
    if (CBrowseDirectoryDlg dialog(m_files, Drives().GetText()); dialog.DoModal() == IDOK)
        Drives().SetText(dialog.GetPath());
}

} // namespace fileservice
