// The dialog that chooses one name, or several.
#include "client/support/library/dialogs/assistance_dialog.h"
#include "client/support/library/dialogs/search_patterns.h"
#include "client/support/library/edition.h"
#include "orvex/client_common.h"
#include "orvex/client_support.h"
#include "platform/base/library.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace support {
namespace {

// Pairs a bit of the caller's mask with the category number that the list takes.
struct CategoryFlag {
    WORD flag;
    int category;
};

/// In the order in which they are offered.
constexpr CategoryFlag kCategories[] = {
    {VEV_BROWSE_FILE_SERVICES, VEV_DVDA_FILE_SERVICES},
    {VEV_BROWSE_PRINT_SERVICES, VEV_DVDA_PRINT_SERVICES},
    {VEV_BROWSE_ALL_SERVICES, VEV_DVDA_ALL_SERVICES},
    {VEV_BROWSE_USERS, VEV_DVDA_USERS},
    {VEV_BROWSE_LISTS, VEV_DVDA_LISTS},
    {VEV_BROWSE_NICKNAMES, VEV_DVDA_NICKNAMES},
};

// Handed to the list as what it returns with its entries, so that ShowDescription can read the
// text from the entry at the caret.
constexpr VEV_DVDA_ATTR_LIST kDescriptions{
    .maxReplySize = 5000, .maxValueSize = VEV_DESCRIPTION_SIZE, .count = 1, .attributes = {kDescriptionAttribute}};

constexpr std::string_view kLineEnd = "\r\n";

/// As many of the names as there is room for.
std::string JoinNames(const std::vector<std::string>& names, size_t room)
{
    // Room is kept for the longest directory name even when the next one is shorter, and the first
    // name without enough room ends the list. The test lets a name in only if at least one byte is
    // left over, which serves the terminator and keeps the unsigned subtraction from wrapping.
    constexpr size_t kLongestLine = VEV_NAME_SIZE - 1 + kLineEnd.size();
    std::string text;
    for (const std::string& name : names) {
        // A typed name can be longer than any in the directory.
        if (room - text.size() <= std::max(kLongestLine, name.size() + kLineEnd.size()))
            break;
        text.append(name).append(kLineEnd);
    }
    // Drops the last line end: "A\r\nB\r\n" has it at 4 and gives "A\r\nB". With no names nothing
    // is found, and the whole, empty text is returned.
    return text.substr(0, text.rfind(kLineEnd));
}

// Results go back through the caller's record: the names into its buffer, and whether they were
// chosen into its flag. The dialog's own result is 0 for OK and Cancel alike, so only that flag
// tells them apart.
class BrowseDialog : public AssistanceDialog {
public:
    // Keeps a reference, so the pointer must not be null and the record must outlive the dialog.
    explicit BrowseDialog(VEV_BROWSE_RECORD* record) : m_record(*record) {}

private:
    void OnInit() override
    {
        SetPropA(Window(), kBrowseRecordProperty, &m_record);
        if (m_record.title)
            SetWindowTextA(Window(), m_record.title);
        if (m_record.multiple)
            ShowChosenNames();
        Send(IDC_ENTRY, CB_LIMITTEXT, VEV_BROWSE_NAME_SIZE - 1);

        const ListControl list = FoundList();
        list.SetSession(m_record.session);
        // The list gets its session, category, pattern and returned attributes before Activate,
        // and its mode is read only after that.
        OfferCategories();
        ComboBoxAt(IDC_ENTRY).Fill(ReadSearchPatterns());
        // Fill has just selected the first pattern, which is now the text of the combo box and so
        // becomes the first search.
        SearchFor(Text(IDC_ENTRY));
        list.SetReturned(kDescriptions);
        list.Activate();
        Enable({IDC_ATTRIBUTE_INFO, IDC_ATTRIBUTE_QUERY}, list.Mode() != DL_MODE_NAMES);
    }

    void OnCommand(int id, int notification) override
    {
        switch (id) {
        case IDC_ENTRY:
            // While this notification is handled, the edit field still holds the old text, so the
            // pattern is read from the selected line instead.
            if (const auto pattern = ComboBoxAt(id).Selection(); pattern && notification == CBN_SELCHANGE)
                SearchFor(ComboBoxAt(id).Line(*pattern));
            return;
        case IDC_CATEGORY:
            if (notification == CBN_SELCHANGE)
                UseSelectedCategory();
            return;
        case IDC_FOUND:
            return OnFoundList(notification);
        case IDC_CHOSEN:
            if (notification == LBN_DBLCLK)
                RemoveChosenName();
            return;
        case IDC_CHOOSE:
            return ChooseEntry();
        case IDC_UNCHOOSE:
            return RemoveChosenName();
        case IDC_SUBSET:
            // The subset dialog sets the list's query itself and may have rewritten the patterns,
            // so after its OK only the combo box has to catch up.
            if (RunTemplate("SubsetDlg", Window(), SubsetDlgProc, Item(IDC_FOUND)) == TRUE)
                RefillPatterns();
            return;
        case IDC_ATTRIBUTE_INFO:
            RunAttributeDialog("AttrInfoDlg", AttrInfoDlgProc);
            return;
        case IDC_ATTRIBUTE_QUERY:
            return QueryByAttributes();
        case IDC_BROWSE_HELP:
            return ShowAssistanceHelp(Window(), AssistanceTopic::Browsing);
        case IDOK:
            return Confirm();
        case IDCANCEL:
            return Close();
        }
    }

    std::optional<LRESULT> OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        // A window has to remove its properties before it is gone. The message still goes on to
        // the base class.
        if (message == WM_DESTROY)
            RemovePropA(Window(), kBrowseRecordProperty);
        return AssistanceDialog::OnMessage(message, wParam, lParam);
    }

    void ShowChosenNames() const
    {
        if (m_record.chosenLabel)
            SetText(IDC_CHOSEN_LABEL, m_record.chosenLabel);
        // Works on a copy and takes "\r", "\n" or both as the end of a name. "A\r\nB" becomes
        // "A\n\nB", which splits into "A", an empty piece that is skipped, and "B".
        std::string names(base::TextIn(NameBuffer(m_record)));
        std::ranges::replace(names, '\r', '\n');
        for (const std::string_view name : base::Split(names, '\n')) {
            if (!name.empty())
                ListBoxAt(IDC_CHOSEN).Insert(std::string(name));
        }
    }

    void RemoveChosenName() const
    {
        const StringList chosen = ListBoxAt(IDC_CHOSEN);
        if (const auto index = chosen.Selection()) {
            chosen.Delete(*index);
            // The selection stays at the same place, or moves up when the last line went: of three
            // lines, deleting index 2 leaves two, and 1 is selected. Deleting the only line gives
            // -1, which selects nothing.
            chosen.Select(std::min(*index, chosen.Count() - 1));
        }
    }

    // A line and its category are added together, so the index of a line in the combo box is also
    // its index in m_categories. The names in the resources have to be numbered by category from
    // IDS_FIRST_CATEGORY on.
    void OfferCategories()
    {
        std::vector<std::string> names;
        for (const auto& [flag, category] : kCategories) {
            if (m_record.categories & flag) {
                m_categories.push_back(category);
                names.push_back(base::LoadText(Resources(), IDS_FIRST_CATEGORY + category));
            }
        }
        ComboBoxAt(IDC_CATEGORY).Fill(names);
        UseSelectedCategory();
    }

    void UseSelectedCategory() const
    {
        if (const auto index = ComboBoxAt(IDC_CATEGORY).Selection()) {
            // The description shown belongs to an entry of the previous category.
            SetText(IDC_DESCRIPTION, "");
            FoundList().SetCategory(m_categories.at(*index));
        }
    }

    /// False when the text is no pattern.
    bool SearchFor(const std::string& text) const
    {
        // Confirm relies on this answer to tell a search from a finished name. A pattern gives
        // true even when the list has no query to change.
        if (!IsDvNamePattern(text.c_str()))
            return false;
        if (auto query = FoundList().CurrentQuery()) {
            SetText(IDC_DESCRIPTION, "");
            // Only the pattern changes; the conditions of the current query stay in force.
            query->pattern = text;
            FoundList().SetQuery(*query);
        }
        return true;
    }

    void RefillPatterns() const
    {
        ComboBoxAt(IDC_ENTRY).Fill(ReadSearchPatterns());
        // The list need not be showing the first of them.
        if (const auto query = FoundList().CurrentQuery())
            SetText(IDC_ENTRY, query->pattern);
    }

    void OnFoundList(int notification)
    {
        FollowFoundList(notification);
        switch (notification) {
        case DLN_FAILED:
        case DLN_CARETCHANGE:
        case DLN_SETFOCUS:
            return ShowDescription();
        case DLN_DBLCLK:
            // With several names a double click adds one to the chosen, and with a single name it
            // finishes the dialog.
            return m_record.multiple ? ChooseEntry() : Confirm();
        }
    }

    /// A failure is told in its place: a message box would come back with every key.
    void ShowDescription() const
    {
        if (HasFailed()) {
            SetText(IDC_DESCRIPTION, base::LoadText(Resources(), IDS_ASSISTANCE_FAILED));
            SetDlgItemTextf(Window(), IDC_DESCRIPTION, FoundList().Status());
        } else {
            // Without a caret, or without a description on its entry, the field is cleared.
            SetText(IDC_DESCRIPTION, ShownDescription(FoundList().Caret().value_or(Entry()).description.value_or("")));
        }
    }

    int RunAttributeDialog(const char* name, DLGPROC procedure) const
    {
        // The buffer for the caller's result is about to carry a name to the other dialog, so it
        // must not count as a choice until Confirm fills it again.
        SetSelected(false);
        // Even without a caret, or the dialog would take whatever the caller left in the buffer for a name.
        base::CopyText(NameBuffer(m_record), FoundList().Caret().value_or(Entry()).name);
        return RunTemplate(name, Window(), procedure, Item(IDC_FOUND));
    }

    void QueryByAttributes() const
    {
        // Unless the query dialog ends with TRUE, the entry goes back to the list's current
        // pattern. After TRUE it takes the name at the caret.
        if (RunAttributeDialog("AttrFindDlg", AttrFindDlgProc) != TRUE)
            return RefillPatterns();
        ShowDescription();
        SetText(IDC_ENTRY, FoundList().Caret().value_or(Entry()).name);
    }

    void Confirm() const
    {
        const std::string entry = Text(IDC_ENTRY);
        // OK on a pattern starts a search and leaves the dialog open, also when several names can
        // be chosen.
        if (SearchFor(entry))
            return;
        const std::span<char> buffer = NameBuffer(m_record);
        // With several names only the chosen list counts, and the text in the entry field is
        // ignored.
        base::CopyText(buffer, m_record.multiple ? JoinNames(ListBoxAt(IDC_CHOSEN).Lines(), buffer.size()) : entry);
        SetSelected(true);
        Close();
    }

    void SetSelected(bool selected) const
    {
        // The caller may pass no flag.
        if (m_record.selected)
            *m_record.selected = selected;
    }

    void Close() const
    {
        // OK and Cancel both end here, so the help is closed either way.
        OrvexHelpQuit(Window(), "DVDA.HLP");
        End(0);
    }

    VEV_BROWSE_RECORD& m_record;
    /// Those of the combo box's lines.
    std::vector<int> m_categories;
};

} // namespace
} // namespace support

INT_PTR CALLBACK BrowseDlgProc(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam)
{
    return base::PlainDialog::Host<support::BrowseDialog, VEV_BROWSE_RECORD*>(dialog, message, wParam, lParam);
}

// Chooses a single name. No size is passed for the name, so its buffer must have the room that
// NameBuffer counts on for such a record.
WORD WINAPI VevDlgDvdaSelectNew(VEV_DVDA_SESSION session, HWND owner, WORD categories, const char* title, int* selected,
                                char* name)
{
    // Cleared first, so that the caller reads FALSE even if the dialog never opens.
    if (selected)
        *selected = FALSE;
    // Fields not named here are zero, so "multiple" is off and there is no label for chosen names.
    const VEV_BROWSE_RECORD record{
        .categories = categories, .title = title, .selected = selected, .names = name, .session = session};
    return support::RunTemplate("SingleSelDlg", owner, BrowseDlgProc, &record);
}
