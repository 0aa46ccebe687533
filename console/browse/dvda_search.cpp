#include "console/browse/dvda_search.h"

#include "console/browse/resource.h"
#include "console/plugin/dvda_client.h"
#include "orvex/sockets.h"
#include "orvex/workstation.h"
#include "platform/appfw/message_box.h"
#include "platform/appfw/window.h"
#include "platform/base/fixed_string.h"

#include <algorithm>

namespace browse {
namespace {

using Name = base::FixedString<VEV_NAME_SIZE>;

constexpr uint32_t kGreetingTimeout = 55;
constexpr uint8_t kHops = 2;

constexpr uint16_t kReplySize = 5800;
constexpr uint16_t kValueSize = 64;
constexpr uint16_t kJapaneseValueSize = 128;
constexpr VEV_ATTR_ID kJapaneseName{5, 380};
constexpr int kDescriptionValue = 0;
constexpr int kJapaneseNameValue = 1;

VEV_STATUS LocateByName(const std::string& service, VEV_PORT& port)
{
    // The directory also knows the ports of services that are down, so see whether it answers.
    base::Handle<VEV_DVDA_SESSION, VevEndDvdaSession> trial;
    const VEV_STATUS status = VevGetRpcPort(service.c_str(), &port, nullptr);
    return status ? status : VevStartDvdaSession(&port, trial.Receive());
}

/// Every service answers to the empty label.
VEV_STATUS LocateByLabel(base::FixedString<VEV_DVDA_LABEL_SIZE> label, VEV_PORT& port)
{
    Name service;
    uint32_t socket = 0;
    VevSetPortNull(&port);
    if (const VEV_STATUS status =
            VevOpenDvdaSocket(&port, TRUE, label.data(), service.data(), kGreetingTimeout, kHops, &socket, nullptr))
        return status;
    VevCloseSocket(socket);
    return VevGetRpcPort(service.c_str(), &port, nullptr);
}

VEV_STATUS ChooseService(VEV_PORT& port)
{
    Name user;
    if (const VEV_STATUS status = VevGetUserName(user.data()))
        return status;
    const auto [wanted, acceptsOthers] = console::CDvdaClient::FindProfileServer();
    const VEV_STATUS status =
        wanted.find('@') != wanted.npos ? LocateByName(wanted, port) : LocateByLabel(wanted, port);
    return status && acceptsOthers ? LocateByLabel("", port) : status;
}

/// The memory into which the toolkit delivers one page.
class PageBuffer {
public:
    PageBuffer()
    {
        for (size_t i = 0; i < VEV_DVDA_PAGE_SIZE; ++i) {
            m_results[i].name = m_names[i].data();
            for (const int value : {kDescriptionValue, kJapaneseNameValue})
                m_results[i].values[value].value.data = m_values[i][value];
        }
    }

    VEV_DVDA_RECORD_LIST* List() { return &m_list; }

    std::vector<DvdaSearch::Record> Records() const
    {
        std::vector<DvdaSearch::Record> records;
        for (const VEV_DVDA_RESULT& result : std::span(m_results, m_list.count)) {
            const std::string japanese = TextOf(result, kJapaneseNameValue);
            records.push_back(
                {result.name, TextOf(result, kDescriptionValue), japanese.empty() ? result.name : japanese});
        }
        return records;
    }

private:
    /// A value that fills its buffer has no terminator.
    static std::string TextOf(const VEV_DVDA_RESULT& result, int index)
    {
        const VEV_ATTR_VALUE value = result.values[index].value;
        if (index >= result.valueCount || value.type != VEV_ATTR_STRING)
            return {};
        const size_t size = std::min(uint16_t{value.count}, kJapaneseValueSize);
        return std::string(base::TextIn({static_cast<const char*>(value.data), size}));
    }

    Name m_names[VEV_DVDA_PAGE_SIZE];
    char m_values[VEV_DVDA_PAGE_SIZE][kJapaneseNameValue + 1][kJapaneseValueSize] = {};
    VEV_DVDA_RESULT m_results[VEV_DVDA_PAGE_SIZE] = {};
    VEV_DVDA_RECORD_LIST m_list{VEV_DVDA_PAGE_SIZE, m_results};
};

} // namespace

void ShowServiceFailure(VEV_STATUS status)
{
    appfw::ShowMessage(appfw::FormatText(status == VEV_TIMED_OUT ? IDS_NO_SERVICE : IDS_SERVICE_FAILED, status));
}

DvdaSearch::DvdaSearch(bool japanese) : m_japanese(japanese), m_serverName(appfw::LoadText(IDS_UNKNOWN_SERVER)) {}

VEV_STATUS DvdaSearch::OpenDvdaSession()
{
    const appfw::WaitCursor waiting;
    VEV_PORT dvdaPort;
    if (const VEV_STATUS status = ChooseService(dvdaPort))
        return status;
    if (const VEV_STATUS status = VevStartDvdaSession(&dvdaPort, m_dvdaSession.Receive())) {
        ShowServiceFailure(status);
        return status;
    }
    char server[VEV_SERVER_NAME_SIZE] = {};
    const VEV_STATUS status = VevGetSvrName(&dvdaPort, server);
    if (status == VEV_OK)
        m_serverName = base::TextIn(server);
    return status;
}

VEV_STATUS DvdaSearch::Fetch(const Request& request, uint16_t category, const SearchFilter& filter)
{
    const appfw::WaitCursor waiting;
    VEV_DVDA_QUERY query = m_query;
    query.op = request.op;
    query.category = category;
    query.maxRecords = VEV_DVDA_PAGE_SIZE;
    if (request.op == VEV_DVDA_NEXT_PAGE)
        query.startPosition = request.position;
    else if (request.op == VEV_DVDA_PREVIOUS_PAGE)
        query.endPosition = request.position;
    else if (request.op == VEV_DVDA_PAGE_AT_PREFIX)
        base::CopyText(query.pattern, request.prefix);

    constexpr VEV_DVDA_ATTR_LIST kUsualValues{kReplySize, kValueSize, 1, {kDescription}};
    constexpr VEV_DVDA_ATTR_LIST kJapaneseValues{kReplySize, kJapaneseValueSize, 2, {kDescription, kJapaneseName}};
    const VEV_DVDA_ATTR_SEL selection = filter.Selection();
    const VEV_DVDA_ATTR_LIST& attrRequest = m_japanese ? kJapaneseValues : kUsualValues;
    PageBuffer page;
    const VEV_STATUS status = VevGetDvdaData(m_dvdaSession.Get(), &query, &selection, &attrRequest, page.List());
    if (status == VEV_OK) {
        m_query = query;
        m_records = page.Records();
    }
    return status;
}

} // namespace browse
