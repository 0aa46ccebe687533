#include "installer/wizard/expanding_dialog.h"

#include "installer/resource.h"

namespace installer {

CExpandingDialog::CExpandingDialog(UINT templateId) : CSetupDialog(templateId)
{
    OnClick(IDC_MORE, &CExpandingDialog::Toggle);
}

void CExpandingDialog::OnInitDialog()
{
    m_fullBounds = ScreenRect();
    SetExpanded(false);
}

void CExpandingDialog::Toggle()
{
    SetExpanded(!m_expanded);
    std::string text = GetItemText(IDC_MORE);
    if (const size_t arrows = text.find(m_expanded ? ">>" : "<<"); arrows != text.npos)
        SetItemText(IDC_MORE, text.replace(arrows, 2, m_expanded ? "<<" : ">>"));
}

void CExpandingDialog::SetExpanded(bool expanded)
{
    m_expanded = expanded;
    const RECT divider = Item(IDC_DIVIDER).Bounds();
    RECT collapsed{0, 0, divider.right, divider.bottom};
    AdjustWindowRectEx(&collapsed, Style(), FALSE, GetWindowLongA(*this, GWL_EXSTYLE));
    const RECT& bounds = expanded ? m_fullBounds : collapsed;
    SetWindowPos(*this, nullptr, 0, 0, appfw::Width(bounds), appfw::Height(bounds),
                 SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);

    // The Tab key must not lead to what cannot be seen.
    for (HWND child = GetWindow(*this, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
        if (const RECT place = CWnd(child).Bounds(); place.right > divider.right || place.bottom > divider.bottom)
            CWnd(child).Enable(expanded);
    }
}

} // namespace installer
