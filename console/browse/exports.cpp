#include "console/browse/auto_browse.h"
#include "console/browse/browse_dialog.h"
#include "console/browse/language.h"
#include "platform/appfw/application.h"
#include "platform/appfw/automation/server.h"
#include "platform/appfw/guarded.h"
#include "platform/base/strings.h"

namespace browse {
namespace {

class CDvBrowseApp : public appfw::CWinApp {
    bool InitInstance() override
    {
        Language().Choose(GetUserDefaultLangID());
        return true;
    }
};

CDvBrowseApp app;

constexpr appfw::ServedClass kClasses[] = {appfw::Serve<CAutoBrowse>(kAutoBrowseClass)};

CBrowseSettings SettingsOf(uint32_t categories, uint32_t flags, const char* title, const char* avdPath)
{
    CBrowseSettings settings{.categories = categories, .flags = flags};
    if (title)
        settings.title = title;
    if (avdPath && *avdPath)
        settings.avdPath = avdPath;
    return settings;
}

/// The outcome of a dialog is the dialog's result, never the export's.
VEV_STATUS RunModal(int* dialogResult, const auto& run)
{
    const int result = appfw::ReportingFailure(appfw::kNotShown, run);
    if (dialogResult)
        *dialogResult = result;
    return VEV_OK;
}

} // namespace
} // namespace browse

using namespace browse;

extern "C" BOOL WINAPI DllMain(HINSTANCE, DWORD reason, void*)
{
    return app.RunLibrary(reason);
}

VEV_STATUS __cdecl VevDlgBrowseDvdaSetLang(LANGID language)
{
    return appfw::ReportingFailure(VEV_OK, [&] {
        Language().Choose(language);
        return VEV_OK;
    });
}

VEV_STATUS __cdecl VevDlgBrowseDvdaSingleSelect1(uint32_t categories, uint32_t flags, const char* title,
                                                 int* dialogResult, char* name, uint32_t* length, const char* avdPath)
{
    if (!name)
        return kNoNameBuffer;
    if (!length || *length < VEV_NAME_SIZE)
        return VEV_DV_NAME_CUT;
    name[0] = '\0';
    *length = 0;
    return RunModal(dialogResult, [&] {
        CBrowseDlg dialog(SettingsOf(categories, flags, title, avdPath), nullptr);
        const int result = dialog.DoModal();
        base::CopyText({name, VEV_NAME_SIZE}, dialog.SelectedName());
        *length = base::OrEmpty(name).size();
        return result;
    });
}

VEV_STATUS __cdecl VevDlgBrowseDvdaSingleSelect(HWND, const char* title, int* dialogResult, char* name,
                                                uint32_t* length, const char* avdPath)
{
    return VevDlgBrowseDvdaSingleSelect1(kAllCategories, 0, title, dialogResult, name, length, avdPath);
}

VEV_STATUS __cdecl VevDlgBrowseDvdaMultiSelect1(uint32_t categories, uint32_t flags, const char* title,
                                                int* dialogResult, appfw::CStringList* names, const char* avdPath)
{
    if (!names)
        return kNoNameBuffer;
    names->clear();
    return RunModal(dialogResult,
                    [&] { return CBrowseDlg(SettingsOf(categories, flags, title, avdPath), names).DoModal(); });
}

VEV_STATUS __cdecl VevDlgBrowseDvdaMultiSelectModeless(uint32_t categories, uint32_t flags, const char* title,
                                                       appfw::CStringList* names, const char* avdPath,
                                                       uint32_t userData, Callback* callback)
{
    if (!names)
        return kNoNameBuffer;
    names->clear();
    return appfw::ReportingFailure(VEV_OK, [&] {
        CBrowseSettings settings = SettingsOf(categories, flags, title, avdPath);
        settings.userData = userData;
        settings.callback = callback;
        CBrowseDlg::ShowModeless(std::make_unique<CBrowseDlg>(std::move(settings), names));
        return VEV_OK;
    });
}

STDAPI DllGetClassObject(REFCLSID id, REFIID wanted, void** factory)
{
    return appfw::GetClassObject(kClasses, id, wanted, factory);
}

STDAPI DllCanUnloadNow()
{
    return appfw::CanUnloadNow();
}

STDAPI DllRegisterServer()
{
    return appfw::RegisterClasses(kClasses);
}
