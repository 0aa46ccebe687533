#include "modules/vt/pages/line_pages.h"

#include "modules/vt/list_menu.h"
#include "modules/vt/resource.h"

#include <ranges>

namespace vt {
namespace {

constexpr CLinesPage::Column kDirectColumns[] = {
    {IDS_SLOT_COLUMN, "Slot6"}, {IDS_LINE_COLUMN, "Line6"},  {IDS_SPEED_COLUMN, "192000"}, {IDS_PARITY_COLUMN, "EVEN"},
    {IDS_SIZE_COLUMN, "8"},     {IDS_STOP_BITS_COLUMN, "2"}, {IDS_CARRIER_COLUMN, "YES"},
};

constexpr CLinesPage::Layout kDirectLayout{.dialog = IDD_DIRECT_LINES,
                                           .list = IDC_DIRECT_LINES,
                                           .menu = IDR_DIRECT_MENU,
                                           .add = {IDC_ADD_DIRECT, ID_NEW_DIRECT},
                                           .modify = {IDC_MODIFY_DIRECT, ID_MODIFY_DIRECT},
                                           .remove = {IDC_REMOVE_DIRECT, ID_DELETE_DIRECT},
                                           .columns = kDirectColumns};

constexpr CLinesPage::Column kDialOutColumns[] = {
    {IDS_PHONE_COLUMN, "123456789"}, {IDS_DIAL_OUT_PARITY_COLUMN, "EVEN"}, {IDS_DIAL_OUT_SIZE_COLUMN, "8 bits"},
    {IDS_SPEED_1_COLUMN, "19200"},   {IDS_STOP_BITS_1_COLUMN, "1 "},       {IDS_SPEED_2_COLUMN, "19200"},
    {IDS_STOP_BITS_2_COLUMN, "1 "},  {IDS_SPEED_3_COLUMN, "19200"},        {IDS_STOP_BITS_3_COLUMN, "1 "},
    {IDS_SPEED_4_COLUMN, "19200"},   {IDS_STOP_BITS_4_COLUMN, "1 "},
};

constexpr CLinesPage::Layout kDialOutLayout{.dialog = IDD_DIAL_OUTS,
                                            .list = IDC_DIAL_OUTS,
                                            .menu = IDR_DIAL_OUT_MENU,
                                            .add = {IDC_ADD_DIAL_OUT, ID_NEW_DIAL_OUT},
                                            .modify = {IDC_MODIFY_DIAL_OUT, ID_MODIFY_DIAL_OUT},
                                            .remove = {IDC_REMOVE_DIAL_OUT, ID_DELETE_DIAL_OUT},
                                            .columns = kDialOutColumns};

std::string ParityText(const Framing& framing)
{
    const Parity parity = framing.GetParity();
    return appfw::LoadText(parity == Parity::Odd    ? IDS_PARITY_ODD
                           : parity == Parity::Even ? IDS_PARITY_EVEN
                                                    : IDS_PARITY_NONE);
}

} // namespace

CLinesPage::CLinesPage(Editing& editing, const Layout& layout) : CZelVTConnPg(layout.dialog, editing), m_layout(layout)
{
    const auto modify = [this] { EditRow(m_list.SelectedRow()); };
    OnCommand(layout.add.command, [this] { EditRow(m_list.Count()); });
    OnCommand(layout.modify.command, modify, &CLinesPage::HasOneSelected);
    OnCommand(layout.remove.command, &CLinesPage::OnDelete, &CLinesPage::HasSelection);
    OnCommand(ID_REFRESH_LIST, [this] { Fill(); });

    const auto run = [this](UINT command) { return [this, command] { RunCommand(command); }; };
    for (const Action action : {layout.add, layout.modify, layout.remove})
        OnClick(action.button, run(action.command));
    m_list.OnKey(VK_INSERT, run(layout.add.command));
    m_list.OnKey(VK_DELETE, run(layout.remove.command));
    m_list.OnKey(VK_F5, run(ID_REFRESH_LIST));
    OnNotify(layout.list, NM_DBLCLK, run(layout.modify.command));
    OnNotify(layout.list, LVN_ITEMCHANGED, &CLinesPage::EnableButtons);
    GiveContextMenu(m_list, layout.menu, *this);
}

void CLinesPage::OnInitDialog()
{
    m_list.Attach(Item(m_layout.list));
    m_list.ChangeStyle(0, LVS_SHOWSELALWAYS);
    m_list.SelectWholeRows();
    m_list.SetViewMode(COwnerDrawListCtrl::Highlight::Row);

    const appfw::ClientCanvas canvas(*this);
    const int margins = canvas.Measure("    ").cx;
    for (int index = 0; const auto& [heading, sample] : m_layout.columns) {
        m_list.AddColumn(heading);
        const int width = std::max(canvas.Measure(appfw::LoadText(heading)).cx, canvas.Measure(sample).cx);
        m_list.SetColumnWidth(index++, width + margins);
    }
    Fill();
}

void CLinesPage::Fill(int selection) const
{
    m_list.Clear();
    for (const Row& row : Rows())
        m_list.AddRow(row);
    m_list.Select(selection);
    EnableButtons();
}

void CLinesPage::EnableButtons() const
{
    EnableItem(m_layout.modify.button, HasOneSelected());
    EnableItem(m_layout.remove.button, HasSelection());
}

void CLinesPage::EditRow(int row)
{
    if (Edit(row))
        OnLinesChanged(row);
}

void CLinesPage::OnDelete()
{
    for (const int row : m_list.SelectedRows() | std::views::reverse)
        Erase(row);
    OnLinesChanged(-1);
}

void CLinesPage::OnLinesChanged(int selection)
{
    // Cancel does not take the change back, so it must be stored with the others.
    m_editing.changed = true;
    SetModified();
    Fill(selection);
}

CZelVTDirectPage::CZelVTDirectPage(Editing& editing) : CLinesPageOf(editing, kDirectLayout) {}

CLinesPage::Row CZelVTDirectPage::RowOf(const CVTDirect& line) const
{
    return {{line.place.slot},
            {line.place.line},
            line.rate.speed,
            ParityText(line.framing),
            appfw::FormatText(IDS_BITS, line.framing.characterSize),
            {line.rate.stopBits},
            appfw::LoadText(line.carrier == 'N' ? IDS_NO : IDS_YES)};
}

CZelVTDialOutPage::CZelVTDialOutPage(Editing& editing) : CLinesPageOf(editing, kDialOutLayout) {}

CLinesPage::Row CZelVTDialOutPage::RowOf(const CVTDialOut& line) const
{
    Row row{line.phoneNumber, ParityText(line.framing), {line.framing.characterSize}};
    for (const auto& [speed, stopBits] : line.speeds)
        row.insert(row.end(), {speed, {stopBits}});
    return row;
}

} // namespace vt
