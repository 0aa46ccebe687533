#include "client/support/library/dialogs/attribute_dialog.h"

#include "orvex/attribute_listing.h"
#include "orvex/client_support.h"
#include "platform/base/strings.h"

namespace support {
namespace {

constexpr char kViewFile[] = "z:\\messages\\orvex.avd";
constexpr VEV_ATTR_ID kTypeAttribute{0, 6};
constexpr VEV_ATTR_ID kSubtypeAttribute{0, 7};

std::vector<std::string> NamesOf(const auto& records)
{
    std::vector<std::string> names;
    for (const auto& record : records)
        names.emplace_back(base::TextIn(record.name));
    return names;
}

} // namespace

AttributeDialog::~AttributeDialog()
{
    if (m_hasOpenFile)
        VevCloseAvdFile();
}

bool AttributeDialog::OfferCollections()
{
    std::vector<Value> typeAndSubtype;
    LookUp(m_browseList.CurrentScope(), ObjectName(), {kTypeAttribute, kSubtypeAttribute}, typeAndSubtype);

    VEV_DV_SESS* session = nullptr;
    if (VevGetImplicitDvSession(&session))
        return GiveUp(IDS_NO_DIRECTORY_SESSION);
    if (VevOpenAvdFile(session, kViewFile, nullptr, 0))
        return GiveUp(IDS_NO_VIEW_FILE);
    m_hasOpenFile = true;
    if (!ChooseFilter(typeAndSubtype))
        return GiveUp(IDS_NO_MATCHING_COLLECTION);
    if (orvex::ReadViewCollections(m_filterIndex, m_collections))
        return GiveUp(IDS_NO_COLLECTIONS);
    ComboBoxAt(IDC_COLLECTION).Fill(NamesOf(m_collections));
    return OfferAttributes();
}

void AttributeDialog::OnCommand(int id, int notification)
{
    if (id == IDC_COLLECTION && notification == CBN_SELCHANGE)
        OfferAttributes();
}

bool AttributeDialog::ChooseFilter(const std::vector<Value>& typeAndSubtype)
{
    const Value& type = typeAndSubtype.front();
    const Value& subtype = typeAndSubtype.back();
    VEV_AVD_FILTER filter{.type = type.Number(), .subtype = subtype.Number()};
    if (type.bytes.empty() || subtype.bytes.empty() || VevMapAvdFilter(VEV_AVD_BY_TYPE, &filter)) {
        filter = {.viewClass = m_browseList.CurrentScope().category};
        if (VevMapAvdFilter(VEV_AVD_BY_VIEW_CLASS, &filter))
            return false;
    }
    m_filterIndex = filter.index;
    return true;
}

bool AttributeDialog::OfferAttributes()
{
    const auto collection = ComboBoxAt(IDC_COLLECTION).Selection();
    if (collection && orvex::ReadViewAttributes(m_collections.at(*collection).key, m_attributes))
        return GiveUp(IDS_NO_ATTRIBUTES);
    ListBoxAt(IDC_ATTRIBUTES).Fill(NamesOf(m_attributes));
    ListBoxAt(IDC_ATTRIBUTES).Select(-1);
    return true;
}

bool AttributeDialog::GiveUp(UINT reasonId) const
{
    IDMessageBox(Resources(), Window(), reasonId, IDS_ASSISTANCE_CAPTION, MB_ICONHAND);
    End(FALSE);
    return false;
}

std::optional<NamedAttribute> AttributeDialog::SelectedAttribute() const
{
    const auto index = ListBoxAt(IDC_ATTRIBUTES).Selection();
    if (!index)
        return std::nullopt;
    const VEV_AVD_ATTR& record = m_attributes.at(*index);
    return NamedAttribute{{record.vendor, record.attribute}, std::string(base::TextIn(record.name))};
}

std::optional<NamedAttribute> AttributeDialog::RequireAttribute() const
{
    const auto attribute = SelectedAttribute();
    if (!attribute) {
        Tell("Must select entry from \n\n Attributes:", "Add");
        Focus(IDC_ATTRIBUTES);
    }
    return attribute;
}

std::string AttributeDialog::NameOf(const VEV_ATTR_ID& attribute) const
{
    VEV_AVD_ATTR record{.vendor = attribute.vendor, .attribute = attribute.attribute};
    if (VevMapAvdAttribute(VEV_AVD_BY_NUMBERS, m_filterIndex, &record))
        return base::Format("%u:%u", attribute.vendor, attribute.attribute);
    return std::string(base::TextIn(record.name));
}

std::string AttributeDialog::ObjectName() const
{
    const VEV_BROWSE_RECORD* record = BrowseRecord();
    return record ? std::string(base::TextIn(NameBuffer(*record)).substr(0, VEV_NAME_SIZE - 1)) : "";
}

} // namespace support
