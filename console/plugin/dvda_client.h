// The console's session with directory assistance, which it lends to the modules.
#pragma once

#include "console/plugin/module_interface.h"
#include "orvex/dvda.h"
#include "platform/base/sync.h"

#include <array>
#include <atomic>
#include <functional>
#include <optional>
#include <string>

namespace console {

/// Any thread may use it, through its own binary's copy of this code. It keeps one query, so either call Search, or
/// hold a std::scoped_lock on the client from ResetQuery to the last result.
class CDvdaClient {
public:
    struct Match {
        std::string name;
        TypeId type = kNoType;
        /// For a nickname: the name that it stands for.
        std::string description;
        int32_t category = kAnyCategory;
    };

    /// What the login profile asks for.
    struct Preference {
        std::string server;
        bool acceptsOthers = true;
    };

    static constexpr int kBatchSize = VEV_DVDA_PAGE_SIZE;

    CDvdaClient();
    CDvdaClient(const CDvdaClient&) = delete;
    CDvdaClient& operator=(const CDvdaClient&) = delete;
    ~CDvdaClient() { Disconnect(); }

    void lock() { m_lock.lock(); }
    void unlock() { m_lock.unlock(); }

    /// Tries the server named, then the profile's, then any, if the profile allows that. 0 means connected.
    VEV_STATUS Connect(const std::string& server);
    /// Connects as the last time.
    VEV_STATUS Reconnect();
    bool Disconnect();
    static Preference FindProfileServer();

    /// These two never wait for a query.
    bool IsConnected() const { return m_session; }
    std::string ServerName() const;

    /// A whole query. `found` gets each match and may end the query by answering false. False when the query failed.
    bool Search(std::string_view pattern, int32_t typeMask, const std::function<bool(const Match&)>& found);

    void ResetQuery();
    /// False unless it has 1 to 64 characters.
    bool SetPattern(std::string_view pattern);
    /// One type, or kAllMemberTypes, which stands for the users. False for any other mask.
    bool SetClass(int32_t typeMask);
    /// Back to the first batch, with the same pattern and class.
    void RestartQuery();
    /// VEV_DVDA_NEXT_PAGE after each batch. False for a mode that the service does not have.
    bool SetMode(uint16_t mode);
    /// The number of results, of which fewer than kBatchSize are the last; nothing on failure.
    std::optional<int> FetchBatch();

    std::string GetName(int result) const;
    /// Empty when it has none.
    std::string GetDescription(int result) const;
    int32_t GetCategory(int result) const;
    TypeId GetTypeId() const;

private:
    static constexpr size_t kValueSize = 64;

    struct ResultBuffers {
        char name[VEV_NAME_SIZE];
        char description[kValueSize];
        /// The toolkit may fill every value's buffer to the same size.
        char category[kValueSize];
    };

    VEV_STATUS FindService(const std::string& server, char (&service)[VEV_NAME_SIZE]);
    VEV_STATUS Probe(std::string_view server, uint32_t timeout, char (&service)[VEV_NAME_SIZE]);
    const VEV_ATTR_VALUE* ValueOf(int result, int index, uint16_t type) const;

    base::CriticalSection m_lock;
    std::string m_wantedServer;
    mutable base::CriticalSection m_nameLock;
    std::string m_serverName;
    std::atomic<VEV_DVDA_SESSION> m_session = nullptr;
    VEV_PORT m_port{};
    VEV_DVDA_QUERY m_query{};
    VEV_DVDA_ATTR_SEL m_selection{};
    std::array<VEV_DVDA_RESULT, kBatchSize> m_results{};
    std::array<ResultBuffers, kBatchSize> m_buffers{};
    int m_resultCount = 0;
};

} // namespace console
