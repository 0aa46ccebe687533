// What the framework gives every module, tried on ZelSvc.
#include "console/plugin/settings.h"
#include "lab/shared/host_calls.h"
#include "modules/framework/service/pages/resource.h"
#include "modules/framework/service/resource.h"
#include "modules/framework/ui_thread.h"
#include "platform/base/registry.h"
#include "platform/base/scope_exit.h"
#include "platform/base/sync.h"
#include "tests/modules/module_host.h"
#include "tests/modules/service/service_test.h"
#include "tests/support/staged_files.h"
#include "tests/support/window_driver.h"

#include <olectl.h>

namespace test {
namespace {

using base::RegistryKey;
using testing::HasSubstr;
using ModuleEntry = ServiceTest;

/// What the console allows a thread before it terminates it.
constexpr DWORD kStopLimit = 10'000;
// The trailing backslash lets a record's name be appended as it stands. With an empty name the
// path means the parent key, whose subkeys are the records.
constexpr char kRecords[] = "Software\\Test Records\\";
constexpr char kModulePath[] = "C:\\Orvex\\ZelSvc.dll";

RegistryKey Record(const char* name)
{
    return RegistryKey::Open(HKEY_LOCAL_MACHINE, std::string(kRecords) + name);
}

// The temporary host lives until the end of the full expression, so it still exists while the
// exported function runs.
void Register(const std::string& key)
{
    ModuleHost("ZelSvc").Export<decltype(VevRegisterDLL)>("VevRegisterDLL")(key.c_str(), 0);
}

// Writes nothing but the path, so any other value found in a record afterwards comes from the
// registration.
void InstallModule()
{
    RegistryKey::Create(HKEY_LOCAL_MACHINE, std::string(kRecords) + "ZelSvc").WriteString("Path", kModulePath);
}

TEST_F(ModuleEntry, RunsEachSheetOnAThreadThatOutlivesIt)
{
    ModuleHost host("ZelSvc");
    appfw::MessageThread& first = host.Show("ShowProperties", kDocs);
    // One after the other: Wine's cache of fonts for edits can crash when two threads fill it at once.
    const Window closed = Window::Await(kDocs);
    appfw::MessageThread& second = host.Show("ShowProperties", kTerminals);
    const Window open = Window::Await(kTerminals);
    EXPECT_EQ(second.MainWindow(), open.Handle());

    closed.CloseWith(IDCANCEL);
    // The thread drops its window only once the sheet is gone, so this is awaited and not checked
    // at once. The post that follows then reaches a thread without a sheet, which must accept it
    // and keep running.
    Await("the end of the sheet", [&] { return !first.MainWindow(); });
    EXPECT_TRUE(first.Post(modules::WM_SHOW_SHEET));
    EXPECT_TRUE(first.IsRunning());
    EXPECT_TRUE(first.Stop(kStopLimit));

    // This report never ends, so that its dialog stays above the sheet.
    open.ShowTab("Logs");
    // The first two requests pass, and from the third on each is answered as busy. This is set
    // only after the tab is shown, because the Logs page already sends such a request when it
    // opens and would use up one of the two.
    lab.FailNext(kLogReport, VEV_DV_BUSY, {.skip = 2, .times = UINT32_MAX});
    open.Click(IDC_GENERATE_REPORT);
    const Window dialog = Window::Await("Log generation in progress");
    dialog.Screenshot("service_log_progress");
    // Takes the foreground away from the dialog first. Otherwise the wait below could succeed
    // without the posted message having done anything.
    SetForegroundWindow(GetDesktopWindow());
    second.Post(modules::WM_SHOW_SHEET);
    Await("the dialog to be raised", [&] { return GetForegroundWindow() == dialog.Handle(); });
    // The stop has to work while the dialog is still open above the sheet, and it must take the
    // sheet down too.
    EXPECT_TRUE(second.Stop(kStopLimit));
    EXPECT_FALSE(open.IsOpen());
}

TEST_F(ModuleEntry, RegistersOnlyWhereSetupRecordedIt)
{
    RegDeleteTreeA(HKEY_LOCAL_MACHINE, kRecords);
    // No path is recorded yet, so this call may leave the bare key of the module but no values in
    // it and no other records.
    Register(kRecords);
    ASSERT_THAT(Record("").SubkeyNames(), testing::ElementsAre("ZelSvc"));
    EXPECT_THAT(Record("ZelSvc").ValueNames(), testing::IsEmpty());

    InstallModule();
    // The key now starts with a backslash and the root's name, unlike in the first call. Both
    // forms must lead to the same place, since the checks read from there.
    Register(std::string("\\HKEY_LOCAL_MACHINE\\") + kRecords);
    // ZelSvc was the only subkey before, so this registration added 24 others.
    EXPECT_EQ(Record("").SubkeyNames().size(), 25u);
    EXPECT_EQ(Record("ZelSvc").ReadDword("VevTypeID"), 8u);
    EXPECT_EQ(Record("ZelSvc").ReadString("ServiceCategory"), "-1");
    EXPECT_EQ(Record("ZelSvc").ReadDword("Creatable"), 236u);
    EXPECT_EQ(Record("ZelType18").ReadString("ServiceCategory"), "1986");
    EXPECT_EQ(Record("ZelType18").ReadDword("Creatable"), 0u);

    // As a data file the module gives access to its resources without its code being run.
    const base::Library module(LoadLibraryExA(kModulePath, nullptr, LOAD_LIBRARY_AS_DATAFILE));
    for (const std::string& name : Record("").SubkeyNames()) {
        const RegistryKey record = Record(name.c_str());
        EXPECT_EQ(record.ReadString("Path"), kModulePath) << name;
        EXPECT_THAT(record.ReadString("Description").value_or(""), testing::Not(testing::IsEmpty())) << name;
        // Both values hold resource numbers, so a number without a bitmap behind it in the module
        // is caught here.
        for (const char* image : {"SmallImage", "LargeImage"})
            EXPECT_TRUE(FindResourceA(module.Get(), MAKEINTRESOURCEA(*record.ReadDword(image)), RT_BITMAP)) << name;
    }
}

/// Loads a copy of the module, since a library stays in its process and reads the language only once.
base::Library LoadCopy(const std::string& name)
{
    const std::string path = "C:\\Copies\\" + name + ".dll";
    PlaceCopy(kModulePath, path);
    return base::Library(LoadLibraryA(path.c_str()));
}

// The name serves for the copy's file and for its record, so each language leaves a record of its
// own. The recorded path is that of the installed module; only the text comes from the copy. The
// result is empty when no description was written.
std::string DescriptionBy(const std::string& name)
{
    const base::Library module = LoadCopy(name);
    RegistryKey::Create(HKEY_LOCAL_MACHINE, kRecords + name).WriteString("Path", kModulePath);
    base::FindExport<decltype(VevRegisterDLL)>(module.Get(), "VevRegisterDLL")(kRecords, 0);
    return Record(name.c_str()).ReadString("Description").value_or("");
}

TEST_F(ModuleEntry, SpeaksTheInstalledLanguageOrRefusesToLoad)
{
    const auto language = RegistryKey::Create(HKEY_LOCAL_MACHINE, console::kLanguageKey);
    // The language is set for the whole machine, so it is put back however the test ends.
    const base::ScopeExit restore([&] { language.WriteDword("LanguageID", LANG_ENGLISH); });

    // It lies beside the module. One in the program's own or its current folder is none.
    PlaceCopy("C:\\Lab\\SvcKOR.dll", "C:\\Copies\\SvcKOR.dll");
    // The Korean library bears the German name here, so that a search in the wrong folder would
    // find a file and the load below would succeed.
    PlaceCopy("C:\\Lab\\SvcKOR.dll", "C:\\Lab\\SvcDEU.dll");
    language.WriteDword("LanguageID", LANG_KOREAN);
    EXPECT_EQ(DescriptionBy("Korean"), "Seobiseu");
    // 18 is the value of LANG_KOREAN, but it is stored as text here. The module must not take it
    // for a number and stays with English.
    language.WriteString("LanguageID", "18");
    EXPECT_EQ(DescriptionBy("English"), "Service");

    // The box is shown under the loader's lock, where no thread can start any more.
    language.WriteDword("LanguageID", LANG_GERMAN);
    const base::KernelHandle started = base::MakeManualEvent();
    std::string message;
    const Background user([&] {
        SetEvent(started.Get());
        message = AnswerMessageBox();
    });
    WaitForSingleObject(started.Get(), INFINITE);
    // This call does not return until the other thread has answered the box. The thread must
    // therefore be running by now, which the event confirms.
    EXPECT_FALSE(LoadCopy("German"));
    // The message is written on the other thread and may be read only after the join.
    user.Join();
    EXPECT_EQ(message, "Failed to load the resource library - SvcDEU.dll\nGetLastError() = 126");
}

TEST_F(ModuleEntry, ShowsItsSheetToAutomationClients)
{
    const ModuleHost host("ZelSvc");
    // The class must be registered before it can be found by its name below.
    ASSERT_EQ(host.Export<decltype(DllRegisterServer)>("DllRegisterServer")(), S_OK);
    auto& canUnload = host.Export<decltype(DllCanUnloadNow)>("DllCanUnloadNow");
    {
        // The inner scope ends the object's life before the last check. While it exists the module
        // must refuse to be unloaded, and afterwards it must agree.
        const appfw::CDispatchDriver object(appfw::Connect("ZelSvcPropSheet.PropertySheet"));
        // The call below returns only when the sheet closes, so another thread has to press OK.
        const Background user([] { Window::Await(kDocs).CloseWith(IDOK); });
        EXPECT_EQ(object.Call<int16_t>(1, std::string(kDocs), int16_t{0}), IDOK);
        EXPECT_EQ(canUnload(), S_FALSE);
    }
    EXPECT_EQ(canUnload(), S_OK);
}

TEST_F(ModuleEntry, GivesEachControlAHelpContext)
{
    ModuleHost host("ZelSvc");
    host.Show("ShowProperties", kDocs);
    const HWND control = Window::Await(kDocs).Item(IDC_DESCRIPTION).Handle();
    Window(GetParent(control)).Send(WM_CONTEXTMENU, reinterpret_cast<WPARAM>(control));

    const auto calls = lab::HostCalls("help C:\\Orvex\\ZelSvc.hlp 10 ");
    ASSERT_EQ(calls.size(), 1u);
    // The last word of the recorded call is the address of the help table in decimal. It can be
    // read directly because the call was made in this process.
    const auto* pair = reinterpret_cast<const DWORD*>(std::stoul(calls[0].substr(calls[0].rfind(' '))));
    // The table holds pairs of a control's id and its help context, ended by an id of zero. The
    // loop stops there too, so a missing control fails the check instead of running past the end.
    while (pair[0] != 0 && pair[0] != IDC_DESCRIPTION)
        pair += 2;
    EXPECT_EQ(pair[1], 0x20000u + IDC_DESCRIPTION);
}

TEST_F(ModuleEntry, SaysSoWhenTheAutomationServerIsMissing)
{
    const auto classId = RegistryKey::Create(HKEY_CLASSES_ROOT, "Dirvale.Service\\CLSID");
    // The capture copies the present id when the guard is made, before the next statement
    // overwrites it.
    const base::ScopeExit restore([&, id = *classId.ReadString("")] { classId.WriteString("", id); });
    classId.WriteString("", "{00000000-0000-0000-0000-000000000001}");

    ModuleHost host("ZelSvc");
    host.Show("ShowProperties", kDocs);
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("automation server"));
}

} // namespace
} // namespace test
