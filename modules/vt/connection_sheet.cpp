#include "modules/vt/connection_sheet.h"

#include "modules/vt/resource.h"

namespace vt {

CConnectionPropertySheet::CConnectionPropertySheet(CZelVTDoc& document)
    : CPropertySheet(IDS_NEW_CONNECTION), m_editing{document}
{
}

bool CConnectionPropertySheet::ShowConnection(CVTConnection& connection)
{
    m_editing.connection = &connection;
    AddPage(m_general);
    AddPage(m_access);
    AddPage(m_script);
    SetTitle(appfw::LoadText(AddPagesOf(connection.GetKind())) + ' ' + connection.name);
    DoModal();
    return m_editing.changed;
}

UINT CConnectionPropertySheet::AddPagesOf(Kind kind)
{
    switch (kind) {
    case Kind::Console:
        return IDS_CONSOLE_TITLE;
    case Kind::Toolkit:
        return IDS_TOOLKIT_TITLE;
    case Kind::X29:
        AddPage(m_x29);
        return IDS_X29_TITLE;
    default:
        AddPage(m_directLines);
        AddPage(m_dialOuts);
        return IDS_SERIAL_TITLE;
    }
}

CVTConnection* CConnectionPropertySheet::RunNewConnectionWizard()
{
    CVTConnList& connections = m_editing.document.Connections();
    const bool wasChanged = connections.IsChanged();
    SetWizardMode();
    AddPage(m_name);
    AddPage(m_script);
    AddPage(m_access);
    if (DoModal() == appfw::kWizardFinished)
        return m_editing.connection;
    connections.RemoveConnection(m_editing.connection);
    connections.SetChanged(wasChanged);
    return nullptr;
}

} // namespace vt
