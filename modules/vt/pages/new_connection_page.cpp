#include "modules/vt/pages/new_connection_page.h"

#include "modules/vt/pages/fields.h"
#include "modules/vt/resource.h"

namespace vt {
namespace {

constexpr std::pair<UINT, Kind> kKinds[] = {
    {IDS_SERIAL, Kind::Serial}, {IDS_CONSOLE, Kind::Console}, {IDS_X29, Kind::X29}, {IDS_TOOLKIT, Kind::Toolkit}};

} // namespace

CNewConnectionName::CNewConnectionName(Editing& editing) : CZelVTConnPg(IDD_NEW_CONNECTION, editing) {}

void CNewConnectionName::DoDataExchange(appfw::DataExchange& data)
{
    ExchangeValue(data, IDC_CONNECTION_NAME, m_name, kEndsPart);
    if (m_name.empty())
        data.Refuse(IDC_CONNECTION_NAME, IDS_NO_CONNECTION_NAME);
    else if (m_editing.document.Connections().FindConnection(m_name))
        data.Refuse(IDC_CONNECTION_NAME, IDS_CONNECTION_EXISTS);
    ExchangeValue(data, IDC_ALIAS, m_alias, kEndsPart);
    ExchangeValue(data, IDC_CONNECTION_DESCRIPTION, m_description, kEndsField);
}

void CNewConnectionName::OnInitDialog()
{
    const appfw::WaitCursor wait;
    m_editing.document.ReadServiceOptions();
    const auto kinds = Item<appfw::CComboBox>(IDC_CONNECTION_TYPE);
    for (const auto& [text, kind] : kKinds) {
        if (m_editing.document.IsAvailable(kind))
            kinds.Add(text, static_cast<LPARAM>(kind));
    }
    kinds.Select(0);
    ListEmulations(*this, Terminal::Tty);
}

bool CNewConnectionName::Store()
{
    const auto kinds = Item<appfw::CComboBox>(IDC_CONNECTION_TYPE);
    const auto kind = static_cast<Kind>(kinds.Data(kinds.Selection()));
    m_editing.connection =
        m_editing.document.Connections().AddConnection(m_name, m_alias, m_description, kind, ChosenEmulation(*this));
    ++m_editing.creations;
    if (kind == Kind::Console)
        Connection().accessList = "AdminList@" + m_editing.document.GetServerName() + "@Servers";
    return m_editing.connection;
}

} // namespace vt
