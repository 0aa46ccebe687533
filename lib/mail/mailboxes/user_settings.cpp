// A user's mail settings: four bytes that are written into the user's security record and read from the login service.

#include "lib/api/directory/security_record.h"
#include "lib/mail/mailboxes/administrators.h"
#include "lib/mail/session/places.h"
#include "orvex/login.h"
#include "orvex/rpc.h"

#include <cstring>

namespace mail {
namespace {

/// The limit lies in the upper seven bits of two bytes, whose lowest bit is always set.
struct StoredSettings {
    uint8_t limitHigh;
    uint8_t limitLow;
    uint8_t flags;
    uint8_t value;
};

constexpr uint8_t kFlagA = 0x01;
constexpr uint8_t kFlagB = 0x02;
constexpr uint8_t kFlagC = 0x04;
constexpr uint8_t kNotClass1 = 0x08;
constexpr uint8_t kNotClass2 = 0x10;
/// By class. Flag A doubles as the mark of class 0.
constexpr uint8_t kClassBits[] = {kFlagA | kNotClass1 | kNotClass2, kNotClass2, kNotClass1};
constexpr int16_t kLastClass = 2;

constexpr int kLimitBitsPerByte = 7;
constexpr int16_t kUsualLimit = 1000;
constexpr uint8_t kUnsetValue = 0x7F;
constexpr uint8_t kUsualValue = '3';

void Encode(const VEV_MAIL_USER_INFO2& settings, StoredSettings& stored)
{
    const int limit = std::max<int>(settings.messageLimit, VEV_MAIL_LEAST_LIMIT);
    stored.limitHigh = static_cast<uint8_t>(limit >> kLimitBitsPerByte << 1 | 1);
    stored.limitLow = static_cast<uint8_t>(limit << 1 | 1);
    stored.flags &= ~(kFlagA | kFlagB | kFlagC | kNotClass1 | kNotClass2);
    stored.flags |= kClassBits[settings.priorityClass] | (settings.flagB ? kFlagB : 0) | (settings.flagC ? kFlagC : 0);
    stored.value = static_cast<uint8_t>(settings.value);
}

int16_t ClassOf(uint8_t flags)
{
    if (!(flags & kNotClass2))
        return 2;
    if (!(flags & kNotClass1))
        return 1;
    return flags & kFlagA ? 0 : 2;
}

VEV_MAIL_USER_INFO2 Decode(const StoredSettings& stored)
{
    const auto limit = static_cast<int16_t>(stored.limitHigh >> 1 << kLimitBitsPerByte | stored.limitLow >> 1);
    const uint8_t value = stored.value & kUnsetValue;
    return {.messageLimit = limit > VEV_MAIL_HIGHEST_LIMIT ? kUsualLimit : limit,
            .priorityClass = ClassOf(stored.flags),
            .flagB = (stored.flags & kFlagB) != 0,
            .flagC = (stored.flags & kFlagC) != 0,
            .value = value == kUnsetValue ? kUsualValue : value};
}

struct LookupKey {
    uint16_t id;
    base::FixedString<16> text;

    void WriteTo(wire::Writer& writer) const { writer(id, text); }
};

struct LookupAnswer {
    Status status;
    Counted<> value;
    base::FixedString<32> text;

    void ReadFrom(wire::Reader& reader) { reader(status, value, text); }
};

Status Read(const char* user, StoredSettings& stored)
{
    constexpr rpc::Procedure kLookUp{{VEV_SERVICE_LOGIN}, 4, 600_ticks};
    constexpr uint16_t kCapabilitiesKey = 102;
    constexpr size_t kMostAnswers = 5;

    if (const Status status = CheckNameLength(user))
        return status;
    VEV_PORT loginService;
    if (const Status status = VevEasyFindSvc(VEV_SERVICE_LOGIN, &loginService))
        return status;
    const std::array keys{LookupKey{kCapabilitiesKey}};
    std::vector<LookupAnswer> answers;
    if (const Status status = rpc::Call(loginService, kLookUp, rpc::In(Name(user), wire::List(keys)),
                                        rpc::Out(wire::List(answers, kMostAnswers))))
        return status;
    if (!answers.empty() && answers.front().status != VEV_OK)
        return answers.front().status;
    if (answers.empty() || answers.front().value.bytes.size() < sizeof stored)
        return VEV_BAD_MESSAGE;
    std::memcpy(&stored, answers.front().value.bytes.data(), sizeof stored);
    return VEV_OK;
}

Status WriteIntoRecord(VEV_DV_SESS* directory, const char* user, const VEV_MAIL_USER_INFO2& settings)
{
    api::SecurityRecord record;
    VEV_ASSOC_RECORD found{};
    uint16_t size = sizeof record;
    const Status read = VevGetSDvAssocRecord(directory, VEV_RECORD_SECURITY, user, VEV_CLASS_USER, &found, nullptr,
                                             nullptr, &record, &size);
    // After any other failure the user may well have a record, which a new one would wipe out.
    if (read != VEV_OK && read != VEV_DV_NOT_FOUND)
        return read;
    StoredSettings stored{};
    std::memcpy(&stored, record.mailSettings.data(), sizeof stored);
    Encode(settings, stored);
    std::memcpy(record.mailSettings.data(), &stored, sizeof stored);
    const auto write = read == VEV_OK ? VevSetSDvAssocRecord : VevAddSDvAssocRecord;
    return write(directory, VEV_RECORD_SECURITY, user, VEV_CLASS_USER, &record, sizeof record);
}

Status Write(const Session& session, const char* user, const VEV_MAIL_USER_INFO2& settings)
{
    if (const Status status = CheckMayAdminister(session, user))
        return status;
    if (settings.messageLimit > VEV_MAIL_HIGHEST_LIMIT)
        return VEV_MAIL_LIMIT_TOO_HIGH;
    if (settings.priorityClass < 0 || settings.priorityClass > kLastClass)
        return VEV_MAIL_BAD_PARAMETER;
    if (const Status status = WriteIntoRecord(session.directory.Get(), user, settings))
        return status;
    // The settings are stored, even if the login service does not hear of them.
    VEV_PORT loginService;
    if (VevEasyFindSvc(VEV_SERVICE_LOGIN, &loginService) == VEV_OK)
        VevResetCaps(&loginService, user, kSpare);
    return VEV_OK;
}

} // namespace
} // namespace mail

using namespace mail;

VEV_STATUS WINAPI VevGetUserMailInfo(VEV_MAIL_SESSION* session, const char* user, VEV_MAIL_USER_INFO* settings)
{
    return InSession(session, [&](const Session&) {
        StoredSettings stored{};
        if (const Status status = Read(user, stored))
            return status;
        const VEV_MAIL_USER_INFO2 decoded = Decode(stored);
        Give(settings, {decoded.messageLimit, (stored.flags & kFlagA) != 0, decoded.flagB, decoded.flagC});
        return VEV_OK;
    });
}

VEV_STATUS WINAPI VevGetUserMailInfo2(VEV_MAIL_SESSION* session, const char* user, VEV_MAIL_USER_INFO2* settings)
{
    return InSession(session, [&](const Session&) {
        StoredSettings stored{};
        if (const Status status = Read(user, stored))
            return status;
        Give(settings, Decode(stored));
        return VEV_OK;
    });
}

VEV_STATUS WINAPI VevSetUserMailInfo(VEV_MAIL_SESSION* handle, const char* user, const VEV_MAIL_USER_INFO* settings)
{
    return InSession(handle, [&](const Session& session) {
        if (!settings)
            return VEV_MAIL_BAD_ARGUMENT;
        const int16_t priorityClass = settings->flagA ? 0 : kLastClass;
        return Write(session, user,
                     {settings->messageLimit, priorityClass, settings->flagB, settings->flagC, kUsualValue});
    });
}

VEV_STATUS WINAPI VevSetUserMailInfo2(VEV_MAIL_SESSION* handle, const char* user, const VEV_MAIL_USER_INFO2* settings)
{
    return InSession(handle, [&](const Session& session) {
        return settings ? Write(session, user, *settings) : VEV_MAIL_BAD_ARGUMENT;
    });
}
