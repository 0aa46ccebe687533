#include "lib/api/login/user_environment.h"

#include "platform/base/guarded.h"
#include "platform/base/process.h"
#include "platform/base/registry.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <atomic>

namespace api {
namespace {

using base::RegistryKey;

constexpr char kEnvironmentKey[] = "Environment";
/// Holds what profiles have set; of the path, only the elements that they added.
constexpr char kTrackingKey[] = "Software\\Tolmar\\Environment";
constexpr char kPath[] = "Path";
constexpr char kPathSeparator = ';';

std::atomic<bool> g_changed;

struct StoredPath {
    std::string text;
    DWORD type = REG_EXPAND_SZ;
};

/// Nothing when a value is there that cannot be read as text, and so must not be overwritten.
std::optional<StoredPath> ReadPath(const RegistryKey& key)
{
    RegistryKey::Value value;
    const LSTATUS error = key.Read(kPath, value);
    if (error == ERROR_FILE_NOT_FOUND)
        return StoredPath{};
    if (error || (value.type != REG_SZ && value.type != REG_EXPAND_SZ))
        return std::nullopt;
    return StoredPath{std::string(value.data.begin(), std::ranges::find(value.data, 0)), value.type};
}

bool Holds(std::string_view path, std::string_view element)
{
    return std::ranges::any_of(base::Split(path, kPathSeparator),
                               [&](std::string_view held) { return base::EqualsNoCase(held, element); });
}

void Append(std::string& path, std::string_view element)
{
    if (!path.empty() && path.back() != kPathSeparator)
        path += kPathSeparator;
    path += element;
}

bool AddToPath(const RegistryKey& environment, const RegistryKey& tracking, std::string_view elements)
{
    auto user = ReadPath(environment);
    auto tracked = ReadPath(tracking);
    if (!user || !tracked)
        return false;
    std::string process = base::ReadEnvironment(kPath).value_or("");

    for (const std::string_view element : base::Split(elements, kPathSeparator)) {
        if (element.empty())
            break;
        if (element.starts_with('+') || Holds(process, element))
            continue;
        Append(process, element);
        // What is the user's own must not be tracked, or logout would take it away.
        if (!Holds(user->text, element)) {
            Append(user->text, element);
            Append(tracked->text, element);
        }
    }
    if (tracking.WriteString(kPath, tracked->text) || environment.WriteString(kPath, user->text, user->type))
        return false;
    SetEnvironmentVariableA(kPath, process.c_str());
    return true;
}

bool AddVariable(const RegistryKey& environment, const RegistryKey& tracking, const std::string& name,
                 const std::string& value)
{
    RegistryKey::Value existing;
    if (environment.Read(name.c_str(), existing) != ERROR_FILE_NOT_FOUND)
        return false;
    if (tracking.WriteString(name.c_str(), value) || environment.WriteString(name.c_str(), value))
        return false;
    SetEnvironmentVariableA(name.c_str(), value.c_str());
    return true;
}

void RemoveFromPath(const RegistryKey& environment, std::string_view tracked)
{
    const auto user = ReadPath(environment);
    if (!user)
        return;
    std::string rest;
    for (const std::string_view element : base::Split(user->text, kPathSeparator)) {
        if (!element.empty() && !Holds(tracked, element))
            Append(rest, element);
    }
    if (rest.empty())
        environment.DeleteValue(kPath);
    else
        environment.WriteString(kPath, rest, REG_EXPAND_SZ);
}

LSTATUS TakeBackChanges()
{
    const auto tracking = RegistryKey::Open(HKEY_CURRENT_USER, kTrackingKey, KEY_ALL_ACCESS);
    if (!tracking)
        return tracking.OpenError();
    const auto environment = RegistryKey::Open(HKEY_CURRENT_USER, kEnvironmentKey, KEY_READ | KEY_WRITE);
    if (!environment)
        return ERROR_SUCCESS;

    for (const std::string& name : tracking.ValueNames()) {
        g_changed = true;
        if (base::EqualsNoCase(name, kPath))
            RemoveFromPath(environment, tracking.ReadString(kPath).value_or(""));
        else
            environment.DeleteValue(name.c_str());
    }
    return RegDeleteKeyA(HKEY_CURRENT_USER, kTrackingKey);
}

} // namespace

bool SetUserEnvironmentVariable(const std::string& name, const std::string& value)
{
    const auto tracking = RegistryKey::Create(HKEY_CURRENT_USER, kTrackingKey);
    const auto environment = RegistryKey::Open(HKEY_CURRENT_USER, kEnvironmentKey, KEY_READ | KEY_WRITE);
    if (!tracking || !environment)
        return false;
    const bool changed = base::EqualsNoCase(name, kPath) ? AddToPath(environment, tracking, value)
                                                         : AddVariable(environment, tracking, name, value);
    if (changed)
        g_changed = true;
    return changed;
}

} // namespace api

int32_t WINAPI EnvironmentCleanup()
{
    // When memory runs out, the tracking key stays for the next clean-up.
    return base::Guarded<LSTATUS>(ERROR_SUCCESS, api::TakeBackChanges);
}

int32_t WINAPI UpdateEnvironmentChanges()
{
    constexpr UINT kWaitMilliseconds = 5000;
    if (!api::g_changed)
        return 0;
    return SendMessageTimeoutA(HWND_BROADCAST, WM_WININICHANGE, 0, reinterpret_cast<LPARAM>(api::kEnvironmentKey),
                               SMTO_ABORTIFHUNG, kWaitMilliseconds, nullptr);
}
