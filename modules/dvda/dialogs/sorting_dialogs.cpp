#include "modules/dvda/dialogs/sorting_dialogs.h"

#include "modules/dvda/resource.h"
#include "platform/base/strings.h"

namespace dvda {
namespace {

constexpr std::pair<UINT, const char*> kSortKeyRadios[] = {
    {IDC_FIRST_FORWARD, "1F"}, {IDC_SECOND_FORWARD, "2F"}, {IDC_THIRD_FORWARD, "3F"},
    {IDC_FIRST_BACK, "1B"},    {IDC_SECOND_BACK, "2B"},    {IDC_THIRD_BACK, "3B"},
};

} // namespace

CAddSortKeywordDlg::CAddSortKeywordDlg() : CAddEntriesDlg(IDD_ADD_SORT_KEYWORD, IDC_CLASS, IDC_APPLY_SORT_KEY)
{
    for (const auto& [radio, key] : kSortKeyRadios)
        OnClick(radio, [this] { EnableButtons(); });
}

void CAddSortKeywordDlg::OnInitDialog()
{
    OfferAllClasses();
    EnableButtons();
}

std::optional<std::string> CAddSortKeywordDlg::ComposedText() const
{
    for (const auto& [radio, key] : kSortKeyRadios) {
        if (IsChecked(radio))
            return key;
    }
    return std::nullopt;
}

void CAddSortKeywordDlg::Reset()
{
    for (const auto& [radio, key] : kSortKeyRadios)
        SetChecked(radio, false);
    // A radio button gives up its tab stop with its mark, and these have no mnemonics.
    Item(IDC_FIRST_FORWARD).ChangeStyle(0, WS_TABSTOP);
}

CAddIgnoreFieldDlg::CAddIgnoreFieldDlg() : CAddEntriesDlg(IDD_ADD_IGNORE_FIELD, IDC_CLASS, IDC_APPLY_IGNORE_FIELD)
{
    OnChange(IDC_IGNORED_TEXT, [this] { EnableButtons(); });
}

void CAddIgnoreFieldDlg::OnInitDialog()
{
    OfferAllClasses();
    EnableButtons();
}

std::optional<std::string> CAddIgnoreFieldDlg::ComposedText() const
{
    const std::string text(base::Trim(GetItemText(IDC_IGNORED_TEXT)));
    return text.empty() ? std::nullopt : std::optional(text);
}

void CAddIgnoreFieldDlg::Reset()
{
    SetItemText(IDC_IGNORED_TEXT, "");
}

UINT CAddIgnoreFieldDlg::FirstField() const
{
    return IDC_IGNORED_TEXT;
}

} // namespace dvda
