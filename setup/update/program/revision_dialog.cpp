#include "setup/update/program/revision_dialog.h"

#include "client/shared/settings.h"
#include "orvex/convert.h"
#include "platform/base/files.h"
#include "platform/base/plain_dialog.h"
#include "platform/base/system_call.h"
#include "setup/update/folders.h"
#include "setup/update/program/texts.h"

#include <commctrl.h>

namespace update {
namespace {

constexpr struct {
    UINT title;
    int width;
} kColumns[] = {
    {IDS_REVISION_COLUMN, 100}, {IDS_LOCATION_COLUMN, 100}, {IDS_CONFIGURATION_COLUMN, 100}, {IDS_SERVERS_COLUMN, 215}};

constexpr int kButtons[] = {IDC_TAKE_FIRST, IDC_TAKE_SELECTED, IDC_QUIT, IDC_UPDATE_HELP};
constexpr SIZE kButtonSize{80, 22};
constexpr POINT kListCorner{5, 35};
constexpr int kGap = 5;

void ShowHelp(HWND owner)
{
    static const auto winHelp = base::BindSystemCall<decltype(WinHelpA)>("user32.dll", "WinHelpA");
    const std::string path = base::JoinPath(client::ProgramFolder().value_or(ClientFolder()), "HELP\\REVUPDATE.HLP");
    if (base::FileExists(path))
        winHelp(owner, path.c_str(), HELP_CONTENTS, 0);
    else
        ShowError(update::Text(IDS_NO_HELP_FILE, path.c_str()), owner);
}

class RevisionDialog : public base::PlainDialog {
public:
    /// Run returns a row, -1 when there is no dialog, or one of these.
    static constexpr int kCancelled = -2, kNoList = -3;

    explicit RevisionDialog(std::span<const REV_LIST_ENTRY> entries)
        : PlainDialog(Resources(), IDD_REVISIONS), m_entries(entries)
    {
    }

private:
    void OnInit() override
    {
        if (!AddColumns())
            return End(kNoList);
        Send(IDC_REVISIONS, LVM_SETEXTENDEDLISTVIEWSTYLE, 0, LVS_EX_FULLROWSELECT);
        for (size_t row = 0; row < m_entries.size(); ++row)
            AddRow(row);
        RECT frame;
        GetWindowRect(Window(), &frame);
        m_smallest = {frame.right - frame.left, (frame.bottom - frame.top) * 2 / 3};
        Arrange();
    }

    void OnCommand(int id, int) override
    {
        if (id == IDC_TAKE_FIRST)
            End(0);
        else if (id == IDC_TAKE_SELECTED && SelectedRow() >= 0)
            End(SelectedRow());
        else if (id == IDC_QUIT || id == IDCANCEL)
            End(kCancelled);
        else if (id == IDC_UPDATE_HELP)
            ShowHelp(Window());
    }

    std::optional<LRESULT> OnMessage(UINT message, WPARAM, LPARAM lParam) override
    {
        if (message == WM_SIZE)
            Arrange();
        else if (message == WM_GETMINMAXINFO)
            reinterpret_cast<MINMAXINFO*>(lParam)->ptMinTrackSize = m_smallest;
        else if (message == WM_NOTIFY && reinterpret_cast<NMHDR*>(lParam)->code == LVN_ITEMCHANGED)
            SendMessageA(Window(), DM_SETDEFID, SelectedRow() >= 0 ? IDC_TAKE_SELECTED : IDC_TAKE_FIRST, 0);
        return std::nullopt;
    }

    bool AddColumns() const
    {
        for (int index = 0; const auto& [titleId, width] : kColumns) {
            std::string title = update::Text(titleId);
            const LVCOLUMNA column{.mask = LVCF_TEXT | LVCF_WIDTH, .cx = width, .pszText = title.data()};
            if (ListView_InsertColumn(Item(IDC_REVISIONS), index++, &column) < 0)
                return false;
        }
        return true;
    }

    void AddRow(int row) const
    {
        const REV_LIST_ENTRY& entry = m_entries[row];
        char revision[VEV_REVISION_TEXT_SIZE];
        VevConvRevToAscii(entry.revision, revision);
        const LVITEMA item{.mask = LVIF_TEXT, .iItem = row, .pszText = revision};
        ListView_InsertItem(Item(IDC_REVISIONS), &item);
        for (int column = 0; std::string text : {entry.location, entry.configuration, entry.ServerList()}) {
            ++column;
            ListView_SetItemText(Item(IDC_REVISIONS), row, column, text.data());
        }
    }

    int SelectedRow() const { return Send(IDC_REVISIONS, LVM_GETNEXTITEM, -1, LVNI_SELECTED); }

    void Arrange() const
    {
        RECT area;
        GetClientRect(Window(), &area);
        const int buttonsTop = area.bottom - kGap - kButtonSize.cy;
        MoveWindow(Item(IDC_REVISIONS), kListCorner.x, kListCorner.y, area.right - kGap - kListCorner.x,
                   buttonsTop - kGap - kListCorner.y, FALSE);
        int left = area.right - std::size(kButtons) * (kButtonSize.cx + kGap);
        for (const int button : kButtons) {
            MoveWindow(Item(button), left, buttonsTop, kButtonSize.cx, kButtonSize.cy, FALSE);
            left += kButtonSize.cx + kGap;
        }
        RedrawWindow(Window(), nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN);
    }

    std::span<const REV_LIST_ENTRY> m_entries;
    POINT m_smallest{};
};

} // namespace

const REV_LIST_ENTRY* ChooseRevision(std::span<const REV_LIST_ENTRY> entries)
{
    InitCommonControls();
    const int result = RevisionDialog(entries).Run(nullptr);
    if (result == RevisionDialog::kCancelled)
        return nullptr;
    if (result < 0)
        throw Failure{Text(result == RevisionDialog::kNoList ? IDS_NO_LIST_VIEW : IDS_NO_DIALOG)};
    return &entries[result];
}

} // namespace update
