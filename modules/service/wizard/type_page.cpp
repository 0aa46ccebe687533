#include "modules/service/wizard/type_page.h"

#include "modules/service/config_page.h"
#include "modules/service/wizard/create_page.h"
#include "modules/service/wizard/resource.h"
#include "modules/service/wizard/role_page.h"
#include "modules/wizard/drive_page.h"

namespace service {
namespace {

// Categories. Every other takes a drive and a configuration text.
constexpr int16_t kNotCreatable[] = {1, 5, 16, 17, 19, 20, 27, 29, 30};
constexpr int16_t kWithoutSettings[] = {7, 8, 9, 10, 11, 12, 13, 14, 15, 26, 28, 33, 34};
constexpr int16_t kWithDriveAlone[] = {2, 3, 4, 37, 38, 39, 42};

class CZelSelectDrivePage : public wizard::CDrivePage {
public:
    explicit CZelSelectDrivePage(modules::CZelServiceDoc& document)
        : CDrivePage(document, {IDC_NEW_DRIVE, IDS_DRIVE_LINE, IDS_NO_DRIVE_LIST, IDS_NO_DRIVE, IDS_NO_DRIVE_LETTER})
    {
    }

private:
    bool OnSetActive() override
    {
        if (!IsOnNT(modules::category::kPrint))
            return CDrivePage::OnSetActive();
        // Windows NT spools where it likes.
        m_document.SetCreateDrive("");
        return false;
    }
};

} // namespace

void ChooseProgram(modules::CZelServiceDoc& document, const VEV_PROG_DESC* program)
{
    document.SetProgDesc(program);
    document.SetCreateDrive("");
    document.SetServiceConfig("");
}

CNewServiceType::CNewServiceType(modules::CZelServiceDoc& document) : CBranchingPage(IDD_NEW_TYPE, document)
{
    OnSelect(IDC_PROGRAMS, [this] { AllowNext(); });
    OnControl(IDC_PROGRAMS, LBN_DBLCLK, [this] { Sheet().PressButton(PSBTN_NEXT); });
}

appfw::CListBox CNewServiceType::Programs() const
{
    return Item<appfw::CListBox>(IDC_PROGRAMS);
}

bool CNewServiceType::OnSetActive()
{
    if (m_listedServer != m_document.GetCreateServerName())
        ListPrograms();
    AllowNext(Programs().Selection() >= 0);
    return true;
}

void CNewServiceType::ListPrograms()
{
    const appfw::WaitCursor wait;
    Programs().Clear();
    m_programs.clear();
    m_listedServer.clear();
    if (m_document.PositionAtFirstProgram() != VEV_OK) {
        appfw::ShowMessage(m_document.GetErrorString());
        return;
    }
    while (const VEV_PROG_DESC* program = m_document.GetNextProgramName())
        Programs().Add(base::TextIn(m_programs.emplace_back(*program).description));
    Programs().Select(0);
    m_listedServer = m_document.GetCreateServerName();
}

appfw::WizardStep CNewServiceType::OnWizardBack()
{
    RemoveFollowers();
    return appfw::kAdjacentPage;
}

appfw::WizardStep CNewServiceType::OnWizardNext()
{
    const int line = Programs().Selection();
    if (line < 0) {
        AllowNext(false);
        appfw::ShowMessage(IDS_NO_TYPE);
        return appfw::kStayOnPage;
    }
    if (HasFollowers() && line == m_followed)
        return appfw::kAdjacentPage;

    RemoveFollowers();
    const VEV_PROG_DESC& program = m_programs.at(line);
    if (!AddPagesFor(program.type)) {
        appfw::ShowMessage(IDS_NOT_CREATABLE);
        return appfw::kStayOnPage;
    }
    ChooseProgram(m_document, &program);
    m_followed = line;
    return appfw::kAdjacentPage;
}

bool CNewServiceType::AddPagesFor(int16_t kind)
{
    if (std::ranges::count(kNotCreatable, kind))
        return false;
    if (!std::ranges::count(kWithoutSettings, kind)) {
        Follow<CZelSelectDrivePage>();
        if (kind == modules::category::kAssistance) {
            Follow<CZelNewDvdaPage>();
            return true;
        }
        if (!std::ranges::count(kWithDriveAlone, kind))
            Follow<CZelServiceConfig>();
    }
    Follow<CNewCreateAndStart>();
    return true;
}

} // namespace service
