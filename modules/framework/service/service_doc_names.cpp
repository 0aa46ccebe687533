#include "modules/framework/service/service_doc.h"
#include "orvex/workstation.h"

namespace modules {
namespace {

using Name = base::FixedString<VEV_NAME_SIZE>;

constexpr uint16_t kFullNameParts = 3;
constexpr Status kNoUserName = 1813;

Status BreakName(const std::string& name, std::vector<std::string>& parts)
{
    char buffer[100];
    char* starts[kFullNameParts];
    uint16_t size = sizeof buffer, count = kFullNameParts;
    const Status status = VevBreakDvName(name.c_str(), buffer, &size, starts, &count);
    parts.assign(starts, starts + (status ? 0 : count));
    return status;
}

/// Leaves the name as it is unless it can be completed.
Status Complete(decltype(VevFormatSDvName) format, VEV_DV_SESS* session, std::string& name)
{
    Name full;
    uint16_t size = Name::kSize;
    const Status status = format(session, name.c_str(), full.data(), &size);
    if (status == VEV_OK)
        name = full;
    return status;
}

Status VerifyCredential()
{
    VEV_NONCE nonce{};
    if (const Status status = VevGetNonce(&nonce))
        return status;
    VEV_PORT ownPort{};
    VevGetGlobalVar(VEV_VAR_ROUTING_PORT, &ownPort, sizeof ownPort);
    Name user;
    const Status status = VevVerifyNonce(&nonce, user.data(), &ownPort);
    if (status != VEV_BAD_FAMILY)
        return status;
    // A workstation without a native address cannot have its credential verified.
    VevGetUserName(user.data());
    return user.empty() ? kNoUserName : VEV_OK;
}

} // namespace

bool CZelServiceDoc::ValidateLogin()
{
    return Succeeded(VerifyCredential());
}

bool CZelServiceDoc::GetIsAnAdministrator()
{
    const bool is = m_service.IsAnAdministrator();
    m_result = m_service.ObjectErrorCode();
    return is;
}

bool CZelServiceDoc::IsUserOn(const std::string& list)
{
    const std::string user = GetDvUserName();
    uint16_t isMember = 0;
    Status status = VevTestSDvMembership(GetDvSession(), user.c_str(), list.c_str(), VEV_MEMBER_INDIRECT, &isMember);
    if (status == VEV_DV_UNAVAILABLE)
        status = VevTestDvMembership(user.c_str(), list.c_str(), VEV_MEMBER_INDIRECT, &isMember);
    return Succeeded(status) && isMember;
}

bool CZelServiceDoc::GetIsAServerAdministrator()
{
    return IsUserOn("Adminlist@" + GetServerName() + "@Servers");
}

bool CZelServiceDoc::GetIsAGroupAdministrator(const std::string& name)
{
    const std::string list = BuildNewDvName(name, VEV_ADMIN_LIST_NAME, nullptr, nullptr);
    m_list.SetListName(list);
    const bool is = m_list.IsAnAdministrator();
    return Succeeded(m_list.ObjectErrorCode()) ? is : IsUserOn(list);
}

std::string CZelServiceDoc::GetFormattedDvName(const std::string& name)
{
    m_nameSpace.SetASCIIName(name);
    return m_nameSpace.FormattedName();
}

bool CZelServiceDoc::IsDirvaleName(const std::string& name)
{
    m_nameSpace.SetASCIIName(name);
    return m_nameSpace.ObjectErrorCode() == VEV_OK;
}

bool CZelServiceDoc::IsServerName()
{
    const bool is = IsDirvaleName(GetServerName() + "@Servers") && m_nameSpace.ObjectType() == dirvale::kGroup;
    return Succeeded(is ? VEV_OK : VEV_DV_NO_SUCH_SERVER);
}

std::string CZelServiceDoc::BuildNewDvName(const std::string& name, const char* item, const char* group,
                                           const char* organization)
{
    m_nameSpace.SetASCIIName(name);
    std::string built = (item ? item : m_nameSpace.ItemName()) + '@' + (group ? group : m_nameSpace.GroupName()) + '@' +
                        (organization ? organization : m_nameSpace.OrganizationName());
    if (!IsDirvaleName(built)) {
        Complete(VevFormatSDvName, GetDvSession(), built);
        m_result = m_nameSpace.ObjectErrorCode();
    }
    return built;
}

int32_t CZelServiceDoc::BuildNewServiceName(std::string& name, std::string group, std::string organization)
{
    if (!ValidateLogin()) {
        const int32_t code = m_loggedIn.ObjectErrorCode();
        return m_result = code ? code : m_result;
    }

    std::vector<std::string> parts;
    if (organization.empty() && BreakName(GetDvUserName(), parts) == VEV_OK && parts.size() == kFullNameParts) {
        organization = parts[2];
        if (group.empty())
            group = parts[1];
    }
    if (!Succeeded(BreakName(name, parts)))
        return m_result;
    const std::string item = parts.empty() ? std::string() : parts[0];
    if (parts.size() > 1)
        group = parts[1];
    if (parts.size() > 2)
        organization = parts[2];

    VEV_DV_SESS* const session = GetDvSession();
    Status status = Complete(VevFormatSDvOrg, session, organization);
    group += '@' + organization;
    if (status == VEV_OK)
        status = Complete(VevFormatSDvGroup, session, group);
    name = item + '@' + group;
    if (status == VEV_OK && item.size() >= VEV_ITEM_NAME_SIZE)
        status = VEV_DV_ITEM_TOO_LONG;
    if (!Succeeded(status))
        return m_result;

    std::string existing = name;
    status = Complete(VevFormatSDvName, session, existing);
    return m_result = status == VEV_DV_NOT_FOUND ? VEV_OK : status == VEV_OK ? VEV_DV_EXISTS : status;
}

std::string CZelServiceDoc::GetDirvaleHomeServer(const std::string& name)
{
    std::vector<std::string> parts;
    std::string server;
    if (Succeeded(BreakName(name, parts)) && parts.size() == kFullNameParts)
        ReadString(parts[1] + '@' + parts[2], VEV_CLASS_GROUP, kServerAttribute, server);
    return server;
}

} // namespace modules
