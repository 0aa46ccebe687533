// Edits one condition of an attribute query, and unfolds to list the values that the attribute takes.
#include "client/support/library/dialog_height.h"
#include "client/support/library/dialogs/assistance_dialog.h"
#include "client/support/library/dialogs/condition_list.h"
#include "orvex/client_support.h"

#include <utility>

namespace support {
namespace {

// Serves both as the limit of the entry field and as the length to which TypedValue cuts.
constexpr size_t kLongestValue = 59;

// Asks for a first page of ten values and throws them away, because only the status counts. Any
// status but VEV_OK reads as no index, whatever the cause.
bool IsIndexed(const Scope& scope, const VEV_DVDA_ATTR_LIST& attribute)
{
    constexpr uint16_t kValuesAsked = 10;
    VEV_DVDA_QUERY query = MakePageQuery(scope, VEV_DVDA_FIRST_PAGE, kValuesAsked);
    std::vector<Value> values;
    return RequestIndex(scope, query, attribute, values) == VEV_OK;
}

class AttributeSearchDialog : public AssistanceDialog {
public:
    explicit AttributeSearchDialog(HWND browseList) : m_browseList(browseList) {}

private:
    void OnInit() override
    {
        // The property holds a bare pointer, so the parent must have stored it as a ConditionList*
        // and not as a pointer to its own class. Without the property the result is null and the
        // dialog ends at once.
        m_conditions = static_cast<ConditionList*>(GetPropA(GetParent(Window()), kConditionListProperty));
        const auto edited = m_conditions ? m_conditions->Edited() : std::nullopt;
        if (!edited)
            return End(FALSE);
        m_edited = *edited;

        // Has to come before ShowValues folds the dialog, since this is the height to which it
        // later unfolds.
        m_fullHeight = HeightOf(Window());
        ShowValues(false);
        PositionDialog(Window());

        // A line's index is the number of its kind of match.
        ComboBoxAt(IDC_OPERATION).Fill({"Entry is Present", "Entry is Not Present", "Pattern Match", "Exact Match"});
        // Fill leaves the first line selected, so the condition's own match has to be selected
        // after it.
        ComboBoxAt(IDC_OPERATION).Select(m_edited.condition.match);
        SetText(IDC_CONDITION_ATTRIBUTE, m_edited.attributeName);
        LimitText(IDC_ENTRY, kLongestValue);
        SetText(IDC_ENTRY, m_edited.condition.value);
        // Without an index the button stays disabled, and ToggleValues, which would activate the
        // list, is not reached from it.
        Enable({IDC_EXPAND}, PrepareValues());
    }

    void OnCommand(int id, int notification) override
    {
        switch (id) {
        case IDC_EXPAND:
            return ToggleValues();
        case IDC_FOUND:
            // The double click still goes on to FollowFoundList after the entry has been chosen.
            if (notification == DLN_DBLCLK && IsMultipleSelection())
                ChooseEntry();
            return FollowFoundList(notification);
        case IDOK:
            return Confirm();
        case IDCANCEL:
            return End(FALSE);
        }
    }

    /// False when the service has no index of the attribute.
    bool PrepareValues() const
    {
        // Used twice: to test for the index, and as what the list of values is to return.
        const VEV_DVDA_ATTR_LIST attribute{
            .maxReplySize = 10000, .maxValueSize = 64, .count = 1, .attributes = {m_edited.condition.attribute}};
        const Scope scope = m_browseList.CurrentScope();
        // The list is set up only once the index has answered, with the same scope that was
        // tested.
        if (!IsIndexed(scope, attribute))
            return false;
        const ListControl values = FoundList();
        values.SetCategory(scope.category);
        values.SetSession(scope.session);
        values.SetMode(DL_MODE_INDEX);
        values.SetReturned(attribute);
        return true;
    }

    void ToggleValues()
    {
        // The exchange gives the old flag, so only the first unfolding loads the list and
        // positions it by the typed text. Folding and unfolding again leaves the list as the user
        // left it.
        if (!std::exchange(m_hasLoadedValues, true)) {
            FoundList().Activate();
            FoundList().SetPrefix(TypedValue());
        }
        ShowValues(!m_showsValues);
        if (m_showsValues)
            Focus(IDC_FOUND);
    }

    void ShowValues(bool shown)
    {
        m_showsValues = shown;
        // Folded, the dialog ends three frame heights past the depth of the button, which must
        // stay in view to unfold it again.
        SetHeight(Window(), shown ? m_fullHeight : DepthOf(Item(IDC_EXPAND)) + 3 * GetSystemMetrics(SM_CYFRAME));
        // Otherwise the keyboard would reach them below the dialog's edge.
        SetVisible({IDC_VALUES_LABEL, IDC_FOUND, IDC_PREFIX}, shown);

        // Both arrows have two characters, so the last two of the label are exchanged: "Values >>"
        // keeps its first seven and becomes "Values <<". The label in the template must therefore
        // end in two characters that can go.
        const std::string arrows = shown ? "<<" : ">>";
        const std::string label = Text(IDC_EXPAND);
        SetText(IDC_EXPAND, label.substr(0, label.size() - arrows.size()) + arrows);
    }

    // The limit of an edit field holds for typing only, and text that the program sets can be
    // longer, so the value is cut here as well.
    std::string TypedValue() const { return Text(IDC_ENTRY).substr(0, kLongestValue); }

    void Confirm()
    {
        m_edited.condition.match = ComboBoxAt(IDC_OPERATION).Selection().value_or(VEV_DVDA_MATCH_PATTERN);
        m_edited.condition.value = TypedValue();
        if (!m_conditions->Store(m_edited))
            Tell("Not able to add query \n\nMaximum of 5 Queries exceeded", "Add Query");
        End(TRUE);
    }

    ListControl m_browseList;
    // Not owned. Confirm uses it unchecked, because OnInit ends the dialog when it is null.
    ConditionList* m_conditions = nullptr;
    NamedCondition m_edited;
    int m_fullHeight = 0;
    bool m_showsValues = false;
    bool m_hasLoadedValues = false;
};

} // namespace
} // namespace support

INT_PTR CALLBACK AttrSearchDlgProc(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam)
{
    return base::PlainDialog::Host<support::AttributeSearchDialog, HWND>(dialog, message, wParam, lParam);
}
