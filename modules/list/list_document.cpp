#include "modules/list/list_document.h"

#include "automation/client/nickname_driver.h"
#include "platform/base/strings.h"

namespace list {

bool CListDoc::Open(const std::string& name)
{
    const base::WaitCursor wait;
    m_list.SetListName(name);
    return Succeeded(m_list);
}

bool CListDoc::IsAdminList() const
{
    return base::StartsWithNoCase(m_list.ListName(), VEV_ADMIN_LIST_NAME "@");
}

std::optional<std::string> CListDoc::CompleteName(std::string_view typed)
{
    std::string name = modules::HomeGroup::Of(m_list.ListName()).CompleteName(typed);
    // Only a whole name can be checked: an item on its own would be held to the length of an organization.
    m_name.SetBreakName(name);
    return dirvale::ValueIf(modules::IsCompleteName(name) && !m_name.ObjectErrorCode(), name);
}

std::optional<dirvale::ListMember> CListDoc::LookUp(const std::string& name)
{
    const base::WaitCursor wait;
    m_name.SetASCIIName(name);
    if (!Succeeded(m_name))
        return std::nullopt;
    if (m_name.ObjectType() != dirvale::kNickname)
        return dirvale::ListMember{m_name.FormattedName(), m_name.ObjectType()};

    dirvale::CDirvaleNickNameDriver nickname;
    nickname.SetNickName(name);
    if (!Succeeded(nickname)) {
        // Callers ask the name why it was not found.
        m_name.SetObjectErrorCode(nickname.ObjectErrorCode());
        return std::nullopt;
    }
    return dirvale::ListMember{nickname.ResolvedName(), nickname.ResolvedObjectType()};
}

} // namespace list
