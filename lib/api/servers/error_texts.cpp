// The texts of statuses: the library's own few, and the servers' for all others.

#include "lib/api/servers/server_service.h"
#include "orvex/rpc.h"
#include "orvex/texts.h"
#include "orvex/workstation.h"
#include "platform/base/immortal.h"
#include "platform/base/sync.h"

namespace api {
namespace {

constexpr rpc::Interface kTextService{9001};
constexpr rpc::Procedure kTranslatedErrorText{kServerService, 200, 900_ticks};
constexpr rpc::Procedure kErrorText{kTextService, 255, 900_ticks};

using ServerText = base::FixedString<64>;

class BuiltInTexts {
public:
    static constexpr uint16_t kFirst = VEV_TEXT_NO_ERROR;
    static constexpr uint16_t kLast = VEV_TEXT_SERVER_DOWN;

    std::string Get(uint16_t code)
    {
        const std::scoped_lock lock(m_lock);
        return m_texts[code - kFirst].c_str();
    }

    void Set(uint16_t code, const char* text)
    {
        const std::scoped_lock lock(m_lock);
        m_texts[code - kFirst] = text;
    }

private:
    base::CriticalSection m_lock;
    base::FixedString<128> m_texts[kLast - kFirst + 1] = {
        "No error",
        "Translation Not Available",
        "BAD ERROR CODE",
        "Service is not responding",
        "Service is not available",
        "Software version unavailable",
        "System error %d, see your Administrator",
        "Server down",
    };
};

base::Immortal<BuiltInTexts> g_builtIn;

/// The text may be a caller's, so it never serves as a format.
std::string SystemErrorText(Status status)
{
    std::string text = g_builtIn->Get(VEV_TEXT_SYSTEM_ERROR);
    if (const size_t place = std::min(text.find("%d"), text.find("%u")); place != std::string::npos)
        text.replace(place, 2, std::to_string(status));
    return text;
}

std::string LocalText(Status status)
{
    constexpr Status kNoSuchVersion = 102;
    switch (status) {
    case VEV_OK:
        return g_builtIn->Get(VEV_TEXT_NO_ERROR);
    case kNoSuchVersion:
        return g_builtIn->Get(VEV_TEXT_NO_VERSION);
    case VEV_UNREACHABLE:
    case VEV_TIMED_OUT:
        return g_builtIn->Get(VEV_TEXT_NOT_RESPONDING);
    case VEV_NO_SUCH_PORT:
        return g_builtIn->Get(VEV_TEXT_NOT_AVAILABLE);
    default:
        return SystemErrorText(status);
    }
}

bool IsLocal(Status status)
{
    return status == VEV_OK || (status >= VEV_BAD_ARGUMENT && status <= VEV_TRANSPORT_ERROR);
}

/// What to show when the servers have no text, and whether that counts as one.
Status FallBack(Status asked, Status failure, std::span<char> text)
{
    if (asked >= BuiltInTexts::kFirst && asked <= BuiltInTexts::kLast) {
        base::CopyText(text, g_builtIn->Get(asked));
        return VEV_OK;
    }
    if (failure == VEV_TEXT_UNKNOWN_CODE || failure == VEV_TEXT_NOT_TRANSLATED) {
        const uint16_t reason = failure == VEV_TEXT_UNKNOWN_CODE ? VEV_TEXT_BAD_CODE : VEV_TEXT_NO_TRANSLATION;
        base::CopyText(text, base::Format("%d: %s", asked, g_builtIn->Get(reason).c_str()));
        return VEV_OK;
    }
    base::CopyText(text, SystemErrorText(asked));
    return failure;
}

Status AskServer(const VEV_PORT* given, Status asked, std::span<char> text)
{
    VEV_PORT service = wire::kNullPort;
    if (!IsUnset(given))
        service = *given;
    else if (const Status status = VevEasyFindSvc(VEV_SERVICE_SERVER, &service))
        return status;
    const bool onKnownServer = !IsUnset(given) && wire::AddressOf(service).family == VEV_FAMILY_NATIVE;
    const VEV_PORT serverService = onKnownServer ? wire::WithNumber(service, VEV_SERVICE_SERVER) : service;

    char location[VEV_LOCATION_SIZE] = {};
    if (const Status status = VevGetIntlLoc(location))
        return status;

    ServerText answer;
    Status status = rpc::Call(serverService, kTranslatedErrorText, rpc::In(asked, location), rpc::Out(answer));
    if (status)
        status = rpc::Call(service, kErrorText, rpc::In(asked), rpc::Out(answer));
    if (status)
        return FallBack(asked, status, text);
    base::CopyText(text, answer);
    return VEV_OK;
}

} // namespace
} // namespace api

using namespace api;

VEV_STATUS WINAPI VevGetErrorText(const VEV_PORT* port, VEV_STATUS status, char* text)
{
    if (!text)
        return VEV_BAD_ARGUMENT;
    return Guarded([&] {
        const std::span buffer(text, VEV_ERROR_TEXT_SIZE);
        if (!IsLocal(status))
            return AskServer(port, status, buffer);
        base::CopyText(buffer, LocalText(status));
        return VEV_OK;
    });
}

VEV_STATUS WINAPI VevSetErrorText(VEV_FETCH_TEXT fetch, uint16_t* refusedCode)
{
    if (!fetch)
        return VEV_NO_FETCH_FUNCTION;
    for (uint16_t code = BuiltInTexts::kFirst; code <= BuiltInTexts::kLast; ++code) {
        const char* replacement = nullptr;
        if (const Status refusal = fetch(code, &replacement)) {
            GiveValue(code, refusedCode);
            return refusal;
        }
        if (replacement)
            g_builtIn->Set(code, replacement);
    }
    GiveValue(0, refusedCode);
    return VEV_OK;
}
