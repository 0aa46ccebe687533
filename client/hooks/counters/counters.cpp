// The performance library of the protocol stack.
#include "client/hooks/counters/definition.h"
#include "platform/base/event_log.h"
#include "platform/base/guarded.h"
#include "platform/base/immortal.h"
#include "platform/base/registry.h"
#include "platform/base/strings.h"
#include "platform/base/sync.h"
#include "platform/base/system_call.h"
#include "platform/base/virtual_device.h"
#include "platform/base/wide_strings.h"

#include <algorithm>
#include <cstring>

namespace counters {
namespace {

constexpr char kDeviceLibrary[] = "kernel32.dll";

enum Event : DWORD {
    kSourceOpened = 0x4000076C,
    kSourceClosed = 0x400007CF,
    kNoDevice = 0xC00007D0,
    kNoKey = 0xC00007D2,
    kNoFirstCounter = 0xC00007D3,
    kNoFirstHelp = 0xC00007D4,
};

class Counters {
public:
    DWORD Open()
    {
        const std::scoped_lock lock(m_lock);
        if (m_opens == 0) {
            if (const DWORD error = Prepare()) {
                Finish();
                return error;
            }
        }
        ++m_opens;
        return ERROR_SUCCESS;
    }

    DWORD Collect(const std::string& query, void*& buffer, DWORD room, DWORD& size, DWORD& objects)
    {
        static const auto control = base::BindSystemCall<decltype(DeviceIoControl)>(kDeviceLibrary, "DeviceIoControl");
        const std::scoped_lock lock(m_lock);
        if (m_opens == 0 || !IsWantedBy(query))
            return ERROR_SUCCESS;
        if (room < sizeof m_object)
            return ERROR_MORE_DATA;
        DWORD returned = 0;
        if (!control(m_device.Get(), VEV_PERF_CONTROL_CODE, nullptr, 0, &m_object.values, sizeof m_object.values,
                     &returned, nullptr))
            return ERROR_SUCCESS;
        size = sizeof m_object;
        objects = 1;
        buffer = static_cast<char*>(std::memcpy(buffer, &m_object, size)) + size;
        return ERROR_SUCCESS;
    }

    void Close()
    {
        const std::scoped_lock lock(m_lock);
        if (m_opens > 0 && --m_opens == 0)
            Finish();
    }

private:
    DWORD Prepare()
    {
        static const auto open = base::BindSystemCall<decltype(CreateFileA)>(kDeviceLibrary, "CreateFileA");
        const auto key =
            base::RegistryKey::Open(HKEY_LOCAL_MACHINE, "SYSTEM\\CurrentControlSet\\Services\\Vev\\Performance");
        m_logLevel = key.ReadDword("EventLogLevel").value_or(kErrorsOnly);
        Inform(kSourceOpened);

        m_device.Reset(open(VEV_TRANSPORT_FILE, GENERIC_READ, FILE_SHARE_WRITE, nullptr, OPEN_EXISTING, 0, nullptr));
        if (!m_device)
            return Complain(kNoDevice, GetLastError());
        if (!key)
            return Complain(kNoKey, key.OpenError());
        const auto firstCounter = key.ReadDword("First Counter");
        const auto firstHelp = key.ReadDword("First Help");
        if (!firstCounter || !firstHelp)
            return Complain(firstCounter ? kNoFirstHelp : kNoFirstCounter, ERROR_FILE_NOT_FOUND);
        m_object = DefineObject(*firstCounter, *firstHelp);
        return ERROR_SUCCESS;
    }

    void Finish()
    {
        m_device.Reset();
        Inform(kSourceClosed);
    }

    bool IsWantedBy(const std::string& query) const
    {
        if (query.empty() || query == "Global" || query == "Costly")
            return true;
        // A query for another computer has its name after this word, and the name may be a number.
        if (query.starts_with("Foreign"))
            return false;
        return std::ranges::any_of(base::Split(query, ' '), [this](std::string_view word) {
            return base::ParseUnsigned(word) == DWORD{m_object.type.ObjectNameTitleIndex};
        });
    }

    void Inform(Event event) const
    {
        if (m_logLevel > kErrorsOnly)
            base::LogEvent(kEventSource, EVENTLOG_INFORMATION_TYPE, event, {});
    }

    /// Returns `error`.
    DWORD Complain(Event event, DWORD error) const
    {
        if (m_logLevel >= kErrorsOnly)
            base::LogEvent(kEventSource, EVENTLOG_ERROR_TYPE, event, {}, event == kNoDevice ? nullptr : &error);
        return error;
    }

    static constexpr char kEventSource[] = "ORVEX Communications";
    static constexpr DWORD kErrorsOnly = 1;

    base::CriticalSection m_lock;
    /// Those that succeeded and have not been closed.
    int m_opens = 0;
    DWORD m_logLevel = kErrorsOnly;
    base::VirtualDevice m_device;
    PerformanceObject m_object{};
};

base::Immortal<Counters> g_counters;

} // namespace
} // namespace counters

using counters::g_counters;

extern "C" DWORD WINAPI OpenVevPerformanceData(wchar_t*)
{
    return base::Guarded<DWORD>(ERROR_NOT_ENOUGH_MEMORY, [] { return g_counters->Open(); });
}

extern "C" DWORD WINAPI CollectVevPerformanceData(wchar_t* query, void** buffer, DWORD* size, DWORD* objects)
{
    const DWORD room = std::exchange(*size, 0);
    *objects = 0;
    return base::Guarded<DWORD>(ERROR_SUCCESS, [&] {
        return g_counters->Collect(base::Narrow(query ? query : L""), *buffer, room, *size, *objects);
    });
}

extern "C" DWORD WINAPI CloseVevPerformanceData()
{
    base::Guarded([] { g_counters->Close(); });
    return ERROR_SUCCESS;
}
