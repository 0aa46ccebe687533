#include "modules/dvda/dialogs/choice_dialogs.h"

#include "modules/dvda/resource.h"

namespace dvda {

CPatternEditDlg::CPatternEditDlg(std::string pattern) : CChoiceDlg(IDD_PATTERN_EDIT, std::move(pattern)) {}

void CPatternEditDlg::DoDataExchange(appfw::DataExchange& data)
{
    data.Text(IDC_PATTERN, m_answer);
    if (m_answer.empty())
        data.Refuse(IDC_PATTERN, IDS_EMPTY_PATTERN);
}

CModifyDownloadDlg::CModifyDownloadDlg() : CChoiceDlg(IDD_MODIFY_DOWNLOAD) {}

void CModifyDownloadDlg::DoDataExchange(appfw::DataExchange& data)
{
    data.Check(IDC_DOWNLOAD_NAMES, m_answer.names);
    data.Check(IDC_DOWNLOAD_INCLUSIONS, m_answer.inclusions);
}

CAttrDisplayIndexDlg::CAttrDisplayIndexDlg() : CChoiceDlg(IDD_DISPLAY_INDEX) {}

void CAttrDisplayIndexDlg::DoDataExchange(appfw::DataExchange& data)
{
    data.Check(IDC_DISPLAYING, m_answer.display);
    data.Check(IDC_INDEXING, m_answer.index);
}

CWriteAttributesDlg::CWriteAttributesDlg() : CChoiceDlg(IDD_WRITE_ATTRIBUTES)
{
    AwaitChoice({IDC_USE_ALL, IDC_USE_DISPLAY, IDC_USE_INDEX});
}

void CWriteAttributesDlg::DoDataExchange(appfw::DataExchange& data)
{
    data.Check(IDC_USE_DISPLAY, m_answer.display);
    data.Check(IDC_USE_INDEX, m_answer.index);
}

CReadAttributesDlg::CReadAttributesDlg() : CChoiceDlg(IDD_READ_ATTRIBUTES)
{
    AwaitChoice({IDC_USE_NONE, IDC_USE_DISPLAY, IDC_USE_INDEX, IDC_USE_ALL});
}

void CReadAttributesDlg::DoDataExchange(appfw::DataExchange& data)
{
    data.Check(IDC_KEEP_CURRENT, m_answer.keepsCurrent);
    m_answer.use = {.display = IsChecked(IDC_USE_DISPLAY) || IsChecked(IDC_USE_ALL),
                    .index = IsChecked(IDC_USE_INDEX) || IsChecked(IDC_USE_ALL)};
}

} // namespace dvda
