#include "modules/vt/connection_list_ctrl.h"

#include "modules/vt/connection_sheet.h"
#include "modules/vt/list_menu.h"
#include "modules/vt/resource.h"

namespace vt {
namespace {

constexpr int kSmallImage = 16;
constexpr int kLargeImage = 32;

constexpr std::pair<UINT, DWORD> kViews[] = {{ID_VIEW_LARGE, LVS_ICON},
                                             {ID_VIEW_SMALL, LVS_SMALLICON},
                                             {ID_VIEW_AS_REPORT, LVS_REPORT},
                                             {ID_VIEW_AS_LIST, LVS_LIST}};

/// Widths are multiples of that of the first heading.
constexpr std::pair<UINT, int> kColumns[] = {{IDS_NAME_COLUMN, 3}, {IDS_ALIAS_COLUMN, 3}, {IDS_DESCRIPTION_COLUMN, 6}};

const std::string& LabelOf(const CVTConnection& connection)
{
    const auto* const serial = dynamic_cast<const CVTSerial*>(&connection);
    const bool goesByNumber = connection.name.empty() && serial && !serial->dialOuts.empty();
    return goesByNumber ? serial->dialOuts.front().phoneNumber : connection.name;
}

} // namespace

CConnectionListCtrl::CConnectionListCtrl(CZelVTDoc& document, std::function<void()> onChanged)
    : m_document(document), m_onChanged(std::move(onChanged)), m_smallImages(kSmallImage, kSmallImage),
      m_largeImages(kLargeImage, kLargeImage)
{
    for (const auto& view : kViews) {
        OnCommand(view.first, [this, view] { SetMode(view.second); });
        OnUpdate(view.first, [this, view](appfw::CommandState& state) {
            state.checked = Mode() == view.second;
            state.radio = true;
        });
    }
    OnCommand(ID_NEW_CONNECTION, &CConnectionListCtrl::OnNew, &CConnectionListCtrl::IsEditable);
    OnCommand(ID_CONNECTION_PROPERTIES, &CConnectionListCtrl::OnProperties, &CConnectionListCtrl::CanEditSelection);
    OnCommand(ID_DELETE_CONNECTION, &CConnectionListCtrl::OnDelete, &CConnectionListCtrl::CanEditSelection);
    OnCommand(ID_REFRESH_LIST, &CConnectionListCtrl::OnRefresh);
    OnOwnNotify(NM_DBLCLK, [this] { RunCommand(ID_CONNECTION_PROPERTIES); });
    OnOwnNotify(LVN_ITEMCHANGED, [this] { m_onChanged(); });
    GiveContextMenu(*this, IDR_CONNECTIONS_MENU, *this);
}

void CConnectionListCtrl::Init()
{
    const DWORD mode = Mode();
    // In the list view, a width would be that of all items.
    SetMode(LVS_REPORT);
    const int unit = appfw::ClientCanvas(*this).Measure(appfw::LoadText(IDS_NAME_COLUMN)).cx;
    int room = appfw::Width(ClientRect());
    for (int column = 0; const auto& [heading, width] : kColumns) {
        AddColumn(heading);
        SetColumnWidth(column++, std::min(width * unit, room));
        room -= width * unit;
    }
    SetMode(mode);

    m_smallImages.Add(appfw::CBitmap::Load(IDB_CONNECTIONS_SMALL).Get());
    m_largeImages.Add(appfw::CBitmap::Load(IDB_CONNECTIONS_LARGE).Get());
    SetImages(m_smallImages.Get(), LVSIL_SMALL);
    SetImages(m_largeImages.Get(), LVSIL_NORMAL);
    Load();
}

void CConnectionListCtrl::Load()
{
    const appfw::WaitCursor wait;
    const Status status = m_document.LoadConnections();
    Fill();
    if (status != VEV_OK)
        appfw::ShowMessage(appfw::FormatText(IDS_NOT_LOADED, m_document.GetErrorString(status)));
}

void CConnectionListCtrl::Fill(const CVTConnection* selection)
{
    Clear();
    for (const auto& connection : m_document.Connections().All()) {
        const int row = AddRow({LabelOf(*connection), connection->alias, connection->description},
                               reinterpret_cast<LPARAM>(connection.get()), static_cast<int>(connection->GetKind()));
        if (connection.get() == selection)
            Select(row);
    }
    m_onChanged();
}

void CConnectionListCtrl::OnNew()
{
    if (const CVTConnection* added = CConnectionPropertySheet(m_document).RunNewConnectionWizard())
        Fill(added);
}

void CConnectionListCtrl::OnProperties()
{
    CVTConnection& connection = *Object<CVTConnection>(SelectedRow());
    if (CConnectionPropertySheet(m_document).ShowConnection(connection))
        m_document.Connections().SetChanged(true);
    Fill(&connection);
}

void CConnectionListCtrl::OnDelete()
{
    m_document.Connections().RemoveConnection(Object<CVTConnection>(SelectedRow()));
    m_document.Connections().SetChanged(true);
    Fill();
}

void CConnectionListCtrl::OnRefresh()
{
    // Reading again would drop the edits, and an incomplete list has none.
    if (IsEditable())
        Fill();
    else
        Load();
}

} // namespace vt
