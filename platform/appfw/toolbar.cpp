#include "platform/appfw/toolbar.h"

#include <algorithm>

namespace appfw {
namespace {

constexpr SIZE kButtonMargin{7, 6};
constexpr int kSeparatorSize = 8;

} // namespace

bool Toolbar::Create(HWND frame, UINT id, const Text& caption, SIZE imageSize)
{
    constexpr DWORD kStyle = WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | TBSTYLE_FLAT | TBSTYLE_TOOLTIPS | CCS_NORESIZE |
                             CCS_NODIVIDER | CCS_NOPARENTALIGN;
    if (!CWnd::Create(
            {.className = TOOLBARCLASSNAMEA, .text = caption.str(), .style = kStyle, .parent = frame, .id = id}))
        return false;
    // A floating toolbar's window is never the active one.
    const HWND tips = reinterpret_cast<HWND>(Send(TB_GETTOOLTIPS));
    SetWindowLongA(tips, GWL_STYLE, GetWindowLongA(tips, GWL_STYLE) | TTS_ALWAYSTIP);
    m_images = CImageList(imageSize.cx, imageSize.cy);
    Send(TB_BUTTONSTRUCTSIZE, sizeof(TBBUTTON));
    Send(TB_SETIMAGELIST, 0, m_images.Get());
    Send(TB_SETBUTTONSIZE, 0, MAKELPARAM(imageSize.cx + kButtonMargin.cx, imageSize.cy + kButtonMargin.cy));
    return static_cast<bool>(m_images);
}

bool Toolbar::AddButton(UINT command, HBITMAP image)
{
    const int index = image ? m_images.Add(image) : -1;
    const TBBUTTON button{.iBitmap = index < 0 ? I_IMAGENONE : index,
                          .idCommand = static_cast<int>(command),
                          .fsState = TBSTATE_ENABLED,
                          .fsStyle = BTNS_BUTTON,
                          .iString = -1};
    return Send(TB_ADDBUTTONSA, 1, &button);
}

void Toolbar::AddSeparator()
{
    const TBBUTTON separator{.iBitmap = kSeparatorSize, .fsStyle = BTNS_SEP};
    Send(TB_ADDBUTTONSA, 1, &separator);
}

TBBUTTON Toolbar::ButtonAt(int index) const
{
    TBBUTTON button{};
    Send(TB_GETBUTTON, index, &button);
    return button;
}

SIZE Toolbar::Arrange(bool vertical) const
{
    const LRESULT packed = Send(TB_GETBUTTONSIZE);
    const SIZE button{LOWORD(packed), HIWORD(packed)};
    LONG length = 0;
    for (int index = 0, count = ButtonCount(); index < count; ++index)
        length += ButtonAt(index).idCommand ? (vertical ? button.cy : button.cx) : kSeparatorSize;
    const SIZE size = vertical ? SIZE{button.cx, length} : SIZE{length, button.cy};

    // A column is a row that wraps after every button. Ending the wrapping leaves the breaks, so they go first.
    ChangeStyle(0, TBSTYLE_WRAPABLE);
    SetBounds({0, 0, size.cx + 1, size.cy});
    Send(TB_AUTOSIZE);
    if (!vertical)
        ChangeStyle(TBSTYLE_WRAPABLE, 0);
    return size;
}

SIZE Toolbar::Wrap(int width) const
{
    const SIZE column = Arrange(true);
    SetBounds({0, 0, std::max<int>(width, column.cx) + 1, column.cy});
    Send(TB_AUTOSIZE);
    RECT taken{0, 0, column.cx, 1};
    for (int index = 0, count = ButtonCount(); index < count; ++index) {
        if (RECT button; ButtonAt(index).idCommand && Send(TB_GETITEMRECT, index, &button))
            UnionRect(&taken, &taken, &button);
    }
    return {taken.right, taken.bottom};
}

void Toolbar::Update(CommandTarget& target) const
{
    for (int index = 0, count = ButtonCount(); index < count; ++index) {
        const TBBUTTON button = ButtonAt(index);
        if (!button.idCommand)
            continue;
        CommandState state{static_cast<UINT>(button.idCommand)};
        const bool enabled = target.QueryCommand(state) && state.enabled;
        const int wanted = (button.fsState & ~(TBSTATE_ENABLED | TBSTATE_CHECKED)) | (enabled ? TBSTATE_ENABLED : 0) |
                           (state.checked.value_or(false) ? TBSTATE_CHECKED : 0);
        if (wanted != button.fsState)
            Send(TB_SETSTATE, button.idCommand, wanted);
    }
}

} // namespace appfw
