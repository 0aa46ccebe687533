#include "automation/server/application.h"

#include "platform/base/files.h"
#include "platform/base/registry.h"
#include "platform/base/strings.h"

namespace ole {
namespace {

constexpr char kLanguageKey[] = "Software\\Tolmar Applications\\Dirvale OLE Automation\\Language";

const char* LanguageLibrary(DWORD language)
{
    switch (language) {
    case LANG_GERMAN:
        return "VevDEU.dll";
    case LANG_SPANISH:
        return "VevESP.dll";
    case LANG_FRENCH:
        return "VevFRA.dll";
    case LANG_JAPANESE:
        return "VevJPN.dll";
    default:
        return nullptr;
    }
}

} // namespace

bool CVevOleApp::InitInstance()
{
    const auto key = base::RegistryKey::Open(HKEY_LOCAL_MACHINE, kLanguageKey);
    const char* library = LanguageLibrary(key.ReadDword("LanguageID").value_or(LANG_ENGLISH));
    if (!library)
        return true;
    // Only its resources are wanted, and no other library's code may start while this one is being loaded.
    // It lies beside this one: a script's current folder may hold anybody's.
    const std::string path = base::JoinPath(base::FolderOf(base::ModulePath(base::ThisModule())), library);
    m_language.Reset(LoadLibraryExA(path.c_str(), nullptr, LOAD_LIBRARY_AS_DATAFILE));
    if (!m_language) {
        MessageBoxA(nullptr, base::Format("%s - %s", "Failed to load the resource library", library).c_str(),
                    "Dirvale OLE Automation", MB_OK | MB_ICONEXCLAMATION);
    }
    return static_cast<bool>(m_language);
}

std::string CVevOleApp::Text(UINT id, std::initializer_list<std::string_view> inserts) const
{
    // A translation is never handed to printf, where a wrong conversion would read the stack.
    std::string text = base::LoadText(m_language ? m_language.Get() : base::ThisModule(), id);
    size_t start = 0;
    for (const std::string_view insert : inserts) {
        start = text.find('%', start);
        const size_t end = text.find_first_of("sdu", start);
        if (end == std::string::npos)
            break;
        text.replace(start, end - start + 1, insert);
        start += insert.size();
    }
    return text;
}

CVevOleApp& App()
{
    static CVevOleApp app;
    return app;
}

} // namespace ole
