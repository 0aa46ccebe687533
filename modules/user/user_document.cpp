#include "modules/user/user_document.h"

#include "platform/appfw/window.h"

namespace user {

bool CUserDocument::Open(const std::string& name)
{
    const appfw::WaitCursor wait;
    m_groupRead = false;
    m_user.SetUserName(name);
    return Succeeded(m_user);
}

dirvale::CDirvaleContainerDriver& CUserDocument::Group()
{
    if (!m_groupRead) {
        const std::string name = m_user.UserName();
        m_group.SetContainerName(name.substr(name.find('@') + 1));
        if (m_group.ObjectErrorCode())
            throw std::runtime_error(m_group.ErrorString());
        m_groupRead = true;
    }
    return m_group;
}

} // namespace user
