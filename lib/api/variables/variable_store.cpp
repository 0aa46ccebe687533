#include "lib/api/variables/variable_store.h"

#include "lib/api/transport/redirector.h"
#include "platform/base/immortal.h"
#include "platform/base/memory.h"
#include "platform/base/sync.h"

#include <atomic>
#include <cstring>
#include <map>
#include <span>

namespace api {
namespace {

constexpr DWORD kMutexWait = 15'000;
constexpr char kLocation[] = "USA";

/// A record that one process or thread has to itself.
struct PrivateStore : VEV_TASK_GLOBALS {
    PrivateStore() : VEV_TASK_GLOBALS{&record, nullptr} { mutex = ownMutex.Get(); }
    ~PrivateStore() { base::Wipe(&record, sizeof record); }

    VEV_GLOBAL_VARS record{};
    base::KernelHandle ownMutex{CreateMutexA(nullptr, FALSE, nullptr)};
};

struct ProcessStore {
    base::CriticalSection lock;
    VEV_TASK_GLOBALS current{};
    base::KernelHandle sharedMutex;
    base::KernelHandle mapping;
    base::MappedView view;
    std::unique_ptr<PrivateStore> own;
    /// The threads' own of which no caller knows.
    std::map<const VEV_TASK_GLOBALS*, std::unique_ptr<PrivateStore>> ofThreads;
};

base::Immortal<ProcessStore> process;
std::atomic<bool> isBackEnd;
DWORD taskGlobalsSlot = TLS_OUT_OF_INDEXES;

Status OpenSharedRecord()
{
    process->sharedMutex.Reset(CreateMutexA(base::OpenToEveryone(), FALSE, "MUTEXGvxGlobalVar"));
    if (!process->sharedMutex)
        return VEV_NO_VARIABLE_STORE;
    process->mapping.Reset(CreateFileMappingA(INVALID_HANDLE_VALUE, base::OpenToEveryone(), PAGE_READWRITE, 0,
                                              sizeof(VEV_GLOBAL_VARS), "MMFGvxGlobalVar"));
    if (!process->mapping)
        return GetLastError();
    process->view.Reset(MapViewOfFile(process->mapping.Get(), FILE_MAP_WRITE, 0, 0, sizeof(VEV_GLOBAL_VARS)));
    process->current = {static_cast<VEV_GLOBAL_VARS*>(process->view.Get()), process->sharedMutex.Get()};
    return process->view ? VEV_OK : VEV_NO_VARIABLE_STORE;
}

Status MakePrivateRecord()
{
    process->own = std::make_unique<PrivateStore>();
    process->current = *process->own;
    return process->own->mutex ? VEV_OK : VEV_NO_VARIABLE_STORE;
}

void CloseRecord()
{
    process->current = {};
    process->own.reset();
    process->view.Reset();
    process->mapping.Reset();
    process->sharedMutex.Reset();
}

/// Empty for a variable that the record does not have.
std::span<std::byte> FieldOf(VEV_GLOBAL_VARS& record, uint32_t id)
{
    const auto bytes = [](auto& field) { return std::span(reinterpret_cast<std::byte*>(&field), sizeof field); };
    switch (id) {
    case VEV_VAR_DIRECTORY_PORT:
        return bytes(record.directoryPort);
    case VEV_VAR_DIRECTORY_SESSION:
        return bytes(record.directorySession);
    case VEV_VAR_USER_NAME:
        return bytes(record.userName);
    case VEV_VAR_SECOND_NAME:
        return bytes(record.secondName);
    case VEV_VAR_NONCE:
        return bytes(record.nonce);
    case VEV_VAR_FAILED_LOGINS:
        return bytes(record.failedLogins);
    case VEV_VAR_DIRECTORY_REVISION:
        return bytes(record.directoryRevision);
    default:
        return {};
    }
}

/// Runs `copy` on a field of the calling thread's record, under its mutex; `copy` says whether the size suits.
template <typename Copy>
Status AccessRecord(uint32_t id, const Copy& copy)
{
    std::unique_lock lock(process->lock, std::defer_lock);
    const VEV_TASK_GLOBALS* store = TaskGlobals();
    if (!store) {
        lock.lock();
        store = &process->current;
    }
    const std::span<std::byte> field = store->variables ? FieldOf(*store->variables, id) : std::span<std::byte>();
    if (field.empty())
        return VEV_BAD_VARIABLE;
    const base::MutexHold hold(store->mutex, kMutexWait);
    return hold && copy(field) ? VEV_OK : VEV_BAD_VARIABLE;
}

bool UsesRedirector()
{
    return !isBackEnd && VevGetProtocolPref() == VEV_PROTOCOL_NATIVE;
}

Status AskRedirector(uint16_t command, uint32_t id, const void* value, uint32_t size)
{
    if (id > UINT16_MAX || size > UINT16_MAX)
        return VEV_BAD_VARIABLE;
    VEV_RDR_REQUEST request{.TolCmd = command};
    request.variable = {static_cast<uint16_t>(id), static_cast<uint16_t>(size), const_cast<void*>(value)};
    return CallRedirector(request);
}

} // namespace

Status CreateVariableStore()
{
    taskGlobalsSlot = TlsAlloc();
    return taskGlobalsSlot == TLS_OUT_OF_INDEXES ? VEV_NO_VARIABLE_STORE : OpenSharedRecord();
}

void DestroyVariableStore()
{
    CloseRecord();
    TlsFree(taskGlobalsSlot);
}

void MarkServiceBackEnd()
{
    isBackEnd = true;
}

Status CreateTaskGlobals()
{
    return Guarded([] {
        auto store = std::make_unique<PrivateStore>();
        if (!store->mutex)
            return VEV_NO_VARIABLE_STORE;
        VEV_TASK_GLOBALS* const globals = store.get();
        const std::scoped_lock lock(process->lock);
        process->ofThreads.emplace(globals, std::move(store));
        VevSetTaskGlobalBEp(globals);
        return VEV_OK;
    });
}

void FreeTaskGlobals()
{
    const std::scoped_lock lock(process->lock);
    process->ofThreads.erase(TaskGlobals());
    VevSetTaskGlobalBEp(nullptr);
}

VEV_TASK_GLOBALS* TaskGlobals()
{
    return static_cast<VEV_TASK_GLOBALS*>(TlsGetValue(taskGlobalsSlot));
}

bool HasTaskGlobalsToItself()
{
    const std::scoped_lock lock(process->lock);
    return process->ofThreads.contains(TaskGlobals());
}

} // namespace api

VEV_STATUS WINAPI VevGetGlobalVar(uint32_t id, void* buffer, uint32_t size)
{
    if (!buffer)
        return VEV_BAD_VARIABLE;
    if (api::UsesRedirector())
        return api::AskRedirector(VEV_RDR_GET_VARIABLE, id, buffer, size);
    const auto copyOut = [&](std::span<const std::byte> field) {
        return size >= field.size() && std::memcpy(buffer, field.data(), field.size());
    };
    if (id == VEV_VAR_LOCATION)
        return copyOut(std::as_bytes(std::span(api::kLocation))) ? VEV_OK : VEV_BAD_VARIABLE;
    return api::AccessRecord(id, copyOut);
}

VEV_STATUS WINAPI VevSetGlobalVar(uint32_t id, const void* data, uint32_t length)
{
    if (!data)
        return VEV_BAD_VARIABLE;
    if (api::UsesRedirector())
        return api::AskRedirector(VEV_RDR_SET_VARIABLE, id, data, length);
    return api::AccessRecord(id, [&](std::span<std::byte> field) {
        return length <= field.size() && std::memcpy(field.data(), data, length);
    });
}

VEV_TASK_GLOBALS* WINAPI VevGetTaskGlobalBEp()
{
    // Any thread may be given them from now on, at any time, so they must never become another user's.
    const std::scoped_lock lock(api::process->lock);
    if (auto own = api::process->ofThreads.extract(api::TaskGlobals()))
        own.mapped().release();
    return api::TaskGlobals();
}

int WINAPI VevSetTaskGlobalBEp(VEV_TASK_GLOBALS* globals)
{
    return TlsSetValue(api::taskGlobalsSlot, globals);
}

VEV_STATUS WINAPI VevDetachServiceBackend()
{
    const std::scoped_lock lock(api::process->lock);
    api::MarkServiceBackEnd();
    api::CloseRecord();
    return Guarded(api::MakePrivateRecord, VEV_NO_VARIABLE_STORE);
}
