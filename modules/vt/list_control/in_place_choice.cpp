/*
 * Puts a combo box over a cell and reports the choice when the focus leaves it. Every way of
 * ending goes through the loss of focus: the keys and the closing of the drop-down merely move the
 * focus to the list, and OnKillFocus then reports and closes. The object owns itself while its
 * window exists.
 */
#include "modules/vt/list_control/in_place_choice.h"

namespace vt {

HWND CInPlaceChoice::Open(const Plan& plan)
{
    std::unique_ptr<CInPlaceChoice> owned(new CInPlaceChoice(plan.row, plan.column));
    CInPlaceChoice& choice = *owned;
    if (!choice.Create({.className = WC_COMBOBOXA,
                        .style = WS_CHILD | WS_VISIBLE | WS_VSCROLL | CBS_DROPDOWNLIST,
                        .bounds = plan.bounds,
                        .parent = plan.list,
                        .id = plan.id}))
        return nullptr;
    // Only a created window may own its object; after a failed creation `owned` still deletes it.
    choice.m_self = std::move(owned);
    choice.SetFont(CWnd(plan.list).Font());
    for (const auto& [text, data] : plan.entries)
        choice.Add(text, data);
    choice.Select(plan.selection);
    // The box needs the focus, since losing it is what ends the edit.
    SetFocus(choice);
    return choice;
}

CInPlaceChoice::CInPlaceChoice(int row, int column) : m_row(row), m_column(column)
{
    // A dialog would take these two keys for its buttons.
    for (const UINT key : {VK_RETURN, VK_ESCAPE})
        OnKey(key, [this, key] { Leave(key == VK_ESCAPE); });
    // The character codes of Enter and Escape equal their key codes, 13 and 27, so the same
    // constants serve here. Other characters go on to the default handling.
    OnMessage(WM_CHAR, [this](const appfw::Message& message) -> appfw::Reply {
        if (message.wParam != VK_RETURN && message.wParam != VK_ESCAPE)
            return std::nullopt;
        Leave(message.wParam == VK_ESCAPE);
        return 0;
    });
    // The notice goes to the list, which hands it back only if it is attached.
    OnOwnNotice(CBN_CLOSEUP, [this] {
        // The drop-down also closes because the focus has gone. Leaving again then would overwrite
        // m_escaped and turn an Escape into a choice.
        if (HasFocus())
            Leave(false);
    });
    OnMessage(WM_KILLFOCUS, &CInPlaceChoice::OnKillFocus);
}

void CInPlaceChoice::Leave(bool escaped)
{
    // This must be set first, because SetFocus runs OnKillFocus before it returns.
    m_escaped = escaped;
    SetFocus(Parent());
}

LRESULT CInPlaceChoice::OnKillFocus(const appfw::Message& message)
{
    const LRESULT result = Default(message);
    // The focus can be lost again while the report is handled, for instance to a message box, and
    // the parent must get only one.
    if (std::exchange(m_reported, true))
        return result;

    const CWnd list(Parent());
    // The report points into this string, so the text is valid only until the notification
    // returns.
    std::string text = SelectedText();
    NMLVDISPINFOA report{.hdr = {list, Id(), LVN_ENDLABELEDITA},
                         .item = {.mask = LVIF_TEXT,
                                  .iItem = m_row,
                                  .iSubItem = m_column,
                                  .pszText = m_escaped ? nullptr : text.data(),
                                  .cchTextMax = static_cast<int>(text.size()),
                                  .lParam = Data(Selection())}};
    // Posting lets this handler finish before the window goes. If the parent runs a message loop
    // during the report, the object may be deleted by then, so only locals are used afterwards.
    Post(WM_CLOSE);
    CWnd(list.Parent()).Send(WM_NOTIFY, list.Id(), &report);
    return result;
}

} // namespace vt
