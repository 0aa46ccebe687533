#include "platform/appfw/status_bar.h"

#include "platform/appfw/graphics.h"

#include <algorithm>

namespace appfw {
namespace {

constexpr int kPaneMargin = 12;

struct LockKey {
    UINT pane;
    int key;
    const char* label;
};

constexpr LockKey kLockKeys[] = {
    {ID_CAPS_LOCK_PANE, VK_CAPITAL, "CAP"},
    {ID_NUM_LOCK_PANE, VK_NUMLOCK, "NUM"},
    {ID_SCROLL_LOCK_PANE, VK_SCROLL, "SCRL"},
};

const LockKey* LockKeyOf(UINT pane)
{
    const auto found = std::ranges::find(kLockKeys, pane, &LockKey::pane);
    return found == std::end(kLockKeys) ? nullptr : found;
}

} // namespace

bool StatusBar::Create(HWND frame, std::initializer_list<UINT> indicators, const Module& module)
{
    if (!CWnd::Create({.className = STATUSCLASSNAMEA,
                       .style = WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | SBARS_SIZEGRIP,
                       .parent = frame,
                       .id = ID_STATUS_BAR}))
        return false;

    const ClientCanvas canvas(*this);
    m_panes.assign(1, {});
    for (const UINT id : indicators) {
        std::string text = module.LoadText(id);
        if (const LockKey* lock = LockKeyOf(id); lock && text.empty())
            text = lock->label;
        m_panes.push_back({.id = id, .width = canvas.Measure(text).cx + kPaneMargin, .text = text});
    }
    Layout(CWnd(frame).ClientRect());
    return true;
}

void StatusBar::SetPaneText(int pane, const std::string& text)
{
    if (pane < 0 || pane >= std::ssize(m_panes))
        return;
    m_panes[pane].text = text;
    Refresh(pane);
}

void StatusBar::ShowPrompt(std::optional<std::string> prompt)
{
    m_prompt = std::move(prompt);
    if (!m_panes.empty())
        Refresh(kMessagePane);
}

void StatusBar::Refresh(int index)
{
    Pane& pane = m_panes[index];
    const std::string own = pane.enabled ? pane.text : std::string();
    const std::string wanted = index == kMessagePane ? m_prompt.value_or(own) : own;
    if (std::exchange(pane.shown, wanted) != wanted)
        Send(SB_SETTEXTA, index, wanted.c_str());
}

RECT StatusBar::Layout(RECT area)
{
    if (!Handle())
        return area;
    // The control places itself along the bottom of its parent.
    Send(WM_SIZE);

    std::vector<int> rightEdges(m_panes.size());
    int edge = Width(area) - GetSystemMetrics(SM_CXVSCROLL);
    for (size_t index = m_panes.size(); index-- > 0; edge -= m_panes[index].width)
        rightEdges[index] = std::max(edge, 0);
    rightEdges.back() = -1;
    Send(SB_SETPARTS, rightEdges.size(), rightEdges.data());

    if (IsVisible())
        area.bottom -= Height(ScreenRect());
    return area;
}

void StatusBar::Update(CommandTarget& target)
{
    for (size_t index = 1; index < m_panes.size(); ++index) {
        Pane& pane = m_panes[index];
        CommandState state{pane.id};
        if (const LockKey* lock = LockKeyOf(pane.id))
            state.enabled = GetKeyState(lock->key) & 1;
        target.QueryCommand(state);
        pane.enabled = state.enabled;
        pane.text = state.text.value_or(pane.text);
        Refresh(index);
    }
}

} // namespace appfw
