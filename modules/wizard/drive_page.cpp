#include "modules/wizard/drive_page.h"

#include "modules/framework/service/server_config.h"
#include "modules/wizard/resource.h"

namespace wizard {
namespace {

bool IsRooted(std::string_view path)
{
    const char letter = base::ToUpper(path.front());
    return path.starts_with("\\\\") || (letter >= 'A' && letter <= 'Z' && path.substr(1).starts_with(':'));
}

} // namespace

CDrivePage::CDrivePage(modules::CZelServiceDoc& document, const Layout& layout)
    : CWizardPage(IDD_NEW_DRIVE, document), m_layout(layout)
{
}

bool CDrivePage::IsOnNT(int16_t category) const
{
    const VEV_PROG_DESC* const program = m_document.GetProgDesc();
    return program && program->type == category && m_document.GetIsANTServer();
}

bool CDrivePage::TakesPath() const
{
    return IsOnNT(modules::category::kFile);
}

bool CDrivePage::OnSetActive()
{
    if (m_listedServer != m_document.GetCreateServerName()) {
        const appfw::WaitCursor wait;
        m_drives.clear();
        ReplaceComboBox(TakesPath());
        m_listedServer = FillDriveList() ? m_document.GetCreateServerName() : "";
        Drives().Select(0);
    }
    AllowNext(!m_listedServer.empty());
    return true;
}

// Whether a combo box has an edit field is fixed when it is made.
void CDrivePage::ReplaceComboBox(bool editable) const
{
    constexpr int kDroppedLines = 8;
    const appfw::CComboBox old = Drives();
    const RECT bounds = old.Bounds();
    const DWORD style = (old.Style() & ~CBS_DROPDOWNLIST) | WS_VSCROLL | (editable ? CBS_DROPDOWN : CBS_DROPDOWNLIST);
    const CWnd fresh(CreateWindowA(WC_COMBOBOXA, "", style, bounds.left, bounds.top, appfw::Width(bounds),
                                   appfw::Height(bounds) * kDroppedLines, *this,
                                   reinterpret_cast<HMENU>(m_layout.comboBox), nullptr, nullptr));
    fresh.SetFont(Font());
    SetWindowPos(fresh, old, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    DestroyWindow(old);
}

bool CDrivePage::FillDriveList()
{
    modules::CServerConfig configuration;
    if (const auto status = configuration.ReadServerConfig(m_document.GetCreateServerName())) {
        appfw::ShowMessage(appfw::FormatText(m_layout.noDriveList, m_document.GetErrorString(status)), MB_ICONSTOP);
        return false;
    }
    while (const modules::CServerDrive* drive = configuration.GetNextDrive())
        AddDrive(appfw::FormatText(m_layout.driveLine, drive->name, PerCentFull(*drive), FreeBlocks(*drive)),
                 drive->name);
    return true;
}

void CDrivePage::AddDrive(const std::string& line, std::string drive)
{
    Drives().Add(line, m_drives.size());
    m_drives.push_back(std::move(drive));
}

appfw::WizardStep CDrivePage::OnWizardNext()
{
    const std::string text = Drives().GetText();
    const int line = TakesPath() ? Drives().Find(text) : Drives().Selection();
    std::string drive = line < 0 ? text : m_drives.at(Drives().Data(line));
    if (drive.empty()) {
        appfw::ShowMessage(m_layout.noDrive);
        return appfw::kStayOnPage;
    }
    if (TakesPath()) {
        if (!IsRooted(drive)) {
            appfw::ShowMessage(m_layout.noDriveLetter);
            return appfw::kStayOnPage;
        }
        if (!AcceptPath(drive))
            return appfw::kStayOnPage;
    }
    m_document.SetCreateDrive(drive);
    // The server is given it in one start-up field, and a path that was cut would name another folder.
    constexpr size_t kLongestPath = sizeof VEV_FIELD_LIST::fields[0] - 1;
    if (m_document.GetCreateDrive().size() <= kLongestPath)
        return appfw::kAdjacentPage;
    appfw::ShowMessage(m_document.GetErrorString(VEV_DV_TEXT_TOO_LONG));
    return appfw::kStayOnPage;
}

} // namespace wizard
