// Passwords, and the check of another workstation's credential.
#include "lib/api/directory/groups.h"
#include "lib/api/directory/ports.h"
#include "lib/api/directory/records.h"
#include "lib/api/login/login_procedures.h"
#include "lib/api/login/password_text.h"
#include "lib/wire/port.h"
#include "orvex/convert.h"
#include "orvex/rpc.h"

#include <windows.h>

using namespace api;

namespace {

constexpr rpc::Procedure kSetPassword{kDirectory, 11, 75_ticks};
constexpr rpc::Procedure kVerifyPassword{kDirectory, 12, 75_ticks};

/// `clear` must be zero behind its text. The result has 15 characters whatever the password's length.
void Scramble(const Password& clear, const VEV_DV_SESS& session, Password& scrambled)
{
    for (size_t i = 0; i + 1 < Password::kSize; ++i) {
        const char mixed = clear.c_str()[i] ^ session.id[i % sizeof session.id];
        scrambled.data()[i] = mixed ? mixed : '\xFF';
    }
}

Status TakePassword(const VEV_DV_SESS* session, const char* name, const char* password, Name& object, Password& clear)
{
    const Status status = TakeNewName(session, name, object);
    return status ? status : TakeText(session, Conversion::ToPc, password, clear, VEV_DV_PASSWORD_TOO_LONG);
}

template <typename Answer>
Status SendPassword(VEV_DV_SESS* session, const rpc::Procedure& procedure, const Name& object, const Password& clear,
                    uint16_t selector, const Answer& answer)
{
    Password scrambled;
    const base::WipeOnExit wipe(scrambled);
    return VevDvCall(Retry::Once, session, [&](const VEV_DV_SESS& open) {
        // The id changes when the session is reopened, so scramble inside each try.
        Scramble(clear, open, scrambled);
        return rpc::Call(open.port, procedure, rpc::In(open.id, object, selector, scrambled), answer);
    });
}

void WaitForSecondAfterNext()
{
    constexpr DWORD kTwoSeconds = 2000;
    SYSTEMTIME now;
    GetSystemTime(&now);
    Sleep(kTwoSeconds - now.wMilliseconds);
}

/// For directories without shadows, where a group's description may hold its server's network number.
Status CheckOnlyServer(VEV_DV_SESS* session, const Name& group, uint32_t issuer)
{
    VEV_ASSOC_RECORD record;
    if (const Status status = ReadMainRecord(session, VEV_CLASS_GROUP, group, record))
        return status;
    if (record.group.description[0])
        return std::strtoul(record.group.description, nullptr, 10) == issuer ? VEV_OK : VEV_DV_FOREIGN_NONCE;
    VEV_PORT port{};
    ServerName server = record.group.servers[0];
    const bool matches = !ExchangeServerAddress(session, port, server) && wire::AddressOf(port).network == issuer;
    return matches ? VEV_OK : VEV_DV_FOREIGN_NONCE;
}

/// Any machine can play a login service, so its word counts only if it holds the user's group.
Status CheckIssuer(VEV_DV_SESS* session, std::string_view user, uint32_t issuer)
{
    Name group = ParentOf(user);
    VevConvLatin1ToAscii(group.data());
    std::vector<uint32_t> networks;
    const Status status = ReadGroupNetworks(session, group, networks);
    if (status)
        return status == VEV_NO_SUCH_PROCEDURE ? CheckOnlyServer(session, group, issuer) : status;
    const auto holders = std::span(networks).first(std::min<size_t>(networks.size(), VEV_MAX_GROUP_SERVERS));
    return issuer != wire::kEveryNetwork && std::ranges::count(holders, issuer) ? VEV_OK : VEV_DV_FOREIGN_NONCE;
}

} // namespace

Status api::VerifyPassword(VEV_DV_SESS* session, const Name& object, const Password& clear, uint16_t selector)
{
    Password unused[2];
    const base::WipeOnExit wipe(unused);
    return SendPassword(session, kVerifyPassword, object, clear, selector, rpc::Out(unused));
}

VEV_STATUS WINAPI VevSetSPassword(VEV_DV_SESS* session, const char* name, const char* password, uint16_t selector)
{
    Name object;
    Password clear;
    const base::WipeOnExit wipe(clear);
    if (const Status status = TakePassword(session, name, password, object, clear))
        return status;
    if (selector == VEV_LOGIN_PASSWORD && !CanLogInWith(session, clear))
        return VEV_DV_BAD_NEW_PASSWORD;
    const Status status = SendPassword(session, kSetPassword, object, clear, selector, rpc::Out());
    // Perhaps only the answer was lost, and the old password is wrong by now.
    return wire::MayBeDone(status) && !VerifyPassword(session, object, clear, selector) ? VEV_OK : status;
}

VEV_STATUS WINAPI VevVerifySPassword(VEV_DV_SESS* session, const char* name, const char* password, uint16_t selector)
{
    WaitForSecondAfterNext();
    Name object;
    Password clear;
    const base::WipeOnExit wipe(clear);
    const Status status = TakePassword(session, name, password, object, clear);
    return status ? status : VerifyPassword(session, object, clear, selector);
}

VEV_STATUS WINAPI VevVerifyNonceEx(VEV_DV_SESS* session, const VEV_NONCE* nonce, const VEV_PORT* sender,
                                   char user[VEV_NAME_SIZE], uint16_t* loginValue)
{
    const wire::Address holder = wire::AddressOf(sender ? *sender : wire::kNullPort);
    if (holder.family != VEV_FAMILY_NATIVE)
        return VEV_BAD_FAMILY;
    if (!nonce)
        return VEV_DV_BAD_ARGUMENT;

    const auto issuer = wire::Reader(nonce->origin).Read<uint32_t>();
    Name name;
    uint16_t detail = 0;
    // PortAt also puts the family's bytes in the order of the wire.
    if (const Status status =
            IdentifyNonce(wire::ServerPort(issuer, VEV_SERVICE_LOGIN), *nonce, wire::PortAt(holder), name, detail))
        return status;
    uint16_t size = VEV_NAME_SIZE;
    GiveText(name, user, &size);
    GiveValue(detail, loginValue);
    return CheckIssuer(session, name, issuer);
}

VEV_STATUS WINAPI VevVerifyNonce(const VEV_NONCE* nonce, char user[VEV_NAME_SIZE], const VEV_PORT* sender)
{
    TemporarySession session(VEV_CHARSET_ASCII);
    return VevVerifyNonceEx(session.Get(), nonce, sender, user, nullptr);
}
