// The security record of a user or a group: limits, login times and login locations.
#include "lib/api/directory/login_times.h"
#include "lib/api/directory/records.h"
#include "lib/api/directory/security_record.h"
#include "orvex/login.h"

#include <utility>

using namespace api;

namespace {

struct Holder {
    VEV_DV_SESS* session;
    const char* name;
    uint16_t objectClass;
};

Status Load(const Holder& holder, SecurityRecord& record)
{
    uint16_t size = sizeof record;
    return VevGetSDvAssocRecord(holder.session, VEV_RECORD_SECURITY, holder.name, holder.objectClass, nullptr, nullptr,
                                nullptr, &record, &size);
}

/// Says in a user's main record whether the user's own security holds, or the group's.
Status MarkOwnSecurity(const Holder& holder, bool own)
{
    RecordKey key{holder.objectClass, VEV_RECORD_MAIN};
    if (const Status status = TakeName(holder.session, holder.name, key.name))
        return status;
    VEV_ASSOC_RECORD record;
    if (const Status status = ReadMainRecord(holder.session, key.objectClass, key.name, record))
        return status;
    if (record.kind != VEV_KIND_USER || record.user.hasSecurity != !own)
        return VEV_OK;
    record.user.hasSecurity = own;
    return ReplaceRecord(holder.session, key, record);
}

void TellLoginService(const Holder& holder)
{
    VevResetCaps(nullptr, holder.name, 0);
}

Status Store(const Holder& holder, SecurityRecord& record, bool isNew)
{
    // The mail library writes its part on its own, so take the newest.
    if (SecurityRecord current; !Load(holder, current))
        record.mailSettings = current.mailSettings;
    const auto write = isNew ? VevAddSDvAssocRecord : VevSetSDvAssocRecord;
    Status status = write(holder.session, VEV_RECORD_SECURITY, holder.name, holder.objectClass, &record, sizeof record);
    if (!status && holder.objectClass == VEV_CLASS_USER)
        status = MarkOwnSecurity(holder, true);
    TellLoginService(holder);
    return status;
}

template <typename Deliver>
Status Inspect(const Holder& holder, const Deliver& deliver)
{
    SecurityRecord record;
    const Status loaded = Load(holder, record);
    if (loaded && loaded != VEV_DV_NOT_FOUND)
        return loaded;
    const Status delivered = deliver(std::as_const(record));
    return delivered ? delivered : loaded;
}

template <typename Edit>
Status Change(const Holder& holder, const Edit& edit)
{
    SecurityRecord record;
    const Status loaded = Load(holder, record);
    if (loaded && loaded != VEV_DV_NOT_FOUND)
        return loaded;
    if (const Status status = edit(record))
        return status;
    return Store(holder, record, loaded == VEV_DV_NOT_FOUND);
}

void SetIfGiven(uint8_t& field, const uint8_t* setting)
{
    if (setting)
        field = *setting;
}

void SetIfGiven(uint8_t& flags, uint8_t flag, const uint16_t* setting)
{
    if (setting)
        flags = *setting ? flags | flag : flags & ~flag;
}

Status TakeLocationText(const VEV_DV_SESS* session, const char* text, std::span<char> field, Status tooLong)
{
    base::FixedString<VEV_LOGIN_LOCATION_SIZE> plain;
    const Status status = TakeText(session, Conversion::ToAscii, text ? text : "", plain, tooLong);
    base::CopyText(field, plain);
    return status;
}

} // namespace

VEV_STATUS WINAPI VevGetSDvSecurity(VEV_DV_SESS* session, const char* name, uint16_t objectClass, uint8_t* maxSessions,
                                    uint8_t* clientMask, uint16_t* forceTermination, uint16_t* canChangeProfile,
                                    uint16_t* canChangePassword, uint16_t* forcePasswordChange,
                                    uint8_t* minPasswordLength, uint8_t* passwordLife)
{
    return Inspect({session, name, objectClass}, [&](const SecurityRecord& record) {
        GiveValue(record.maxSessions, maxSessions);
        GiveValue(record.clientMask, clientMask);
        GiveValue(record.forceTermination, forceTermination);
        GiveValue((record.flags & kCanChangeProfile) != 0, canChangeProfile);
        GiveValue((record.flags & kCanChangePassword) != 0, canChangePassword);
        GiveValue(record.forcePasswordChange, forcePasswordChange);
        GiveValue(record.minPasswordLength, minPasswordLength);
        GiveValue(record.passwordLife, passwordLife);
        return VEV_OK;
    });
}

VEV_STATUS WINAPI VevSetSDvSecurity(VEV_DV_SESS* session, const char* name, uint16_t objectClass,
                                    const uint8_t* maxSessions, const uint8_t* clientMask,
                                    const uint8_t* forceTermination, const uint16_t* canChangeProfile,
                                    const uint16_t* canChangePassword, const uint8_t* forcePasswordChange,
                                    const uint8_t* minPasswordLength, const uint8_t* passwordLife)
{
    return Change({session, name, objectClass}, [&](SecurityRecord& record) {
        SetIfGiven(record.maxSessions, maxSessions);
        SetIfGiven(record.clientMask, clientMask);
        SetIfGiven(record.forceTermination, forceTermination);
        SetIfGiven(record.flags, kCanChangeProfile, canChangeProfile);
        SetIfGiven(record.flags, kCanChangePassword, canChangePassword);
        SetIfGiven(record.forcePasswordChange, forcePasswordChange);
        SetIfGiven(record.minPasswordLength, minPasswordLength);
        SetIfGiven(record.passwordLife, passwordLife);
        return VEV_OK;
    });
}

VEV_STATUS WINAPI VevDeleteSDvSecurity(VEV_DV_SESS* session, const char* name, uint16_t objectClass)
{
    RecordKey key{objectClass, VEV_RECORD_SECURITY};
    if (const Status status = TakeName(session, name, key.name))
        return status;
    // A user's record stays, for the mail settings in it.
    const Holder holder{session, name, objectClass};
    const Status status = objectClass == VEV_CLASS_GROUP ? DeleteRecord(session, key) : MarkOwnSecurity(holder, false);
    TellLoginService(holder);
    return status;
}

VEV_STATUS WINAPI VevGetSDvWhenLogin(VEV_DV_SESS* session, const char* name, uint16_t objectClass, uint16_t slot,
                                     char* times, uint16_t* size)
{
    return Inspect({session, name, objectClass}, [&](const SecurityRecord& record) {
        return GiveText(slot < VEV_LOGIN_TIME_SLOTS ? base::TextIn(record.loginTimes[slot]) : "", times, size);
    });
}

VEV_STATUS WINAPI VevSetSDvWhenLogin(VEV_DV_SESS* session, const char* name, uint16_t objectClass, uint16_t slot,
                                     const char* times)
{
    return Guarded([&] {
        const auto normal = NormalizeLoginTimes(base::OrEmpty(times));
        if (slot >= VEV_LOGIN_TIME_SLOTS || !normal)
            return VEV_DV_BAD_LOGIN_TIMES;
        return Change({session, name, objectClass}, [&](SecurityRecord& record) {
            std::ranges::fill(record.loginTimes[slot], '\0');
            base::CopyText(record.loginTimes[slot], *normal);
            return VEV_OK;
        });
    });
}

VEV_STATUS WINAPI VevGetSDvWhereLoginCnt(VEV_DV_SESS* session, const char* name, uint16_t objectClass, uint16_t* count,
                                         uint16_t* maximum)
{
    return Inspect({session, name, objectClass}, [&](const SecurityRecord& record) {
        GiveValue(record.LocationCount(), count);
        GiveValue(VEV_MAX_LOGIN_LOCATIONS, maximum);
        return VEV_OK;
    });
}

VEV_STATUS WINAPI VevGetSDvWhereLogin(VEV_DV_SESS* session, const char* name, uint16_t objectClass, uint16_t index,
                                      char* server, uint16_t* serverSize, uint8_t* firstLink, uint8_t* secondLink,
                                      char* node, uint16_t* nodeSize)
{
    return Inspect({session, name, objectClass}, [&](const SecurityRecord& record) {
        const bool used = index < VEV_MAX_LOGIN_LOCATIONS && record.locations[index].server[0];
        const LoginLocation location = used ? record.locations[index] : LoginLocation{};
        GiveValue(location.firstLink, firstLink);
        GiveValue(location.secondLink, secondLink);
        const Status serverStatus = GiveText(base::TextIn(location.server), server, serverSize);
        const Status nodeStatus = GiveText(base::TextIn(location.node), node, nodeSize);
        return nodeStatus ? nodeStatus : serverStatus;
    });
}

VEV_STATUS WINAPI VevSetSDvWhereLogin(VEV_DV_SESS* session, const char* name, uint16_t objectClass, uint16_t index,
                                      const char* server, uint8_t firstLink, uint8_t secondLink, const char* node)
{
    return Change({session, name, objectClass}, [&](SecurityRecord& record) {
        const auto place = record.locations.begin() + std::min(index, record.LocationCount());
        if (place == record.locations.end())
            return VEV_DV_BAD_LOGIN_LOCATION;
        if (base::OrEmpty(server).empty()) {
            *std::shift_left(place, record.locations.end(), 1) = {};
            return VEV_OK;
        }
        *place = {.firstLink = firstLink, .secondLink = secondLink};
        if (const Status status = TakeLocationText(session, server, place->server, VEV_DV_GROUP_TOO_LONG))
            return status;
        return TakeLocationText(session, node, place->node, VEV_DV_BAD_LOGIN_LOCATION);
    });
}
