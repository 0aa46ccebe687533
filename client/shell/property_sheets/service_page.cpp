#include "client/shell/property_sheets/service_page.h"

#include "client/providers/names/directory_session.h"
#include "client/shell/property_sheets/resources/resource_ids.h"
#include "orvex/print.h"
#include "orvex/print_queues.h"
#include "orvex/services.h"
#include "platform/base/strings.h"

#include <ctime>
#include <map>

namespace shell {
namespace {

constexpr uint16_t kFileServiceType = 2;

struct ServiceFacts {
    UINT icon = 0;
    /// By control; the others stay empty.
    std::map<int, std::string> texts;

    void Show(int label, UINT labelText, int field, std::string_view text)
    {
        texts[label] = Text(labelText);
        texts[field] = text;
    }
};

class ServicePage : public Page {
public:
    explicit ServicePage(const ServiceFacts& facts) : m_facts(facts) {}

private:
    void OnInit() override
    {
        for (const auto& [control, text] : m_facts.texts)
            SetText(control, text);
        if (m_facts.icon) {
            const HICON icon = LoadIconA(Resources(), MAKEINTRESOURCEA(m_facts.icon));
            Send(IDC_SERVICE_ICON, STM_SETICON, reinterpret_cast<WPARAM>(icon));
        }
    }

    const ServiceFacts& m_facts;
};

std::string_view LocalTimeText(time_t seconds)
{
    const tm* local = seconds ? localtime(&seconds) : nullptr;
    return local ? base::Trim(asctime(local)) : "";
}

void NoteQueueStates(ServiceFacts& facts, const std::string& queue)
{
    VEV_PRINT_SESS session;
    if (VevStartPrintSession(queue.c_str(), &session) != VEV_OK)
        return;
    uint16_t queuing = 0;
    uint16_t printing = 0;
    const bool known =
        VevGetQueuingState(&session, &queuing) == VEV_OK && VevGetPrintingState(&session, &printing) == VEV_OK;
    VevEndPrintSession(&session);
    if (known) {
        facts.Show(IDC_QUEUING_LABEL, IDS_QUEUING, IDC_QUEUING, Text(queuing ? IDS_YES : IDS_NO));
        facts.Show(IDC_PRINTING_LABEL, IDS_PRINTING, IDC_PRINTING, Text(printing ? IDS_YES : IDS_NO));
    }
}

void NoteStatus(ServiceFacts& facts, const std::string& service, const VEV_SVC_STATUS& status)
{
    facts.texts[IDC_SERVICE_NAME] = base::TextIn(status.name);
    UINT type = IDS_OTHER_SERVICE;
    if (status.type == kFileServiceType) {
        type = IDS_FILE_SERVICE;
        facts.icon = IDI_FILE_SERVICE;
    } else if (status.type == VEV_SVC_TYPE_PRINT) {
        type = IDS_PRINT_SERVICE;
        facts.icon = IDI_PRINT_SERVICE;
        NoteQueueStates(facts, service);
    }
    facts.texts[IDC_SERVICE_TYPE] = Text(type);
    facts.Show(IDC_STATUS_LABEL, IDS_STATUS, IDC_STATUS, base::TextIn(status.text));
    facts.Show(IDC_STARTED_LABEL, IDS_STARTED, IDC_STARTED, LocalTimeText(status.startTime));
    facts.Show(IDC_USERS_LABEL, IDS_USERS, IDC_USERS,
               base::Format(Text(IDS_USER_COUNTS).c_str(), status.activeUsers, status.totalUsers));
}

/// How the service's server describes the program for its type.
std::string ProgramOf(VEV_DV_SESS* session, const VEV_SERVICE_RECORD& service)
{
    uint16_t first = TRUE;
    VEV_PROG_ENUM state{};
    VEV_PROG_DESC program{};
    while (VevGetSvrPrograms(session, service.server, &first, &state, &program) == VEV_OK && program.type) {
        if (program.type == service.type)
            return std::string(base::TextIn(program.description));
    }
    return {};
}

} // namespace

bool AddServicePage(const Sheet& sheet, const std::string& service)
{
    ServiceFacts facts{.texts = {{IDC_SERVICE_NAME, service}}};
    provider::DirectorySession session;
    VEV_PORT port;
    VEV_SVC_STATUS status{};
    VEV_STATUS failure =
        session ? VevGetSRpcPort(session.Get(), service.c_str(), &port, nullptr, nullptr) : session.Status();
    if (!failure)
        failure = VevGetSvcStatus(&port, service.c_str(), &status);
    if (!failure)
        NoteStatus(facts, service, status);

    VEV_ASSOC_RECORD record{};
    char name[VEV_NAME_SIZE];
    uint16_t size = sizeof name;
    const bool hasRecord = session &&
                           VevGetSDvAssocRecord(session.Get(), VEV_RECORD_MAIN, service.c_str(), VEV_CLASS_SERVICE,
                                                &record, name, &size, nullptr, nullptr) == VEV_OK &&
                           record.kind == VEV_KIND_SERVICE;
    if (hasRecord) {
        facts.texts[IDC_SERVICE_NAME] = name;
        facts.texts[IDC_DESCRIPTION] = base::TextIn(record.service.description);
    }
    if (failure) {
        const bool isSilent = failure == VEV_NO_SUCH_PORT || failure == VEV_TIMED_OUT;
        facts.Show(IDC_STATUS_LABEL, isSilent ? IDS_NOT_RESPONDING : IDS_NO_STATUS, IDC_STATUS,
                   hasRecord ? base::TextIn(record.service.server) : "");
        if (hasRecord)
            facts.texts[IDC_SERVICE_TYPE] = ProgramOf(session.Get(), record.service);
    }
    sheet.Add<ServicePage>("ServicePage", IDS_SERVICE_PAGE, std::move(facts));
    return !failure && status.type == kFileServiceType;
}

} // namespace shell
