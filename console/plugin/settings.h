// Where the console and everything around it keep their settings: the installation's under HKEY_LOCAL_MACHINE, the
// user's under HKEY_CURRENT_USER.
#pragma once

#include "platform/appfw/module.h"

#include <string>
#include <string_view>

namespace console {

constexpr char kCompany[] = "Tolmar Applications";
constexpr char kProduct[] = "Dirvale Zeldesk";

#define CONSOLE_KEY "Software\\Tolmar Applications\\Dirvale Zeldesk\\"

constexpr char kConsoleKey[] = CONSOLE_KEY;
constexpr char kLanguageKey[] = CONSOLE_KEY "Language";
/// The machine's holds the modules' records, the user's the status interval.
constexpr char kModulesKey[] = CONSOLE_KEY "NetDlls\\";
/// Each of these three has its program or library as the value "Path".
constexpr char kAttributesKey[] = CONSOLE_KEY "Attributes";
constexpr char kMailKey[] = CONSOLE_KEY "Mail";
constexpr char kBrowserKey[] = CONSOLE_KEY "Browser";
/// The user's.
constexpr char kSettingsKey[] = CONSOLE_KEY "Settings";

#undef CONSOLE_KEY

constexpr char kViewFileValue[] = "AVDFile";
constexpr char kStatusIntervalValue[] = "StatusInterval";
constexpr char kUseDvdaValue[] = "Use Dvda";
constexpr char kDvdaServerValue[] = "Dvda Server";
constexpr char kShowDescriptionValue[] = "Show Description";

/// Seconds between two refreshes of a service's status.
constexpr DWORD kDefaultStatusInterval = 30;
constexpr DWORD kLongestStatusInterval = 1000;

/// A text of the installation's settings; empty unless it is a plain string.
std::string InstalledText(const std::string& key, const char* value);

/// The installation's primary language.
DWORD InstalledLanguage();

/// The languages for which a binary may have a library. All have German, Spanish, French and Japanese.
enum class Translations {
    Usual,
    WithChineseAndKorean,
};

/// The name of the library for the installation's language, such as PREFIXDEU.dll; empty when none is needed.
std::string LanguageLibrary(std::string_view prefix, Translations translations = Translations::Usual);

/// Gives a binary the resources of PREFIXDEU.dll, PREFIXESP.dll, PREFIXFRA.dll or PREFIXJPN.dll, if the installation's
/// language is one of these. False, after a message, when that library does not load.
bool UseInstalledLanguage(std::string_view prefix, appfw::Module& module = appfw::ThisModule());

} // namespace console
