#include "lib/api/tasking/trace.h"

#include <atomic>
#include <cstdarg>
#include <cstdio>

namespace api {
namespace {

std::atomic<uint32_t> tracedTopics;

} // namespace

void SetTraceTopics(uint32_t topics)
{
    tracedTopics = topics;
}

bool IsTracing(TraceTopic topic)
{
    return tracedTopics & static_cast<uint32_t>(topic);
}

void Trace(TraceTopic topic, const char* format, ...)
{
    if (!IsTracing(topic))
        return;
    va_list arguments;
    va_start(arguments, format);
    std::vprintf(format, arguments);
    va_end(arguments);
    std::fflush(stdout);
}

} // namespace api
