#include "lib/wire/outcome.h"
#include "modules/framework/service/resource.h"
#include "modules/framework/service/service_doc.h"
#include "platform/appfw/texts.h"
#include "platform/base/local_time.h"

namespace modules {
namespace {

std::vector<std::string> TextsOf(const VEV_FIELD_LIST& list)
{
    std::vector<std::string> texts;
    for (const auto& field : std::span(list.fields).first(std::min<size_t>(list.count, std::size(list.fields))))
        texts.emplace_back(base::TextIn(field));
    return texts;
}

} // namespace

void CZelServiceDoc::SetState(uint16_t state, UINT text)
{
    m_state = state;
    m_statusText = appfw::LoadText(text);
}

const std::string& CZelServiceDoc::GetStatus()
{
    VEV_SVC_STATUS status{};
    if (!IsServiceName()) {
        SetState(kInitializing, IDS_INCONSISTENT);
    } else if (m_servicePort == wire::kNullPort) {
        // What the agent answered must not pass for an answer of the service.
        m_result = VEV_OK;
        SetState(kInitializing, IDS_STOPPED);
    } else if (Succeeded(VevGetSvcStatus(&m_servicePort, m_serviceName.c_str(), &status))) {
        TakeStatus(status);
    } else if (m_result == VEV_NO_SUCH_PROCEDURE) {
        SetState(VEV_SVC_RUNNING, IDS_RUNNING);
    } else {
        SetState(kInitializing, IDS_STOPPED);
        m_servicePort = wire::kNullPort;
    }
    return m_statusText;
}

void CZelServiceDoc::TakeStatus(const VEV_SVC_STATUS& status)
{
    m_activeSessions = status.activeUsers;
    m_totalSessions = status.totalUsers;
    m_sessions = appfw::FormatText(IDS_SESSIONS, m_activeSessions, m_totalSessions);
    m_startTime = base::LocalDateAndTime(status.startTime, " ").value_or("");

    const bool reportsBits = status.type == category::kPrint && !GetIsANTServer();
    m_queueBits = reportsBits ? status.state : 0;
    switch (reportsBits ? kInitializing : status.state) {
    case VEV_SVC_RUNNING:
        return SetState(VEV_SVC_RUNNING, IDS_RUNNING);
    case VEV_SVC_STOPPED:
        return SetState(VEV_SVC_STOPPED, IDS_STOPPED);
    case VEV_SVC_CRASHING:
        return SetState(VEV_SVC_CRASHING, IDS_CRASHING);
    case VEV_SVC_INCONSISTENT:
        return SetState(VEV_SVC_INCONSISTENT, IDS_INCONSISTENT);
    default:
        return status.startTime ? SetState(VEV_SVC_RUNNING, IDS_RUNNING) : SetState(VEV_SVC_STOPPED, IDS_STOPPED);
    }
}

std::string CZelServiceDoc::GetResources()
{
    base::FixedString<VEV_NAME_SIZE> program;
    uint16_t size = VEV_NAME_SIZE;
    VEV_FIELD_LIST list{};
    if (!Succeeded(VevGetSvcFields(GetDvSession(), m_serviceName.c_str(), program.data(), &size, &list)))
        return m_resources;

    m_programName = program;
    std::vector<std::string> fields = TextsOf(list);
    if (!fields.empty() && (fields.front() == "-o" || fields.front() == "-c"))
        fields.erase(fields.begin());
    m_resources.clear();
    for (const std::string& field : fields)
        m_resources += field + ' ';
    return m_resources;
}

bool CZelServiceDoc::SendAdminCommand(uint16_t command)
{
    if (!Succeeded(VevSendSAdminCommand(GetDvSession(), m_serviceName.c_str(), command)))
        return false;
    // A service gets a new port each time that it starts.
    if (command == VEV_COMMAND_START)
        m_servicePort = wire::kNullPort;
    return true;
}

bool CZelServiceDoc::IsHostedByNT()
{
    return (m_category == category::kFile || m_category == category::kPrint) && GetIsANTServer();
}

bool CZelServiceDoc::ControlHosted(const VEV_PORT& port, uint16_t command)
{
    const Status status = m_agent.ControlNTService(m_serviceName, port, command);
    m_servicePort = wire::kNullPort;
    if (wire::MayBeDone(status) && IsServiceName()) {
        GetStatus();
        const bool isKnown = m_result == VEV_OK || m_result == VEV_NO_SUCH_PORT;
        if (isKnown && IsRunning() == (command == VEV_COMMAND_START))
            return Succeeded(VEV_OK);
    }
    return Succeeded(status);
}

bool CZelServiceDoc::Start()
{
    if (!IsHostedByNT())
        return SendAdminCommand(VEV_COMMAND_START);
    return ControlHosted(m_category == category::kFile ? m_agent.GetNTFilePort() : m_agent.GetNTPrinterPort(),
                         VEV_COMMAND_START);
}

bool CZelServiceDoc::Stop()
{
    return IsHostedByNT() ? ControlHosted(m_servicePort, VEV_COMMAND_STOP) : SendAdminCommand(VEV_COMMAND_STOP);
}

void CZelServiceDoc::PositionUsersAtStart()
{
    std::vector<std::string> users;
    if (IsServiceName() && m_servicePort != wire::kNullPort) {
        uint32_t cursor = 0;
        do {
            VEV_FIELD_LIST page{};
            if (Succeeded(VevGetSvcUsers(&m_servicePort, m_serviceName.c_str(), &cursor, &page)))
                std::ranges::move(TextsOf(page), std::back_inserter(users));
        } while (m_result == VEV_OK && cursor != 0);
    }
    m_users.Assign(std::move(users));
}

} // namespace modules
