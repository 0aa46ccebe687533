#include "modules/nickname/nickname_sheet.h"

#include "lib/wire/outcome.h"
#include "modules/nickname/resource.h"
#include "modules/objects/object_messages.h"

#include <algorithm>

namespace nickname {
namespace {

constexpr modules::CNickNicknamesPage::Ids kNicknamesIds{
    .dialog = IDD_NICKNAMES,
    .objectName = IDC_OBJECT_NAME,
    .group = IDC_SEARCH_GROUP,
    .search = IDC_SEARCH,
    .found = IDC_NICKNAMES,
    .incompleteNote = IDC_INCOMPLETE,
    .noneFound = IDS_NO_NICKNAMES,
    .noMoreFound = IDS_NO_MORE_NICKNAMES,
};

struct TypeName {
    int32_t type;
    UINT text;
};

constexpr TypeName kTypeNames[] = {
    {dirvale::kUser, IDS_USER},
    {dirvale::kList, IDS_LIST},
    {dirvale::kNickname, IDS_NICKNAME},
    {dirvale::kService, IDS_SERVICE},
    {dirvale::kGroup, IDS_GROUP},
    {dirvale::kOrganization, IDS_ORGANIZATION},
    {dirvale::kNextLevelDown, IDS_CONTAINER},
    {dirvale::kFileService, IDS_FILE_SERVICE},
    {dirvale::kPrintService, IDS_PRINT_SERVICE},
};

UINT NameOfType(int32_t type)
{
    const auto known = std::ranges::find(kTypeNames, type, &TypeName::type);
    return known == std::end(kTypeNames) ? IDS_UNKNOWN : known->text;
}

} // namespace

CNickSummaryPage::CNickSummaryPage(const dirvale::CDirvaleNickNameDriver& nickname)
    : CPropertyPage(IDD_SUMMARY), m_nickname(nickname)
{
}

void CNickSummaryPage::OnInitDialog()
{
    SetItemText(IDC_REAL_NAME, m_nickname.RealName());
    SetItemText(IDC_REAL_TYPE, NameOfType(m_nickname.RealObjectType()));
}

CNickPropertySheet::CNickPropertySheet(console::CDvdaClient* client)
    : CItemSheet(IDS_PROPERTIES_OF), m_nicknames(kNicknamesIds, client)
{
}

int16_t CNickPropertySheet::Show(const std::string& name, uint16_t operation)
{
    m_name = name;
    m_nickname.SetNickName(name);
    // The sheet opens in any case, but an empty Summary must not pass for a nickname that stands for nothing.
    const int32_t status = m_nickname.ObjectErrorCode();
    if (operation != kNicknamesPage && status != VEV_DV_BAD_NAME && !wire::MeansNoObject(status))
        modules::Succeeded(m_nickname);
    SetTitle(appfw::LoadText(IDS_PROPERTIES_OF) + name);
    return RunPages(operation == kNicknamesPage ? &m_nicknames : nullptr);
}

void CNickPropertySheet::AddPages()
{
    AddPage(m_summary);
    AddPage(m_nicknames);
}

void CNickPropertySheet::OnInitDialog()
{
    CItemSheet::OnInitDialog();
    SetIcon(IDI_NICKNAME);
}

} // namespace nickname
