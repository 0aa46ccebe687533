#include "console/reading/enumerations.h"

#include "console/resources/resource.h"

#include <algorithm>

namespace console {
namespace {

/// Enough for a worker to end its session. One that waits for a silent server ends with the process.
constexpr ULONGLONG kStopTimeout = 3'000;

UINT Read(const Reader& reader, Reading& reading)
{
    try {
        return reader(reading);
    } catch (const std::exception& failure) {
        reading.error = failure.what();
        return WM_ENUM_ERROR;
    }
}

} // namespace

void Enumerations::Run::Abandon()
{
    container = nullptr;
    reading->stopped = true;
}

Enumerations::~Enumerations()
{
    StopAll();
    const ULONGLONG start = GetTickCount64();
    for (const Run& run : m_runs)
        run.worker.Wait(kStopTimeout - std::min(GetTickCount64() - start, kStopTimeout));
}

Enumerations::Run& Enumerations::Add(CContainerItem& container)
{
    m_runs.remove_if([](const Run& run) { return !run.container && !run.worker.IsRunning(); });
    return m_runs.emplace_back(Run{++m_lastTicket, &container});
}

void Enumerations::Start(CContainerItem& container, Reader reader, int priority)
{
    Run& run = Add(container);
    const auto work = [reader, reading = run.reading, window = m_window, ticket = run.ticket] {
        PostMessageA(window, Read(reader, *reading), 0, ticket);
    };
    if (!run.worker.Start(work, priority)) {
        run.reading->error = appfw::LoadText(IDS_WORKER_NOT_STARTED);
        PostMessageA(m_window, WM_ENUM_ERROR, 0, run.ticket);
    }
}

void Enumerations::Announce(CContainerItem& container, UINT message)
{
    PostMessageA(m_window, message, 0, Add(container).ticket);
}

std::optional<Enumerations::Outcome> Enumerations::Take(LPARAM ticket)
{
    const auto run = std::ranges::find(m_runs, ticket, &Run::ticket);
    if (run == m_runs.end() || !run->container)
        return std::nullopt;
    return Outcome{*std::exchange(run->container, nullptr), std::move(run->reading->members),
                   std::move(run->reading->error)};
}

bool Enumerations::IsBusy() const
{
    return std::ranges::any_of(m_runs, &Run::IsAtWork);
}

bool Enumerations::IsReading(const CContainerItem& container) const
{
    return std::ranges::any_of(m_runs, [&](const Run& run) { return run.container == &container && run.IsAtWork(); });
}

void Enumerations::Stop(const CContainerItem& container)
{
    if (IsReading(container))
        Forget(container);
}

void Enumerations::StopAll()
{
    for (Run& run : m_runs) {
        if (run.IsAtWork())
            run.Abandon();
    }
}

void Enumerations::Forget(const CContainerItem& container)
{
    for (Run& run : m_runs) {
        if (run.container == &container)
            run.Abandon();
    }
}

} // namespace console
