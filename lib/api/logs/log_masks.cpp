// A service's two masks. Its server stores them for the next start, and the running service is told as well.
#include "lib/api/directory/session.h"
#include "lib/api/logs/log_levels.h"
#include "lib/wire/port.h"
#include "orvex/logs.h"
#include "orvex/rpc.h"
#include "orvex/servers.h"
#include "orvex/workstation.h"

namespace api {
namespace {

constexpr rpc::Interface kServerService{VEV_SERVICE_SERVER};
constexpr rpc::Procedure kServiceAttribute{kServerService, 29, 900_ticks};
constexpr rpc::Procedure kTellEventMask{kServerService, 249, 900_ticks};
constexpr rpc::Procedure kTellLogMask{kServerService, 250, 900_ticks};

constexpr char kOldLogMask[] = "LMASK";
constexpr char kNewLogMask[] = "NLMASK";
constexpr char kEventMask[] = "EMASK";

constexpr uint32_t kNewStyleRevision = 60000;
constexpr uint32_t kUnknownLogMask = 0xFFFF;
constexpr uint32_t kUnknownEventMask = VEV_LOG_ALARM | VEV_LOG_WARNING;

class Service {
public:
    Status Find(VEV_DV_SESS* session, VEV_PORT* port, const char* name)
    {
        m_session = session;
        uint16_t size = Name::kSize;
        if (const Status status = VevFormatSDvName(session, name, m_name.data(), &size))
            return status;
        m_port = port ? *port : wire::kNullPort;
        if (m_port == wire::kNullPort) {
            if (const Status status = VevGetSRpcPort(session, m_name.c_str(), &m_port, nullptr, nullptr))
                return status;
            GiveValue(m_port, port);
        }
        return VevGetNonce(&m_nonce);
    }

    bool KnowsNewStyle() const
    {
        uint32_t revision = 0;
        return VevGetSvrLRev(&m_port, nullptr, nullptr, &revision, nullptr, nullptr, nullptr) != VEV_OK ||
               revision >= kNewStyleRevision;
    }

    Status Store(const char* attribute, uint32_t mask) const
    {
        Text value = base::Format("%lX", static_cast<unsigned long>(mask));
        return Access(Operation::Set, attribute, value);
    }

    /// Leaves `mask` alone unless a number is stored.
    Status Load(const char* attribute, uint32_t& mask) const
    {
        Text value;
        if (const Status status = Access(Operation::Read, attribute, value))
            return status;
        char* end = nullptr;
        if (const uint32_t stored = std::strtoul(value.c_str(), &end, 16); end != value.c_str())
            mask = stored;
        return VEV_OK;
    }

    /// An older service does not answer this; then what counts is whether the mask was `stored`.
    Status Tell(const rpc::Procedure& procedure, uint32_t mask, Status stored) const
    {
        // The service compares the name with its own in plain ASCII.
        Name plain = m_name;
        Convert(m_session, Conversion::ToAscii, plain.data());
        const Status told = rpc::Call(m_port, procedure, rpc::In(plain, mask), rpc::Out(wire::Unused{sizeof mask}));
        return told == VEV_OK || told == VEV_LOG_OTHER_SERVICE ? told : stored;
    }

private:
    using Text = base::FixedString<25>;

    enum class Operation : uint16_t {
        Set = 1,
        Read = 5,
    };

    Status Access(Operation operation, Text attribute, Text& value) const
    {
        Name stored = m_name;
        Convert(m_session, Conversion::ToLatin1, stored.data());
        base::FixedString<200> remark;
        return rpc::Call(wire::WithNumber(m_port, VEV_SERVICE_SERVER), kServiceAttribute,
                         rpc::In(m_nonce, operation, stored, attribute, value, remark),
                         rpc::Out(attribute, value, remark));
    }

    const VEV_DV_SESS* m_session = nullptr;
    Name m_name;
    VEV_PORT m_port{};
    VEV_NONCE m_nonce{};
};

template <typename Body>
Status WithService(VEV_DV_SESS* session, VEV_PORT* port, const char* name, const Body& body)
{
    return Guarded([&] {
        Service service;
        const Status status = service.Find(session, port, name);
        return status ? status : body(service);
    });
}

} // namespace
} // namespace api

using api::Service;

VEV_STATUS WINAPI VevSetSLogMask(VEV_DV_SESS* session, VEV_PORT* port, const char* service, uint32_t mask)
{
    return api::WithService(session, port, service, [&](const Service& found) {
        const api::LogLevel level = api::LevelOf(mask);
        const bool newStyle = found.KnowsNewStyle();
        const Status oldStored = found.Store(api::kOldLogMask, level.oldStyle);
        const Status newStored = newStyle ? found.Store(api::kNewLogMask, level.newStyle) : VEV_OK;
        return found.Tell(api::kTellLogMask, newStyle ? level.newStyle : level.oldStyle,
                          newStored ? newStored : oldStored);
    });
}

VEV_STATUS WINAPI VevGetSLogMask(VEV_DV_SESS* session, VEV_PORT* port, const char* service, uint32_t* mask)
{
    if (!mask)
        return VEV_OK;
    *mask = api::kUnknownLogMask;
    return api::WithService(session, port, service, [&](const Service& found) {
        return found.Load(found.KnowsNewStyle() ? api::kNewLogMask : api::kOldLogMask, *mask);
    });
}

VEV_STATUS WINAPI VevSetSEventMask(VEV_DV_SESS* session, VEV_PORT* port, const char* service, uint32_t mask)
{
    return api::WithService(session, port, service, [&](const Service& found) {
        return found.Tell(api::kTellEventMask, mask, found.Store(api::kEventMask, mask));
    });
}

VEV_STATUS WINAPI VevGetSEventMask(VEV_DV_SESS* session, VEV_PORT* port, const char* service, uint32_t* mask)
{
    if (!mask)
        return VEV_OK;
    *mask = api::kUnknownEventMask;
    return api::WithService(session, port, service,
                            [&](const Service& found) { return found.Load(api::kEventMask, *mask); });
}

VEV_STATUS WINAPI VevSetLogMask(VEV_PORT* port, const char* service, const uint32_t* mask)
{
    return mask ? api::OnImplicitSession(VevSetSLogMask, port, service, *mask) : VEV_OK;
}

VEV_STATUS WINAPI VevGetLogMask(VEV_PORT* port, const char* service, uint32_t* mask)
{
    return api::OnImplicitSession(VevGetSLogMask, port, service, mask);
}

VEV_STATUS WINAPI VevSetEventMask(VEV_PORT* port, const char* service, const uint32_t* mask)
{
    return mask ? api::OnImplicitSession(VevSetSEventMask, port, service, *mask) : VEV_OK;
}

VEV_STATUS WINAPI VevGetEventMask(VEV_PORT* port, const char* service, uint32_t* mask)
{
    return api::OnImplicitSession(VevGetSEventMask, port, service, mask);
}
