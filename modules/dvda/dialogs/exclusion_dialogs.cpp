#include "modules/dvda/dialogs/exclusion_dialogs.h"

#include "modules/dvda/resource.h"
#include "modules/dvda/rows.h"
#include "orvex/directory_records.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace dvda {
namespace {

constexpr UINT kParts[] = {IDC_ITEM, IDC_GROUP, IDC_ORGANIZATION};

} // namespace

CAddPatternsDlg::CAddPatternsDlg(UINT templateId, UINT classList, UINT numbersRadio, UINT noSpacesRadio, size_t room)
    : CAddEntriesDlg(templateId, classList, IDC_APPLY_PATTERN, room), m_numbersRadio(numbersRadio),
      m_noSpacesRadio(noSpacesRadio)
{
    for (const UINT part : kParts)
        OnChange(part, [this] { EnableButtons(); });
    for (const UINT radio : {numbersRadio, noSpacesRadio})
        OnClick(radio, [this] { SetLevel(Level::Literal); });
}

void CAddPatternsDlg::OnInitDialog()
{
    for (const UINT part : kParts)
        Item<appfw::CEdit>(part).LimitText((part == IDC_ITEM ? VEV_ITEM_NAME_SIZE : VEV_NAME_PART_SIZE) - 1);
}

void CAddPatternsDlg::SetLevel(Level level)
{
    for (int place = std::size(kParts); const UINT part : kParts) {
        const bool isUsed = place-- <= static_cast<int>(level);
        EnableItem(part, isUsed);
        if (!isUsed)
            SetItemText(part, "");
    }
    if (level != Level::Literal) {
        SetChecked(m_numbersRadio, false);
        SetChecked(m_noSpacesRadio, false);
    }
    EnableButtons();
}

void CAddPatternsDlg::ClearParts() const
{
    for (const UINT part : kParts)
        SetItemText(part, "");
}

std::optional<std::string> CAddPatternsDlg::ComposedText() const
{
    if (IsChecked(m_numbersRadio))
        return kHasNumbers;
    if (IsChecked(m_noSpacesRadio))
        return kNoSpaces;
    std::vector<std::string> parts;
    for (const UINT part : kParts) {
        if (Item(part).IsEnabled())
            parts.emplace_back(base::Trim(GetItemText(part)));
    }
    if (parts.empty() || std::ranges::any_of(parts, &std::string::empty))
        return std::nullopt;
    return base::Join(parts, "@");
}

UINT CAddPatternsDlg::FirstField() const
{
    return *std::ranges::find_if(kParts, [this](UINT part) { return Item(part).IsEnabled(); });
}

CAddExclusionsDlg::CAddExclusionsDlg(size_t room)
    : CAddPatternsDlg(IDD_ADD_EXCLUSIONS, IDC_CLASS, IDC_EXCLUDE_NUMBERS, IDC_EXCLUDE_NO_SPACES, room)
{
    OnClick(IDC_ITEM_LEVEL, [this] { ChooseLevel(Level::Item); });
    OnClick(IDC_GROUP_LEVEL, [this] { ChooseLevel(Level::Group); });
    OnClick(IDC_ORGANIZATION_LEVEL, [this] { ChooseLevel(Level::Organization); });
    OnClick(IDC_NORMAL_PATTERN, &CAddExclusionsDlg::Reset);
}

void CAddExclusionsDlg::OnInitDialog()
{
    CAddPatternsDlg::OnInitDialog();
    OfferAllClasses();
    Classes().Select(0);
    Reset();
}

void CAddExclusionsDlg::Reset()
{
    ClearParts();
    ChooseLevel(Level::Item);
}

void CAddExclusionsDlg::ChooseLevel(Level level)
{
    SetChecked(IDC_ITEM_LEVEL, level == Level::Item);
    SetChecked(IDC_GROUP_LEVEL, level == Level::Group);
    SetChecked(IDC_ORGANIZATION_LEVEL, level == Level::Organization);
    SetChecked(IDC_NORMAL_PATTERN);
    EnableItems({IDC_NORMAL_PATTERN, IDC_EXCLUDE_NUMBERS, IDC_EXCLUDE_NO_SPACES}, level == Level::Item);
    SetLevel(level);
}

CAddExceptionsDlg::CAddExceptionsDlg(size_t room, std::vector<CDvdaPatternEntry> exclusions)
    : CAddPatternsDlg(IDD_ADD_EXCEPTIONS, IDC_EXCEPTION_CLASS, IDC_EXCEPT_NUMBERS, IDC_EXCEPT_NO_SPACES, room),
      m_exclusions(std::move(exclusions))
{
    OnSelection(*this, IDC_CHOSEN_EXCLUSION, [this](bool) { ChooseExclusion(); });
    // Clicking the chosen row again, or Space there, is the way back from a literal pattern.
    OnNotify(IDC_CHOSEN_EXCLUSION, NM_CLICK, &CAddExceptionsDlg::ChooseExclusion);
    OnNotify(IDC_CHOSEN_EXCLUSION, NM_RCLICK, &CAddExceptionsDlg::ChooseExclusion);
    OnNotify<NMLVKEYDOWN>(IDC_CHOSEN_EXCLUSION, LVN_KEYDOWN, [this](const NMLVKEYDOWN& key) {
        if (key.wVKey == VK_SPACE)
            ChooseExclusion();
    });
}

void CAddExceptionsDlg::OnInitDialog()
{
    CAddPatternsDlg::OnInitDialog();
    const auto list = Item<appfw::CListCtrl>(IDC_CHOSEN_EXCLUSION);
    SetColumns(list, {{IDS_CLASS_COLUMN}, {IDS_PATTERN_COLUMN, 2}});
    ShowRows(list, m_exclusions);
    list.Select(0);
}

void CAddExceptionsDlg::Reset()
{
    ClearParts();
    SetLevel(m_level);
    // A radio button gives up its tab stop with its mark, and either may be disabled.
    for (const UINT radio : {IDC_EXCEPT_NUMBERS, IDC_EXCEPT_NO_SPACES})
        Item(radio).ChangeStyle(0, WS_TABSTOP);
}

void CAddExceptionsDlg::ChooseExclusion()
{
    const int row = Item<appfw::CListCtrl>(IDC_CHOSEN_EXCLUSION).SelectedRow();
    if (row < 0)
        return;
    const auto& [nameClass, pattern] = m_exclusions[row];
    Classes().Clear();
    OfferClass(NameClass::All);
    if (nameClass != NameClass::All)
        OfferClass(nameClass);

    const auto separators = std::ranges::count(pattern, '@');
    const bool isOfItems = separators > 1 || pattern == kHasNumbers || pattern == kNoSpaces;
    m_level = isOfItems ? Level::Item : separators == 1 ? Level::Group : Level::Organization;
    EnableItem(IDC_EXCEPT_NUMBERS, isOfItems && pattern != kHasNumbers);
    EnableItem(IDC_EXCEPT_NO_SPACES, isOfItems && pattern != kNoSpaces);
    Reset();
}

} // namespace dvda
