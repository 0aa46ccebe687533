/*
 * Drives the life of a program or library and gives access to its command line and settings.
 * RunProgram publishes the object for as long as Run lasts, whereas RunLibrary leaves Program()
 * alone. Profile depends on an earlier SetProfile.
 */
#include "platform/appfw/application.h"

#include "platform/appfw/guarded.h"
#include "platform/base/strings.h"
#include "platform/base/wide_strings.h"

#include <shellapi.h>

#include <algorithm>

namespace appfw {
namespace {

CWinApp* program = nullptr;

} // namespace

CWinApp* CWinApp::Program()
{
    return program;
}

int CWinApp::RunProgram(int showCommand)
{
    m_showCommand = showCommand;
    program = this;
    const int code = Run();
    program = nullptr;
    return code;
}

BOOL CWinApp::RunLibrary(DWORD reason)
{
    // Windows follows a failed attach with a detach, so ExitInstance must cope with an
    // InitInstance that stopped halfway.
    if (reason == DLL_PROCESS_ATTACH)
        return ReportingFailure(false, [this] { return InitInstance(); });
    if (reason == DLL_PROCESS_DETACH) {
        ExitInstance();
        // The next library to be loaded may get the same address.
        m_module.Reset();
    }
    return TRUE;
}

std::vector<std::string> CWinApp::Arguments()
{
    int count = 0;
    const base::Handle<wchar_t**, LocalFree> words(CommandLineToArgvW(GetCommandLineW(), &count));
    std::vector<std::string> arguments;
    for (int i = 1; i < count; ++i)
        arguments.push_back(base::Narrow(words.Get()[i]));
    return arguments;
}

bool CWinApp::HasSwitch(std::string_view name)
{
    // The rest of the argument must match as a whole: "-embedding" matches "Embedding", but
    // "/EmbeddingX" does not.
    return std::ranges::any_of(Arguments(), [name](std::string_view argument) {
        return (argument.starts_with('/') || argument.starts_with('-')) && base::EqualsNoCase(argument.substr(1), name);
    });
}

void CWinApp::SetProfile(const std::string& company, const std::string& product)
{
    // The closing backslash lets Profile append the section: "A", "B" and section "C" give
    // Software\A\B\C.
    m_profileKey = "Software\\" + company + "\\" + product + "\\";
}

base::RegistryKey CWinApp::Profile(const std::string& section) const
{
    // Without SetProfile no key is made, and the caller gets an empty one.
    return m_profileKey.empty() ? base::RegistryKey()
                                : base::RegistryKey::Create(HKEY_CURRENT_USER, m_profileKey + section);
}

} // namespace appfw
