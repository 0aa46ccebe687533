#include "console/browse/attributes/attribute_tree.h"

#include "console/browse/system_menu.h"
#include "platform/base/strings.h"

#include <ctime>

namespace browse {
namespace {

std::string HistoryTime(uint32_t seconds)
{
    const __time64_t time = seconds;
    const std::tm* local = _localtime64(&time);
    char text[256];
    return {text, local ? std::strftime(text, sizeof text, appfw::LoadText(IDS_HISTORY_TIME).c_str(), local) : 0};
}

} // namespace

CAttributeTreeDlg::CAttributeTreeDlg(const Look& look, const CBrowseSettings& settings, const Category& category,
                                     std::string rootLabel)
    : CDialog(look.templateId), m_category(category), m_look(look), m_avdPath(settings.avdPath),
      m_rootLabel(std::move(rootLabel))
{
    OnCommand(ID_HISTORY, [this] { ShowHistory(); });
    OnNotify<NMTREEVIEWA>(look.treeId, TVN_ITEMEXPANDINGA, &CAttributeTreeDlg::OnExpanding);
    OnNotify<NMTREEVIEWA>(look.treeId, TVN_ITEMEXPANDEDA, [this](const NMTREEVIEWA& notice) {
        if (notice.action == TVE_COLLAPSE)
            Tree().Unload(notice.itemNew.hItem);
    });
    OnNotify<NMTREEVIEWA>(look.treeId, TVN_DELETEITEMA,
                          [this](const NMTREEVIEWA& notice) { m_nodes.erase(notice.itemOld.hItem); });
}

void CAttributeTreeDlg::OnInitDialog()
{
    AddSystemCommand(*this, IDM_HISTORY, IDS_HISTORY_ITEM, [this] { ShowHistory(); });
    SetText(m_look.caption);
    if (const VEV_STATUS status = m_viewFile.OpenAttributeViewFile(m_avdPath)) {
        appfw::ShowMessage(appfw::FormatText(IDS_AVD_FAILED, m_avdPath, status), MB_ICONSTOP, IDS_AVD_CAPTION);
        return EndDialog(kNoViewFile);
    }
    if (!ShowCollections(Insert(nullptr, m_rootLabel, {Type::Root})))
        EndDialog(kNoViewFile);
}

bool CAttributeTreeDlg::ShowCollections(HTREEITEM root)
{
    VEV_AVD_FILTER filter;
    std::vector<VEV_AVD_COLLECTION> collections;
    if (MapCategoryFilter(m_category.code, filter) || orvex::ReadViewCollections(filter.index, collections))
        return false;
    for (const VEV_AVD_COLLECTION& collection : collections)
        Insert(root, base::TextIn(collection.name), {Type::Collection, collection.key});
    Tree().Expand(root);
    return true;
}

HTREEITEM CAttributeTreeDlg::Insert(HTREEITEM parent, std::string_view label, const CAttrTreeNode& node)
{
    const HTREEITEM item = Tree().Insert(parent, {.text = std::string(label), .expandable = node.type != Type::Leaf});
    m_nodes[item] = node;
    return item;
}

std::optional<VEV_ATTR_ID> CAttributeTreeDlg::AttributeOfLeaf(HTREEITEM item) const
{
    const auto found = m_nodes.find(item);
    return found != m_nodes.end() && found->second.type == Type::Leaf ? std::optional(found->second.attribute)
                                                                      : std::nullopt;
}

/// True refuses.
bool CAttributeTreeDlg::OnExpanding(const NMTREEVIEWA& notice)
{
    const HTREEITEM item = notice.itemNew.hItem;
    const CAttrTreeNode& node = m_nodes.at(item);
    if (notice.action == TVE_COLLAPSE)
        return node.type == Type::Root;
    if (!Tree().FirstChild(item))
        Fill(item, node);
    return !Tree().FirstChild(item);
}

void CAttributeTreeDlg::Fill(HTREEITEM item, const CAttrTreeNode& node)
{
    if (node.type == Type::Collection) {
        ShowAttributes(item, node.collectionKey);
    } else if (node.type == Type::Attribute) {
        if (const auto text = LeafText(node.attribute))
            Insert(item, *text, {.type = Type::Leaf, .attribute = node.attribute});
    }
}

void CAttributeTreeDlg::ShowAttributes(HTREEITEM collection, uint32_t key)
{
    std::vector<VEV_AVD_ATTR> attributes;
    const VEV_STATUS status = orvex::ReadViewAttributes(key, attributes);
    for (const VEV_AVD_ATTR& attribute : attributes)
        Insert(collection, base::TextIn(attribute.name),
               {.type = Type::Attribute, .attribute = {attribute.vendor, attribute.attribute}});
    if (attributes.empty())
        Tree().SetExpandable(collection, false);
    if (status)
        appfw::ShowMessage(appfw::FormatText(IDS_ATTRIBUTES_FAILED, status));
}

void CAttributeTreeDlg::ShowHistory() const
{
    uint32_t time = 0;
    char author[VEV_AVD_AUTHOR_SIZE] = {};
    if (VevGetAvdHistory(&time, author) == VEV_OK)
        appfw::ShowMessage(appfw::FormatText(IDS_HISTORY, m_avdPath, author, HistoryTime(time)), MB_ICONINFORMATION,
                           IDS_HISTORY_CAPTION);
}

} // namespace browse
