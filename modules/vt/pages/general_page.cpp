#include "modules/vt/pages/general_page.h"

#include "modules/vt/pages/fields.h"
#include "modules/vt/resource.h"

namespace vt {
namespace {

constexpr size_t kLongestAlias = 20;
constexpr size_t kLongestDescription = 64;

} // namespace

CZelVTGeneral::CZelVTGeneral(Editing& editing) : CZelVTConnPg(IDD_GENERAL, editing)
{
    ModifiedBy({IDC_ALIAS, IDC_CONNECTION_DESCRIPTION, IDC_EMULATION});
}

void CZelVTGeneral::DoDataExchange(appfw::DataExchange& data)
{
    ExchangeValue(data, IDC_ALIAS, m_alias, kEndsPart, kLongestAlias);
    ExchangeValue(data, IDC_CONNECTION_DESCRIPTION, m_description, kEndsField, kLongestDescription);
}

void CZelVTGeneral::OnInitDialog()
{
    m_alias = Connection().alias;
    m_description = Connection().description;
    WriteControls();
    ListEmulations(*this, Connection().GetTerminalType());
}

bool CZelVTGeneral::Store()
{
    Connection().alias = m_alias;
    Connection().description = m_description;
    Connection().SetTerminalType(ChosenEmulation(*this));
    return true;
}

} // namespace vt
