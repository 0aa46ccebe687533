// The document behind a service's property sheet and the new-service wizard.
#pragma once

#include "automation/client/container_driver.h"
#include "automation/client/list_driver.h"
#include "automation/client/logged_in_driver.h"
#include "automation/client/name_space_driver.h"
#include "automation/client/service_driver.h"
#include "modules/framework/service/categories.h"
#include "modules/framework/service/control_record.h"
#include "modules/framework/service/server_service.h"
#include "modules/framework/service/walked_list.h"
#include "orvex/attributes.h"
#include "orvex/logs.h"
#include "orvex/services.h"

namespace modules {

// Commands besides VEV_COMMAND_START and VEV_COMMAND_STOP
constexpr uint16_t kFlushLogsCommand = 5;
constexpr uint16_t kNewConfigCommand = 6;

/// Whether a failed read only means that nothing has been stored yet.
constexpr bool IsNothingStored(int32_t status)
{
    return status == VEV_DV_NOT_FOUND || status == VEV_ATTR_NOT_FOUND;
}

/// It belongs to the thread that made it, which must be an apartment. Whatever asks the network leaves its status in
/// GetResult, and GetErrorString words it.
class CZelServiceDoc {
public:
    CZelServiceDoc();
    CZelServiceDoc(const CZelServiceDoc&) = delete;
    CZelServiceDoc& operator=(const CZelServiceDoc&) = delete;
    virtual ~CZelServiceDoc();

    int32_t GetResult() const { return m_result; }
    /// The service object's status, or else the last result.
    int32_t GetObjectErrorCode() const;
    /// Never empty. Code 0 stands for the last result.
    std::string GetErrorString(int32_t code = 0);
    /// Opened at the first use.
    VEV_DV_SESS* GetDvSession();

    // Identity: service_doc.cpp

    void SetServiceName(const std::string& name);
    const std::string& GetServiceName() const { return m_serviceName; }
    /// Finds the service's port and its server's agent, and adopts the directory's name for it.
    bool IsServiceName();
    /// Fails when the name has since become another service's nickname. To be asked before anything is stored under it.
    Status VerifyName()
    {
        VEV_PORT port;
        return FindPort(port);
    }
    /// Reads the program category and the server.
    int32_t GetServiceInfo();
    int16_t GetProgCat() const { return m_category; }
    /// Of any service; 0 when it cannot be read.
    int16_t GetProgCat(const std::string& name);
    virtual std::string GetType() const;
    std::string GetDescription() const { return m_service.Description(); }
    /// Only keeps it, for CreateDirvaleService.
    void SetDescription(std::string_view text) { m_service.SetDescription(text); }
    bool CommitDescription(const std::string& text);
    int32_t GetDirectoryType() const { return m_service.DirectoryType(); }
    const VEV_PORT& GetServicePort() const { return m_servicePort; }
    const VEV_PORT& GetSvcPort() const { return m_servicePort; }
    const VEV_PORT& GetSSPort() const { return m_agentPort; }

    const std::string& GetServerName();
    int32_t SetServerName(const std::string& name);
    bool IsPcBased();
    /// Of the server that runs the service or, until the service exists, of the one that was chosen. 0 when it cannot
    /// be read.
    int32_t GetServerRevision() const;
    std::string GetServerRevisionString() const { return m_service.ServerRevisionString(); }
    bool GetIsANTServer() { return m_agent.IsNT(); }
    /// The computer that hosts the service on a Windows NT server.
    std::optional<std::string> GetNTServerName();

    // State and users: service_doc_status.cpp

    /// Asks the service; the getters below it answer from what it said.
    const std::string& GetStatus();
    const std::string& GetLastStatus() const { return m_statusText; }
    bool IsInitializing() const { return m_state == kInitializing; }
    bool IsRunning() const { return m_state == VEV_SVC_RUNNING; }
    bool IsStopped() const { return m_state == VEV_SVC_STOPPED; }
    const std::string& GetStartTime() const { return m_startTime; }
    const std::string& GetSessions() const { return m_sessions; }
    uint32_t GetActiveSessions() const { return m_activeSessions; }
    uint32_t GetTotalSessions() const { return m_totalSessions; }
    virtual bool GetIsAcceptingJobs() const { return m_queueBits & VEV_SVC_ACCEPTS_JOBS; }
    virtual bool GetIsPrintingJobs() const { return m_queueBits & VEV_SVC_PRINTS_JOBS; }

    /// The start-up fields as one text. Also reads the name of the program.
    virtual std::string GetResources();
    const std::string& GetProgName() const { return m_programName; }

    bool Start();
    bool Stop();
    bool SendAdminCommand(uint16_t command);
    bool NewConfig() { return SendAdminCommand(kNewConfigCommand); }
    bool FlushLogs() { return SendAdminCommand(kFlushLogsCommand); }

    /// Reads the users, one entry for each session.
    void PositionUsersAtStart();
    const std::string* ReadNextUser() { return m_users.Next(); }
    void EmptyUserList() { m_users.Clear(); }

    // Names and rights: service_doc_names.cpp

    std::string GetDvUserName() const { return m_loggedIn.UserName(); }
    bool ValidateLogin();
    bool GetIsAnAdministrator();
    bool GetIsAServerAdministrator();
    bool GetIsAGroupAdministrator(const std::string& name);

    std::string GetFormattedDvName(const std::string& name);
    bool IsDirvaleName(const std::string& name);
    bool IsServerName();
    /// `name` with those of its parts replaced that are not null.
    std::string BuildNewDvName(const std::string& name, const char* item, const char* group, const char* organization);
    /// Completes the name of a new service, from the given parts and else the user's. VEV_DV_EXISTS when it is taken.
    int32_t BuildNewServiceName(std::string& name, std::string group, std::string organization);
    /// The server of the group that holds an item; empty when it is not known.
    std::string GetDirvaleHomeServer(const std::string& name);

    // Creation and removal: service_doc_creation.cpp

    int32_t PositionAtFirstServer();
    /// Empty at the end.
    std::string GetNextServer();
    /// Turns to the agent of the create server, and reads the programs of the server.
    int32_t PositionAtFirstProgram();
    const VEV_PROG_DESC* GetNextProgramName() { return m_programs.Next(); }
    void EmptyProgDescList() { m_programs.Clear(); }

    void SetCreateServerName(std::string name) { m_createServer = std::move(name); }
    const std::string& GetCreateServerName() const { return m_createServer; }
    void SetCreateDrive(std::string drive) { m_createDrive = std::move(drive); }
    /// As a path in the form of the server's operating system.
    const std::string& GetCreateDrive();
    /// Keeps a copy. Null stands for a PC-based service.
    void SetProgDesc(const VEV_PROG_DESC* program);
    const VEV_PROG_DESC* GetProgDesc() const { return m_program ? &*m_program : nullptr; }
    void SetDvdaMaster(bool master) { m_dvdaMaster = master; }
    bool GetDvdaMaster() const { return m_dvdaMaster; }

    /// On the create server, if one is set. Without `fields`, those that suit the program are used.
    int32_t CreateDirvaleService(const VEV_FIELD_LIST* fields = nullptr, bool start = false);
    /// The first configuration of a directory-assistance service, with the info entries held if it is a satellite.
    bool CreateDvdaConfig();
    /// Its nicknames go too, once it is gone. After a success, GetResult says why one of them may be left.
    bool RemoveDirvaleService(const std::string& name);
    bool DeleteNicknamesOf(const std::string& name);

    // What the service keeps in its attributes: service_doc_attributes.cpp

    /// Whether the server is one that keeps long values in several pieces.
    bool UseConfigARs();
    /// Fails where UseConfigARs would have to guess. After a success its answer stays, whatever requests fail later.
    Status SettleStorage();
    /// Reads the configuration text, and returns it with the line ends of an edit control.
    std::string GetServiceConfig();
    void SetServiceConfig(std::string_view text);
    bool IsServiceConfigAvailable() const { return !m_configuration.empty(); }
    bool CommitServiceConfig();

    Status AttrDel(VEV_ATTR_ID id);
    /// 0 when it does.
    Status AttrExists(VEV_ATTR_ID id);
    Status GetStringAttr(VEV_ATTR_ID id, std::string& text)
    {
        return ReadString(m_serviceName, VEV_CLASS_SERVICE, id, text);
    }
    Status SetStringAttr(VEV_ATTR_ID id, const std::string& text);

    // The control record: service_doc_control.cpp

    /// Adds the stored entries to those held.
    Status ControlArReader();
    /// Stores the entries held, unless the last ControlArReader missed some.
    Status ControlArUpdate();
    /// Removed entries count, but GetInfoEntry answers null for them.
    size_t GetInfoCount() const { return m_infoEntries.size(); }
    const InfoEntry* GetInfoEntry(size_t index) const;
    /// 0 or kControlRecordFull.
    Status UpdateInfoEntry(const std::string& name, InfoKind kind, InfoOperation operation);
    Status AddInfoEntryDV(const std::string& name);
    Status AddInfoEntryIN(const std::string& name);
    void RemoveInfoEntry(const std::string& name) { ModifyInfoEntry(name, false, false); }
    /// Adds or removes the entry of each kind, and returns the two statuses.
    std::pair<Status, Status> ModifyInfoEntry(const std::string& name, bool directory, bool inclusion);
    void ClearInfoEntries() { m_infoEntries.clear(); }

    // Logs: service_doc_logs.cpp

    /// Nothing when it cannot be read.
    std::optional<uint32_t> GetLogMask() { return ReadMask(VevGetSLogMask); }
    std::optional<uint32_t> GetEventMask() { return ReadMask(VevGetSEventMask); }
    bool SetLogMask(uint32_t mask) { return WriteMask(VevSetSLogMask, mask); }
    bool SetEventMask(uint32_t mask) { return WriteMask(VevSetSEventMask, mask); }

    bool IsLogGenerationSupported();
    /// The report stays on the server until the next one, RemoveLog, or the end of the document.
    int32_t StartLogGeneration(uint32_t kind = VEV_REPORT_PLAIN);
    /// 0 when the report is complete, 1 while it is being made, and else an error.
    int32_t IsLogRunning();
    bool CancelLogGeneration();
    void RemoveLog();
    /// Leaves the report on the server for good.
    void ForgetLog() { m_report = {.kind = VEV_REPORT_NO_CLEAN_UP}; }
    /// The report's network path.
    const std::string& GetLogFileName() const { return m_logFileName; }

    // Settings: service_doc_settings.cpp

    /// Milliseconds between two refreshes of the status; 0 for none.
    static DWORD GetUpdateInterval();
    static std::string GetLogViewer();
    static std::string GetLdapManProgName();

protected:
    /// Keeps a status as the last result; true when it is 0.
    bool Succeeded(int32_t status)
    {
        m_result = status;
        return status == VEV_OK;
    }
    CServerService& Agent() { return m_agent; }
    /// As the directory has it. Fails like VerifyName.
    Status FindPort(VEV_PORT& port);

    static constexpr size_t kRecordSize = 1024;
    /// A record that does not exist reads as empty; none that is written ever is.
    Status ReadRecord(uint16_t type, std::string& value);
    Status WriteRecord(uint16_t type, std::string_view value);

private:
    static constexpr uint16_t kInitializing = 0;
    /// Of a service or a group.
    static constexpr VEV_ATTR_ID kServerAttribute{0, 13};

    void FindAgent();
    void SetState(uint16_t state, UINT text);
    void TakeStatus(const VEV_SVC_STATUS& status);
    bool IsHostedByNT();
    bool ControlHosted(const VEV_PORT& port, uint16_t command);
    bool IsUserOn(const std::string& list);
    bool ReadCreateRevision();
    bool DeleteService();
    std::vector<std::string> FindNicknamesOf(const std::string& name);
    bool DeleteNicknames(const std::vector<std::string>& nicknames);

    Status ReadString(const std::string& object, uint16_t objectClass, VEV_ATTR_ID id, std::string& text);
    /// `size` is the buffer's on entry and the number of bytes read on return.
    Status ReadBytes(VEV_ATTR_ID id, void* buffer, uint32_t& size);
    Status WriteBytes(VEV_ATTR_ID id, const void* bytes, size_t size);
    Status ReadControlHeader(ControlHeader& header);
    Status ReadInfoEntries(VEV_ATTR_ID id, size_t most);

    std::optional<uint32_t> ReadMask(decltype(VevGetSLogMask) read);
    bool WriteMask(decltype(VevSetSLogMask) write, uint32_t mask);

    dirvale::CDirvaleContainerDriver m_container;
    dirvale::CDirvaleServiceDriver m_service;
    dirvale::CDirvaleNameSpaceDriver m_nameSpace;
    dirvale::CLoggedInDriver m_loggedIn;
    dirvale::CDirvaleListDriver m_list;
    CServerService m_agent;
    VEV_DV_SESS m_session{};
    int32_t m_result = VEV_OK;

    std::string m_serviceName;
    bool m_isLocated = false;
    std::string m_serverName;
    int16_t m_category = 0;
    VEV_PORT m_servicePort = wire::kNullPort;
    VEV_PORT m_agentPort = wire::kNullPort;

    uint16_t m_state = kInitializing;
    uint16_t m_queueBits = 0;
    uint32_t m_activeSessions = 0;
    uint32_t m_totalSessions = 0;
    std::string m_statusText;
    std::string m_sessions;
    std::string m_startTime;
    std::string m_programName;
    std::string m_resources;
    WalkedList<std::string> m_users;

    WalkedList<VEV_PROG_DESC> m_programs;
    std::optional<VEV_PROG_DESC> m_program;
    std::string m_createServer;
    std::string m_createDrive;
    std::optional<uint32_t> m_createRevision;
    bool m_dvdaMaster = false;

    std::optional<bool> m_settledOnPieces;
    /// As it is stored, with line feeds.
    std::string m_configuration;
    std::vector<InfoEntry> m_infoEntries;
    Status m_controlReadFailure = VEV_OK;

    /// Its count of names is 1 while a report exists on the server.
    VEV_LOG_REPORT m_report{};
    std::string m_logFileName;
};

} // namespace modules
