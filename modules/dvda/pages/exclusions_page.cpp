#include "modules/dvda/pages/exclusions_page.h"

#include "modules/dvda/dialogs/exclusion_dialogs.h"
#include "modules/dvda/formats/list_files.h"

namespace dvda {

CDvdaExclusionsPage::CDvdaExclusionsPage(CZelDVDADoc& document)
    : CListPairPage({.templateId = IDD_EXCLUSIONS,
                     .lists = {IDC_EXCLUSIONS, IDC_EXCEPTIONS},
                     .radios = {IDC_TO_EXCLUSIONS, IDC_TO_EXCEPTIONS},
                     .addButton = IDC_NEW_ENTRY,
                     .removeButton = IDC_REMOVE_ENTRY,
                     .parseFile = ParseExclusionFile,
                     .formatFile = FormatExclusionFile},
                    document)
{
}

void CDvdaExclusionsPage::Load()
{
    for (const size_t list : {kExclusions, kExceptions})
        SetColumns(View(list), {{IDS_CLASS_COLUMN}, {IDS_PATTERN_COLUMN, 2}});
    WasRead(m_document.ConfigStatus());
    ShowLists(m_document.Config().patterns, m_document.UseConfigARs() ? std::optional(kExclusionBudget) : std::nullopt);
}

bool CDvdaExclusionsPage::Store()
{
    m_document.Config().patterns = Entries();
    return CommitConfiguration();
}

void CDvdaExclusionsPage::AddTo(size_t list)
{
    const auto& exclusions = Entries()[kExclusions];
    if (list == kExceptions && exclusions.empty()) {
        appfw::ShowMessage(IDS_NO_EXCLUSION);
        return;
    }
    for (const CDvdaPatternEntry& entry :
         list == kExclusions ? CAddExclusionsDlg(Room()).Ask() : CAddExceptionsDlg(Room(), exclusions).Ask())
        Append(list, entry);
}

} // namespace dvda
