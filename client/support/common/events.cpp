#include "orvex/client_common.h"
#include "platform/base/event_log.h"
#include "platform/base/guarded.h"

namespace {

void Log(WORD type, DWORD eventId, const char* text)
{
    base::Guarded([&] { base::LogEvent(VEV_EVENT_SOURCE, type, eventId, {text ? text : ""}); });
}

} // namespace

void WINAPI OrvexLogInformation(DWORD eventId, const char* text)
{
    Log(EVENTLOG_INFORMATION_TYPE, eventId, text);
}

void WINAPI OrvexLogError(const char* text, DWORD eventId)
{
    Log(EVENTLOG_ERROR_TYPE, eventId, text);
}
