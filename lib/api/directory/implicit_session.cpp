// The twins of the directory calls that work on the process's implicit session.
#include "lib/api/directory/session.h"
#include "orvex/accounts.h"

#include <cstring>

using api::OnImplicitSession;

namespace {

/// For twins that end in a name's buffer and its size.
template <typename Function, typename... Argument>
Status WithNameSize(Function function, Argument... arguments)
{
    uint16_t size = VEV_NAME_SIZE;
    return OnImplicitSession(function, arguments..., &size);
}

/// For twins that end in a profile, which the caller limits to `size` bytes with the terminator.
template <typename Function, typename... Argument>
Status WithCutProfile(const char* profile, uint16_t size, Function function, Argument... arguments)
{
    return Guarded([&] {
        const std::string cut(profile ? profile : "", profile && size ? strnlen(profile, size - 1) : 0);
        return OnImplicitSession(function, arguments..., profile ? cut.c_str() : nullptr);
    });
}

} // namespace

VEV_STATUS WINAPI VevVerifyRouteRev(const char* name)
{
    return OnImplicitSession(VevVerifySRouteRev, name);
}

VEV_STATUS WINAPI VevFormatDvName(char name[VEV_NAME_SIZE])
{
    return WithNameSize(VevFormatSDvName, name, name);
}

VEV_STATUS WINAPI VevFormatDvGroup(char name[VEV_NAME_SIZE])
{
    return WithNameSize(VevFormatSDvGroup, name, name);
}

VEV_STATUS WINAPI VevFormatDvOrg(char name[VEV_NAME_SIZE])
{
    return WithNameSize(VevFormatSDvOrg, name, name);
}

VEV_STATUS WINAPI VevListDvNames(const char* pattern, uint16_t level, uint16_t objectClass,
                                 const VEV_LIST_FILTER* filter, uint16_t* cursor, VEV_ASSOC_RECORD* page)
{
    return OnImplicitSession(VevListSDvNames, pattern, level, objectClass, filter, cursor, page);
}

VEV_STATUS WINAPI VevAddDvUser(const char* name, const char* password, const char* description, const char* profile,
                               uint16_t profileSize)
{
    return WithCutProfile(profile, profileSize, VevAddSDvUser, name, password, description);
}

VEV_STATUS WINAPI VevAddDvList(const char* name, const char* description)
{
    return OnImplicitSession(VevAddSDvList, name, description);
}

VEV_STATUS WINAPI VevAddDvNickname(const char* nickname, const char* target)
{
    return OnImplicitSession(VevAddSDvNickname, nickname, target);
}

VEV_STATUS WINAPI VevDeleteDvUser(const char* name)
{
    return OnImplicitSession(VevDeleteSDvUser, name);
}

VEV_STATUS WINAPI VevDeleteDvList(const char* name)
{
    return OnImplicitSession(VevDeleteSDvList, name);
}

VEV_STATUS WINAPI VevDeleteDvNickname(const char* name)
{
    return OnImplicitSession(VevDeleteSDvNickname, name);
}

VEV_STATUS WINAPI VevSetDvDesc(const char* name, uint16_t objectClass, const char* description)
{
    return OnImplicitSession(VevSetSDvDesc, name, objectClass, description);
}

VEV_STATUS WINAPI VevAddDvMember(const char* member, const char* list)
{
    return OnImplicitSession(VevAddSDvMember, member, list);
}

VEV_STATUS WINAPI VevDeleteDvMember(const char* member, const char* list)
{
    return OnImplicitSession(VevDeleteSDvMember, member, list);
}

VEV_STATUS WINAPI VevTestDvMembership(const char* member, const char* list, uint16_t option, uint16_t* isMember)
{
    return OnImplicitSession(VevTestSDvMembership, member, list, option, isMember);
}

VEV_STATUS WINAPI VevGetDvListMembers(const char* list, uint16_t* cursor, VEV_ASSOC_RECORD* page)
{
    return OnImplicitSession(VevGetSDvListMembers, list, cursor, page);
}

VEV_STATUS WINAPI VevGetDvAssocRecord(uint16_t type, const char* name, uint16_t objectClass, VEV_ASSOC_RECORD* record,
                                      char* fullName, void* value, uint16_t valueSize)
{
    uint16_t nameSize = VEV_NAME_SIZE;
    return OnImplicitSession(VevGetSDvAssocRecord, type, name, objectClass, record, fullName, &nameSize, value,
                             &valueSize);
}

VEV_STATUS WINAPI VevSetDvAssocRecord(uint16_t type, const char* name, uint16_t objectClass, const void* value,
                                      uint16_t length)
{
    return OnImplicitSession(VevSetSDvAssocRecord, type, name, objectClass, value, length);
}

VEV_STATUS WINAPI VevAddDvAssocRecord(uint16_t type, const char* name, uint16_t objectClass, const void* value,
                                      uint16_t length)
{
    return OnImplicitSession(VevAddSDvAssocRecord, type, name, objectClass, value, length);
}

VEV_STATUS WINAPI VevDeleteDvAssocRecord(uint16_t objectClass, uint16_t type, const char* name)
{
    return OnImplicitSession(VevDeleteSDvAssocRecord, objectClass, type, name);
}

VEV_STATUS WINAPI VevSetPassword(const char* name, const char* password, uint16_t selector)
{
    return OnImplicitSession(VevSetSPassword, name, password, selector);
}

VEV_STATUS WINAPI VevVerifyPassword(const char* name, const char* password, uint16_t selector)
{
    return OnImplicitSession(VevVerifySPassword, name, password, selector);
}

VEV_STATUS WINAPI VevGetRpcPort(const char* name, VEV_PORT* port, char* fullName)
{
    return WithNameSize(VevGetSRpcPort, name, port, fullName);
}

VEV_STATUS WINAPI VevSetRpcPort(const char* name, const VEV_PORT* port, char* fullName)
{
    return WithNameSize(VevSetSRpcPort, name, port, fullName);
}

VEV_STATUS WINAPI VevGetSppPort(const char* name, VEV_PORT* port, char* fullName)
{
    return WithNameSize(VevGetSSppPort, name, port, fullName);
}

VEV_STATUS WINAPI VevSetSppPort(const char* name, const VEV_PORT* port, char* fullName)
{
    return WithNameSize(VevSetSSppPort, name, port, fullName);
}

VEV_STATUS WINAPI VevCreateSvrWkp(const char* server, uint16_t type, VEV_PORT* port)
{
    return OnImplicitSession(VevCreateSSvrWkp, server, type, port);
}

VEV_STATUS WINAPI VevGetSvrName(const VEV_PORT* port, char server[VEV_SERVER_NAME_SIZE])
{
    uint16_t size = VEV_SERVER_NAME_SIZE;
    return OnImplicitSession(VevGetSSvrName, port, server, &size);
}

VEV_STATUS WINAPI VevDisableLogin(const char* user)
{
    return OnImplicitSession(VevDisableSLogin, user);
}

VEV_STATUS WINAPI VevEnableLogin(const char* user)
{
    return OnImplicitSession(VevEnableSLogin, user);
}

VEV_STATUS WINAPI VevGetDvProfile(const char* user, char* profile, uint16_t* profileSize, char* fullName)
{
    return WithNameSize(VevGetSDvProfile, user, profile, profileSize, fullName);
}

VEV_STATUS WINAPI VevSetDvProfile(const char* user, const char* profile, uint16_t size)
{
    return WithCutProfile(profile, size, VevSetSDvProfile, user);
}
