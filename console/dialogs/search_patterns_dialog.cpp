#include "console/dialogs/search_patterns_dialog.h"

#include "console/reading/name_parts.h"
#include "orvex/types.h"

namespace console {

CSearchPatternsDlg::CSearchPatternsDlg(const CRootItem& root, HIMAGELIST largeImages)
    : CDialog(IDD_SEARCH_PATTERNS), m_root(root), m_picture(ImageList_GetIcon(largeImages, root.GetImage(), ILD_NORMAL))
{
    OnChange(IDC_PATTERNS, [this] { EnableButtonsFor(Patterns().GetText()); });
    OnSelect(IDC_PATTERNS, [this] { EnableButtonsFor(Patterns().SelectedText()); });
    OnClick(IDC_ADD_PATTERN, &CSearchPatternsDlg::Add);
    OnClick(IDC_REMOVE_PATTERN, &CSearchPatternsDlg::Remove);
    OnClick(IDC_PATTERNS_HELP, &CSearchPatternsDlg::ShowHelp);
}

void CSearchPatternsDlg::OnInitDialog()
{
    Item<appfw::CStatic>(IDC_ROOT_PICTURE).ShowIcon(m_picture.Get());
    Patterns().LimitText(VEV_NAME_SIZE - 1);
    for (const auto& pattern : m_root.GetChildList()) {
        if (pattern->GetName() != kWildcard)
            Patterns().Add(pattern->GetName());
    }
    EnableButtonsFor("");
    Patterns().Focus();
}

void CSearchPatternsDlg::EnableButtonsFor(const std::string& text)
{
    const bool listed = !text.empty() && Patterns().Find(text) >= 0;
    const bool isNew = !text.empty() && !listed && text != kWildcard;
    EnableItem(IDC_ADD_PATTERN, isNew);
    EnableItem(IDC_REMOVE_PATTERN, listed);
    // Enter after typing a pattern must not close the dialog without it.
    SetDefaultButton(isNew ? IDC_ADD_PATTERN : IDOK);
}

/// Done also adds what is still in the edit.
void CSearchPatternsDlg::OnOK()
{
    if (!Item(IDC_ADD_PATTERN).IsEnabled() || Add())
        CDialog::OnOK();
}

bool CSearchPatternsDlg::Add()
{
    const std::string text = Patterns().GetText();
    Patterns().Focus();
    if (!m_root.IsValidPattern(text)) {
        appfw::ShowMessage(IDS_INVALID_PATTERN);
        Patterns().Send(CB_SETEDITSEL, 0, MAKELPARAM(0, -1));
        return false;
    }
    Patterns().Add(text);
    m_lstAdded.push_back(text);
    Patterns().SetText("");
    EnableButtonsFor("");
    return true;
}

void CSearchPatternsDlg::Remove()
{
    const int line = Patterns().Find(Patterns().GetText());
    const std::string text = Patterns().Line(line);
    if (std::erase(m_lstAdded, text) == 0)
        m_lstRemoved.push_back(text);
    Patterns().Remove(line);
    Patterns().SetText("");
    Patterns().Focus();
    EnableButtonsFor("");
}

} // namespace console
