// Users, lists, nicknames and services, and the members of lists.
#include "lib/api/directory/records.h"
#include "lib/api/login/password_text.h"
#include "lib/wire/port.h"
#include "orvex/accounts.h"

#include <ctime>

using namespace api;

namespace {

constexpr rpc::Procedure kAddMember{kDirectory, 7, 75_ticks};
constexpr rpc::Procedure kDeleteMember{kDirectory, 8, 75_ticks};
constexpr rpc::Procedure kTestMembership{kDirectory, 9, 300_ticks};
constexpr rpc::Procedure kRename{kDirectory, 29, 75_ticks};

Status Validate(const VEV_DV_SESS* session, const char* name)
{
    if (!session)
        return VEV_DV_NO_SESSION;
    Name stored;
    return TakeNewName(session, name, stored) ? VEV_DV_BAD_NAME : VevValidateDvName(session->option, stored.c_str(), 0);
}

VEV_ASSOC_RECORD NewUser(const Description& description)
{
    VEV_USER_RECORD user{.ports = {wire::kNullPort, wire::kNullPort, wire::kNullPort},
                         .reserved2 = {0xFF, '3', 0, 0},
                         .reserved3 = {0xFF, 0},
                         .lastPasswordChange = static_cast<VEV_TIME_T>(std::time(nullptr))};
    base::CopyText(user.description, description);
    std::ranges::fill(user.expiration, '0');
    std::ranges::fill(user.laterExpiration, '0');
    return {.kind = VEV_KIND_USER, .user = user};
}

/// On a server without attributes the profile replaces this record, so it must exist.
Status AddBlankProfile(VEV_DV_SESS* session, const Name& user)
{
    constexpr char kBlank[] = "     ";
    return AddRecord(session, {VEV_CLASS_USER, VEV_RECORD_PROFILE, user}, BytesRecord(kBlank, sizeof kBlank));
}

struct Membership {
    Name member;
    Name list;

    Status Take(const VEV_DV_SESS* session, Conversion memberConversion, const char* memberName, const char* listName)
    {
        const Status status = TakeText(session, memberConversion, memberName, member);
        return status ? status : TakeName(session, listName, list);
    }
    void WriteTo(wire::Writer& writer) const { writer(member, list); }
};

} // namespace

VEV_STATUS WINAPI VevAddSDvUser(VEV_DV_SESS* session, const char* name, const char* password, const char* description,
                                const char* profile)
{
    RecordKey key{VEV_CLASS_USER, VEV_RECORD_MAIN};
    if (const Status status = TakeNewName(session, name, key.name))
        return status;
    Password clear;
    const base::WipeOnExit wipe(clear);
    if (const Status status = TakeText(session, Conversion::ToPc, password, clear, VEV_DV_BAD_NEW_PASSWORD))
        return status;
    if (!CanLogInWith(session, clear))
        return VEV_DV_BAD_NEW_PASSWORD;
    Description text;
    if (const Status status = TakeDescription(session, description, text))
        return status;
    if (base::OrEmpty(profile).size() >= VEV_PROFILE_SIZE)
        return VEV_DV_PROFILE_TOO_LONG;
    if (const Status status = Validate(session, name))
        return status;

    if (const Status status = AddRecord(session, key, NewUser(text), clear))
        return status;
    Status status = AddBlankProfile(session, key.name);
    if (status == VEV_OK)
        status = VevSetSDvProfile(session, name, profile ? profile : "");
    // One that has a profile already is somebody else's, who gave it the same password while our request was lost.
    if (status == VEV_OK || status == VEV_DV_EXISTS)
        return status;
    // Half an account could log in, without the limits that its maker has yet to set. One that stays must not be taken
    // for one that was refused.
    return DeleteRecord(session, key) ? VEV_TIMED_OUT : status;
}

VEV_STATUS WINAPI VevAddSDvList(VEV_DV_SESS* session, const char* name, const char* description)
{
    RecordKey key{VEV_CLASS_LIST, VEV_RECORD_MAIN};
    if (const Status status = TakeNewName(session, name, key.name))
        return status;
    if (const Status status = Validate(session, name))
        return status;
    Description text;
    if (const Status status = TakeDescription(session, description, text))
        return status;

    VEV_LIST_RECORD list{};
    const std::string_view fullName = key.name;
    if (base::EqualsNoCase(fullName.substr(0, fullName.find('@')), VEV_ADMIN_LIST_NAME))
        list.type = VEV_ADMIN_LIST_TYPE;
    base::CopyText(list.description, text);
    return AddRecord(session, key, {.kind = VEV_KIND_LIST, .list = list});
}

VEV_STATUS WINAPI VevAddSDvNickname(VEV_DV_SESS* session, const char* nickname, const char* target)
{
    if (const Status status = Validate(session, nickname))
        return status;
    RecordKey key{VEV_CLASS_NICKNAME, VEV_RECORD_MAIN};
    TakeNewName(session, nickname, key.name);
    Name stored;
    if (const Status status = TakeNewName(session, target, stored))
        return status;

    VEV_NICKNAME_RECORD record{.hash = VevHashDvName(stored.c_str())};
    base::CopyText(record.target, stored);
    return AddRecord(session, key, {.kind = VEV_KIND_NICKNAME, .nickname = record});
}

VEV_STATUS WINAPI VevDeleteSDvUser(VEV_DV_SESS* session, const char* name)
{
    return VevDeleteSDvAssocRecord(session, VEV_CLASS_USER, VEV_RECORD_MAIN, name);
}

VEV_STATUS WINAPI VevDeleteSDvList(VEV_DV_SESS* session, const char* name)
{
    return VevDeleteSDvAssocRecord(session, VEV_CLASS_LIST, VEV_RECORD_MAIN, name);
}

VEV_STATUS WINAPI VevDeleteSDvNickname(VEV_DV_SESS* session, const char* name)
{
    return VevDeleteSDvAssocRecord(session, VEV_CLASS_NICKNAME, VEV_RECORD_MAIN, name);
}

VEV_STATUS WINAPI VevDeleteSDvSvc(VEV_DV_SESS* session, const char* name)
{
    return VevDeleteSDvAssocRecord(session, VEV_CLASS_SERVICE, VEV_RECORD_MAIN, name);
}

VEV_STATUS WINAPI VevRenameSDvObj(VEV_DV_SESS* session, uint16_t objectClass, const char* oldName, const char* newName)
{
    Name from;
    if (const Status status = TakeNewName(session, oldName, from))
        return status;
    Name to;
    if (const Status status = TakeNewName(session, newName, to))
        return status;
    // Only a name that is free now can be found taken by our own request.
    VEV_ASSOC_RECORD renamed;
    const bool isFree = ReadMainRecord(session, objectClass, to, renamed) == VEV_DV_NOT_FOUND;
    return ChangeDirectory(session, kRename, rpc::In(objectClass, from, to), [&](Status refusal) {
        return isFree && refusal == VEV_DV_NOT_FOUND && !ReadMainRecord(session, objectClass, to, renamed);
    });
}

VEV_STATUS WINAPI VevGetSDvSvc(VEV_DV_SESS* session, const char* name, char* description, uint16_t* descriptionSize,
                               char* server, uint16_t* serverSize, uint16_t* type)
{
    Name plain;
    if (const Status status = TakeName(session, name, plain))
        return status;
    VEV_ASSOC_RECORD record;
    if (const Status status = ReadMainRecord(session, VEV_CLASS_SERVICE, plain, record))
        return status;
    GiveValue(record.service.type, type);
    const Status descriptionStatus = GiveDescription(session, record.service.description, description, descriptionSize);
    const Status serverStatus = GiveText(record.service.server, server, serverSize);
    return serverStatus ? serverStatus : descriptionStatus;
}

VEV_STATUS WINAPI VevAddSDvMember(VEV_DV_SESS* session, const char* member, const char* list)
{
    Membership names;
    if (const Status status = names.Take(session, Conversion::ToLatin1, member, list))
        return status;
    return ChangeDirectory(session, kAddMember, rpc::In(names), MadeIf(VEV_DV_ALREADY_MEMBER));
}

VEV_STATUS WINAPI VevDeleteSDvMember(VEV_DV_SESS* session, const char* member, const char* list)
{
    Membership names;
    if (const Status status = names.Take(session, Conversion::ToAscii, member, list))
        return status;
    return ChangeDirectory(session, kDeleteMember, rpc::In(names), MadeIf(VEV_DV_NOT_MEMBER));
}

VEV_STATUS WINAPI VevTestSDvMembership(VEV_DV_SESS* session, const char* member, const char* list, uint16_t option,
                                       uint16_t* isMember)
{
    Membership names;
    if (const Status status = names.Take(session, Conversion::ToAscii, member, list))
        return status;
    uint16_t answer = 0;
    if (const Status status = CallDirectory(session, kTestMembership, rpc::In(names, option), rpc::Out(answer)))
        return status;
    GiveValue(answer, isMember);
    return VEV_OK;
}
