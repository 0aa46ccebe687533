#include "platform/base/event_log.h"

#include "platform/base/system_call.h"

namespace base {
namespace {

constexpr char kLogLibrary[] = "advapi32.dll";

void CloseSource(HANDLE source)
{
    static const auto close = BindSystemCall<decltype(DeregisterEventSource)>(kLogLibrary, "DeregisterEventSource");
    close(source);
}

} // namespace

bool LogEvent(const char* source, WORD type, DWORD id, std::initializer_list<const char*> strings, const DWORD* data)
{
    static const auto open = BindSystemCall<decltype(RegisterEventSourceA)>(kLogLibrary, "RegisterEventSourceA");
    static const auto report = BindSystemCall<decltype(ReportEventA)>(kLogLibrary, "ReportEventA");

    const Handle<HANDLE, CloseSource> log(open(nullptr, source));
    return log && report(log.Get(), type, 0, id, nullptr, strings.size(), data ? sizeof *data : 0,
                         const_cast<const char**>(strings.begin()), const_cast<DWORD*>(data));
}

} // namespace base
