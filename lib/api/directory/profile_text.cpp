// A user's login profile, which is an attribute, or a record where the server refuses that.
#include "lib/api/directory/records.h"
#include "lib/api/login/login_service.h"
#include "orvex/accounts.h"
#include "orvex/attributes.h"

using namespace api;

namespace {

constexpr VEV_ATTR_ID kProfileAttribute{1, 1};
constexpr size_t kProfileRecordSize = 1024;

Status CompleteUser(VEV_DV_SESS* session, const char* user, Name& fullName)
{
    uint16_t size = fullName.kSize;
    return VevFormatSDvName(session, user, fullName.data(), &size);
}

/// Unlike other texts, a name that does not fit arrives empty.
Status GiveWholeName(const Name& name, char* buffer, uint16_t* size)
{
    const bool hasRoom = size && *size > 0;
    const Status status = GiveText(name, buffer, size, VEV_DV_NAME_CUT);
    if (status && hasRoom)
        buffer[0] = '\0';
    return status;
}

Status ReadProfile(VEV_DV_SESS* session, const Name& user, base::FixedString<VEV_PROFILE_SIZE + 1>& text)
{
    uint32_t type = VEV_ATTR_BINARY;
    uint32_t offset = 0;
    uint32_t count = VEV_PROFILE_SIZE;
    uint32_t flags = 0;
    const Status status = VevGetSDvAttr(session, user.c_str(), VEV_CLASS_USER, &kProfileAttribute, &type, &offset,
                                        &count, text.data(), &flags);
    if (status != VEV_ATTR_NOT_FOUND)
        return status;
    uint16_t size = VEV_PROFILE_SIZE;
    return VevGetSDvAssocRecord(session, VEV_RECORD_PROFILE, user.c_str(), VEV_CLASS_USER, nullptr, nullptr, nullptr,
                                text.data(), &size);
}

} // namespace

VEV_STATUS WINAPI VevGetSDvProfile(VEV_DV_SESS* session, const char* user, char* profile, uint16_t* profileSize,
                                   char* fullName, uint16_t* fullNameSize)
{
    Name name;
    if (const Status status = CompleteUser(session, user, name))
        return status;
    const Status nameStatus = GiveWholeName(name, fullName, fullNameSize);
    if (!profile)
        return nameStatus;
    if (!profileSize || *profileSize == 0)
        return VEV_DV_VALUE_CUT;

    base::FixedString<VEV_PROFILE_SIZE + 1> text;
    if (const Status status = ReadProfile(session, name, text))
        return status;
    if (!base::CopyText({profile, *profileSize}, text))
        return VEV_DV_VALUE_CUT;
    *profileSize = text.size() + 1;
    return nameStatus;
}

VEV_STATUS WINAPI VevSetSDvProfile(VEV_DV_SESS* session, const char* user, const char* profile)
{
    Name name;
    if (const Status status = CompleteUser(session, user, name))
        return status;
    base::FixedString<VEV_PROFILE_SIZE> text;
    if (const Status status = TakeText(session, Conversion::ToAscii, profile, text, VEV_DV_PROFILE_TOO_LONG))
        return status;

    const size_t size = text.size() + 1;
    uint32_t offset = 0;
    uint32_t flags = VEV_ATTR_TRUNCATE;
    const Status status = VevSetSDvAttr(session, name.c_str(), VEV_CLASS_USER, &kProfileAttribute, VEV_ATTR_BINARY,
                                        &offset, size, text.c_str(), &flags);
    if (status != VEV_ATTR_REFUSED && status != VEV_ATTR_RESERVED)
        return status;
    if (size > kProfileRecordSize)
        return VEV_DV_RECORD_TOO_LONG;
    const auto store = [&](decltype(VevSetSDvAssocRecord) call) {
        return call(session, VEV_RECORD_PROFILE, name.c_str(), VEV_CLASS_USER, text.c_str(), size);
    };
    const Status replaced = store(VevSetSDvAssocRecord);
    return replaced == VEV_DV_NOT_FOUND ? store(VevAddSDvAssocRecord) : replaced;
}

VEV_STATUS WINAPI VevGetSDvProfileEntryEx(VEV_PORT* loginPort, const char* user, const char* keyword, uint16_t a,
                                          uint16_t b, uint16_t c, char* value, char* text)
{
    return GetProfileEntryEx(loginPort, user, keyword, {a, b, c}, value, text);
}
