#include "modules/vt/pages/x29_page.h"

#include "modules/vt/pages/fields.h"
#include "modules/vt/resource.h"

namespace vt {
namespace {

constexpr std::pair<UINT, std::string CVTX29::*> kTexts[] = {{IDC_DTE_ADDRESS, &CVTX29::dteAddress},
                                                             {IDC_FACILITIES, &CVTX29::facilities},
                                                             {IDC_CALL_USER_DATA, &CVTX29::callUserData},
                                                             {IDC_PAD_PARAMETERS, &CVTX29::padParameters}};

} // namespace

CZelVTX29Details::CZelVTX29Details(Editing& editing) : CZelVTConnPg(IDD_X29, editing)
{
    ModifiedBy({IDC_SLOT, IDC_LINE, IDC_DTE_ADDRESS, IDC_FACILITIES, IDC_CALL_USER_DATA, IDC_PAD_PARAMETERS});
    BindCardLineArrows(*this);
}

void CZelVTX29Details::DoDataExchange(appfw::DataExchange& data)
{
    ExchangeCardLine(data, m_edited.place);
    for (const auto& [id, text] : kTexts)
        ExchangeValue(data, id, m_edited.*text, kEndsPart);
}

void CZelVTX29Details::OnInitDialog()
{
    m_edited = Connection<CVTX29>();
    WriteControls();
}

bool CZelVTX29Details::Store()
{
    CVTX29& connection = Connection<CVTX29>();
    connection.place = m_edited.place;
    for (const auto& [id, text] : kTexts)
        connection.*text = m_edited.*text;
    return true;
}

} // namespace vt
