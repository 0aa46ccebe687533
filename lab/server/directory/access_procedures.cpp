// What it takes to reach an object: its password and its ports.
#include "lab/server/directory/sessions.h"

namespace lab {
namespace {

constexpr uint8_t kRpcPort = 0;

// Each byte is combined by exclusive or with the session id, which repeats when the text is
// longer. The byte 53 with the key byte 12, both hexadecimal, gives 41, an "A". A byte equal to
// its key byte gives zero and ends the text.
std::string Unscramble(const std::string& scrambled, const SessionId& key)
{
    std::string clear;
    for (size_t i = 0; i < scrambled.size(); ++i) {
        const char c = scrambled[i] ^ key[i % key.size()];
        if (c == '\0')
            break;
        clear += c;
    }
    return clear;
}

struct PasswordRequest {
    DirectoryObject& object;
    uint16_t selector;
    std::string password;

    // The members are declared in wire order, because each one reads its part of the request as it
    // is initialised.
    explicit PasswordRequest(DirectoryCall& call)
        : object(call.Require(call.in.Text())), selector(call.in.U16()),
          password(Unscramble(call.in.Text(), call.session))
    {
        if (object.objectClass != VEV_CLASS_USER && object.objectClass != VEV_CLASS_SERVICE)
            Fail(VEV_DV_WRONG_CLASS);
    }
};

void SetPassword(DirectoryCall& call)
{
    constexpr size_t kMinimumLengthOffset = 954;
    // The object is bound as a reference, so the assignments below change the directory itself.
    const auto [object, selector, password] = PasswordRequest(call);
    if (!call.MayChangeOwn(object, OwnRight::Password))
        call.RequireAdministrator(object);
    const auto security = call.directory.SecurityOf(object);
    // Security data that is too short to hold this byte sets no minimum. The length is that of the
    // unscrambled password.
    if (security.size() > kMinimumLengthOffset && password.size() < security[kMinimumLengthOffset])
        Fail(VEV_DV_BAD_NEW_PASSWORD);
    object.password = password;
    object.account.lastPasswordChange = DirectoryTime();
    // A password set by an administrator leaves the duty to change it as it was; only the owner's
    // own change ends it.
    if (call.IsSelf(object))
        object.account.mustChangePassword = 0;
}

void VerifyPassword(DirectoryCall& call)
{
    const PasswordRequest request(call);
    if (request.password != request.object.password)
        Fail(VEV_DV_WRONG_PASSWORD);
    call.out.Text("").Text("");
}

void SetPorts(DirectoryCall& call)
{
    DirectoryObject& object = call.Require(call.in.Text());
    if (!call.IsSelf(object))
        call.RequireAdministrator(object);
    for (uint16_t count = call.in.U16(); count > 0; --count) {
        // Any kind but 0 means the SPP port, and a later item of the same kind replaces an earlier
        // one. The kind comes before the port, so the two reads must stay in separate statements.
        auto& port = call.in.U8() == kRpcPort ? object.rpcPort : object.sppPort;
        port = call.in.Port();
    }
    call.out.Text(object.name);
}

/// That of a service which has never run.
constexpr VEV_PORT kBlankPort{{'0', '0', '0', '0', '0', '0'}};

void GetPorts(DirectoryCall& call)
{
    const DirectoryObject& object = call.Require(call.in.Text());
    const uint16_t count = call.in.U16();
    call.out.Text(object.name).U16(count);
    for (uint16_t i = 0; i < count; ++i) {
        const uint8_t kind = call.in.U8();
        // Each item carries a port here too, which is dropped to reach the next kind.
        call.in.Port();
        // A copy, so that the blank port below is reported but not stored in the object.
        auto port = kind == kRpcPort ? object.rpcPort : object.sppPort;
        if (!port && kind == kRpcPort && object.objectClass == VEV_CLASS_SERVICE)
            port = kBlankPort;
        // One port that is missing fails the whole call, even if others were found.
        if (!port)
            Fail(VEV_DV_NOT_FOUND);
        call.out.U8(kind).Port(*port);
    }
}

struct AccessProcedures {
    explicit AccessProcedures(Network& network)
    {
        network.Service<DirectorySessions>().Serve(
            {{11, SetPassword}, {12, VerifyPassword}, {23, SetPorts}, {24, GetPorts}});
    }
};

const ServiceRegistration<AccessProcedures> kRegistration;

} // namespace
} // namespace lab
