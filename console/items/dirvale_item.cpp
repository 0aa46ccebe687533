/*
 * Carries out what the user can do with one item, mostly by finding the module for its type and
 * category and letting it work. Sheets are kept in Windows, so that a second request raises the
 * open one. Changes and lookups go through ModuleCommands, which runs them on another thread and
 * calls back on the main thread, so they may end long after the method has returned. Their
 * callbacks use the item itself, and the destructor therefore withdraws them.
 */
#include "console/items/dirvale_item.h"

#include "automation/client/container_driver.h"
#include "console/items/container_item.h"
#include "console/items/module_thread.h"
#include "console/resources/resource.h"
#include "platform/appfw/message_box.h"
#include "platform/appfw/window.h"

namespace console {
namespace {

UINT ServiceMenuOf(int32_t category)
{
    switch (category) {
    case kMailCategory:
        return IDR_MAIL_SERVICE_MENU;
    case kLdapCategory:
        return IDR_LDAP_SERVICE_MENU;
    // Also for a service whose category is not known yet.
    default:
        return IDR_SERVICE_MENU;
    }
}

/// A directory that answers at all does so in this time, and the menu for the item is then right from the start.
constexpr DWORD kPatience = 300;

} // namespace

// A sheet is empty until it is first shown. Destroying this struct closes the sheets through
// ~ModuleThread.
struct CDirvaleItem::Windows {
    std::optional<ModuleThread> m_pPropertiesThread;
    std::optional<ModuleThread> m_pCommInfoThread;
    std::optional<ModuleThread> m_pStatisticsThread;
    std::optional<ModuleThread> m_pNicknamesThread;
    base::KernelHandle m_hAttrEditorProcess;
    base::KernelHandle m_hMailToolProcess;
};

CDirvaleItem::CDirvaleItem(Surroundings& surroundings, Member member)
    : m_surroundings(surroundings), m_nType(member.type), m_nCategory(member.category),
      m_strName(std::move(member.name)), m_strDescription(std::move(member.description))
{
}

CDirvaleItem::CDirvaleItem(CContainerItem& parent, Member member) : CDirvaleItem(parent.Around(), std::move(member))
{
    m_parent = &parent;
}

CDirvaleItem::~CDirvaleItem()
{
    // Callbacks of a running command hold a bare pointer to this item; once forgotten, they are
    // not called.
    m_surroundings.commands.Forget(*this);
}

bool CDirvaleItem::IsWithin(const CDirvaleItem& itemOrAncestor) const
{
    // Goes up the parents until one matches or a root, which has none, is reached. An item is
    // within itself.
    return this == &itemOrAncestor || (m_parent && m_parent->IsWithin(itemOrAncestor));
}

bool CDirvaleItem::IsAdminList() const
{
    // Directory assistance may deliver it without the category.
    return Type() == kListType &&
           (Category() == kAdminListCategory || base::StartsWithNoCase(GetName(), VEV_ADMIN_LIST_NAME "@"));
}

int CDirvaleItem::GetImage() const
{
    const CTypeItem* type = FindType();
    return type ? type->image : m_surroundings.images.WithoutModule(Type());
}

std::string CDirvaleItem::GetTypeDescription() const
{
    const CTypeItem* type = FindType();
    return type ? type->description : TypeNameWithoutModule(Type());
}

UINT CDirvaleItem::GetContextMenuId() const
{
    if (!FindType())
        return IDR_BACKGROUND_MENU;
    switch (Type()) {
    case kUserType:
        return IDR_USER_MENU;
    case kListType:
        return IsAdminList() ? IDR_ADMIN_LIST_MENU : IDR_LIST_MENU;
    case kNicknameType:
        return IDR_NICKNAME_MENU;
    case kServiceType:
        return ServiceMenuOf(Category());
    case kGroupType:
        return IDR_GROUP_MENU;
    case kOrganizationType:
        return IDR_ORGANIZATION_MENU;
    case kServerType:
        return IDR_SERVER_MENU;
    default:
        return IDR_EXPLORE_MENU;
    }
}

void CDirvaleItem::ResolveCategory(std::function<void(bool)> resolved)
{
    // The caller is answered within this call when there is nothing to look up: another type, or a
    // category that is known.
    if ((Type() != kListType && Type() != kServiceType) || Category() != kAnyCategory)
        return resolved(false);
    // Shared by both lambdas: ask fills it on the worker thread, take reads it on the main thread
    // once the command has ended.
    const auto found = std::make_shared<std::optional<dirvale::ContainerMember>>();
    const auto ask = [found, name = GetName(), type = Type()] {
        dirvale::CDirvaleContainerDriver container;
        container.SetContainerName(name);
        container.SetReadMemberType(type);
        container.SetMatchString(name);
        *found = container.ReadNextMember();
        // Becomes the command's answer, 1 or 0. A command that throws ends as 0 too, so take then
        // leaves type and category alone.
        return *found && (*found)->type > kNoType;
    };
    const auto take = [this, found, resolved = std::move(resolved)](bool isFound) {
        if (isFound) {
            m_nType = static_cast<TypeId>((*found)->type);
            m_nCategory = (*found)->subtype;
        }
        resolved(isFound);
    };
    // With this patience, take may already have run when Start returns. While the item has another
    // command, Start does nothing and resolved is not called.
    m_surroundings.commands.Start(*this, ask, take, kPatience);
}

CDirvaleItem::Windows& CDirvaleItem::OwnWindows()
{
    if (!m_windows)
        m_windows = std::make_unique<Windows>();
    return *m_windows;
}

CTypeItem* CDirvaleItem::Required(CTypeItem* type) const
{
    if (!type)
        appfw::ShowMessage(appfw::FormatText(IDS_MODULE_MISSING, Type(), Category()));
    return type;
}

template <typename Sheet, typename... Argument>
void CDirvaleItem::ShowSheet(Sheet& sheet, CTypeItem* type, auto show, Argument... arguments)
{
    if (sheet && sheet->IsShowing())
        return sheet->Raise();

    const appfw::WaitCursor waiting;
    // What is left here has no window any more. Letting it go first leaves the member empty if the
    // new sheet cannot be shown.
    sheet.reset();
    if (!Required(type))
        return;
    if (appfw::MessageThread* thread = (type->*show)(GetName(), arguments...))
        sheet.emplace(*thread);
    else
        ReportModuleFailure(*type);
}

void CDirvaleItem::ShowProperties()
{
    ShowSheet(OwnWindows().m_pPropertiesThread, FindType(), &CTypeItem::ShowProperties);
}

void CDirvaleItem::ShowCommInfo()
{
    ShowSheet(OwnWindows().m_pCommInfoThread, FindType(), &CTypeItem::ShowCommInfo);
}

void CDirvaleItem::ShowStatistics()
{
    ShowSheet(OwnWindows().m_pStatisticsThread, FindType(), &CTypeItem::ShowStatistics);
}

void CDirvaleItem::ShowNicknames(CDvdaClient* client)
{
    // Looks up the module for nicknames, not the one for this item, whose name it still gets.
    CTypeItem* const nicknames = m_surroundings.types.FindType(kNicknameType, kAnyCategory);
    ShowSheet(OwnWindows().m_pNicknamesThread, nicknames, &CTypeItem::ShowNicknames, client);
}

void CDirvaleItem::ShowAttributes()
{
    StartTool(m_surroundings.tools.attributeEditor, GetName(), OwnWindows().m_hAttrEditorProcess);
}

void CDirvaleItem::ManageMail()
{
    StartTool(m_surroundings.tools.mailTool, GetName(), OwnWindows().m_hMailToolProcess);
}

void CDirvaleItem::ManageLdap()
{
    // Copies the path and the name, since the lambda runs on another thread.
    const auto start = [path = m_surroundings.tools.ldapTool, name = GetName()] {
        StartLdapTool(path, name);
        return IDOK;
    };
    m_surroundings.commands.Start(*this, start, [](int) {});
}

void CDirvaleItem::Change(CTypeItem::Command (CTypeItem::*change)(const std::string&), Done done)
{
    CTypeItem* const type = Required(FindType());
    if (!type)
        return;
    // An answer of 0 means that the module failed or the command threw, and is reported. IDOK
    // calls done; another answer, such as IDCANCEL, ends the matter silently.
    m_surroundings.commands.Start(*this, (type->*change)(GetName()), [type, done = std::move(done)](int answer) {
        if (answer == 0)
            ReportModuleFailure(*type);
        if (answer == IDOK)
            done();
    });
}

void CDirvaleItem::Rename(Done done)
{
    Change(&CTypeItem::RenameDirvaleItem, std::move(done));
}

void CDirvaleItem::Delete(Done done)
{
    // The category decides whether this is an administrators' list and which module FindType
    // gives, so it is asked for first. If it cannot be had, the deletion goes on with what is
    // known.
    ResolveCategory([this, done = std::move(done)](bool) {
        if (IsAdminList()) {
            appfw::ShowMessage(IDS_ADMIN_LIST_STAYS);
            return;
        }
        CTypeItem* const type = Required(FindType());
        if (!type)
            return;
        const auto erase = type->DeleteDirvaleItem(GetName(), m_surroundings.tools.genericServiceModule);
        // The same item can start a second command here, because Finish drops the lookup before it
        // calls back.
        m_surroundings.commands.Start(*this, erase, [done](int answer) {
            if (answer == IDOK || answer == IDYES)
                done();
        });
    });
}

void ReportModuleFailure(const CTypeItem& type)
{
    appfw::ShowMessage(appfw::SubstituteText(IDS_FAILED_TO_LOAD, type.path));
}

} // namespace console
