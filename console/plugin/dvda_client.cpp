#include "console/plugin/dvda_client.h"

#include "orvex/orvex.h"
#include "platform/appfw/window.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <cstring>

namespace console {
namespace {

constexpr uint32_t kNamedServerTimeout = 10;
constexpr uint32_t kAnyServerTimeout = 55;
constexpr uint8_t kHops = 2;

constexpr size_t kLongestPattern = 64;
constexpr uint16_t kReplySize = 5800;
constexpr uint16_t kSpareMode = 10;

constexpr int kDescriptionValue = 0;
constexpr int kCategoryValue = 1;
constexpr VEV_ATTR_ID kDescription{0, 1};
constexpr VEV_ATTR_ID kCategory{0, 7};

struct QueryClass {
    int32_t mask;
    uint16_t category;
    TypeId resultType;
};

constexpr QueryClass kClasses[] = {
    {kUserType, VEV_DVDA_USERS, kUserType},
    {kNoType, VEV_DVDA_USERS, kUserType},
    {kAllMemberTypes, VEV_DVDA_USERS, kUserType},
    {kListType, VEV_DVDA_LISTS, kListType},
    {kPrintServiceType, VEV_DVDA_PRINT_SERVICES, kServiceType},
    {kFileServiceType, VEV_DVDA_FILE_SERVICES, kServiceType},
    {kServiceType, VEV_DVDA_ALL_SERVICES, kServiceType},
    {kNicknameType, VEV_DVDA_NICKNAMES, kNicknameType},
};

/// What stands in quotation marks, or else the first word that is not a switch.
std::string_view ServerIn(std::string_view entry)
{
    if (const size_t quote = entry.find('"'); quote != entry.npos) {
        entry.remove_prefix(quote + 1);
        return entry.substr(0, entry.find('"'));
    }
    constexpr std::string_view kSeparators = "\n\t, \\";
    for (;;) {
        entry = base::Trim(entry, kSeparators);
        const std::string_view word = entry.substr(0, entry.find_first_of(kSeparators));
        if (!word.starts_with('/'))
            return word;
        entry.remove_prefix(word.size());
    }
}

} // namespace

CDvdaClient::CDvdaClient()
{
    VevSetPortNull(&m_port);
    ResetQuery();
}

CDvdaClient::Preference CDvdaClient::FindProfileServer()
{
    char user[VEV_NAME_SIZE] = {};
    char value[VEV_PROFILE_VALUE_SIZE] = {};
    char remark[VEV_PROFILE_TEXT_SIZE] = {};
    if (VevGetUserName(user) || VevGetDvProfileEntry(user, "!SETDVDA", value, remark))
        return {};
    const std::string_view entry = base::TextIn(value);
    return {std::string(ServerIn(entry)), entry.find("/ALT") != entry.npos || entry.find("/NOALT") == entry.npos};
}

VEV_STATUS CDvdaClient::Probe(std::string_view server, uint32_t timeout, char (&service)[VEV_NAME_SIZE])
{
    char label[VEV_DVDA_LABEL_SIZE] = {};
    base::CopyText(label, server);
    uint32_t socket = 0;
    uint32_t replyWord = 0;
    VevSetPortNull(&m_port);
    const VEV_STATUS status = VevOpenDvdaSocket(&m_port, TRUE, label, service, timeout, kHops, &socket, &replyWord);
    if (status == VEV_OK)
        VevCloseSocket(socket);
    return status;
}

VEV_STATUS CDvdaClient::FindService(const std::string& server, char (&service)[VEV_NAME_SIZE])
{
    VEV_STATUS status = server.empty() ? VEV_TIMED_OUT : Probe(server, kNamedServerTimeout, service);
    if (status == VEV_OK)
        return status;
    const Preference preferred = FindProfileServer();
    if (!preferred.server.empty() && !base::EqualsNoCase(preferred.server, server))
        status = Probe(preferred.server, kNamedServerTimeout, service);
    return status && preferred.acceptsOthers ? Probe("", kAnyServerTimeout, service) : status;
}

VEV_STATUS CDvdaClient::Connect(const std::string& server)
{
    const appfw::WaitCursor waiting;
    const std::scoped_lock hold(m_lock);
    Disconnect();
    m_wantedServer = server;

    char service[VEV_NAME_SIZE] = {};
    char serverName[VEV_SERVER_NAME_SIZE] = {};
    VEV_DVDA_SESSION session = nullptr;
    VEV_STATUS status = FindService(server, service);
    if (status == VEV_OK)
        status = VevGetRpcPort(service, &m_port, nullptr);
    if (status == VEV_OK)
        status = VevGetSvrName(&m_port, serverName);
    if (status == VEV_OK)
        status = VevStartDvdaSession(&m_port, &session);
    if (status)
        return status;

    const std::scoped_lock holdName(m_nameLock);
    m_serverName = base::TextIn(serverName);
    m_session = session;
    return VEV_OK;
}

VEV_STATUS CDvdaClient::Reconnect()
{
    const std::scoped_lock hold(m_lock);
    return Connect(std::string(m_wantedServer));
}

bool CDvdaClient::Disconnect()
{
    const std::scoped_lock hold(m_lock);
    VevSetPortNull(&m_port);
    return !m_session || VevEndDvdaSession(m_session.exchange(nullptr)) == VEV_OK;
}

std::string CDvdaClient::ServerName() const
{
    const std::scoped_lock hold(m_nameLock);
    return m_serverName;
}

bool CDvdaClient::Search(std::string_view pattern, int32_t typeMask, const std::function<bool(const Match&)>& found)
{
    const std::scoped_lock hold(m_lock);
    ResetQuery();
    if (!SetPattern(pattern) || !SetClass(typeMask))
        return false;
    for (int count = kBatchSize; count == kBatchSize; SetMode(VEV_DVDA_NEXT_PAGE)) {
        const auto fetched = FetchBatch();
        if (!fetched)
            return false;
        count = *fetched;
        for (int i = 0; i < count; ++i) {
            if (!found({GetName(i), GetTypeId(), GetDescription(i), GetCategory(i)}))
                return true;
        }
    }
    return true;
}

void CDvdaClient::ResetQuery()
{
    m_query = {.category = VEV_DVDA_USERS};
    m_selection = {.match = VEV_DVDA_MATCH_PATTERN, .selector = VEV_DVDA_ANY_SELECTOR};
    m_resultCount = 0;
    RestartQuery();
}

bool CDvdaClient::SetPattern(std::string_view pattern)
{
    if (pattern.empty() || pattern.size() > kLongestPattern)
        return false;
    base::CopyText(m_selection.namePattern, pattern);
    return true;
}

bool CDvdaClient::SetClass(int32_t typeMask)
{
    const auto found = std::ranges::find(kClasses, typeMask, &QueryClass::mask);
    if (found == std::end(kClasses))
        return false;
    m_query.category = found->category;
    return true;
}

void CDvdaClient::RestartQuery()
{
    m_query = {.op = VEV_DVDA_FIRST_PAGE, .category = m_query.category};
}

bool CDvdaClient::SetMode(uint16_t mode)
{
    if (mode != kSpareMode && (mode < VEV_DVDA_FIRST_PAGE || mode > VEV_DVDA_PAGE_AT_PREFIX))
        return false;
    m_query.op = mode;
    if (mode == VEV_DVDA_NEXT_PAGE)
        m_query.startPosition = VEV_DVDA_CONTINUE;
    return true;
}

std::optional<int> CDvdaClient::FetchBatch()
{
    m_resultCount = 0;
    m_buffers = {};
    for (int i = 0; i < kBatchSize; ++i) {
        m_results[i] = {.name = m_buffers[i].name};
        m_results[i].values[kDescriptionValue].value.data = m_buffers[i].description;
        m_results[i].values[kCategoryValue].value.data = m_buffers[i].category;
    }

    constexpr VEV_DVDA_ATTR_LIST kWanted{kReplySize, kValueSize, 2, {kDescription, kCategory}};
    VEV_DVDA_RECORD_LIST results{.records = m_results.data()};
    m_query.maxRecords = kBatchSize;
    if (!m_session || VevGetDvdaData(m_session, &m_query, &m_selection, &kWanted, &results))
        return std::nullopt;
    m_resultCount = results.count;
    return m_resultCount;
}

const VEV_ATTR_VALUE* CDvdaClient::ValueOf(int result, int index, uint16_t type) const
{
    if (result >= m_resultCount || index >= m_results.at(result).valueCount)
        return nullptr;
    const VEV_DVDA_ATTR& found = m_results[result].values[index];
    const bool present = found.status != DVDA_ATTR_STAT_NOEXIST && found.value.type == type && found.value.count > 0;
    return present ? &found.value : nullptr;
}

std::string CDvdaClient::GetName(int result) const
{
    return std::string(base::TextIn(m_buffers.at(result).name));
}

std::string CDvdaClient::GetDescription(int result) const
{
    const bool present = ValueOf(result, kDescriptionValue, VEV_ATTR_STRING);
    return std::string(present ? base::TextIn(m_buffers[result].description) : "");
}

int32_t CDvdaClient::GetCategory(int result) const
{
    int32_t category = kAnyCategory;
    if (const VEV_ATTR_VALUE* value = ValueOf(result, kCategoryValue, VEV_ATTR_INTEGER))
        std::memcpy(&category, value->data, sizeof category);
    return category;
}

TypeId CDvdaClient::GetTypeId() const
{
    const auto found = std::ranges::find(kClasses, uint16_t{m_query.category}, &QueryClass::category);
    return found == std::end(kClasses) ? kNoType : found->resultType;
}

} // namespace console
