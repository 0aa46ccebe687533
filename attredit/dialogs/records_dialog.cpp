/*
 * Asks the directory which attributes of the object hold data, looks each one up through the
 * automation object for its name and type, sorts them by name and adds a row with a short preview
 * for each. The scan gives numbers without names, hence the second lookup. Rows stand in the order
 * of m_records and the choice is handed back as a pointer into that vector, so it must not change
 * once the rows are added.
 */
#include "attredit/dialogs/records_dialog.h"

#include "attredit/dialogs/help_ids.h"
#include "attredit/resources/resource.h"
#include "attredit/values/hex_text.h"
#include "attredit/values/record_order.h"
#include "orvex/attribute_listing.h"
#include "orvex/directory.h"
#include "platform/base/scope_exit.h"

namespace attredit {
namespace {

constexpr int kLongestPreview = 100;
constexpr size_t kMostIntegersShown = 10;
constexpr int kNumberColumnWidth = 60;

uint16_t DirectoryClassOf(dirvale::ClassCode type)
{
    switch (type) {
    case dirvale::kUser:
        return VEV_CLASS_USER;
    case dirvale::kList:
        return VEV_CLASS_LIST;
    case dirvale::kService:
        return VEV_CLASS_SERVICE;
    case dirvale::kGroup:
        return VEV_CLASS_GROUP;
    default:
        return VEV_CLASS_ANY;
    }
}

/// After a failure, of which the user is told, those found until then.
std::vector<VEV_ATTR_ID> AttributesWithData(const CAttrObject& object)
{
    std::vector<VEV_ATTR_ID> ids;
    VEV_DV_SESS session{};
    if (const VEV_STATUS status = VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, nullptr, &session)) {
        appfw::ShowMessage(appfw::SubstituteText(IDS_NO_SESSION, std::to_string(status)));
        return ids;
    }
    // Set up after the start has succeeded, so a session that never began is not ended.
    const base::ScopeExit end([&] { VevEndDvSession(&session); });
    if (const VEV_STATUS status =
            orvex::ScanAttributes(&session, object.GetName().c_str(), DirectoryClassOf(object.GetObjectType()), ids))
        appfw::ShowMessage(appfw::SubstituteText(IDS_SCAN_FAILED, std::to_string(status)));
    return ids;
}

std::string FirstIntegers(CAttrObject& object, const AttributeKey& key)
{
    std::vector<std::string> values;
    // The loop has no step of its own and relies on the read to move offset on. It ends at ten
    // values or at the first read that gives none.
    for (int32_t offset = 0; values.size() < kMostIntegersShown;) {
        const auto value = object.ReadIntegerAttributeArray(key, offset);
        if (!value)
            break;
        values.push_back(base::Format("%u", *value));
    }
    return base::Join(values, ", ");
}

std::string PreviewOf(CAttrObject& object, const AttributeKey& key, ValueType type)
{
    object.GetAttribute(key);
    // The size belongs to the attribute just looked up. The capacity runs from 1 for an empty
    // value to 100: 5 bytes give 6, and 300 give min(300, 99) + 1 = 100.
    const int capacity = std::min(object.GetAttributeByteSize(), kLongestPreview - 1) + 1;
    int32_t offset = 0;
    switch (type) {
    case kBoolean:
        return "<TRUE>";
    case kRaw:
        return FormatHexLines(FromHex(object.ReadByteAttributeData(key, (capacity - 1) / 2, offset).value_or("")));
    case kInteger:
        return FirstIntegers(object, key);
    case kString:
    case kAsn1: {
        const auto text = object.ReadAttributeData(key, capacity, offset);
        return text ? *text : object.GetErrorString();
    }
    default:
        return appfw::FormatText(IDS_UNKNOWN_TYPE, type);
    }
}

std::string FormatDataValue(CAttrObject& object, const CAttrAttributeItem& record)
{
    try {
        // The name is left out because it may be one that ScanAttributes made up from the numbers.
        return PreviewOf(object, {"", record.key.vendor, record.key.number}, record.type);
    } catch (const appfw::COleException& failure) {
        // Other automation failures leave the cell blank, so that one unreadable value does not
        // keep the remaining rows from the list.
        return failure.Code() == DISP_E_MEMBERNOTFOUND ? appfw::LoadText(IDS_NO_ARRAYS) : "";
    }
}

} // namespace

CAttrRecordsDlg::CAttrRecordsDlg(CAttrObject& object) : CDialog(IDD_RECORDS), m_object(object)
{
    OnNotify(IDC_RECORDS, NM_DBLCLK, &CAttrRecordsDlg::OnOK);
}

const DWORD* CAttrRecordsDlg::GetHelpIds() const
{
    return kHelpIds<IDC_RECORDS, ID_HELP, IDCANCEL>.data();
}

appfw::CListCtrl CAttrRecordsDlg::List() const
{
    return Item<appfw::CListCtrl>(IDC_RECORDS);
}

void CAttrRecordsDlg::OnInitDialog()
{
    const appfw::WaitCursor waiting;
    m_object.PositionCollectionAtStart();
    AddColumns();
    ScanAttributes();
    for (const CAttrAttributeItem& record : m_records) {
        List().AddRow({record.key.name, FormatDataValue(m_object, record), std::to_string(record.key.vendor),
                       std::to_string(record.key.number)});
    }
}

void CAttrRecordsDlg::AddColumns() const
{
    const appfw::CListCtrl list = List();
    list.SelectWholeRows();
    for (const UINT heading : {IDS_NAME_COLUMN, IDS_VALUE_COLUMN, IDS_VENDOR_COLUMN, IDS_ATTRIBUTE_COLUMN})
        list.AddColumn(heading);
    // Room for the scroll bar is set aside in advance. With 617 pixels, a bar of 17 and two number
    // columns of 60, rest comes to 480, which gives 160 to the name and 320 to the value.
    int rest = appfw::Width(list.ClientRect()) - GetSystemMetrics(SM_CXVSCROLL);
    for (const int column : {2, 3}) {
        list.SetColumnWidth(column, std::max(list.ColumnWidth(column), kNumberColumnWidth));
        rest -= list.ColumnWidth(column);
    }
    list.SetColumnWidth(0, rest / 3);
    list.SetColumnWidth(1, rest - rest / 3);
}

void CAttrRecordsDlg::ScanAttributes()
{
    // Holds the last failure, so several unreadable attributes lead to one message after the loop.
    int32_t failure = VEV_OK;
    for (const VEV_ATTR_ID& id : AttributesWithData(m_object)) {
        AttributeKey key{"", static_cast<int32_t>(id.vendor), static_cast<int32_t>(id.attribute)};
        if (!HasNumbers(key))
            continue;
        if (!m_object.GetAttribute(key)) {
            // One that somebody has just deleted is not missed.
            if (m_object.GetErrorCode() != VEV_ATTR_NOT_FOUND)
                failure = m_object.GetErrorCode();
            continue;
        }
        key.name = m_object.GetAttributeName();
        // A nameless attribute is listed by its numbers, such as <9:25>.
        if (key.name.empty())
            key.name = base::Format("<%u:%u>", key.vendor, key.number);
        m_records.push_back({key, m_object.GetAttributeType()});
    }
    if (failure)
        appfw::ShowMessage(appfw::SubstituteText(IDS_SCAN_FAILED, std::to_string(failure)));
    std::ranges::stable_sort(m_records, [](const auto& left, const auto& right) {
        return std::is_lt(CompareRecordNames(left.key.name, right.key.name));
    });
}

// Without a selected row the dialog still ends with IDOK, so a caller has to test SelectedRecord
// for null. The pointer is good for as long as the dialog object lives.
void CAttrRecordsDlg::OnOK()
{
    if (const int row = List().SelectedRow(); row >= 0)
        m_selected = &m_records[row];
    EndDialog(IDOK);
}

} // namespace attredit
