// Narrows the browse list by conditions on attributes. Each change shows in the list at once.
#include "client/support/library/dialog_height.h"
#include "client/support/library/dialogs/attribute_dialog.h"
#include "client/support/library/dialogs/condition_list.h"
#include "orvex/client_support.h"

#include <algorithm>

namespace support {
namespace {

class AttributeQueryDialog : public AttributeDialog, private ConditionList {
public:
    using AttributeDialog::AttributeDialog;

private:
    void OnInit() override
    {
        // It covers the browse dialog's buttons and leaves its list in sight.
        constexpr int kButtonMargins = 15;
        const RECT button = FrameOf(Item(IDOK));
        PositionDialogRight(Window(), button.right - button.left + kButtonMargins);
        SetPropA(Window(), kConditionListProperty, static_cast<ConditionList*>(this));

        m_saved = BrowseList().CurrentQuery().value_or(Query());
        if (!OfferCollections())
            return;
        for (const Condition& condition : m_saved.conditions)
            m_conditions.push_back({condition, NameOf(condition.attribute)});
        ShowConditions(0);
    }

    void OnCommand(int id, int notification) override
    {
        const bool isDoubleClick = notification == LBN_DBLCLK;
        if (id == IDC_ADD_CONDITION || (id == IDC_ATTRIBUTES && isDoubleClick))
            AddCondition();
        else if (id == IDC_SHOW_CONDITION || (id == IDC_CONDITIONS && isDoubleClick))
            ShowCondition();
        else if (id == IDC_REMOVE_CONDITION)
            RemoveCondition();
        else if (id == IDC_FOUND)
            OnFoundList(notification);
        else if (id == IDOK)
            Confirm();
        else if (id == IDCANCEL)
            Cancel();
        else
            AttributeDialog::OnCommand(id, notification);
    }

    std::optional<LRESULT> OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message == WM_DESTROY)
            RemovePropA(Window(), kConditionListProperty);
        return AttributeDialog::OnMessage(message, wParam, lParam);
    }

    /// For a template that has a list of its own.
    void OnFoundList(int notification)
    {
        if (notification != DLN_DBLCLK)
            FollowFoundList(notification);
        else if (IsMultipleSelection())
            ChooseEntry();
        else
            Confirm();
    }

    std::optional<NamedCondition> Edited() const override
    {
        if (m_edited)
            return m_conditions.at(*m_edited);
        const auto attribute = SelectedAttribute();
        return attribute ? std::optional(NamedCondition{{.attribute = attribute->id}, attribute->name}) : std::nullopt;
    }

    bool Store(const NamedCondition& edited) override
    {
        const size_t index = m_edited ? *m_edited : IndexOf(edited.condition.attribute);
        if (index >= VEV_DVDA_MAX_CRITERIA)
            return false;
        m_conditions.resize(std::max(m_conditions.size(), index + 1));
        m_conditions[index] = edited;
        ShowConditions(index);
        return true;
    }

    /// One past the last when there is no condition on it.
    size_t IndexOf(const VEV_ATTR_ID& attribute) const
    {
        const auto isOnIt = [&](const NamedCondition& one) {
            return SameAttribute(one.condition.attribute, attribute);
        };
        return std::ranges::find_if(m_conditions, isOnIt) - m_conditions.begin();
    }

    void ShowConditions(int selected) const
    {
        std::vector<std::string> names;
        for (const NamedCondition& condition : m_conditions)
            names.push_back(condition.attributeName);
        ListBoxAt(IDC_CONDITIONS).Fill(names);
        ListBoxAt(IDC_CONDITIONS).Select(selected);
        Enable({IDC_SHOW_CONDITION, IDC_REMOVE_CONDITION}, !names.empty());
    }

    void AddCondition()
    {
        const auto attribute = RequireAttribute();
        if (!attribute)
            return;
        if (m_conditions.size() >= VEV_DVDA_MAX_CRITERIA)
            Tell("Not able to add query \n\nMaximum of 5 Queries", "Add Query");
        else if (IndexOf(attribute->id) < m_conditions.size())
            Tell("Query already exists on : " + attribute->name + "(Same attribute)", "Duplicate Query");
        else
            Edit(std::nullopt);
    }

    void ShowCondition()
    {
        if (const auto index = RequireCondition("Show Query"))
            Edit(index);
    }

    void RemoveCondition()
    {
        const auto index = RequireCondition("Remove");
        if (!index ||
            Tell("Removing Query on : " + m_conditions.at(*index).attributeName, "Remove", MB_OKCANCEL) != IDOK)
            return;
        m_conditions.erase(m_conditions.begin() + *index);
        ShowConditions(std::min<int>(*index, m_conditions.size() - 1));
        Apply();
    }

    std::optional<int> RequireCondition(const char* caption) const
    {
        const auto index = ListBoxAt(IDC_CONDITIONS).Selection();
        if (!index)
            Tell("Must select entry from \n\n Attributes to Query with:", caption);
        return index;
    }

    void Edit(std::optional<int> index)
    {
        m_edited = index;
        const int result = RunTemplate("AttrSrchDlg", Window(), AttrSearchDlgProc, BrowseList().Window());
        m_edited.reset();
        if (result == TRUE)
            Apply();
    }

    void Apply() const
    {
        Query query{m_saved.pattern};
        for (const NamedCondition& named : m_conditions)
            query.conditions.push_back(named.condition);
        BrowseList().SetQuery(query);
    }

    void Confirm() const
    {
        Apply();
        End(TRUE);
    }

    void Cancel() const
    {
        BrowseList().SetQuery(m_saved);
        BrowseList().Activate();
        End(FALSE);
    }

    /// The browse list's query when the dialog opened.
    Query m_saved;
    std::vector<NamedCondition> m_conditions;
    /// Which of them the search dialog is open on; nothing for a new one.
    std::optional<int> m_edited;
};

} // namespace
} // namespace support

INT_PTR CALLBACK AttrFindDlgProc(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam)
{
    return base::PlainDialog::Host<support::AttributeQueryDialog, HWND>(dialog, message, wParam, lParam);
}
