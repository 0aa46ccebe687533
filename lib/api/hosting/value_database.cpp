// The settings of the server software on this machine, and the check of them with which a hosted service starts.
#include "lib/wire/status.h"
#include "orvex/hosted_service.h"
#include "platform/base/memory.h"
#include "platform/base/process.h"
#include "platform/base/registry.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <cstdio>

namespace api {
namespace {

constexpr char kDatabaseKey[] = "SOFTWARE\\Tolmar\\Administration";
constexpr std::string_view kStoredKeys[] = {"Home",     "OrvexData",      "OrvexApp",
                                            "Revision", "DVSerialNumber", "DVServerName"};
constexpr std::string_view kAdministratorKey = "ORVEXADMIN";

constexpr long kLowestRevision = 70000;
constexpr long kHighestRevision = 89999;
constexpr size_t kRevisionSize = 10;

bool IsStored(std::string_view key)
{
    return std::ranges::find(kStoredKeys, key) != std::end(kStoredKeys);
}

std::optional<std::string_view> FixedText(std::string_view key)
{
    if (key == "PRODUCT")
        return "O4NT";
    if (key == "PLATFORM")
        return "NT.INTEL";
    return std::nullopt;
}

std::optional<std::string> StoredText(const char* key)
{
    const auto database = base::RegistryKey::Open(HKEY_LOCAL_MACHINE, kDatabaseKey);
    if (base::RegistryKey::Value value; database.Read(key, value) == ERROR_SUCCESS && value.type == REG_DWORD)
        return base::Format("%ld", static_cast<long>(database.ReadDword(key).value_or(0)));
    if (const auto list = database.ReadStrings(key); list && !list->empty())
        return list->front();
    return database.ReadString(key);
}

std::optional<std::string> TextOf(const char* key)
{
    if (const auto text = FixedText(key))
        return std::string(*text);
    if (key == kAdministratorKey) {
        std::string user = base::WindowsUserName();
        return user.empty() ? std::nullopt : std::optional(std::move(user));
    }
    return IsStored(key) ? StoredText(key) : std::nullopt;
}

/// Returns a Windows error code.
DWORD ReadValue(const char* key, const char* path, void* buffer, DWORD& size)
{
    if (const auto text = FixedText(key)) {
        const bool fits = buffer && size > text->size();
        if (fits)
            base::CopyText({static_cast<char*>(buffer), size}, *text);
        size = text->size();
        return fits ? ERROR_SUCCESS : ERROR_MORE_DATA;
    }
    if (key == kAdministratorKey)
        return GetUserNameA(static_cast<char*>(buffer), &size) ? ERROR_SUCCESS : GetLastError();
    if (!path && !IsStored(key))
        return ERROR_INVALID_PARAMETER;
    const auto folder = base::RegistryKey::Open(HKEY_LOCAL_MACHINE, path ? path : kDatabaseKey);
    if (!folder)
        return folder.OpenError();
    return RegQueryValueExA(folder.Get(), key, nullptr, nullptr, static_cast<BYTE*>(buffer), &size);
}

template <typename Detail>
[[noreturn]] void FailStartup(const char* format, Detail detail)
{
    std::printf(format, detail);
    std::fflush(stdout);
    std::exit(EXIT_FAILURE);
}

bool IsSet(const char* key)
{
    return base::MallocPtr<char>(VdbGet(key)) != nullptr;
}

} // namespace
} // namespace api

char* WINAPI VdbGet(const char* key)
{
    base::MallocPtr<char> copy;
    Guarded([&] {
        const auto text = key ? api::TextOf(key) : std::nullopt;
        if (text && (copy = base::Allocate<char>(text->size() + 1)))
            text->copy(copy.get(), text->size());
        return VEV_OK;
    });
    return copy.release();
}

int WINAPI VdbGetEx(const char* key, const char* path, void* buffer, uint32_t* size, uint32_t* error)
{
    DWORD result = ERROR_INVALID_PARAMETER;
    if (key && size) {
        DWORD room = *size;
        result = ERROR_NOT_ENOUGH_MEMORY;
        Guarded([&] {
            result = api::ReadValue(key, path, buffer, room);
            return VEV_OK;
        });
        *size = room;
    }
    if (error && result != ERROR_SUCCESS)
        *error = result;
    return result == ERROR_SUCCESS;
}

void WINAPI chkREV()
{
    if (!api::IsSet("Home"))
        api::FailStartup("Startup Error: %s not set in the Registry.", "Home");
    for (const char* folder : {"OrvexData", "OrvexApp"}) {
        if (!api::IsSet(folder))
            api::FailStartup("Startup Error: %s not set in the Registry.\n", folder);
    }

    // A stored text need not be terminated.
    char text[api::kRevisionSize + 1] = {};
    uint32_t size = api::kRevisionSize;
    uint32_t error = 0;
    if (!VdbGetEx("Revision", nullptr, text, &size, &error))
        api::FailStartup("Startup Error: VdbGetEx: NT Error code %d.\n", static_cast<int>(error));
    const long revision = std::strtol(text, nullptr, 10);
    if (revision < api::kLowestRevision || revision > api::kHighestRevision)
        api::FailStartup("Startup Error: %s not in proper range.\n", "Revision");
}
