// Calls a build of the network provider as its router would. `NetResource` is NETRESOURCEW or NETRESOURCEA.
#pragma once

#include "client/providers/network/resource.h"
#include "orvex/print_backend.h"
#include "platform/base/sync.h"
#include "tests/api/login/login_test.h"
#include "tests/support/fenced.h"

#include <atomic>

namespace test {

constexpr DWORD kDisk = RESOURCETYPE_DISK;
constexpr DWORD kPrinter = RESOURCETYPE_PRINT;
constexpr DWORD kAnyType = RESOURCETYPE_ANY;

using Lines = std::vector<std::string>;

/// Keeps the strings of a resource that is passed to the provider.
template <typename NetResource>
class GivenResource {
public:
    using Char = typename provider::ResourceBuffer<NetResource>::Char;

    GivenResource(const provider::Resource& resource)
    {
        // The ResourceBuffer is a temporary, but what it writes stays in m_storage. The record and
        // its strings are therefore valid as long as this object lives.
        provider::ResourceBuffer<NetResource>(m_storage, sizeof m_storage).Add(resource);
    }

    NetResource* Get() { return m_storage; }

private:
    // The first element is the record that Get() returns; the others are room for its strings.
    NetResource m_storage[64];
};

/// "[LOCAL ]REMOTE TYPE/DISPLAY TYPE/USAGE[ COMMENT]"
template <typename NetResource>
std::string Describe(const NetResource& given)
{
    // Parts that are missing leave only spaces, which Trim removes at the ends. A mapped drive
    // reads "F: \\Dirvale\Docs@Sales@Acme\a 1/3/1", and an empty record reads "0/0/0". The
    // provider's name is checked for each record on the way.
    const provider::Resource resource = provider::TakeResource(&given);
    EXPECT_EQ(provider::TakeText(given.lpProvider), "Tolmar ORVEX Network");
    return std::string(
        base::Trim(base::Format("%s %s %lu/%lu/%lu %s", resource.local.c_str(), resource.remote.c_str(), resource.type,
                                resource.displayType, resource.usage, provider::TakeText(given.lpComment).c_str())));
}

inline std::string Failure(DWORD error, DWORD size = 0)
{
    // With WN_MORE_DATA the provider has stored the size it needs, so that is reported instead of
    // the code.
    return error == WN_MORE_DATA ? base::Format("needs %lu", size) : base::Format("error %lu", error);
}

/// Results are the texts that came back, or "error N", or "needs SIZE".
template <typename NetResource>
class Provider {
public:
    using Char = typename GivenResource<NetResource>::Char;

    explicit Provider(const char* path) : m_library(LoadLibraryA(path)) {}

    template <typename... Argument>
    DWORD Call(const char* entry, Argument... arguments) const
    {
        // The signature is made up from the types of the arguments. The compiler cannot compare it
        // with the real entry, so callers must pass the right number of arguments in the right
        // types, for example a DWORD variable's address where a size goes in and out.
        const auto function = base::FindExport<DWORD WINAPI(Argument...)>(m_library.Get(), entry);
        // Without this check a misspelt or missing entry would end in a call through a null
        // pointer.
        if (!function)
            throw std::runtime_error(std::string("the provider lacks ") + entry);
        return function(arguments...);
    }

    DWORD Connect(const std::string& local, const std::string& remote, DWORD type = kDisk) const
    {
        // The temporary resource lives until the end of the full expression, so its pointer holds
        // for the whole call.
        return Call("NPAddConnection", Given({.type = type, .remote = remote, .local = local}).Get(), 0, 0);
    }

    DWORD Cancel(std::string_view local, BOOL force = FALSE) const
    {
        return Call("NPCancelConnection", provider::RouterText<Char>(local).data(), force);
    }

    /// An entry that turns one name into another.
    template <typename... Argument>
    std::string Ask(const char* entry, std::string_view name, DWORD size = MAX_PATH, Argument... further) const
    {
        // The buffer has just as many characters as the call is told. `size` is the caller's value
        // on the way in and the needed size after WN_MORE_DATA, terminator included: 25 characters
        // in a buffer of 25 give "needs 26".
        const Fenced<Char> text(size);
        const DWORD error = Call(entry, provider::RouterText<Char>(name).data(), text.Get(), &size, further...);
        return error ? Failure(error, size) : provider::TakeText(text.Get());
    }

    std::string Format(std::string_view name, DWORD flags, DWORD size = MAX_PATH) const
    {
        return Ask("NPFormatNetworkName", name, size, flags, 0);
    }

    std::string Information(const std::string& remote, DWORD size = 1024) const
    {
        // Sizes are bytes here, whereas Ask counts characters.
        const Fenced<char> buffer(size);
        Char* system = nullptr;
        const DWORD error =
            Call("NPGetResourceInformation", Given({.remote = remote}).Get(), buffer.Get(), &size, &system);
        // The result is "RECORD|REST", where REST is the part of the name that the provider hands
        // back through `system`. Both are read while the buffer still exists.
        return error ? Failure(error, size) : Describe(*Records(buffer)) + '|' + provider::TakeText(system);
    }

    std::string Parent(const std::string& remote, DWORD size = 1024) const
    {
        const Fenced<char> buffer(size);
        const DWORD error = Call("NPGetResourceParent", Given({.remote = remote}).Get(), buffer.Get(), &size);
        return error ? Failure(error, size) : Describe(*Records(buffer));
    }

    /// Everything in a container, read with buffers of `size` bytes; a failure is the last line.
    Lines List(DWORD scope, DWORD type, const std::string& container = "", DWORD size = 4096,
               DWORD usage = RESOURCEUSAGE_CONTAINER) const
    {
        Given given({.usage = usage, .remote = container});
        HANDLE handle = nullptr;
        // An empty container stands for the root, which the provider expects as a null resource.
        // If opening fails there is no handle to close, and the error is the sole line.
        if (const DWORD error = Call("NPOpenEnum", scope, type, 0, container.empty() ? nullptr : given.Get(), &handle))
            return {Failure(error)};
        Lines lines;
        const Fenced<char> buffer(size);
        DWORD error = 0;
        // MAXDWORD asks for as many records as fit. The call replaces it with the number
        // delivered, so it has to be set again before the next round.
        for (DWORD count = MAXDWORD; !(error = Call("NPEnumResource", handle, &count, buffer.Get(), &size));
             count = MAXDWORD)
            std::ranges::transform(std::span(Records(buffer), count), std::back_inserter(lines), Describe<NetResource>);
        // Running out of entries is the normal end; another error becomes the last line, after
        // whatever was read before it.
        if (error != WN_NO_MORE_ENTRIES)
            lines.push_back(Failure(error, size));
        EXPECT_EQ(Call("NPCloseEnum", handle), 0u);
        // The second close must be refused, which shows that the first one really invalidated the
        // handle.
        EXPECT_EQ(Call("NPCloseEnum", handle), DWORD{WN_BAD_HANDLE});
        return lines;
    }

private:
    using Given = GivenResource<NetResource>;

    static const NetResource* Records(const Fenced<char>& buffer)
    {
        return reinterpret_cast<const NetResource*>(buffer.Get());
    }

    base::Library m_library;
};

/// "SERVICE|ROOT" as the redirector holds it; empty when the drive is not mapped.
inline std::string Mapping(char letter)
{
    // Drives are numbered from 1 for A:, so 'F' becomes 6, the same number as kDriveF.
    char service[VEV_NAME_SIZE];
    char root[VEV_DRIVE_ROOT_SIZE];
    return VevGetDriveMapping(letter - 'A' + 1, service, root) ? "" : base::Format("%s|%s", service, root);
}

/// Takes the signals for LPT`number` as the print redirector does, without which the port cannot be mapped.
class PrintRedirectorStandIn {
public:
    explicit PrintRedirectorStandIn(int number)
        : m_wakeUp(CreateEventA(nullptr, FALSE, FALSE, base::Format(VEV_PSB_EVENT_FORMAT, number).c_str())),
          m_thread(base::StartThread([this, number] {
              // The event resets itself with each wait that it ends. Ports are counted from 0 in
              // PsbGetSignal but from 1 in the event's name.
              while (WaitForSingleObject(m_wakeUp.Get(), INFINITE) == WAIT_OBJECT_0 && !m_stopping)
                  PsbGetSignal(number - 1);
              // A signal that arrives together with the request to stop causes only one wake-up,
              // so it is taken here after the loop.
              PsbGetSignal(number - 1);
          }))
    {
    }

    ~PrintRedirectorStandIn()
    {
        // The flag must be set before the event. Otherwise the thread could wake, find it still
        // false and go back to waiting for good. The thread uses the members, so its end is
        // awaited before they are destroyed.
        m_stopping = true;
        SetEvent(m_wakeUp.Get());
        WaitForSingleObject(m_thread.Get(), INFINITE);
    }

private:
    // The flag and the event are declared before the thread because members are initialized in
    // this order and the thread uses both at once.
    std::atomic<bool> m_stopping = false;
    base::KernelHandle m_wakeUp;
    base::KernelHandle m_thread;
};

/// Whether a sample user's login profile has run, which names a mail service; forgets it again.
inline bool TakeProfileEffect()
{
    // Starts empty, so that a variable that cannot be read counts as no effect.
    char mailService[VEV_NAME_SIZE] = "";
    VevGetGlobalVar(VEV_VAR_MAIL_SETTING, mailService, sizeof mailService);
    // The single byte is the terminator. Clearing the variable lets the next call report only what
    // has happened since.
    VevSetGlobalVar(VEV_VAR_MAIL_SETTING, "", 1);
    return *mailService;
}

/// Adds services named PREFIX10@Sales@Acme, PREFIX11@Sales@Acme and so on.
inline void AddServices(const char* prefix, int count, uint16_t type)
{
    // Counting from 10 gives names of equal length for up to 90 services.
    for (int number = 10; number < 10 + count; ++number)
        lab::Lab().Command("directory.add-service", base::Format("%s%d@Sales@Acme", prefix, number), type);
}

} // namespace test
