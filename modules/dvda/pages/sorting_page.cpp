#include "modules/dvda/pages/sorting_page.h"

#include "modules/dvda/dialogs/sorting_dialogs.h"
#include "modules/dvda/formats/list_files.h"

namespace dvda {
namespace {

constexpr char kUsualLocation[] = "USA";

} // namespace

CDvdaSortingPage::CDvdaSortingPage(CZelDVDADoc& document)
    : CListPairPage({.templateId = IDD_DISPLAY,
                     .lists = {IDC_SORT_KEYS, IDC_IGNORE_FIELDS},
                     .radios = {IDC_TO_SORT_KEYS, IDC_TO_IGNORE_FIELDS},
                     .addButton = IDC_NEW_ENTRY,
                     .removeButton = IDC_REMOVE_ENTRY,
                     .parseFile = ParseDisplayFile,
                     .formatFile = FormatDisplayFile},
                    document)
{
    OnSelect(IDC_LOCATION, [this] {
        m_locationChosen = true;
        SetModified();
    });
}

void CDvdaSortingPage::Load()
{
    SetColumns(View(kSortKeys), {{IDS_CLASS_COLUMN}, {IDS_FIELD_COLUMN}});
    SetColumns(View(kIgnoreFields), {{IDS_CLASS_COLUMN}, {IDS_PATTERN_COLUMN}});
    Lists lists;
    std::string location;
    if (WasRead(m_document.ReadDisplayRecord(lists)) && WasRead(m_document.GetCurrentLocation(location)))
        ShowLocations(location.empty() ? kUsualLocation : location);
    else
        EnableItem(IDC_LOCATION, false);
    ShowLists(std::move(lists));
}

void CDvdaSortingPage::ShowLocations(const std::string& current)
{
    const auto choices = Item<appfw::CComboBox>(IDC_LOCATION);
    std::vector<std::string> locations;
    if (m_document.ReadLocations(locations) != VEV_OK)
        locations = {kUsualLocation};
    choices.SetLines(locations);
    if (!choices.SelectText(current))
        choices.Select(choices.Add(current));
}

bool CDvdaSortingPage::Store()
{
    if (!StoreLists([this](const Lists& lists) { return m_document.CommitDisplayRecord(lists); }))
        return false;
    if (m_locationChosen && !WasStored(m_document.CommitLocation(Item<appfw::CComboBox>(IDC_LOCATION).SelectedText())))
        return false;
    m_locationChosen = false;
    NotifyService();
    return true;
}

void CDvdaSortingPage::AddTo(size_t list)
{
    for (const CDvdaPatternEntry& entry : list == kSortKeys ? CAddSortKeywordDlg().Ask() : CAddIgnoreFieldDlg().Ask())
        Append(list, entry);
}

} // namespace dvda
