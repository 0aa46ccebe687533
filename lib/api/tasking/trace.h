// Traces on the standard output, switched on by VevTaskDebug.
#pragma once

#include <cstdint>

namespace api {

enum class TraceTopic : uint32_t {
    WinSock = 0x002,
    Daemon = 0x004,
    Calls = 0x008,
    Events = 0x200,
    Tasks = 0x400,
};

void SetTraceTopics(uint32_t topics);
bool IsTracing(TraceTopic topic);
[[gnu::format(gnu_printf, 2, 3)]] void Trace(TraceTopic topic, const char* format, ...);

} // namespace api
