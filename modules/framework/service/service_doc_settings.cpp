#include "console/plugin/settings.h"
#include "modules/framework/service/service_doc.h"
#include "platform/base/registry.h"

namespace modules {
namespace {

constexpr char kLdapProgramKey[] = "SOFTWARE\\Microsoft\\Windows\\CurrentVersion\\App Paths\\quarvo.exe";

base::RegistryKey UserSettings()
{
    return base::RegistryKey::Create(HKEY_CURRENT_USER, console::kModulesKey);
}

void ReplaceAll(std::string& text, std::string_view old, std::string_view replacement)
{
    for (size_t at = 0; (at = text.find(old, at)) != text.npos; at += replacement.size())
        text.replace(at, old.size(), replacement);
}

} // namespace

DWORD CZelServiceDoc::GetUpdateInterval()
{
    constexpr DWORD kSecond = 1000;
    const DWORD seconds =
        UserSettings().ReadDword(console::kStatusIntervalValue).value_or(console::kDefaultStatusInterval);
    return std::min<DWORD>(seconds, USER_TIMER_MAXIMUM / kSecond) * kSecond;
}

std::string CZelServiceDoc::GetLogViewer()
{
    return UserSettings().ReadString("Viewer").value_or("");
}

std::string CZelServiceDoc::GetLdapManProgName()
{
    // The program's installer leaves escapes in the path.
    std::string path = console::InstalledText(kLdapProgramKey, "");
    ReplaceAll(path, "\\:\\", "\\");
    ReplaceAll(path, "\\\\", "\\");
    return path;
}

} // namespace modules
