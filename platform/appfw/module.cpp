#include "platform/appfw/module.h"

#include "platform/base/files.h"
#include "platform/base/sync.h"
#include "platform/base/system_call.h"

#include <map>

namespace appfw {
namespace {

std::string WithoutExtension(const std::string& path)
{
    return path.substr(0, path.rfind('.'));
}

} // namespace

Module& Module::Of(HMODULE binary)
{
    static base::CriticalSection lock;
    static std::map<HMODULE, Module> modules;

    if (!binary)
        binary = GetModuleHandleA(nullptr);
    const std::scoped_lock hold(lock);
    Module& module = modules[binary];
    module.m_binary = binary;
    return module;
}

std::string Module::Name() const
{
    return WithoutExtension(base::FileNameOf(base::ModulePath(m_binary)));
}

std::string Module::Title() const
{
    if (!m_title.empty())
        return m_title;
    const std::string& programTitle = Of(nullptr).m_title;
    return programTitle.empty() ? Name() : programTitle;
}

bool Module::UseResourceLibrary(const std::string& fileName)
{
    // Never from the current folder of whatever program this is, where anybody may have left one.
    const std::string folder = base::FolderOf(fileName).empty() ? base::FolderOf(base::ModulePath(m_binary)) : "";
    // Reset does not free it: a library may not free another while it is being unloaded.
    const HMODULE library = LoadLibraryA(base::JoinPath(folder, fileName).c_str());
    if (library)
        m_resources = library;
    return library;
}

void Module::DropResourceLibrary()
{
    const base::Library library(std::exchange(m_resources, nullptr));
}

HMODULE Module::Holding(const char* type, UINT id) const
{
    return m_resources && FindResourceA(m_resources, MAKEINTRESOURCEA(id), type) ? m_resources : m_binary;
}

std::string Module::LoadText(UINT id) const
{
    const std::string translated = m_resources ? base::LoadText(m_resources, id) : std::string();
    return translated.empty() ? base::LoadText(m_binary, id) : translated;
}

HICON Module::Icon(UINT id, int size) const
{
    return static_cast<HICON>(LoadImageA(Holding(RT_GROUP_ICON, id), MAKEINTRESOURCEA(id), IMAGE_ICON, size, size,
                                         LR_SHARED | LR_DEFAULTSIZE));
}

HCURSOR Module::Cursor(UINT id) const
{
    return LoadCursorA(Holding(RT_GROUP_CURSOR, id), MAKEINTRESOURCEA(id));
}

std::string Module::HelpFile() const
{
    return m_helpFile.empty() ? WithoutExtension(base::ModulePath(m_binary)) + ".hlp" : m_helpFile;
}

bool Module::ShowHelp(HWND window, UINT command, ULONG_PTR data) const
{
    static const auto winHelp = base::BindSystemCall<decltype(WinHelpA)>("user32.dll", "WinHelpA");
    return winHelp && winHelp(window, HelpFile().c_str(), command, data);
}

void Module::Reset()
{
    m_resources = nullptr;
    m_title.clear();
    m_helpFile.clear();
}

} // namespace appfw
