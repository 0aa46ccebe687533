#include "console/browse/attributes/view_attributes.h"

#include "platform/appfw/list_control.h"

namespace browse {
namespace {

constexpr size_t kLongestValueLabel = 99;
constexpr int kNumberColumnWidth = 60;

/// Lists the attributes that hold data and that the view file names. The file must be open.
class CAttributeDataDlg : public appfw::CDialog {
public:
    CAttributeDataDlg(const DirectoryObject& object, uint16_t category)
        : CDialog(IDD_ATTRIBUTE_DATA), m_object(object), m_category(category)
    {
    }

private:
    void OnInitDialog() override
    {
        const auto list = Item<appfw::CListCtrl>(IDC_ATTRIBUTE_DATA);
        AddColumns(list);
        std::vector<VEV_ATTR_ID> ids;
        if (const VEV_STATUS status = ScanAttributes(m_object, ids)) {
            appfw::ShowMessage(appfw::FormatText(IDS_SCAN_FAILED, status, m_object.name), MB_OK, IDS_ERROR);
            return;
        }
        for (const VEV_ATTR_ID id : ids)
            AddRow(list, id);
    }

    static void AddColumns(const appfw::CListCtrl& list)
    {
        const int third = appfw::Width(list.ClientRect()) / 3;
        const std::pair<UINT, int> columns[] = {{IDS_NAME_COLUMN, third},
                                                {IDS_VALUE_COLUMN, 2 * third},
                                                {IDS_VENDOR_COLUMN, kNumberColumnWidth},
                                                {IDS_NUMBER_COLUMN, kNumberColumnWidth}};
        for (const auto& [heading, width] : columns) {
            list.AddColumn(heading);
            list.SetColumnWidth(list.ColumnCount() - 1, width);
        }
    }

    void AddRow(const appfw::CListCtrl& list, VEV_ATTR_ID id) const
    {
        const std::string name = GetAttributeDisplayName(id, m_category);
        if (name.empty())
            return;
        std::string value;
        if (GetAttributeValueText(m_object, id, value))
            value.clear();
        list.AddRow({name, value, std::to_string(id.vendor), std::to_string(id.attribute)});
    }

    const DirectoryObject& m_object;
    uint16_t m_category;
};

} // namespace

CViewAttributesDlg::CViewAttributesDlg(const CBrowseSettings& settings, const Category& category,
                                       const std::string& name)
    : CAttributeTreeDlg({IDD_VIEW_ATTRIBUTES, IDC_VALUE_TREE, IDS_VIEW_ATTRIBUTES}, settings, category, name),
      m_object{name, category.objectClass}
{
    OnClick(IDC_SCAN, [this] { CAttributeDataDlg(m_object, m_category.code).DoModal(*this); });
}

std::optional<std::string> CViewAttributesDlg::LeafText(VEV_ATTR_ID attribute)
{
    std::string text;
    if (GetAttributeValueText(m_object, attribute, text) == VEV_ATTR_NOT_FOUND)
        return appfw::LoadText(IDS_NO_VALUE);
    return text.substr(0, kLongestValueLabel);
}

} // namespace browse
