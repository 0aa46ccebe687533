#include "modules/framework/service/service_doc.h"

namespace modules {
namespace {

/// The answers to a poll up to this one tell how far the report has come.
constexpr Status kLastProgress = 100;

/// The server's name for a report becomes part of a path and of the viewer's command line.
bool IsPlainName(std::string_view name)
{
    return name.find_first_of("\\/:\"") == name.npos &&
           std::ranges::none_of(name, [](unsigned char c) { return c < ' ' || c == '\x7F'; });
}

} // namespace

std::optional<uint32_t> CZelServiceDoc::ReadMask(decltype(VevGetSLogMask) read)
{
    VEV_PORT port = m_servicePort;
    uint32_t mask = 0;
    return dirvale::ValueIf(Succeeded(read(GetDvSession(), &port, m_serviceName.c_str(), &mask)), mask);
}

bool CZelServiceDoc::WriteMask(decltype(VevSetSLogMask) write, uint32_t mask)
{
    // A service that was started again or moved since has another port.
    VEV_PORT port;
    if (!Succeeded(FindPort(port)))
        return false;
    // One that was stopped since has none, but its server still stores the mask.
    if (port == wire::kNullPort)
        port = m_servicePort;
    return Succeeded(write(GetDvSession(), &port, m_serviceName.c_str(), mask));
}

bool CZelServiceDoc::IsLogGenerationSupported()
{
    return !IsPcBased() && IsLogRunning() != VEV_LOG_NO_GENERATOR;
}

int32_t CZelServiceDoc::StartLogGeneration(uint32_t kind)
{
    RemoveLog();
    const char* const names[] = {m_serviceName.c_str(), nullptr};
    VEV_LOG_REPORT report{.kind = kind, .names = names, .nameCount = 1};
    if (const Status status = VevGenerateLog(&m_agentPort, VEV_REPORT_START, &report))
        return m_result = status;
    const std::string name(base::TextIn(report.reportName));
    if (!IsPlainName(name))
        return m_result = VEV_BAD_MESSAGE;

    m_report = report;
    m_report.names = nullptr;
    m_logFileName =
        base::Format("\\\\Dirvale\\Orvex Files@%s@Servers\\logfiles\\log%s.rpt", GetServerName().c_str(), name.c_str());
    return m_result = VEV_OK;
}

int32_t CZelServiceDoc::IsLogRunning()
{
    const Status answer = VevGenerateLog(&m_agentPort, VEV_REPORT_POLL, &m_report);
    return answer == VEV_OK || answer > kLastProgress ? answer : 1;
}

bool CZelServiceDoc::CancelLogGeneration()
{
    const Status status = VevGenerateLog(&m_agentPort, VEV_REPORT_CANCEL, &m_report);
    RemoveLog();
    return Succeeded(status);
}

void CZelServiceDoc::RemoveLog()
{
    if (m_report.nameCount != 0)
        VevGenerateLog(&m_agentPort, VEV_REPORT_REMOVE, &m_report);
    ForgetLog();
}

} // namespace modules
