#include "lib/wire/outcome.h"
#include "modules/framework/service/service_doc.h"
#include "modules/framework/service/startup_fields.h"
#include "orvex/convert.h"
#include "orvex/directory_listing.h"
#include "orvex/rpc.h"

namespace modules {
namespace {

constexpr uint16_t kDvdaConfigRecord = 701;
constexpr VEV_ATTR_ID kDvdaConfig{1, 750};

constexpr char kSatelliteConfig[] = "M=@@@!";

/// Every rebuild at one in the morning. The service expects the filler that makes the header 200 bytes long.
std::string MasterConfig()
{
    constexpr size_t kFillerLength = 132;
    return "M=@@@@\nT0=0100\nT1=0100\nT2=0100\nT3=0100\nT4=0100\nT5=0100\nT6=0100\nT7=0100\nF=" +
           std::string(kFillerLength, ' ') + '\n';
}

std::string WithoutAccents(std::string_view name)
{
    std::string plain(name);
    VevConvLatin1ToAscii(plain.data());
    return plain;
}

Status ReadTarget(VEV_DV_SESS* session, const char* nickname, std::string& target)
{
    VEV_ASSOC_RECORD record{};
    const Status status = VevGetSDvAssocRecord(session, VEV_RECORD_MAIN, nickname, VEV_CLASS_NICKNAME, &record, nullptr,
                                               nullptr, nullptr, nullptr);
    target = status ? "" : base::TextIn(record.nickname.target);
    return status;
}

} // namespace

int32_t CZelServiceDoc::PositionAtFirstServer()
{
    m_container.SetContainerName("Servers");
    if (Succeeded(m_container.ObjectErrorCode()))
        m_container.SetReadMemberType(dirvale::kGroup);
    return m_result;
}

std::string CZelServiceDoc::GetNextServer()
{
    const auto member = m_container.ReadNextMember();
    return member && IsDirvaleName(member->name) ? m_nameSpace.GroupName() : std::string();
}

int32_t CZelServiceDoc::PositionAtFirstProgram()
{
    const std::string server = GetServerName();
    VEV_DV_SESS* const session = GetDvSession();
    m_programs.Clear();
    m_agent.Reset();
    if (!Succeeded(VevCreateSSvrWkp(session, m_createServer.c_str(), VEV_SERVICE_SERVER, &m_agentPort)))
        return m_result;
    // A server that was not heard may be one of Windows NT, where everything is different.
    if (m_result = m_agent.SetServer(m_agentPort); wire::IsOutage(m_result)) {
        m_agent.Reset();
        return m_result;
    }

    std::vector<VEV_PROG_DESC> programs;
    uint16_t first = 1;
    VEV_PROG_ENUM state{};
    VEV_PROG_DESC program{};
    Status listed = VEV_OK;
    while ((listed = VevGetSvrPrograms(session, server.c_str(), &first, &state, &program)) == VEV_OK && program.type)
        programs.push_back(program);
    m_programs.Assign(std::move(programs));
    return m_result = listed;
}

const std::string& CZelServiceDoc::GetCreateDrive()
{
    if (m_createDrive.empty())
        return m_createDrive;
    if (GetIsANTServer()) {
        if (!m_createDrive.ends_with('\\'))
            m_createDrive += '\\';
    } else if (!m_createDrive.starts_with('/')) {
        m_createDrive.insert(0, 1, '/');
    }
    return m_createDrive;
}

void CZelServiceDoc::SetProgDesc(const VEV_PROG_DESC* program)
{
    m_program = program ? std::optional(*program) : std::nullopt;
}

// It decides a print service's fields and where directory assistance keeps its configuration, so it must not be
// guessed.
bool CZelServiceDoc::ReadCreateRevision()
{
    if (m_program->type != category::kPrint && m_program->type != category::kAssistance)
        return true;
    uint32_t revision = 0;
    if (!Succeeded(VevGetSvrLRev(&m_agentPort, nullptr, nullptr, &revision, nullptr, nullptr, nullptr)))
        return false;
    m_createRevision = revision;
    return true;
}

int32_t CZelServiceDoc::CreateDirvaleService(const VEV_FIELD_LIST* fields, bool start)
{
    const std::string description = GetDescription();
    Status status = VEV_OK;
    if (m_program) {
        if (!m_createServer.empty() && (SetServerName(m_createServer) != VEV_OK || !ReadCreateRevision()))
            return m_result;
        const std::string server = GetServerName();
        const std::string program(base::TextIn(m_program->name));
        const VEV_FIELD_LIST usual = StartupFields(
            {m_program->type, GetCreateDrive(), static_cast<uint32_t>(GetServerRevision()), m_configuration});
        status = VevAddSvcEx(GetDvSession(), m_serviceName.c_str(), description.c_str(), server.c_str(),
                             m_program->type, program.c_str(), fields ? fields : &usual, start);
    } else {
        status = VevAddSvc(GetDvSession(), m_serviceName.c_str(), description.c_str(), VEV_PC_BASED_SERVER,
                           category::kPcBased, fields, false);
    }
    if (!Succeeded(status))
        return status;
    // Only now can the object learn of the service's own server.
    m_service.SetServiceName(m_serviceName);
    m_category = m_program ? m_program->type : category::kPcBased;
    return VEV_OK;
}

bool CZelServiceDoc::CreateDvdaConfig()
{
    const std::string text = m_dvdaMaster ? MasterConfig() : kSatelliteConfig;
    IsServiceName();
    if (!Succeeded(SettleStorage()))
        return false;
    const Status written =
        UseConfigARs() ? WriteRecord(kDvdaConfigRecord, text) : WriteBytes(kDvdaConfig, text.data(), text.size());
    return Succeeded(written) && (m_dvdaMaster || Succeeded(ControlArUpdate()));
}

bool CZelServiceDoc::RemoveDirvaleService(const std::string& name)
{
    if (name != m_serviceName)
        SetServiceName(name);
    if (!Succeeded(VerifyName()))
        return false;
    const std::vector<std::string> nicknames = FindNicknamesOf(m_serviceName);
    const int32_t found = m_result;
    if (!DeleteService())
        return false;
    if (DeleteNicknames(nicknames))
        m_result = found;
    return true;
}

bool CZelServiceDoc::DeleteService()
{
    const std::string server = GetServerName();
    Status deleted = VevDeleteSvcOnSvr(GetDvSession(), m_serviceName.c_str(), server.c_str());
    if (deleted != VEV_OK)
        deleted = VevDeleteSvc(GetDvSession(), m_serviceName.c_str());

    m_servicePort = wire::kNullPort;
    if (!IsServiceName())
        return Succeeded(wire::MeansNoObject(m_result) ? VEV_OK : deleted);

    // A Windows NT server gives up its services only through its agent.
    Stop();
    const Status byAgent = m_agent.DeleteNTService(*GetDvSession(), m_serviceName);
    m_servicePort = wire::kNullPort;
    if (byAgent != VEV_OK && wire::MeansNoObject(VerifyName()))
        return Succeeded(VEV_OK);
    const bool hasNoSuchAgent = byAgent == VEV_NO_SUCH_PROCEDURE || byAgent == VEV_NO_DESTINATION;
    return Succeeded(hasNoSuchAgent && deleted != VEV_OK ? deleted : byAgent);
}

std::vector<std::string> CZelServiceDoc::FindNicknamesOf(const std::string& name)
{
    VEV_DV_SESS* const session = GetDvSession();
    // The hash is that of the name with its accents, which the document's own session would drop.
    const std::string target = GetFormattedDvName(name);
    if (!Succeeded(m_nameSpace.ObjectErrorCode()))
        return {};
    const std::string group = target.substr(target.find('@') + 1);

    std::vector<std::string> nicknames;
    auto sameHash = orvex::DirectoryListing::Names(session, "*@" + group, VEV_LEVEL_ITEM, VEV_CLASS_NICKNAME,
                                                   {0, 1, {VevHashDvName(target.c_str())}});
    Status unread = VEV_OK;
    for (const char* nickname : sameHash) {
        std::string itsTarget;
        if (const Status status = ReadTarget(session, nickname, itsTarget); status && !wire::MeansNoObject(status))
            unread = status;
        else if (base::EqualsNoCase(WithoutAccents(itsTarget), WithoutAccents(target)))
            nicknames.emplace_back(nickname);
    }
    m_result = sameHash.Status() ? sameHash.Status() : unread;
    return nicknames;
}

bool CZelServiceDoc::DeleteNicknames(const std::vector<std::string>& nicknames)
{
    Status failure = VEV_OK;
    for (const std::string& nickname : nicknames) {
        const Status status = VevDeleteSDvNickname(GetDvSession(), nickname.c_str());
        if (status && !wire::MeansNoObject(status))
            failure = status;
    }
    return Succeeded(failure);
}

bool CZelServiceDoc::DeleteNicknamesOf(const std::string& name)
{
    const std::vector<std::string> nicknames = FindNicknamesOf(name);
    const int32_t found = m_result;
    return DeleteNicknames(nicknames) && Succeeded(found);
}

} // namespace modules
