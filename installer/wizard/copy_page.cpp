#include "installer/wizard/copy_page.h"

#include "installer/engine/program_manager.h"
#include "installer/resource.h"
#include "installer/wizard/error_dialog.h"
#include "installer/wizard/install_app.h"

namespace installer {
namespace {

class CInsertDiskDialog : public CSetupDialog {
public:
    CInsertDiskDialog(int number, const std::string& label, CInstallPath file)
        : CSetupDialog(IDD_INSERT_DISK), m_file(std::move(file)),
          m_prompt(label.empty() ? appfw::FormatText(IDS_INSERT_NUMBERED, number, m_file.GetDrive())
                                 : appfw::FormatText(IDS_INSERT_LABELLED, label, m_file.GetDrive()))
    {
    }

private:
    void OnInitDialog() override
    {
        SetItemText(IDC_DISK_PROMPT, m_prompt);
        PositionWindow(*this, {1, 2}, {1, 2});
    }

    void OnOK() override
    {
        if (m_file.Exists())
            return EndDialog(IDOK);
        FlashWindow(*this, TRUE);
        MessageBeep(MB_ICONASTERISK);
        FlashWindow(*this, FALSE);
    }

    const CInstallPath m_file;
    const std::string m_prompt;
};

} // namespace

CCopyPage::CCopyPage(CInstallApp& app, PageId id, PageId followUp)
    : CWorkingPage(app, id, followUp), m_gauge(0, app.profile.TotalSize()), m_billboards(app)
{
}

void CCopyPage::OnInitDialog()
{
    m_gauge.CreateInPlaceOf(*this, IDC_GAUGE, WS_CHILD | WS_VISIBLE | WS_BORDER);
    CWorkingPage::OnInitDialog();
}

void CCopyPage::PlaceWindow()
{
    PositionWindow(*this, {1, 2}, {3, 4});
}

bool CCopyPage::DoWork()
{
    m_billboards.StartBillboards(m_app.profile.TotalSize());
    if (!FileEngine(m_app.profile, m_app.sourceDirectory, m_app.logPath, *this).CopyRun())
        return false;
    m_app.profile.WriteLog(m_app.logPath);

    m_gauge.SetPos(m_app.profile.TotalSize(), true);
    CreateItems(m_app.profile, m_app.groupName, appfw::PumpPendingMessages);
    m_app.RaiseMainWindow();
    m_billboards.EndBillboards();
    return true;
}

void CCopyPage::OnEntry(const std::string& name)
{
    SetItemText(IDC_SOURCE_FILE, name);
    PaintNow();
}

bool CCopyPage::OnProgress(uint32_t position, const CInstallPath& destination)
{
    if (!Proceed())
        return false;
    m_gauge.SetPos(position, true);
    if (m_shownDestination != destination.Text()) {
        m_shownDestination = destination.Text();
        SetItemText(IDC_DESTINATION_FILE, m_shownDestination);
    }
    m_billboards.UpdateBillboards(position);
    return true;
}

bool CCopyPage::AskForDiskette(int number, const CInstallPath& file)
{
    return CInsertDiskDialog(number, m_app.profile.diskettes[number].label, file).DoModal(*this) == IDOK;
}

bool CCopyPage::AskToContinue(const std::string& entryName, const CXException& failure)
{
    return AskException(*this, IDS_CANNOT_INSTALL, failure, entryName);
}

} // namespace installer
