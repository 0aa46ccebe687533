#include "modules/framework/service/service_doc.h"

#include "modules/framework/service/resource.h"
#include "orvex/convert.h"
#include "orvex/rpc.h"
#include "orvex/texts.h"
#include "orvex/workstation.h"
#include "platform/appfw/texts.h"

namespace modules {
namespace {

constexpr VEV_ATTR_ID kCategoryAttribute{0, 7};
constexpr VEV_ATTR_ID kNtComputerAttribute{5, 10003};

/// Below it lie the ports of a server's own services, beside which an agent listens.
constexpr uint16_t kFirstTransientPort = 512;

bool IsPcBasedServer(std::string_view server)
{
    return base::EqualsNoCase(server, VEV_PC_BASED_SERVER);
}

UINT TypeTextOf(int16_t kind)
{
    constexpr int16_t kLastNumbered = 43;
    constexpr int16_t kOutOfSequence = 1986;
    switch (kind) {
    case category::kAssistance:
        return IDS_TYPE_ASSISTANCE;
    case category::kLdap:
        return IDS_TYPE_LDAP;
    case kOutOfSequence:
        return IDS_TYPE_1986;
    default:
        return kind > 0 && kind <= kLastNumbered ? IDS_FIRST_TYPE + kind : IDS_SERVICE;
    }
}

void AskAgentForText(CServerService& agent, const VEV_PORT& server, Status status, std::string& text)
{
    base::FixedString<VEV_LOCATION_SIZE> location;
    VevGetIntlLoc(location.data());
    if (agent.GetNTErrorText(wire::WithNumber(server, VEV_SERVICE_SERVER), status, location, text) == VEV_OK &&
        location == "JPN")
        VevConvLatin1ToPcm(text.data());
}

std::string TextOfStatus(CServerService& agent, Status status)
{
    VEV_PORT port;
    const bool hasDriveZ = VevGetDriveZPort(&port) == VEV_OK;
    base::FixedString<VEV_ERROR_TEXT_SIZE> answer;
    const Status asked = VevGetErrorText(hasDriveZ ? &port : nullptr, status, answer.data());
    std::string text(answer);
    if (asked != VEV_OK && hasDriveZ && wire::AddressOf(port).number < kFirstTransientPort)
        AskAgentForText(agent, port, status, text);
    return text;
}

} // namespace

CZelServiceDoc::CZelServiceDoc()
    : m_statusText(appfw::LoadText(IDS_SERVICE)), m_sessions(appfw::LoadText(IDS_NO_SESSIONS)),
      m_startTime(appfw::LoadText(IDS_NEVER_STARTED))
{
    ForgetLog();
}

CZelServiceDoc::~CZelServiceDoc()
{
    RemoveLog();
    VevEndDvSession(&m_session);
    m_agent.Reset();
    VevThreadDoneEx(GetCurrentThreadId());
}

VEV_DV_SESS* CZelServiceDoc::GetDvSession()
{
    if (!m_session.open) {
        VevInitDvSession(VEV_CHARSET_LATIN1, nullptr, &m_session);
        m_result = VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, nullptr, &m_session);
    }
    return &m_session;
}

int32_t CZelServiceDoc::GetObjectErrorCode() const
{
    const int32_t code = m_service.ObjectErrorCode();
    return code ? code : m_result;
}

std::string CZelServiceDoc::GetErrorString(int32_t code)
{
    if (code == 0)
        code = m_result;
    if (code == dirvale::kNotConnected)
        return dirvale::kNotConnectedText;
    if (code == VEV_ATTR_GONE)
        return dirvale::kSettingsGoneText;
    const std::string text = code == static_cast<Status>(code) ? TextOfStatus(m_agent, code) : std::string();
    return text.empty() ? appfw::FormatText(IDS_UNWORDED_ERROR, code) : text;
}

void CZelServiceDoc::SetServiceName(const std::string& name)
{
    m_service.SetServiceName(GetFormattedDvName(name));
    m_serviceName = name;
    m_isLocated = false;
    m_serverName.clear();
    m_createRevision.reset();
    m_settledOnPieces.reset();
    m_servicePort = wire::kNullPort;
}

Status CZelServiceDoc::FindPort(VEV_PORT& port)
{
    base::FixedString<VEV_NAME_SIZE> fullName;
    uint16_t size = VEV_NAME_SIZE;
    if (const Status status = VevGetSRpcPort(GetDvSession(), m_serviceName.c_str(), &port, fullName.data(), &size))
        return status;
    // At first the name may be a nickname that the user has chosen.
    if (m_isLocated && !base::EqualsNoCase(m_serviceName, fullName))
        return VEV_DV_NOT_FOUND;
    m_isLocated = true;
    m_serviceName = fullName;
    port = wire::NullIfBlank(port);
    return VEV_OK;
}

bool CZelServiceDoc::IsServiceName()
{
    if (m_servicePort != wire::kNullPort)
        return true;
    VEV_PORT port;
    if (!Succeeded(FindPort(port)))
        return false;
    m_servicePort = port;
    FindAgent();
    return true;
}

void CZelServiceDoc::FindAgent()
{
    if (IsPcBased()) {
        m_agentPort = wire::kNullPort;
        m_agent.Reset();
        m_result = VEV_OK;
        return;
    }
    if (VevCreateSSvrWkp(GetDvSession(), m_serverName.c_str(), VEV_SERVICE_SERVER, &m_agentPort) != VEV_OK) {
        const bool hasPort = m_servicePort != wire::kNullPort;
        m_agentPort = hasPort ? wire::WithNumber(m_servicePort, VEV_SERVICE_SERVER) : wire::kNullPort;
    }
    m_result = m_agent.SetServer(m_agentPort);
}

int32_t CZelServiceDoc::GetServiceInfo()
{
    VEV_ASSOC_RECORD record{};
    if (Succeeded(VevGetSDvAssocRecord(GetDvSession(), VEV_RECORD_MAIN, m_serviceName.c_str(), VEV_CLASS_SERVICE,
                                       &record, nullptr, nullptr, nullptr, nullptr))) {
        m_category = record.service.type;
        m_serverName = base::TextIn(record.service.server);
    }
    return m_result;
}

int16_t CZelServiceDoc::GetProgCat(const std::string& name)
{
    uint32_t type = VEV_ATTR_INTEGER, offset = 0, count = 1, flags = 0, value = 0;
    m_result = VevGetSDvAttr(GetDvSession(), name.c_str(), VEV_CLASS_SERVICE, &kCategoryAttribute, &type, &offset,
                             &count, &value, &flags);
    return static_cast<int16_t>(value);
}

std::string CZelServiceDoc::GetType() const
{
    const std::string text = appfw::LoadText(TypeTextOf(m_category));
    return text.empty() ? appfw::LoadText(IDS_SERVICE) : text;
}

bool CZelServiceDoc::CommitDescription(const std::string& text)
{
    return Succeeded(VerifyName()) &&
           Succeeded(VevSetSDvDesc(GetDvSession(), m_serviceName.c_str(), VEV_CLASS_SERVICE, text.c_str()));
}

const std::string& CZelServiceDoc::GetServerName()
{
    if (!m_serverName.empty() || (GetServiceInfo() == VEV_OK && !IsPcBasedServer(m_serverName)))
        return m_serverName;
    if (GetStringAttr(kServerAttribute, m_serverName) != VEV_OK)
        m_serverName = m_service.ServerName();
    return m_serverName;
}

int32_t CZelServiceDoc::SetServerName(const std::string& name)
{
    m_serverName = name;
    m_createRevision.reset();
    const bool isServer = !name.empty() && !IsPcBasedServer(name);
    m_result = isServer ? VevCreateSSvrWkp(GetDvSession(), name.c_str(), VEV_SERVICE_SERVER, &m_agentPort) : VEV_OK;
    return m_result;
}

bool CZelServiceDoc::IsPcBased()
{
    return IsPcBasedServer(GetServerName());
}

int32_t CZelServiceDoc::GetServerRevision() const
{
    if (m_createRevision)
        return *m_createRevision;
    // Until the service exists, its object answers for the server of its group.
    if (m_service.ObjectExists() || m_agentPort == wire::kNullPort)
        return m_service.ServerRevision();
    uint32_t revision = 0;
    VevGetSvrLRev(&m_agentPort, nullptr, nullptr, &revision, nullptr, nullptr, nullptr);
    return revision;
}

std::optional<std::string> CZelServiceDoc::GetNTServerName()
{
    std::string name;
    return dirvale::ValueIf(GetStringAttr(kNtComputerAttribute, name) == VEV_OK, name);
}

} // namespace modules
