#include "lib/api/environment/user_environment.h"

#include "platform/base/process.h"
#include "platform/base/registry.h"
#include "platform/base/strings.h"
#include "platform/base/wide_strings.h"

#include <algorithm>
#include <atomic>

namespace api {
namespace {

using base::RegistryKey;

constexpr char kEnvironmentKey[] = "Environment";
/// Holds what profiles have set; of the path, only the elements that they added.
constexpr char kTrackingKey[] = "Software\\Tolmar\\Environment";
constexpr char kMachineKey[] = "SYSTEM\\CurrentControlSet\\Control\\Session Manager\\Environment";
constexpr char kPath[] = "Path";
constexpr wchar_t kWidePath[] = L"Path";
constexpr wchar_t kPathSeparator = L';';

std::atomic<bool> g_changed;

/// In wide text, because the user's own elements may hold any character.
struct SearchPath {
    std::wstring text;
    DWORD type = REG_EXPAND_SZ;

    /// Nothing when a value is there that cannot be read as text, and so must not be overwritten.
    static std::optional<SearchPath> Read(const RegistryKey& key)
    {
        SearchPath path;
        DWORD size = 0;
        const auto query = [&](void* buffer) {
            return RegQueryValueExW(key.Get(), kWidePath, nullptr, &path.type, static_cast<BYTE*>(buffer), &size);
        };
        const LSTATUS error = query(nullptr);
        if (error == ERROR_FILE_NOT_FOUND)
            return SearchPath{};
        std::vector<wchar_t> buffer(size / sizeof(wchar_t) + 2);
        if (error || query(buffer.data()) || (path.type != REG_SZ && path.type != REG_EXPAND_SZ))
            return std::nullopt;
        path.text = buffer.data();
        return path;
    }

    static SearchPath OfProcess()
    {
        std::vector<wchar_t> buffer(GetEnvironmentVariableW(kWidePath, nullptr, 0) + 1);
        GetEnvironmentVariableW(kWidePath, buffer.data(), buffer.size());
        return {buffer.data()};
    }

    LSTATUS Write(const RegistryKey& key) const
    {
        return RegSetValueExW(key.Get(), kWidePath, 0, type, reinterpret_cast<const BYTE*>(text.c_str()),
                              (text.size() + 1) * sizeof(wchar_t));
    }

    SearchPath Expanded() const
    {
        std::vector<wchar_t> buffer(ExpandEnvironmentStringsW(text.c_str(), nullptr, 0) + 1);
        ExpandEnvironmentStringsW(text.c_str(), buffer.data(), buffer.size());
        return {buffer.data()};
    }

    std::vector<std::wstring> Elements() const
    {
        std::vector<std::wstring> elements;
        for (size_t start = 0, end; start < text.size(); start = end + 1) {
            end = std::min(text.find(kPathSeparator, start), text.size());
            elements.push_back(text.substr(start, end - start));
        }
        return elements;
    }

    bool Holds(const std::wstring& element) const
    {
        return std::ranges::any_of(
            Elements(), [&](const std::wstring& held) { return lstrcmpiW(held.c_str(), element.c_str()) == 0; });
    }

    void Append(const std::wstring& element)
    {
        if (!text.empty() && text.back() != kPathSeparator)
            text += kPathSeparator;
        text += element;
    }

    SearchPath Without(const SearchPath& removed) const
    {
        SearchPath rest;
        for (const std::wstring& element : Elements()) {
            if (!element.empty() && !removed.Holds(element))
                rest.Append(element);
        }
        return rest;
    }
};

bool AddToPath(const RegistryKey& environment, const RegistryKey& tracking, std::string_view elements)
{
    auto user = SearchPath::Read(environment);
    auto tracked = SearchPath::Read(tracking);
    if (!user || !tracked)
        return false;
    // The process's path says nothing of the stored ones: it may still hold what the last user's profile added.
    SearchPath process = SearchPath::OfProcess();
    const SearchPath machine =
        SearchPath::Read(RegistryKey::Open(HKEY_LOCAL_MACHINE, kMachineKey)).value_or(SearchPath()).Expanded();

    for (const std::wstring& element : SearchPath{base::Widen(elements)}.Elements()) {
        if (element.empty())
            break;
        if (element.starts_with('+'))
            continue;
        if (!process.Holds(element))
            process.Append(element);
        // What is the user's own must not be tracked, or logout would take it away.
        if (!machine.Holds(element) && !user->Holds(element) && !user->Expanded().Holds(element)) {
            user->Append(element);
            tracked->Append(element);
        }
    }
    tracked->type = REG_SZ;
    if (tracked->Write(tracking) || user->Write(environment))
        return false;
    SetEnvironmentVariableW(kWidePath, process.text.c_str());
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

void RemoveFromPath(const RegistryKey& environment, const RegistryKey& tracking)
{
    const auto user = SearchPath::Read(environment);
    const auto tracked = SearchPath::Read(tracking);
    if (!user || !tracked)
        return;
    const SearchPath rest = user->Without(*tracked);
    if (rest.text.empty())
        environment.DeleteValue(kPath);
    else
        rest.Write(environment);
}

void ForgetPath(const RegistryKey& tracking)
{
    if (const auto tracked = SearchPath::Read(tracking))
        SetEnvironmentVariableW(kWidePath, SearchPath::OfProcess().Without(*tracked).text.c_str());
}

std::optional<std::string> ReadExpanded(HKEY root, const char* key, const char* name)
{
    constexpr DWORD kLongestVariable = 32767;
    std::string value(kLongestVariable, '\0');
    DWORD size = value.size();
    if (RegGetValueA(root, key, name, RRF_RT_REG_SZ, nullptr, value.data(), &size))
        return std::nullopt;
    return value.c_str();
}

/// The user may have given the variable another value since.
bool IsProfiles(const std::optional<std::string>& value, const RegistryKey& tracking, const std::string& name)
{
    return value && value == tracking.ReadString(name.c_str());
}

/// What the profile's value has hidden comes back.
void ForgetVariable(const RegistryKey& environment, const RegistryKey& tracking, const std::string& name)
{
    if (!IsProfiles(base::ReadEnvironment(name.c_str()), tracking, name))
        return;
    auto own = ReadExpanded(HKEY_LOCAL_MACHINE, kMachineKey, name.c_str());
    if (const auto users = environment.ReadString(name.c_str()); users && !IsProfiles(users, tracking, name))
        own = ReadExpanded(HKEY_CURRENT_USER, kEnvironmentKey, name.c_str());
    SetEnvironmentVariableA(name.c_str(), own ? own->c_str() : nullptr);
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

void ForgetEnvironmentChanges()
{
    const auto tracking = RegistryKey::Open(HKEY_CURRENT_USER, kTrackingKey);
    const auto environment = RegistryKey::Open(HKEY_CURRENT_USER, kEnvironmentKey);
    for (const std::string& name : tracking.ValueNames()) {
        if (base::EqualsNoCase(name, kPath))
            ForgetPath(tracking);
        else
            ForgetVariable(environment, tracking, name);
    }
}

LSTATUS TakeBackEnvironmentChanges()
{
    const auto tracking = RegistryKey::Open(HKEY_CURRENT_USER, kTrackingKey, KEY_ALL_ACCESS);
    if (!tracking)
        return tracking.OpenError();
    const auto environment = RegistryKey::Open(HKEY_CURRENT_USER, kEnvironmentKey, KEY_READ | KEY_WRITE);
    if (!environment)
        return ERROR_SUCCESS;

    ForgetEnvironmentChanges();
    for (const std::string& name : tracking.ValueNames()) {
        g_changed = true;
        if (base::EqualsNoCase(name, kPath))
            RemoveFromPath(environment, tracking);
        else if (IsProfiles(environment.ReadString(name.c_str()), tracking, name))
            environment.DeleteValue(name.c_str());
    }
    return RegDeleteKeyA(HKEY_CURRENT_USER, kTrackingKey);
}

bool HasChangedEnvironment()
{
    return g_changed;
}

} // namespace api
