// They share one file so that the linker takes DllMain from the library along with the first export.
#include "modules/framework/module_description.h"
#include "modules/framework/registration.h"
#include "modules/framework/ui_thread.h"
#include "platform/appfw/application.h"
#include "platform/base/guarded.h"
#include "platform/base/strings.h"

namespace modules {
namespace {

// Prepares the module's resources when the library is loaded. The module description decides
// whether a language is sought at all and whether a failure is explained to the user.
class CZelPropertySheetApp : public appfw::CWinApp {
    bool InitInstance() override
    {
        SetProfile(console::kCompany, console::kProduct);
        // A module without a prefix uses the resources that it carries itself.
        if (!kModule.languagePrefix)
            return true;
        // Such a module gives no message: the outcome alone decides whether it starts.
        if (!kModule.tellsLoadError)
            return console::UseInstalledLanguage(kModule.languagePrefix, State());
        const std::string library = console::LanguageLibrary(kModule.languagePrefix, kModule.translations);
        // An empty name means that there is nothing to load, which counts as success.
        if (library.empty() || State().UseResourceLibrary(library))
            return true;
        // Taken at once, before another call can overwrite it.
        const DWORD error = GetLastError();
        appfw::ShowMessage(base::Format("%s - %s\nGetLastError() = %lu", "Failed to load the resource library",
                                        library.c_str(), error));
        return false;
    }
};

// A global object, so the C++ runtime has built it before DllMain is entered.
CZelPropertySheetApp application;

} // namespace
} // namespace modules

using modules::kModule;

extern "C" BOOL WINAPI DllMain(HINSTANCE, DWORD reason, void*)
{
    // On attaching to the process, an answer of FALSE makes the loading of the library fail.
    return modules::application.RunLibrary(reason);
}

appfw::MessageThread* __cdecl ShowProperties(const char* name, int page)
{
    // Each sheet gets a thread of its own, whose object goes back to the caller.
    return modules::CUIThread::Begin(kModule.propertySheet, name, page);
}

appfw::MessageThread* __cdecl ShowWizard(const char* container, int)
{
    // The wizard starts on its first page, so the second argument is not used.
    return modules::CUIThread::Begin(kModule.wizard, container);
}

void __cdecl VevRegisterDLL(const char* key, int)
{
    base::Guarded([key] { modules::Register(kModule, base::OrEmpty(key)); });
}

STDAPI DllGetClassObject(REFCLSID id, REFIID wanted, void** factory)
{
    // Looks in the same table that DllRegisterServer registers, so a class added to
    // kModule.classes is covered by both.
    return appfw::GetClassObject(kModule.classes, id, wanted, factory);
}

STDAPI DllCanUnloadNow()
{
    return appfw::CanUnloadNow();
}

STDAPI DllRegisterServer()
{
    return appfw::RegisterClasses(kModule.classes);
}
