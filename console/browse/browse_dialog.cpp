// The browse dialog's start and end, and the dialogs that it opens.
#include "console/browse/browse_dialog.h"

#include "console/browse/attributes/find_by_attribute.h"
#include "console/browse/attributes/view_attributes.h"
#include "console/browse/language.h"
#include "console/browse/system_menu.h"

#include <algorithm>

namespace browse {
namespace {

constexpr size_t kLongestSearchText = 32;
constexpr UINT kCategoryChosen = WM_APP;

class CRefineSearchDlg : public appfw::CDialog {
public:
    explicit CRefineSearchDlg(const SearchFilter& filter)
        : CDialog(IDD_REFINE_SEARCH),
          m_namePattern(filter.namePattern.empty() ? appfw::LoadText(IDS_ALL_NAMES) : filter.namePattern),
          m_descriptionPattern(filter.PatternOf(kDescription))
    {
    }

    void ApplyTo(SearchFilter& filter) const
    {
        if (!m_descriptionPattern.empty() && !filter.HasRoomFor(kDescription))
            filter.ResetFilter();
        filter.namePattern = m_namePattern;
        filter.AddCriterion(kDescription, m_descriptionPattern);
    }

private:
    void DoDataExchange(appfw::DataExchange& data) override
    {
        data.Text(IDC_NAME_PATTERN, m_namePattern, VEV_NAME_SIZE - 1);
        data.Text(IDC_DESCRIPTION_PATTERN, m_descriptionPattern, VEV_DESCRIPTION_SIZE);
    }

    std::string m_namePattern;
    std::string m_descriptionPattern;
};

class CBrowseAboutDlg : public appfw::CDialog {
public:
    explicit CBrowseAboutDlg(std::string server) : CDialog(IDD_ABOUT_BROWSER), m_server(std::move(server)) {}

private:
    void OnInitDialog() override { SetItemText(IDC_SERVER, appfw::FormatText(IDS_CONNECTED_TO, m_server)); }

    std::string m_server;
};

bool WantsToRetry(VEV_STATUS status)
{
    const UINT reason = status == VEV_TIMED_OUT ? IDS_BECAUSE_NOT_LOCATED : IDS_BECAUSE_OF_ERROR;
    const std::string question = appfw::LoadText(IDS_CANNOT_CONTINUE) + " " + appfw::FormatText(reason, status) + "  " +
                                 appfw::LoadText(IDS_RETRY);
    return appfw::ShowMessage(question, MB_YESNO | MB_ICONSTOP, IDS_CONNECT_CAPTION) == IDYES;
}

bool WantsToRelaxCriteria()
{
    return appfw::ShowMessage(IDS_TOO_RESTRICTIVE, MB_OKCANCEL, IDS_NO_MATCH_CAPTION) == IDOK;
}

} // namespace

CBrowseDlg::CBrowseDlg(CBrowseSettings settings, appfw::CStringList* names)
    : CDialog(IDD_BROWSE), m_settings(std::move(settings)), m_names(names),
      m_search(PRIMARYLANGID(Language().GetLanguageId()) == LANG_JAPANESE)
{
    m_filter.ResetNamePattern();
    OnSelect(IDC_LOOK_IN, [this] {
        // While the list is open, the arrow keys only seek the line that Enter is to choose.
        m_seeksCategory = m_lookIn.Send(CB_GETDROPPEDSTATE);
        if (!m_seeksCategory)
            ChangeCategory();
    });
    OnControl(IDC_LOOK_IN, CBN_CLOSEUP, [this] {
        if (std::exchange(m_seeksCategory, false))
            Post(kCategoryChosen);
    });
    OnMessage(kCategoryChosen, &CBrowseDlg::ChangeCategory);
    OnClick(IDC_REFINE_SEARCH, &CBrowseDlg::RefineSearch);
    OnClick(IDC_FIND_BY_ATTRIBUTE, &CBrowseDlg::FindByAttribute);
    OnClick(IDC_VIEW_ATTRIBUTES, &CBrowseDlg::ViewAttributes);
    OnControl(IDC_RESULTS, LBN_DBLCLK, &CBrowseDlg::OnOK);
    OnMessage(WM_DESTROY, [this] { OwningModule().ShowHelp(*this, HELP_QUIT); });
    BindPaging();
    BindSelection();
}

CBrowseDlg::~CBrowseDlg()
{
    // The window may never have been made, or have gone without a command.
    Conclude(IDCANCEL);
}

void CBrowseDlg::DoDataExchange(appfw::DataExchange& data)
{
    data.Control(IDC_SEARCH_FOR, m_searchFor);
    data.Control(IDC_LOOK_IN, m_lookIn);
    data.Control(IDC_RESULTS, m_results);
}

void CBrowseDlg::OnInitDialog()
{
    SetIcon(IDI_BROWSER);
    AddSystemCommand(*this, IDM_ABOUT, IDS_ABOUT_ITEM, [this] { ShowAbout(); });
    OfferCategories();
    EnableItem(IDC_VIEW_ATTRIBUTES, !(m_settings.flags & kNoViewAttributes));
    EnableItem(IDC_FIND_BY_ATTRIBUTE, !(m_settings.flags & kNoFindByAttribute));
    while (const VEV_STATUS status = Connect()) {
        if (!WantsToRetry(status)) {
            Conclude(IDCANCEL);
            return EndDialog(status);
        }
    }
    SetText(m_settings.title);
    m_searchFor.LimitText(kLongestSearchText);
    m_searchFor.Focus();
}

void CBrowseDlg::OfferCategories()
{
    for (const Category& category : kCategories) {
        if (m_settings.Offers(category.code))
            m_lookIn.Add(category.text, category.code);
    }
    m_lookIn.Select(std::max(m_lookIn.FindData(m_settings.StartCategory()), 0));
}

const Category& CBrowseDlg::CurrentCategory() const
{
    const int line = m_lookIn.Selection();
    return kCategories[line < 0 ? VEV_DVDA_USERS : m_lookIn.Data(line)];
}

VEV_STATUS CBrowseDlg::Connect()
{
    VEV_STATUS status = m_search.OpenDvdaSession();
    if (status == VEV_OK && (status = FetchPage({VEV_DVDA_FIRST_PAGE})) == VEV_OK)
        ShowPosition(m_search.StartPosition(), 0);
    return status;
}

void CBrowseDlg::OnOK()
{
    if (!m_names) {
        // Until then, the current name is not the one that was typed.
        if (const VEV_STATUS status = CatchUpWithTyping())
            return ShowServiceFailure(status);
        m_selectedName = CurrentName();
    }
    Conclude(IDOK);
    EndDialog(IDOK);
}

void CBrowseDlg::OnCancel()
{
    Conclude(IDCANCEL);
    EndDialog(IDCANCEL);
}

/// Only the first call counts.
void CBrowseDlg::Conclude(int code)
{
    if (std::exchange(m_concluded, true))
        return;
    m_search.EndDvdaSession();
    // The list need not outlive the callback, but the window does.
    if (appfw::CStringList* names = std::exchange(m_names, nullptr); names && code != IDOK)
        names->clear();
    if (m_settings.callback)
        m_settings.callback(m_settings.userData, code);
}

void CBrowseDlg::FocusSearchFor()
{
    const auto [start, end] = m_searchFor.Selection();
    m_searchFor.Focus();
    m_searchFor.Select(start, end);
}

/// False when the fetch failed.
bool CBrowseDlg::ShowFirstPage()
{
    // Should this fail, the names of another category or filter must not stay.
    m_search.ForgetPage();
    FillResults();
    const bool fetched = FetchPage({VEV_DVDA_FIRST_PAGE}) == VEV_OK;
    if (fetched)
        ShowPosition(0, 0);
    FocusSearchFor();
    return fetched;
}

void CBrowseDlg::ChangeCategory()
{
    m_filter.ResetNamePattern();
    ShowFirstPage();
}

void CBrowseDlg::RefineSearch()
{
    CatchUpWithTyping();
    do {
        if (CRefineSearchDlg dialog(m_filter); dialog.DoModal(*this) == IDOK)
            dialog.ApplyTo(m_filter);
        else
            m_filter.ResetFilter();
        if (!ShowFirstPage() || !m_search.Records().empty())
            return;
    } while (WantsToRelaxCriteria());
    m_filter.ResetNamePattern();
    ShowFirstPage();
}

void CBrowseDlg::FindByAttribute()
{
    CatchUpWithTyping();
    do {
        if (CFindByAttributeDlg(m_settings, CurrentCategory(), m_filter).DoModal(*this) == IDCANCEL)
            m_filter.ResetFilter();
        if (!ShowFirstPage() || !m_search.Records().empty())
            return;
        m_filter.ResetNamePattern();
    } while (WantsToRelaxCriteria());
    m_filter.ResetFilter();
    ShowFirstPage();
}

void CBrowseDlg::ViewAttributes()
{
    if (const VEV_STATUS status = CatchUpWithTyping())
        ShowServiceFailure(status);
    else if (const std::string name = CurrentName(); !name.empty())
        CViewAttributesDlg(m_settings, CurrentCategory(), name).DoModal(*this);
    FocusSearchFor();
}

void CBrowseDlg::ShowAbout()
{
    CBrowseAboutDlg(m_search.ServerName()).DoModal(*this);
    FocusSearchFor();
}

} // namespace browse
