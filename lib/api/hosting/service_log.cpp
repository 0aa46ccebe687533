// The log of the service that this process hosts, with its two masks.
#include "lib/api/hosting/event_text.h"
#include "lib/api/hosting/log_files.h"
#include "lib/api/logs/log_levels.h"
#include "orvex/convert.h"
#include "orvex/hosted_service.h"
#include "orvex/logs.h"
#include "platform/base/event_log.h"
#include "platform/base/immortal.h"
#include "platform/base/process.h"
#include "platform/base/registry.h"
#include "platform/base/strings.h"
#include "platform/base/sync.h"

#include <cstdarg>
#include <ctime>

namespace api {
namespace {

constexpr char kAttributesKey[] = "SYSTEM\\CurrentControlSet\\Services\\Dirvale Server Service\\SvcAttrs\\";
constexpr char kEventSource[] = "Dirvale";
constexpr char kLogMaskChanged[] = "1.1el8c0#2a3a3sThe log mask was changed from %x to %x.";
constexpr char kEventMaskChanged[] = "1.1tl2c0#2a0a3sThe event mask for %s was changed to %x.";

constexpr uint32_t kEventMaskBits = VEV_LOG_ALARM | VEV_LOG_WARNING | VEV_LOG_AUDIT;
constexpr uint32_t kLogMaskBits = kEventMaskBits | VEV_LOG_INFO | VEV_LOG_DEBUG;
constexpr uint32_t kDefaultLogMask = kEventMaskBits | VEV_LOG_INFO;
constexpr uint32_t kDefaultEventMask = VEV_LOG_ALARM | VEV_LOG_WARNING;
constexpr size_t kLongestText = 478;

struct Label {
    uint32_t value;
    const char* text;
};

constexpr Label kKinds[] = {
    {VEV_LOG_ALARM, "ALARM"}, {VEV_LOG_WARNING, "WARN "}, {VEV_LOG_AUDIT, "AUDIT"},
    {VEV_LOG_INFO, "INFO "},  {VEV_LOG_DEBUG, "DEBUG"},
};

constexpr Label kLevels[] = {
    {VEV_LEVEL_AUDIT_0, " AUDIT 0 "}, {VEV_LEVEL_SECURITY, " SECURITY"}, {VEV_LEVEL_MEDIA, " MEDIA   "},
    {VEV_LEVEL_FATAL, " FATAL   "},   {VEV_LEVEL_COMM_0, " COMM  0 "},   {VEV_LEVEL_ERROR, " ERROR   "},
    {VEV_LEVEL_AUDIT_1, " AUDIT 1 "}, {VEV_LEVEL_COMM_1, " COMM  1 "},   {VEV_LEVEL_AUDIT_2, " AUDIT 2 "},
    {VEV_LEVEL_DEBUG_2, " DEBUG 2 "}, {VEV_LEVEL_DEBUG_3, " DEBUG 3 "},
};

const char* LabelOf(std::span<const Label> labels, uint32_t value)
{
    const auto label = std::ranges::find(labels, value, &Label::value);
    return label == labels.end() ? nullptr : label->text;
}

uint32_t ParseMask(const std::string& text)
{
    constexpr size_t kMostDigits = 8;
    return text.size() > kMostDigits ? UINT32_MAX : std::strtoul(text.c_str(), nullptr, 16);
}

WORD EventTypeOf(const EventText& event)
{
    if (event.outcome != AuditOutcome::None)
        return event.outcome == AuditOutcome::Succeeded ? EVENTLOG_AUDIT_SUCCESS : EVENTLOG_AUDIT_FAILURE;
    if (event.kind == VEV_LOG_ALARM)
        return EVENTLOG_ERROR_TYPE;
    return event.kind == VEV_LOG_WARNING ? EVENTLOG_WARNING_TYPE : EVENTLOG_INFORMATION_TYPE;
}

class ServiceLog {
public:
    Status Start(const std::string& service, uint32_t sizeLimit, const char* indexFolder, const char* logFolder,
                 const char* baseName)
    {
        m_service = service;
        m_timeZone = base::ReadEnvironment("TZ").value_or("");
        m_files.SetSizeLimit(sizeLimit);
        ReadMasks();

        if (!baseName)
            m_files.UseStandardOutput();
        else if (baseName == VEV_DISCARD_LOG)
            m_files.Discard();
        else if (!m_files.HasFile())
            return StartFiles(std::string(base::OrEmpty(indexFolder)),
                              std::string(base::OrEmpty(logFolder)) + '/' + baseName);
        return VEV_OK;
    }

    void WriteMessage(uint32_t level, const char* text)
    {
        const char* label = LabelOf(kLevels, level);
        const bool informs = label && level <= VEV_LEVEL_AUDIT_1 && (m_logMask & VEV_LOG_INFO);
        if (informs || (m_logMask & VEV_LOG_DEBUG))
            WriteLine(informs ? VEV_LOG_INFO : VEV_LOG_DEBUG,
                      label ? base::Format("(%s) %s", label, text) : base::Format("(%x) %s", level, text));
    }

    void Flush() { m_files.Flush(); }

    bool IsCalled(const char* name) const
    {
        std::string plain = m_service;
        VevConvLatin1ToAscii(plain.data());
        return name && plain == name;
    }

    void SetLogMask(uint32_t mask)
    {
        mask = LevelOf(mask).newStyle;
        Announce(kLogMaskChanged, {m_logMask, mask});
        m_logMask = mask & kLogMaskBits;
    }

    void SetEventMask(uint32_t mask)
    {
        Announce(kEventMaskChanged, {std::string_view(m_service), mask});
        m_eventMask = mask & kEventMaskBits;
    }

private:
    Status StartFiles(const std::string& indexFolder, const std::string& basePath)
    {
        if (const int error = ListInLogIndex(indexFolder, m_service, basePath))
            return error;
        return m_files.UseFiles(basePath) ? VEV_OK : VEV_LOG_NOT_PREPARED;
    }

    void ReadMasks()
    {
        const auto key = base::RegistryKey::Open(HKEY_LOCAL_MACHINE, kAttributesKey + m_service);
        const auto logMask = key.ReadString("NLMASK");
        const auto eventMask = logMask ? key.ReadString("EMASK") : std::nullopt;
        m_logMask = logMask ? ParseMask(*logMask) & kLogMaskBits : kDefaultLogMask;
        m_eventMask = eventMask ? ParseMask(*eventMask) & kEventMaskBits : kDefaultEventMask;
    }

    void WriteLine(uint32_t kind, const std::string& text)
    {
        const std::time_t now = std::time(nullptr);
        std::tm local{};
        if (m_files.Discards() || localtime_s(&local, &now) != 0)
            return;
        const std::string time = base::Format("%.2d:%.2d:%.2d", local.tm_hour, local.tm_min, local.tm_sec);

        std::string lines;
        if (std::exchange(m_lastDay, local.tm_yday) != local.tm_yday)
            lines = base::Format("%s [DATE ] \"%s\" %.2d/%.2d/%.2d %s\n", time.c_str(), m_service.c_str(),
                                 local.tm_mon + 1, local.tm_mday, local.tm_year + 1900, m_timeZone.c_str());
        const char* name = LabelOf(kKinds, kind);
        lines += base::Format("%s [%s] %s\n", time.c_str(), name ? name : std::to_string(kind).c_str(), text.c_str());
        m_files.Write(lines);
    }

    Status Announce(std::string_view descriptor, std::initializer_list<EventArgument> arguments)
    {
        const Status status = Guarded([&] { return WriteEvent(descriptor, arguments); }, VEV_LOG_NO_MEMORY);
        if (status == VEV_LOG_NO_MEMORY)
            WriteLine(VEV_LOG_ALARM, "Event loggin failed due to insufficient memory!");
        return status;
    }

    Status WriteEvent(std::string_view descriptor, std::span<const EventArgument> arguments)
    {
        const auto event = DescribeEvent(descriptor, arguments);
        if (!event)
            return VEV_LOG_BAD_EVENT;
        if (event->kind & m_logMask) {
            if (!event->auditLine.empty())
                WriteLine(event->kind, event->auditLine);
            WriteLine(event->kind, event->message);
        }
        if ((event->kind & m_eventMask) &&
            !base::LogEvent(kEventSource, EventTypeOf(*event), 0, {event->message.c_str()}))
            WriteLine(VEV_LOG_ALARM, "Failed to submit message to NT Event Log");
        return VEV_OK;
    }

    std::string m_service;
    std::string m_timeZone;
    LogFiles m_files;
    int m_lastDay = -1;
    uint32_t m_logMask = kDefaultLogMask;
    uint32_t m_eventMask = kDefaultEventMask;
};

base::Immortal<ServiceLog> processLog;
base::Immortal<base::CriticalSection> processLogLock;

/// One thread at a time: another's line could otherwise go to a file that has just been closed.
template <typename Action>
Status WithLog(const Action& action)
{
    const std::scoped_lock lock(*processLogLock);
    return Guarded([&] { return action(*processLog); }, VEV_LOG_NO_MEMORY);
}

Status ChangeMask(void (ServiceLog::*set)(uint32_t), const char* service, const uint32_t* mask)
{
    if (!mask)
        return VEV_BAD_ARGUMENT;
    return WithLog([&](ServiceLog& log) {
        if (!log.IsCalled(service))
            return VEV_LOG_OTHER_SERVICE;
        (log.*set)(*mask);
        return VEV_OK;
    });
}

} // namespace
} // namespace api

using api::ServiceLog;

VEV_STATUS WINAPI VevInitSvcLog(const char* service, uint16_t, uint32_t sizeLimit, const char* indexFolder,
                                const char* logFolder, const char* baseName)
{
    return api::WithLog([&](ServiceLog& log) {
        return log.Start(std::string(base::OrEmpty(service)), sizeLimit, indexFolder, logFolder, baseName);
    });
}

VEV_STATUS VevWriteSvcLog(uint32_t level, const char* format, ...)
{
    char text[api::kLongestText + 1] = {};
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(text, sizeof text, format ? format : "", arguments);
    va_end(arguments);
    return api::WithLog([&](ServiceLog& log) {
        log.WriteMessage(level, text);
        return VEV_OK;
    });
}

void WINAPI VevFlushSvcLog()
{
    api::WithLog([](ServiceLog& log) {
        log.Flush();
        return VEV_OK;
    });
}

VEV_STATUS WINAPI s_SvcLogMask(void*, const char* service, const uint32_t* mask)
{
    return api::ChangeMask(&ServiceLog::SetLogMask, service, mask);
}

VEV_STATUS WINAPI s_SvcEventMask(void*, const char* service, const uint32_t* mask)
{
    return api::ChangeMask(&ServiceLog::SetEventMask, service, mask);
}
