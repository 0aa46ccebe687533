#include "tests/setup/library/setup_fixture.h"

#include "lab/hosts/restart/restart.h"
#include "platform/base/service.h"
#include "platform/base/strings.h"
#include "platform/base/system_call.h"
#include "tests/support/wait.h"

namespace test {
namespace {

void RemoveService(const char* name)
{
    if (const base::Service service(name, SERVICE_ALL_ACCESS); service) {
        SERVICE_STATUS status;
        ControlService(service.Get(), SERVICE_CONTROL_STOP, &status);
        Eventually([&] { return service.Status()->dwCurrentState == SERVICE_STOPPED; });
        DeleteService(service.Get());
    }
    Eventually([&] { return !base::Service(name, SERVICE_QUERY_STATUS); });
    RegDeleteTreeA(HKEY_LOCAL_MACHINE, (kServices + name).c_str());
}

} // namespace

SetupTest::SetupTest()
{
    FreeResources();
    SetCurrentDirectoryA("C:\\");
    lab::SimulateRestart();
    for (const char* folder : {"C:\\Set", "C:\\Client", "C:\\My Client", "C:\\Server"})
        DeleteFolder(folder);
    for (const char* service : {"OrvexWorkstation", "OrvexIFS", "Vev"})
        RemoveService(service);
    RegDeleteTreeA(HKEY_LOCAL_MACHINE, kNetworkCards.c_str());
    for (const HKEY root : {HKEY_LOCAL_MACHINE, HKEY_CURRENT_USER})
        RegDeleteTreeA(root, "SOFTWARE\\Tolmar");

    Key(kTolmar).WriteString(base::kSystemCallValue, "C:\\Lab\\labdevices.dll");
    Key(kTolmar + "Setup").WriteString("SourcePath", "C:\\Set");
    Key(kTolmar + "Setup").WriteString("IniPath", "C:\\Set");
    Key(kTolmar + "Setup").WriteString("OrvexPath", "C:\\Client");
    Key(kNetworkCards + "\\1").WriteString("ServiceName", "Net1");
    Key(kNetworkCards + "\\1").WriteString("Title", "First adapter");
    Key(kNetworkCards + "\\2").WriteString("ServiceName", "Net2");

    PlaceFile("C:\\Set\\language.ini", "[locations]\r\nUSA=English\r\n");
    WriteSetupIni("");
    SetCurrentDirectoryA("C:\\Set");
    for (const char* program : {"lodctr.exe", "unlodctr.exe", "setup.exe"})
        PlaceRecorder(base::JoinPath(base::SystemFolder(), program));
    ReloadLibrary();
}

void SetupTest::ReloadLibrary()
{
    FreeResources();
    // A library stays in its process, but each copy starts anew.
    static int copies = 0;
    const std::string copy = base::Format("C:\\Copies\\orxsetup%d.dll", ++copies);
    PlaceCopy("C:\\Orvex\\ORXSETUP.dll", copy);
    library.Reset(LoadLibraryA(copy.c_str()));
    if (!library)
        throw std::runtime_error("the setup library does not load");
}

void SetupTest::FreeResources()
{
    while (const HMODULE resources = GetModuleHandleA("orxclir.dll"))
        FreeLibrary(resources);
}

void SetupTest::WriteSetupIni(const std::string& sections)
{
    PlaceFile("C:\\Set\\setup.ini", "[install]\r\nversion=8.56(51)\r\n" + sections);
    // Windows keeps the file that it read last.
    WritePrivateProfileStringA(nullptr, nullptr, nullptr, "C:\\Set\\setup.ini");
}

void SetupTest::MakeServer(const char* revision)
{
    Key(kTolmar + "Administration").WriteString("Home", "C:\\Server");
    Key(kTolmar + "Administration").WriteString("Revision", revision);
    Key(kTolmar + "Setup").WriteString("OrvexPath", "C:\\Server\\Vev");
}

int SetupTest::Interact(const std::function<int()>& call, const std::function<void()>& user)
{
    int result = 0;
    const Background running([&] { result = call(); });
    user();
    running.Join();
    return result;
}

} // namespace test
