// The names that are selected in the browse dialog, and how they are copied and dragged out of it.
#include "console/browse/browse_dialog.h"

#include "platform/appfw/data_transfer.h"
#include "platform/appfw/menu.h"

namespace browse {
namespace {

constexpr WPARAM kControlC = 3;

class CBrowseDropSource : public appfw::COleDropSource {
public:
    CBrowseDropSource()
    {
        const appfw::Module& module = appfw::ThisModule();
        UseCursor(DROPEFFECT_NONE, module.Cursor(IDC_CURSOR_NONE));
        UseCursor(DROPEFFECT_COPY, module.Cursor(IDC_CURSOR_COPY));
        UseCursor(DROPEFFECT_LINK, module.Cursor(IDC_CURSOR_LINK));
        UseCursor(DROPEFFECT_MOVE, module.Cursor(IDC_CURSOR_MOVE));
        UseCursor(DROPEFFECT_SCROLL, module.Cursor(IDC_CURSOR_MOVE));
    }
};

} // namespace

CResultListBox::CResultListBox(CBrowseDlg& owner)
{
    OnMessage(WM_VSCROLL, [&owner](const appfw::Message& message) {
        owner.Scroll(LOWORD(message.wParam), HIWORD(message.wParam));
        return 0;
    });
    OnMessage(WM_CHAR, [&owner](const appfw::Message& message) { return owner.CopyOnControlC(message); });
    OnMessage(WM_CONTEXTMENU, [this, &owner](const appfw::Message& message) {
        const bool byKeyboard = message.lParam == -1;
        owner.ShowContextMenu(byKeyboard ? appfw::Centre(ScreenRect()) : message.Point());
        return 0;
    });
    OnCommand(ID_COPY_NAME, [&owner] { owner.Copy(); });
    OnCommand(ID_COPY_ALL_NAMES, [&owner] { owner.CopyAll(); });
    OnCommand(ID_NAME_INFO, [&owner] { owner.ViewAttributes(); });
}

void CBrowseDlg::BindSelection()
{
    OnSelect(IDC_RESULTS, &CBrowseDlg::TrackSelection);
    OnControl(IDC_RESULTS, LBN_SELCANCEL, [this] {
        m_results.SetSelected(m_results.Caret(), false);
        TrackSelection();
    });

    OnMessage(WM_CHAR, &CBrowseDlg::CopyOnControlC);
    OnMessage(WM_MOUSEMOVE, [this](const appfw::Message& message) { TrackDragIcon(message.Point()); });
    OnMessage(WM_LBUTTONDOWN, &CBrowseDlg::DragNames);
}

std::string CBrowseDlg::CurrentName() const
{
    const size_t line = m_results.Caret();
    return line < m_search.Records().size() ? m_search.Records()[line].name : "";
}

void CBrowseDlg::TrackSelection()
{
    // Or the list would change under the user's choice.
    ForgetTyping();
    const int line = m_results.Caret();
    if (const std::string name = CurrentName(); m_names && !name.empty()) {
        std::erase(*m_names, name);
        if (m_results.IsSelected(line))
            m_names->push_back(name);
    }
    ShowPosition(m_search.EndPosition(), line);
}

std::string CBrowseDlg::AllSelectedNames() const
{
    if (!m_names)
        return CurrentName();
    std::string lines;
    for (const std::string& name : *m_names)
        lines += name + '\n';
    return lines;
}

void CBrowseDlg::CopyText(const std::string& text) const
{
    if (!text.empty())
        appfw::CopyToClipboard(text, *this);
}

appfw::Reply CBrowseDlg::CopyOnControlC(const appfw::Message& message)
{
    if (message.wParam != kControlC)
        return std::nullopt;
    Copy();
    return 0;
}

void CBrowseDlg::ShowContextMenu(POINT screen)
{
    if (m_names && m_names->empty())
        return;
    const auto menu = appfw::CMenu::NewPopup();
    menu.Add(ID_COPY_NAME, IDS_COPY);
    if (m_names && m_names->size() > 1)
        menu.Add(ID_COPY_ALL_NAMES, IDS_COPY_ALL);
    menu.AddSeparator();
    menu.Add(ID_NAME_INFO, IDS_INFO);
    menu.Enable(ID_NAME_INFO, !(m_settings.flags & kNoViewAttributes));
    menu.Track(screen, m_results);
}

/// The icon takes no mouse messages itself; it lights up while something could be dragged from it.
void CBrowseDlg::TrackDragIcon(POINT mouse)
{
    const auto icon = Item<appfw::CStatic>(IDC_DRAG_ICON);
    const RECT dragIconRect = icon.Bounds();
    const bool over = PtInRect(&dragIconRect, mouse) && !AllSelectedNames().empty();
    if (std::exchange(m_overDragIcon, over) != over)
        icon.ShowIcon(OwningModule().Icon(over ? IDI_DRAG_READY : IDI_DRAG));
}

void CBrowseDlg::DragNames()
{
    if (m_overDragIcon)
        CBrowseDropSource().DragText(AllSelectedNames(), DROPEFFECT_COPY | DROPEFFECT_LINK);
}

} // namespace browse
