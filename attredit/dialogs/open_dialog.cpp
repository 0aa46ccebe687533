#include "attredit/dialogs/open_dialog.h"

#include "attredit/application/attr_edit_app.h"
#include "attredit/dialogs/help_ids.h"
#include "attredit/dialogs/records_dialog.h"
#include "attredit/objects/stored_value.h"
#include "attredit/resources/resource.h"
#include "attredit/values/integer_text.h"

namespace attredit {
namespace {

constexpr UINT kNameWasLeft = WM_APP;

} // namespace

COpenAttributeDlg::COpenAttributeDlg(std::string objectName, OpenRequest& request)
    : CDialog(IDD_OPEN_ATTRIBUTE), m_objectName(std::move(objectName)), m_request(request)
{
    OnChange(IDC_OBJECT_NAME, [this] { m_nameEdited = true; });
    // A message box must not come up while the focus is on its way.
    OnControl(IDC_OBJECT_NAME, EN_KILLFOCUS, [this] { Post(kNameWasLeft); });
    OnMessage(kNameWasLeft, &COpenAttributeDlg::LeaveName);
    OnClick(IDC_BROWSE, &COpenAttributeDlg::Browse);
    OnClick(IDC_SCAN, &COpenAttributeDlg::Scan);
    OnClick(IDC_OPEN, &COpenAttributeDlg::OnOK);
    OnChange(IDC_VENDOR_NUMBER, &COpenAttributeDlg::UpdateFromNumbers);
    OnChange(IDC_ATTRIBUTE_NUMBER, &COpenAttributeDlg::UpdateFromNumbers);
    OnControl(IDC_OPEN_AS, CBN_SELENDOK, [this] { m_typeChosen = true; });

    OnNotify<NMTREEVIEWA>(IDC_ATTRIBUTE_TREE, TVN_ITEMEXPANDINGA, &COpenAttributeDlg::ExpandCollection);
    OnNotify(IDC_ATTRIBUTE_TREE, TVN_SELCHANGEDA, &COpenAttributeDlg::FollowTree);
    OnNotify(IDC_ATTRIBUTE_TREE, NM_DBLCLK, [this] {
        if (SelectedAttribute())
            OnOK();
    });
}

const DWORD* COpenAttributeDlg::GetHelpIds() const
{
    return kHelpIds<IDC_OBJECT_NAME, IDC_BROWSE, IDC_ATTRIBUTE_TREE, IDC_ATTRIBUTE_NUMBER, IDC_VENDOR_NUMBER, IDC_SCAN,
                    IDC_OPEN_AS, IDC_STORED_TYPE, IDC_STORED_SIZE, IDC_OPEN, ID_HELP, IDCANCEL>
        .data();
}

appfw::CTreeCtrl COpenAttributeDlg::Tree() const
{
    return Item<appfw::CTreeCtrl>(IDC_ATTRIBUTE_TREE);
}

appfw::CComboBox COpenAttributeDlg::OpenAs() const
{
    return Item<appfw::CComboBox>(IDC_OPEN_AS);
}

void COpenAttributeDlg::DoDataExchange(appfw::DataExchange& data)
{
    data.Text(IDC_OBJECT_NAME, m_objectName);
    data.Number(IDC_VENDOR_NUMBER, m_request.attribute.vendor, 0);
    data.Number(IDC_ATTRIBUTE_NUMBER, m_request.attribute.number, 0);
}

void COpenAttributeDlg::OnInitDialog()
{
    for (const ValueType type : {kRaw, kInteger, kString, kAsn1, kBoolean})
        OpenAs().Add(GetTypeName(type), type);
    if (!m_objectName.empty() && ApplyObjectName(m_objectName)) {
        // With an attribute, the dialog is back because that could not be opened as the user had asked.
        const bool isBack = m_request.attribute.vendor || m_request.attribute.number;
        Item(isBack ? IDC_OPEN_AS : IDC_ATTRIBUTE_TREE).Focus();
    }
    EnableItem(IDC_OPEN, m_request.object != nullptr);
    m_typeChosen = IsKnown(m_request.type);
    if (m_typeChosen)
        OpenAs().Select(OpenAs().FindData(m_request.type));
}

bool COpenAttributeDlg::PreTranslateMessage(MSG& message)
{
    const bool isEnter = message.message == WM_KEYDOWN && message.wParam == VK_RETURN;
    const HWND focus = GetFocus();
    if (isEnter && focus == Item(IDC_OBJECT_NAME) && m_nameEdited) {
        // Enter after a name shows its object, of which no attribute has been chosen yet.
        if (ApplyEditedName())
            Tree().Focus();
        return true;
    }
    if (isEnter && focus == Tree() && !m_nameEdited && Tree().Selection() && !SelectedAttribute()) {
        // A collection cannot be opened, and the numbers are not what the user is looking at.
        Tree().Expand(Tree().Selection());
        return true;
    }
    return CDialog::PreTranslateMessage(message);
}

void COpenAttributeDlg::LeaveName()
{
    // Neither Cancel, nor Browse, nor another program is a reason to complain of half a name.
    const HWND focus = GetFocus();
    const bool browsesByMouse = focus == Item(IDC_BROWSE) && GetCapture() == focus;
    const bool goesOn = IsChild(*this, focus) && focus != Item(IDCANCEL) && focus != Item(IDC_OBJECT_NAME);
    if (goesOn && !browsesByMouse && !GetItemText(IDC_OBJECT_NAME).empty())
        ApplyEditedName();
}

bool COpenAttributeDlg::ApplyEditedName()
{
    if (!m_nameEdited || ApplyObjectName(GetItemText(IDC_OBJECT_NAME)))
        return true;
    Item(IDC_OBJECT_NAME).Focus();
    return false;
}

bool COpenAttributeDlg::ApplyObjectName(const std::string& name)
{
    // After a failure too, or the next command would take the object that was shown before.
    m_nameEdited = true;
    try {
        m_request.object = CreateAttrObject(name);
    } catch (const DirectoryError& error) {
        appfw::ShowMessage(appfw::FormatText(IDS_TRY_AGAIN, error.what()));
        return false;
    }
    m_nameEdited = m_typeChosen = false;
    EnableItem(IDC_OPEN);
    RebuildTree();
    UpdateFromNumbers();
    return true;
}

void COpenAttributeDlg::Browse()
{
    if (const auto name = App().BrowseForName()) {
        SetItemText(IDC_OBJECT_NAME, *name);
        ApplyEditedName();
    }
}

void COpenAttributeDlg::Scan()
{
    if (!ApplyEditedName() || !m_request.object)
        return;
    CAttrRecordsDlg records(*m_request.object);
    if (records.DoModal(*this) == IDOK && records.SelectedRecord())
        ShowNumbers(records.SelectedRecord()->key);
}

void COpenAttributeDlg::RebuildTree()
{
    // Else the selection would wander through the nodes as they go.
    Tree().Select(nullptr);
    Tree().Clear();
    m_nodes.clear();
    m_unexpanded.clear();
    m_cache.Clear();
    m_collections.clear();
    try {
        m_collections = LoadCollections(*m_request.object);
    } catch (const DirectoryError& error) {
        appfw::ShowMessage(error.what());
    }
    if (m_collections.empty())
        appfw::ShowMessage(IDS_NO_COLLECTIONS);

    const HTREEITEM root =
        Tree().Insert(nullptr, {.text = m_request.object->GetName(), .expandable = !m_collections.empty()});
    for (const CAttrCollectionItem& item : m_collections)
        m_unexpanded[Tree().Insert(root, {.text = item.Name(), .expandable = item.HasChildren()})] = &item;
    Tree().Expand(root);
}

void COpenAttributeDlg::ExpandCollection(const NMTREEVIEWA& notice)
{
    const HTREEITEM node = notice.itemNew.hItem;
    const auto collection = m_unexpanded.find(node);
    if (collection == m_unexpanded.end())
        return;
    for (const CAttrAttributeItem* item : collection->second->Expand(m_cache))
        m_nodes[item] = Tree().Insert(node, {.text = item->key.name, .data = reinterpret_cast<LPARAM>(item)});
    m_unexpanded.erase(collection);
    Tree().SetExpandable(node, Tree().FirstChild(node));
}

const CAttrAttributeItem* COpenAttributeDlg::SelectedAttribute() const
{
    return Tree().Object<const CAttrAttributeItem>(Tree().Selection());
}

void COpenAttributeDlg::FollowTree()
{
    // When it was the typing that selected the node, the caret is to stay where it is.
    const AttributeKey typed = TypedNumbers();
    const auto* const item = SelectedAttribute();
    if (item && item != m_cache.LookupCachedAttribute(typed.vendor, typed.number))
        ShowNumbers(item->key);
}

AttributeKey COpenAttributeDlg::TypedNumbers() const
{
    const auto numberIn = [this](UINT id) { return ParseIntegerEntry(base::Trim(GetItemText(id))).value_or(-1); };
    return {"", numberIn(IDC_VENDOR_NUMBER), numberIn(IDC_ATTRIBUTE_NUMBER)};
}

void COpenAttributeDlg::ShowNumbers(const AttributeKey& key)
{
    const NoticeLock quiet(*this);
    SetItemText(IDC_VENDOR_NUMBER, std::to_string(key.vendor));
    SetItemText(IDC_ATTRIBUTE_NUMBER, std::to_string(key.number));
    UpdateFromNumbers();
}

void COpenAttributeDlg::UpdateFromNumbers()
{
    const appfw::WaitCursor waiting;
    const AttributeKey key = TypedNumbers();
    if (const auto* item = m_cache.LookupCachedAttribute(key.vendor, key.number)) {
        Tree().Select(m_nodes.at(item));
        Tree().EnsureVisible(m_nodes.at(item));
    } else if (SelectedAttribute()) {
        // Else a click on that node would change nothing.
        Tree().Select(nullptr);
    }

    CAttrObject* const object = m_request.object.get();
    const bool described =
        object && HasNumbers(key) && (object->GetAttribute(key) || object->GetErrorCode() == VEV_ATTR_NOT_FOUND);
    ShowType(described ? object->GetAttributeType() : kNoType);
    UpdateSizeText(described);
}

void COpenAttributeDlg::UpdateSizeText(bool selected) const
{
    std::string size;
    if (selected && m_request.object->GetAttributeType() == kInteger)
        size = appfw::FormatText(IDS_SIZE_IN_INTEGERS, m_request.object->GetAttributeSize());
    else if (selected)
        size = appfw::FormatText(IDS_SIZE_IN_BYTES, m_request.object->GetAttributeByteSize());
    SetItemText(IDC_STORED_SIZE, size);
}

void COpenAttributeDlg::ShowType(ValueType type) const
{
    SetItemText(IDC_STORED_TYPE, IsKnown(type) ? GetTypeName(type) : appfw::LoadText(IDS_UNDEFINED));
    if (IsKnown(type) && !m_typeChosen)
        OpenAs().Select(OpenAs().FindData(type));
}

void COpenAttributeDlg::OnOK()
{
    if (!ApplyEditedName() || !ReadControls())
        return;
    if (const int line = OpenAs().Selection(); line >= 0)
        m_request.type = ValueType(OpenAs().Data(line));

    AttributeKey& key = m_request.attribute;
    key.name.clear();
    if (const auto* item = m_cache.LookupCachedAttribute(key.vendor, key.number)) {
        key.name = item->key.name;
    } else if (m_request.object) {
        const appfw::WaitCursor waiting;
        m_request.object->GetAttribute(key);
        key.name = m_request.object->GetAttributeName();
    }
    EndDialog(IDOK);
}

} // namespace attredit
