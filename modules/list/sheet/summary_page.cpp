#include "modules/list/sheet/summary_page.h"

#include "lib/wire/outcome.h"
#include "modules/list/resource.h"
#include "modules/list/sheet/name_entry.h"
#include "orvex/workstation.h"
#include "platform/base/fixed_string.h"
#include "platform/base/strings.h"

#include <ranges>

namespace list {
namespace {

/// Older servers keep no contact.
constexpr int32_t kContactRevision = 60000;

/// Makes a name that the directory refuses out of one in which a whole part is a wildcard.
std::string WithoutTemplates(const std::string& name)
{
    std::vector<std::string> parts;
    for (const std::string_view part : base::Split(name, '@'))
        parts.emplace_back(part == "*" ? "@" : part);
    return base::Join(parts, "@");
}

} // namespace

CListSummaryPage::CListSummaryPage(CListDoc& document)
    : CCountedPage(IDD_SUMMARY), m_document(document), m_list(document.List()), m_members(document)
{
    ModifiedBy({IDC_DESCRIPTION, IDC_CONTACT});
    for (const UINT id : {IDC_DESCRIPTION, IDC_CONTACT, IDC_NEW_MEMBER})
        OnControl(id, EN_SETFOCUS, [this](UINT edit) { Item<appfw::CEdit>(edit).SelectAll(); });
    OnChange(IDC_NEW_MEMBER, &CListSummaryPage::EnableButtons);
    OnNotify(IDC_MEMBERS, LVN_ITEMCHANGED, &CListSummaryPage::EnableButtons);
    OnNotify(IDC_MEMBERS, NM_CLICK, &CListSummaryPage::UpdateControls);
    OnClick(IDC_ADD_MEMBER, &CListSummaryPage::Add);
    OnClick(IDC_REMOVE_MEMBER, &CListSummaryPage::Remove);
    EnterPresses(IDC_NEW_MEMBER, IDC_ADD_MEMBER);
    OnClick(IDC_BROWSE_MEMBER, [this] { BrowseInto(*this, IDC_NEW_MEMBER); });
}

void CListSummaryPage::DoDataExchange(appfw::DataExchange& data)
{
    data.Text(IDC_DESCRIPTION, m_description, modules::kLongestDescription);
    data.Text(IDC_CONTACT, m_contact, modules::kLongestName);
}

void CListSummaryPage::OnInitDialog()
{
    const appfw::WaitCursor wait;
    base::FixedString<VEV_NAME_SIZE> user;
    VevGetUserName(user.data());
    m_userName = user.View();
    m_description = m_list.Description();
    m_contact = m_list.ListContact();
    WriteControls();
    Item<appfw::CEdit>(IDC_NEW_MEMBER).LimitText(modules::kLongestName);

    m_members.Read();
    List().AddColumn(IDS_NAME_HEADING);
    FillMembers();
    UpdateControls();
    // For whoever may only join or leave, their own entry is always selected. An Enter that is meant for OK must not
    // remove it.
    if (!MayEditAll())
        return;
    EnterPresses(IDC_MEMBERS, IDC_REMOVE_MEMBER);
    // Posted, since the sheet is about to focus the first control.
    Sheet().Post(WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(Item(IDC_NEW_MEMBER).Handle()), TRUE);
}

appfw::CListCtrl CListSummaryPage::List() const
{
    return Item<appfw::CListCtrl>(IDC_MEMBERS);
}

void CListSummaryPage::FillMembers() const
{
    const auto list = List();
    list.Send(WM_SETREDRAW, FALSE);
    list.Clear();
    for (const dirvale::ListMember& member : m_members.Entries())
        list.AddRow({member.name});
    list.Send(WM_SETREDRAW, TRUE);
    list.SetColumnWidth(0,
                        appfw::Width(list.Bounds()) - GetSystemMetrics(SM_CXVSCROLL) - 2 * GetSystemMetrics(SM_CXEDGE));
}

void CListSummaryPage::UpdateControls()
{
    const bool all = MayEditAll();
    EnableItems({IDC_DESCRIPTION, IDC_NEW_MEMBER, IDC_BROWSE_MEMBER}, all);
    EnableItem(IDC_CONTACT, all && (!m_contact.empty() || m_list.ServerRevision() >= kContactRevision));
    if (!all && m_list.ListIsSelfModifying()) {
        // All that such a user can do is join or leave.
        const int own = FindSelfEntry();
        SetItemText(IDC_NEW_MEMBER, own < 0 ? m_userName : "");
        List().Select(own);
    }
    EnableButtons();
}

void CListSummaryPage::EnableButtons() const
{
    const bool mayAdd = !GetItemText(IDC_NEW_MEMBER).empty();
    const bool mayRemove =
        MayEditAll() ? List().Send(LVM_GETSELECTEDCOUNT) > 0 : m_list.ListIsSelfModifying() && FindSelfEntry() >= 0;
    EnableItem(IDC_ADD_MEMBER, mayAdd);
    EnableItem(IDC_REMOVE_MEMBER, mayRemove);
}

std::optional<dirvale::ListMember> CListSummaryPage::TypedMember() const
{
    // A mail address may carry a remark for its gateway: "Gateway@Mail@Acme[ann]".
    const std::string typed(base::Trim(GetItemText(IDC_NEW_MEMBER)));
    const bool mayHaveRemark = m_list.AllowRemNames() && typed.ends_with(']');
    const size_t remark = std::min(mayHaveRemark ? typed.find('[') : typed.npos, typed.size());

    const auto name = m_document.CompleteName(typed.substr(0, remark));
    if (!name) {
        appfw::ShowMessage(IDS_INVALID_NAME);
        return std::nullopt;
    }
    auto member = m_document.LookUp(m_list.AllowTemplates() ? *name : WithoutTemplates(*name));
    if (member)
        member->name += typed.substr(remark);
    return member;
}

void CListSummaryPage::Add()
{
    if (const auto member = TypedMember()) {
        if (m_members.Find(member->name) >= 0) {
            appfw::ShowMessage(IDS_ALREADY_LISTED);
        } else {
            m_members.Add(*member);
            List().EnsureVisible(List().AddRow({member->name}));
            SetModified();
        }
        SetItemText(IDC_NEW_MEMBER, "");
        UpdateControls();
    }
    if (MayEditAll())
        Item(IDC_NEW_MEMBER).Focus();
}

void CListSummaryPage::Remove()
{
    if (!MayEditAll()) {
        if (FindSelfEntry() < 0) {
            appfw::ShowMessage(appfw::FormatText(IDS_NOT_A_MEMBER, m_userName));
            return;
        }
        List().Select(FindSelfEntry());
    }
    List().Focus();
    std::vector<int> rows = List().SelectedRows();
    int removed = 0;
    while (removed < std::ssize(rows) && m_members.Remove(rows[removed] - removed))
        ++removed;
    rows.resize(removed);
    if (removed > 0)
        SetModified();
    RemoveRows(rows);
    UpdateControls();
}

/// All at once, since drawing the list and following its notices after each row takes a minute for a thousand.
void CListSummaryPage::RemoveRows(const std::vector<int>& rows)
{
    const NoticeLock quiet(*this);
    const auto list = List();
    list.Send(WM_SETREDRAW, FALSE);
    for (const int row : rows | std::views::reverse)
        list.RemoveRow(row);
    list.Send(WM_SETREDRAW, TRUE);
}

bool CListSummaryPage::Save()
{
    const bool described = SaveDescription(), contactSaved = SaveContact();
    // A name that could not be looked up in an outage stays for the next try.
    if (contactSaved || !wire::IsOutage(m_document.Name().ObjectErrorCode()))
        m_contact = m_list.ListContact();
    WriteControls();
    UpdateControls();
    if (!contactSaved)
        Item(IDC_CONTACT).Focus();
    return described && contactSaved;
}

bool CListSummaryPage::StoreMembers()
{
    if (m_members.Store(m_userName))
        return true;
    FillMembers();
    UpdateControls();
    return false;
}

bool CListSummaryPage::SaveDescription()
{
    if (m_description == m_list.Description())
        return true;
    m_list.SetDescription(m_description);
    return Succeeded(m_list);
}

bool CListSummaryPage::SaveContact()
{
    if (m_contact == m_list.ListContact())
        return true;
    std::string contact;
    if (!base::Trim(m_contact).empty()) {
        const auto name = m_document.CompleteName(m_contact);
        const auto found = name ? m_document.LookUp(*name) : dirvale::ListMember();
        if (!found)
            return false;
        if (found->type != dirvale::kUser && found->type != dirvale::kList && found->type != dirvale::kNickname) {
            appfw::ShowMessage(IDS_INVALID_NAME);
            return false;
        }
        contact = found->name;
    }
    m_list.SetListContact(contact);
    return Succeeded(m_list);
}

} // namespace list
