#include "console/document/enum_document.h"

#include "console/plugin/settings.h"
#include "console/resources/resource.h"
#include "platform/base/registry.h"

namespace console {
namespace {

/// The browse filter: the mask, and after it the categories, each behind a comma.
constexpr char kFilterValue[] = "TypeInfo";

} // namespace

CEnumDocument::~CEnumDocument()
{
    m_directoryRoot.DiscardChildren();
    m_serversRoot.DiscardChildren();
    // One that waits for a silent server ends with the process, and until then needs its module and all else.
    if (!ModuleThread::AwaitClosed())
        ExitProcess(EXIT_SUCCESS);
}

bool CEnumDocument::OnNewDocument()
{
    const auto filter = base::RegistryKey::Open(HKEY_CURRENT_USER, kSettingsKey).ReadString(kFilterValue).value_or("");
    if (!filter.empty()) {
        const size_t comma = filter.find(',');
        m_browseType = LeadingNumber(filter).value_or(m_browseType);
        m_browseCategories = ParseCategories(comma == filter.npos ? "" : filter.substr(comma + 1));
    }
    return true;
}

void CEnumDocument::OnCloseDocument()
{
    std::string filter = std::to_string(m_browseType);
    for (const int32_t category : m_browseCategories)
        filter += ',' + std::to_string(category);
    base::RegistryKey::Create(HKEY_CURRENT_USER, kSettingsKey).WriteString(kFilterValue, filter);

    StopAllEnumerations();
    m_embedded.CloseAll();
}

void CEnumDocument::SetCurrentContainer(CContainerItem* container)
{
    m_current = container;
    m_context = nullptr;
}

void CEnumDocument::SetBrowseType(int32_t mask, bool refresh)
{
    m_browseType = mask;
    if (refresh)
        ShowFilter(Hint::TypesChanged);
}

void CEnumDocument::SetBrowseCategories(CServiceCategoryArray categories, bool refresh)
{
    m_browseCategories = std::move(categories);
    if (refresh)
        ShowFilter(Hint::CategoriesChanged);
}

void CEnumDocument::ShowFilter(Hint hint)
{
    if (m_current && m_current->Type() == kGroupType) {
        m_current->MarkUnread();
        UpdateViews(nullptr, hint, m_current);
    }
}

void CEnumDocument::Enumerate(CContainerItem& container)
{
    if (auto* group = dynamic_cast<CGroupItem*>(&container))
        group->SetSource(m_browseType, m_source.ClientForGroups(), m_source.HasFallenBack());
    container.Enumerate();
}

void CEnumDocument::Refresh()
{
    // One that is under way has the root selected, and a second would go back only that far.
    if (!m_current)
        return;
    UpdateViews(nullptr, Hint::ShowContainer);
    // A root, because nothing else survives this hint.
    UpdateViews(nullptr, Hint::ShowContainer, &m_directoryRoot);
}

void CEnumDocument::Remove(CDirvaleItem& item)
{
    CContainerItem& parent = *item.Parent();
    // The tree moves its selection, and with it the current container, out of the item.
    UpdateViews(nullptr, Hint::Deleted, &item);
    if (m_context && m_context->IsWithin(item))
        m_context = nullptr;

    if (auto* root = dynamic_cast<CRootItem*>(&parent))
        return root->RemovePattern(item);
    parent.RemoveChild(item);
    if (parent.Type() == kOrganizationType && parent.GetChildList().empty())
        Remove(parent);
}

std::optional<CEnumDocument::Failure> CEnumDocument::HandleResult(UINT message, LPARAM ticket)
{
    if (message == WM_COMMAND_DONE) {
        Commands().Finish(ticket);
        return std::nullopt;
    }
    auto outcome = Reads().Take(ticket);
    if (!outcome)
        return std::nullopt;
    if (message == WM_ENUM_ERROR)
        return HandleEnumError(std::move(*outcome));

    if (message == WM_ENUM_CURRENT)
        HandleEnumCurrent(outcome->container);
    else if (message == WM_PATTERN_DONE)
        HandlePatternDone(std::move(*outcome));
    else
        HandleEnumDone(std::move(*outcome));
    return std::nullopt;
}

void CEnumDocument::HandleEnumCurrent(CContainerItem& container)
{
    UpdateViews(nullptr, Hint::ChildrenCurrent, &container);
}

void CEnumDocument::HandlePatternDone(Enumerations::Outcome outcome)
{
    CContainerItem& container = outcome.container;
    HandleEnumDone(std::move(outcome));
    UpdateViews(nullptr, Hint::PatternSearchEnded, &container);
}

void CEnumDocument::HandleEnumDone(Enumerations::Outcome outcome)
{
    outcome.container.OnEnumDone(std::move(outcome.members));
    UpdateViews(nullptr, Hint::ChildrenRead, &outcome.container);
}

CEnumDocument::Failure CEnumDocument::HandleEnumError(Enumerations::Outcome outcome)
{
    CContainerItem& container = outcome.container;
    const bool dvdaFailed = container.ReadsThroughDvda() && outcome.error == appfw::LoadText(IDS_DVDA_FAILED);

    if (container.Type() == kServerType && !outcome.members.empty()) {
        container.OnEnumError(std::move(outcome.members));
        UpdateViews(nullptr, Hint::ChildrenRead, &container);
    }
    UpdateViews(nullptr, Hint::ReadFailed, &container);
    if (dvdaFailed) {
        m_source.FallBackToDirectory();
        Enumerate(container);
    }
    return {std::move(outcome.error), dvdaFailed};
}

void CEnumDocument::UpdateViews(const appfw::CView* sender, Hint hint, CDirvaleItem* item)
{
    const CUpdateViewHint concerned(item);
    UpdateAllViews(sender, static_cast<int>(hint), &concerned);
}

} // namespace console
