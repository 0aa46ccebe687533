// Narrows the browse list by name and description, and keeps the search patterns.
#include "client/support/library/dialogs/assistance_dialog.h"
#include "client/support/library/dialogs/search_patterns.h"
#include "client/support/library/edition.h"
#include "client/support/library/list_box/source.h"
#include "orvex/client_support.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace support {
namespace {

// Takes the first condition on the description. Without one the answer is "*", which is what the
// dialog then shows.
std::string DescriptionPattern(const Query& query)
{
    const auto found = std::ranges::find_if(query.conditions, [](const Condition& condition) {
        return SameAttribute(condition.attribute, kDescriptionAttribute);
    });
    return found == query.conditions.end() ? "*" : found->value;
}

// Changes to the patterns stay in the combo box until Confirm sets the query and stores them, so
// Cancel drops them all.
class SubsetDialog : public AssistanceDialog {
public:
    explicit SubsetDialog(HWND list) : m_list(list) {}

private:
    void OnInit() override
    {
        PositionDialog(Window());
        const auto query = m_list.CurrentQuery();
        if (!query)
            return End(FALSE);
        Patterns().Fill(ReadSearchPatterns());
        // The query's pattern need not be among the stored ones. Selecting -1 then also clears the
        // edit field, so its text has to be set afterwards.
        Patterns().Select(Patterns().Find(query->pattern).value_or(-1));
        Send(IDC_NAME_PATTERN, CB_LIMITTEXT, kLongestQueryText);
        SetText(IDC_NAME_PATTERN, query->pattern);
        LimitText(IDC_DESCRIPTION_PATTERN, m_list.Mode() == DL_MODE_NAMES ? kLongestNamesPattern : kLongestQueryText);
        SetText(IDC_DESCRIPTION_PATTERN, DescriptionPattern(*query));
        EnableButtons();
    }

    void OnCommand(int id, int notification) override
    {
        switch (id) {
        case IDC_NAME_PATTERN:
            // After typing, the edit field is up to date and can be compared with the lines. On a
            // new selection it still holds the old text, but the pattern is known to be listed, so
            // the states are given directly.
            if (notification == CBN_EDITCHANGE)
                EnableButtons();
            else if (notification == CBN_SELCHANGE)
                EnableButtons(false, true);
            return;
        case IDC_ADD_PATTERN:
            // Goes to the end of the list, and Insert answers with the index to select.
            Select(Patterns().Insert(Pattern()));
            // The button can no longer have the keyboard, and the next pattern typed is to take this one's place.
            Send(IDC_NAME_PATTERN, CB_SETEDITSEL, 0, MAKELPARAM(0, -1));
            return;
        case IDC_PATTERN_TO_TOP:
            // The stored line is moved and not the typed text, because the search ignores case:
            // typing "a*" moves "A*" as it stands.
            if (const auto pattern = TakePattern())
                Select(Patterns().Insert(*pattern, 0));
            return;
        case IDC_DELETE_PATTERN:
            if (TakePattern())
                Select(0);
            return;
        case IDC_BROWSE_HELP:
            return ShowAssistanceHelp(Window(), AssistanceTopic::Subset);
        case IDOK:
            return Confirm();
        case IDCANCEL:
            return End(FALSE);
        }
    }

    StringList Patterns() const { return ComboBoxAt(IDC_NAME_PATTERN); }

    /// As typed, but for the blank of a second Space after a button.
    std::string Pattern() const { return std::string(base::Trim(Text(IDC_NAME_PATTERN))); }

    /// Removes the line that equals the text.
    std::optional<std::string> TakePattern() const
    {
        // The text may match no line, and then nothing is removed and the callers leave the
        // selection alone.
        const auto index = Patterns().Find(Pattern());
        if (!index)
            return std::nullopt;
        const std::string pattern = Patterns().Line(*index);
        Patterns().Delete(*index);
        return pattern;
    }

    void Select(int index) const
    {
        Patterns().Select(index);
        EnableButtons();
    }

    // A new text can be added and a listed one moved or deleted, so the two groups of buttons are
    // never enabled together.
    void EnableButtons() const
    {
        const std::string text = Pattern();
        const bool isListed = Patterns().Find(text).has_value();
        EnableButtons(!text.empty() && !isListed, isListed);
    }

    void EnableButtons(bool canAdd, bool isListed) const
    {
        // The comma separates the stored patterns.
        Enable({IDC_ADD_PATTERN}, canAdd && Pattern().find(',') == std::string::npos);
        Enable({IDC_PATTERN_TO_TOP, IDC_DELETE_PATTERN}, isListed);
    }

    void Confirm() const
    {
        // Replaces the whole query, so any conditions on other attributes go and a single one on
        // the description remains.
        m_list.SetQuery({Pattern(), {{VEV_DVDA_MATCH_PATTERN, kDescriptionAttribute, Text(IDC_DESCRIPTION_PATTERN)}}});
        const std::vector<std::string> patterns = Patterns().Lines();
        // Nothing is written while the list equals the stored one, which includes the pattern that
        // stands in for an empty list. If all lines were deleted, an empty value is written, and
        // the next reading offers "*@*@*" again. A failed write is told but does not keep the
        // dialog open, since the query is already set.
        if (patterns != ReadSearchPatterns() && !WriteSearchPatterns(patterns))
            IDMessageBox(Resources(), Window(), IDS_NOT_SAVED, IDS_ASSISTANCE_CAPTION, MB_ICONHAND);
        End(TRUE);
    }

    // The list of the dialog that opened this one, whose query is read at the start and set on OK.
    ListControl m_list;
};

} // namespace
} // namespace support

INT_PTR CALLBACK SubsetDlgProc(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam)
{
    return base::PlainDialog::Host<support::SubsetDialog, HWND>(dialog, message, wParam, lParam);
}
